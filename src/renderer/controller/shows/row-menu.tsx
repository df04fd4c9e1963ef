import { useLayoutEffect, useRef } from "react";
import type { ShowAction, ShowButton } from "./show-row";

interface RowMenuProps {
  /** "More actions" */
  readonly label: string;
  readonly show: string;
  readonly entries: readonly ShowButton[];
  /** Nothing in it can be done now. */
  readonly isDisabled: boolean;
  readonly onAct: (action: ShowAction) => void;
}

/** What else can be done with a show. The browser keeps at most one such menu open. */
export function RowMenu({ label, show, entries, isDisabled, onAct }: RowMenuProps) {
  const menu = useRef<HTMLDetailsElement>(null);
  useLayoutEffect(() => {
    if (isDisabled && menu.current?.open) closeMenu(menu.current);
  }, [isDisabled]);
  return (
    <details
      className="row-menu"
      name="row-menu"
      ref={menu}
      onToggle={({ currentTarget }) => {
        if (isDisabled) currentTarget.open = false;
      }}
    >
      <summary className="button" aria-label={`${label} ${show}`} aria-disabled={isDisabled} title={label}>
        ▾
      </summary>
      <div className="row-menu__entries">
        {entries.map(({ action, label, disabled, hint }) => (
          <button
            key={action}
            type="button"
            className="button row-menu__entry"
            data-cloud-action={action}
            // A list that is being fetched locks an entry for a moment. The focus stays on it.
            aria-disabled={disabled}
            title={hint}
            onClick={() => {
              if (disabled) return;
              closeMenu(menu.current);
              onAct(action);
            }}
          >
            {label}
          </button>
        ))}
      </div>
    </details>
  );
}

/** The focus goes where the operator has opened the menu. */
function closeMenu(menu: HTMLDetailsElement | null | undefined): void {
  menu?.querySelector("summary")?.focus();
  if (menu) menu.open = false;
}

/** A press or a focus elsewhere closes an open menu, and so does Escape. */
export function bindRowMenus(): void {
  const openMenu = () => document.querySelector<HTMLDetailsElement>("details.row-menu[open]");
  const closeFromOutside = ({ target }: Event) => {
    const menu = openMenu();
    if (menu && !(target instanceof Node && menu.contains(target))) menu.open = false;
  };
  document.addEventListener("pointerdown", closeFromOutside);
  document.addEventListener("focusin", closeFromOutside);
  document.addEventListener("keydown", (event) => {
    const menu = openMenu();
    if (event.key !== "Escape" || !menu) return;
    event.preventDefault();
    event.stopPropagation();
    closeMenu(menu);
  });
}
