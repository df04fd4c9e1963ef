import type { AudiencePlaces } from "./audience-places";
import type { Displays, Rectangle, ShellWindow, WindowOptions, Windows } from "./contract";
import { NoticeBoard } from "./notice-board";
import { PageWindow, type WindowSurroundings } from "./page-window";
import { findWindowOf } from "./x11/window-search";

const DEFAULT_CONTENT_SIZE = { width: 1000, height: 700 };

interface WindowsNotices {
  readonly opened: PageWindow;
  readonly focused: PageWindow;
  readonly allClosed: undefined;
}

/** All windows of the application. */
export class PageWindows extends NoticeBoard<WindowsNotices> implements Windows {
  /** The engine draws every window on an opaque ground of its own. */
  readonly supportsTransparency = false;
  readonly #surroundings: Omit<WindowSurroundings, "onClosed">;
  readonly #displays: Displays;
  readonly #places: AudiencePlaces;
  readonly #open = new Set<PageWindow>();
  #lastFocused: PageWindow | null = null;

  constructor(surroundings: Omit<WindowSurroundings, "onClosed">) {
    super();
    this.#surroundings = surroundings;
    this.#displays = surroundings.displays;
    this.#places = surroundings.places;
    surroundings.browser.on("died", () => {
      for (const window of this.list()) window.page.lose("crashed");
    });
    surroundings.displays.on("changed", ({ display }) => {
      for (const window of this.list()) window.follow(display);
    });
  }

  list(): readonly PageWindow[] {
    return [...this.#open];
  }

  open(options: WindowOptions): ShellWindow {
    const window = new PageWindow(options, options.bounds ?? this.#inTheMiddle(options), {
      ...this.#surroundings,
      onClosed: (closed, isLost) => this.#closed(closed, isLost),
    });
    this.#open.add(window);
    window.on("focused", () => this.#focused(window));
    this.tell("opened", window);
    return window;
  }

  releaseDisplay(displayId: number): void {
    this.#places.release(displayId);
  }

  /** Keeps a dialog, shown by another process, above the operator's window. */
  async carryDialog(processId: number): Promise<void> {
    const dialog = await findWindowOf(processId, this.#surroundings.server);
    const carrier = this.list().find(({ isForAudience, isShown }) => isShown && !isForAudience);
    if (dialog !== null) carrier?.carry(dialog);
  }

  #focused(window: PageWindow): void {
    const last = this.#lastFocused;
    if (
      window.isBeingPlaced &&
      last &&
      last !== window &&
      !last.isDestroyed &&
      window.displayId !== last.displayId
    ) {
      // The window manager gave it the keyboard unasked. The operator goes on where he was.
      last.focus();
      return;
    }
    this.#lastFocused = window;
    this.tell("focused", window);
  }

  #closed(window: PageWindow, isLost: boolean): void {
    this.#open.delete(window);
    const { displayId, isForAudience } = window;
    // Opened in the same turn, a successor is known by now.
    if (isForAudience && displayId !== null && !isLost && !this.#isAwaited(displayId)) {
      this.#places.clear(displayId);
    }
    if (this.#open.size === 0) this.tell("allClosed", undefined);
  }

  /** Whether a window that the audience does not see yet will appear on this display. */
  #isAwaited(displayId: number): boolean {
    return this.list().some(
      (window) => window.isForAudience && !window.isShown && window.displayId === displayId,
    );
  }

  #inTheMiddle({ contentSize = DEFAULT_CONTENT_SIZE }: WindowOptions): Rectangle {
    const { workArea } = this.#displays.primary();
    const { width, height } = contentSize;
    return {
      x: Math.round(workArea.x + Math.max(0, workArea.width - width) / 2),
      y: Math.round(workArea.y + Math.max(0, workArea.height - height) / 2),
      width,
      height,
    };
  }
}
