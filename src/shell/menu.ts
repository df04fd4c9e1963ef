/*
 * Turns menu descriptions into numbered commands and gives them to the page of each window.
 * `replace` rebuilds the drawn menus and the list of actions together, then shows them in all open
 * windows, while windows opened later get them from the "opened" listener. When a page reports a
 * command, its number leads back to the action, which runs with that window. Shortcuts are parsed
 * separately for the page, except those for editing.
 */
import type { ApplicationMenu, Menu, MenuItem, StandardMenu, StandardMenuItem } from "./contract";
import type { DrawnMenu } from "./engine/menu-bar-script";
import type { Shortcut } from "./engine/page-script";
import { type MenuLabels, menuLabels } from "./menu-labels";
import type { PageWindow } from "./page-window";
import type { PageWindows } from "./windows";

interface Action {
  readonly label: string;
  /** For example "CommandOrControl+W". */
  readonly shortcut?: string;
  /** The engine handles the shortcut itself. */
  readonly isEditing?: boolean;
  /**
   * Gets the window where the command was called, so one action serves all windows.
   */
  readonly run: (window: PageWindow) => void;
}

type Entry = Action | "separator";

/** The menus of all windows. A command applies to the window where the user chose it. */
export class DesktopMenu implements ApplicationMenu {
  readonly #windows: PageWindows;
  readonly #quit: () => void;
  #menus: readonly DrawnMenu[] = [];
  /**
   * A command is an index into this list, so it has to change together with `#menus`.
   */
  #actions: readonly Action[] = [];

  constructor(windows: PageWindows, quit: () => void) {
    this.#windows = windows;
    this.#quit = quit;
    windows.on("opened", (window) => {
      this.#show(window);
      // Looks up the action when the command arrives, so a listener added before `replace` uses
      // the new list. A number without an action does nothing.
      window.page.on("commandCalled", ({ command }) => this.#actions[command]?.run(window));
    });
  }

  replace(menus: readonly Menu[], locale: string): void {
    const labels = menuLabels(locale);
    const actions: Action[] = [];
    this.#menus = menus.flatMap((menu) => {
      const name = menu.kind === "standard" ? menu.menu : menu.role;
      // The application menu only exists on macOS.
      if (name === "application") return [];
      const entries =
        menu.kind === "standard"
          ? this.#standardMenu(menu.menu, labels)
          : menu.items.map((item) => this.#entry(item, labels));
      const items = entries.map((entry) => {
        // Separators get no number, so they leave no gaps in the commands.
        if (entry === "separator") return null;
        // `push` returns the new length, so the third action gets command 2.
        const command = actions.push(entry) - 1;
        return { command, label: entry.label, keys: spokenShortcut(entry.shortcut) };
      });
      return [{ label: labels[name], items }];
    });
    // Has to be set before the windows are updated, because `#show` takes the shortcuts from it.
    this.#actions = actions;
    for (const window of this.#windows.list()) this.#show(window);
  }

  #show(window: PageWindow): void {
    // The index comes from the full list, so that skipped actions don't shift the commands of
    // those after them.
    const shortcuts = this.#actions.flatMap(({ shortcut, isEditing }, command) =>
      shortcut && !isEditing ? [parseShortcut(shortcut, command)] : [],
    );
    window.page.setMenus(this.#menus, shortcuts, window.menuBar === "shown");
  }

  #standardMenu(name: StandardMenu, labels: MenuLabels): readonly Entry[] {
    if (name === "file") {
      // Ignores the window it is given, because quitting concerns the whole application.
      const quit = { label: labels.quit, shortcut: "CommandOrControl+Q", run: this.#quit };
      return [this.#standardItem("close-window", labels), "separator", quit];
    }
    if (name === "edit") {
      return [
        editing(labels.undo, "CommandOrControl+Z", "undo"),
        editing(labels.redo, "CommandOrControl+Shift+Z", "redo"),
        "separator",
        editing(labels.cut, "CommandOrControl+X", "cut"),
        editing(labels.copy, "CommandOrControl+C", "copy"),
        editing(labels.paste, "CommandOrControl+V", "paste"),
        "separator",
        editing(labels.selectAll, "CommandOrControl+A", "selectAll"),
      ];
    }
    // Reads the state when it runs, so the same action enters and leaves full screen.
    const toggle = (window: PageWindow) => window.setFullScreen(!window.isFullScreen);
    return [{ label: labels.toggleFullScreen, shortcut: "F11", run: toggle }];
  }

  #entry(item: MenuItem, labels: MenuLabels): Entry {
    if (item.kind === "separator") return "separator";
    // An item of the application's own already has the form of an action and is used as it is.
    return item.kind === "standard" ? this.#standardItem(item.item, labels) : item;
  }

  #standardItem(item: StandardMenuItem, labels: MenuLabels): Action {
    switch (item) {
      case "close-window":
        return { label: labels.closeWindow, shortcut: "CommandOrControl+W", run: (window) => window.close() };
      case "minimize":
        return { label: labels.minimize, shortcut: "CommandOrControl+M", run: (window) => window.minimize() };
      case "zoom":
        return { label: labels.zoom, run: (window) => window.toggleMaximized() };
      case "bring-all-to-front":
        return { label: labels.bringAllToFront, run: (window) => this.#bringAllToFront(window) };
    }
  }

  /**
   * Raises the other windows without focusing them, because a window that gets the focus passes it to its page with a
   * delay, perhaps after the next window has got it.
   */
  #bringAllToFront(current: PageWindow): void {
    // The current window is left out and focused last, so it alone gets the focus.
    for (const window of this.#windows.list()) if (window !== current) window.raise();
    current.focus();
  }
}

/**
 * The shortcut is only shown in the menu, since `#show` leaves editing actions out. `run` serves a
 * choice from the menu itself.
 */
function editing(label: string, shortcut: string, command: string): Action {
  return { label, shortcut, isEditing: true, run: (window) => window.page.edit(command) };
}

/**
 * The last part is the key, and upper and lower case don't matter: "Ctrl+Shift+Z" becomes "ctrl",
 * "shift" and "z", so the key is "z" with Control and Shift. "CommandOrControl" sets Meta on a Mac
 * and Control elsewhere, never both.
 */
export function parseShortcut(shortcut: string, command: number, platform = process.platform): Shortcut {
  const parts = shortcut.split("+").map((part) => part.toLowerCase());
  const has = (...names: readonly string[]) => names.some((name) => parts.includes(name));
  const isMac = platform === "darwin";
  return {
    command,
    key: parts.at(-1) ?? "",
    hasControl: has("control", "ctrl") || (has("commandorcontrol") && !isMac),
    hasMeta: has("command") || (has("commandorcontrol") && isMac),
    hasAlt: has("alt", "option"),
    hasShift: has("shift"),
  };
}

/**
 * For display only: "CommandOrControl+Shift+Z" reads "Cmd+Shift+Z" on a Mac and "Ctrl+Shift+Z"
 * elsewhere. An action without a shortcut gives an empty text.
 */
function spokenShortcut(shortcut = ""): string {
  return shortcut.replace("CommandOrControl", process.platform === "darwin" ? "Cmd" : "Ctrl");
}
