import type { ProjectionBridge } from "../../common/contract/projection-bridge";
import { pageButton, pageElement } from "./page-elements";
import type { ToolbarVisibility } from "./toolbar-visibility";

interface Menu {
  /** The toggle and the panel: a press anywhere else closes the menu. */
  readonly group: HTMLElement;
  readonly toggle: HTMLElement;
  readonly panel: HTMLElement;
}

/** The two menus of the toolbar, of which at most one is open. */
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
        this.#tellWhetherOpen();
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
    // The main process has already noted them as closed.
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
    this.#tellWhetherOpen();
  }

  /** While a menu is open, the window's Escape key closes it and nothing else. */
  #tellWhetherOpen(): void {
    this.#bridge.setControlsMenuOpen(this.#all.some(({ panel }) => !panel.hidden));
  }
}

function menu(groupId: string, toggleId: string, panelId: string): Menu {
  return { group: pageElement(groupId), toggle: pageButton(toggleId), panel: pageElement(panelId) };
}

function setOpen({ toggle, panel }: Menu, isOpen: boolean): void {
  // Whoever works with the keyboard goes on from where the menu was opened.
  if (!isOpen && panel.contains(document.activeElement)) toggle.focus();
  panel.hidden = !isOpen;
  toggle.ariaExpanded = String(isOpen);
}
