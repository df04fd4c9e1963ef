import { useLayoutEffect, useRef } from "react";
import type { ShowAction, ShowButton } from "./show-row";

interface RowMenuProps {
  /** For example "More actions". */
  readonly label: string;
  readonly show: string;
  readonly entries: readonly ShowButton[];
  /** True if all entries are disabled. */
  readonly isDisabled: boolean;
  readonly onAct: (action: ShowAction) => void;
}

/** Menu with further actions for a show. The browser keeps at most one of these menus open. */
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
        <span aria-hidden="true">▾</span>
      </summary>
      <div className="row-menu__entries">
        {entries.map(({ action, label, disabled, hint }) => (
          <button
            key={action}
            type="button"
            className="button row-menu__entry"
            data-cloud-action={action}
            // Not `disabled`, because refreshing the list disables an entry for a moment and it would lose the focus.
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

/** Closes the menu and returns the focus to the button that opened it. */
function closeMenu(menu: HTMLDetailsElement | null | undefined): void {
  menu?.querySelector("summary")?.focus();
  if (menu) menu.open = false;
}

/** Closes an open menu on Escape, and when the operator presses or focuses something outside it. */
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
