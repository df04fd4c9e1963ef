import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import { pageButton, pageElement } from "./page-elements";
import type { ToolbarVisibility } from "./toolbar-visibility";

interface Menu {
  /** Contains the toggle and the panel. A press outside it closes the menu. */
  readonly group: HTMLElement;
  readonly toggle: HTMLElement;
  readonly panel: HTMLElement;
}

/** The two menus of the toolbar. At most one of them is open. */
export class ToolbarMenus {
  readonly #bridge: ProjectionBridge;
  readonly #position = menu("projection-window-position", "position-toggle", "position-panel");
  readonly #textColor = menu("text-color-group", "text-color-toggle", "text-color-menu");
  readonly #all = [this.#position, this.#textColor];

  constructor(bridge: ProjectionBridge, visibility: ToolbarVisibility) {
    this.#bridge = bridge;
    for (const own of this.#all) {
      own.toggle.addEventListener("click", () => {
        const isOpening = own.panel.hidden === true;
        for (const other of this.#all) setOpen(other, other === own && isOpening);
        this.#reportWhetherOpen();
        if (isOpening) visibility.revealWindowControls();
      });
    }
    document.addEventListener("pointerdown", ({ target }) => {
      this.#close(this.#all.filter(({ group }) => !group.contains(target as Node)));
    });
    document.addEventListener("keydown", ({ key }) => {
      if (key === "Escape") this.#close(this.#all);
    });
    visibility.onHide = () => this.#close(this.#all);
    // The main process already treats the menus as closed, so don't report it again.
    bridge.onCloseControlsMenu(() => {
      for (const own of this.#all) setOpen(own, false);
    });
  }

  closeTextColor(): void {
    this.#close([this.#textColor]);
  }

  #close(menus: readonly Menu[]): void {
    const open = menus.filter(({ panel }) => !panel.hidden);
    if (open.length === 0) return;
    for (const own of open) setOpen(own, false);
    this.#reportWhetherOpen();
  }

  /** Tells the main process whether a menu is open, because Escape then only closes the menu. */
  #reportWhetherOpen(): void {
    this.#bridge.setControlsMenuOpen(this.#all.some(({ panel }) => !panel.hidden));
  }
}

function menu(groupId: string, toggleId: string, panelId: string): Menu {
  return { group: pageElement(groupId), toggle: pageButton(toggleId), panel: pageElement(panelId) };
}

function setOpen({ toggle, panel }: Menu, isOpen: boolean): void {
  // The panel is about to disappear with the focused element, so return the focus to the toggle.
  if (!isOpen && panel.contains(document.activeElement)) toggle.focus();
  panel.hidden = !isOpen;
  toggle.ariaExpanded = String(isOpen);
}
