import { setImmediate } from "node:timers/promises";
import { rendererUrl } from "../../common/page-address";
import type { Shell, ShellWindow, WindowPlace } from "../../shell/contract";
import { installNavigationGuards } from "./local-app-protocol";
import { shouldPresentWindows } from "./window-presentation";

/** Crashes of the page within this time are counted together. */
const DEATHS_REMEMBERED_MS = 10_000;
const LONGEST_PAUSE_MS = 8_000;

interface ControllerWindowOptions {
  readonly shell: Pick<Shell, "windows">;
  readonly bridgeScript: string;
  readonly title: () => string;
  readonly mayClose: () => boolean;
  /** The window was closed, or its page has crashed. */
  readonly onGone: () => void;
}

/** The operator's window. It reopens automatically when its page crashes. */
export class ControllerWindow {
  window: ShellWindow | null = null;
  readonly #options: ControllerWindowOptions;
  #deaths: readonly number[] = [];
  #isReturning = false;
  /** While the program starts: resolves when the console may be shown. */
  #ready: Promise<unknown> | null = null;
  /** Until then, starting the program a second time doesn't show the unfinished window. */
  #hasAppeared = false;
  #pause: NodeJS.Timeout | undefined;
  /** Where the last window was. A new one opens there, because an output may be on any other display. */
  #lastPlace: WindowPlace | undefined;
  #isDisposed = false;

  constructor(options: ControllerWindowOptions) {
    this.#options = options;
  }

  get isReturning(): boolean {
    return this.#isReturning;
  }

  /** Opens the window at the start of the program. It stays hidden until `isReady` resolves. */
  openHidden(isReady: Promise<unknown>): ShellWindow {
    this.#ready = isReady.then(() => {
      this.#ready = null;
    });
    return this.open();
  }

  /** Shows and focuses the window, or opens it. */
  open(): ShellWindow {
    if (this.window && !this.window.isDestroyed) {
      if (this.#hasAppeared) present(this.window);
      return this.window;
    }
    this.#cancelReturn();
    const window = this.#options.shell.windows.open({
      title: this.#options.title(),
      backgroundColor: "#0b0d10",
      contentSize: { width: 1180, height: 752 },
      place: this.#lastPlace,
      minimumContentSize: { width: 920, height: 640 },
      hasFrame: true,
      hasShadow: true,
      isTransparent: false,
      isForAudience: false,
      menuBar: "shown",
      bridgeScript: this.#options.bridgeScript,
    });
    this.window = window;
    this.#hasAppeared = false;
    installNavigationGuards(window.page);
    window.on("firstPaintReady", async () => {
      if (this.#ready) {
        await this.#ready;
        // Requests of the page have waited for the same promise. Let them be answered, so that the page draws the show.
        await setImmediate();
        await window.page.nextPaint();
      }
      if (this.window === window) this.#hasAppeared = true;
      if (shouldPresentWindows()) window.show();
    });
    window.on("closeRequested", (request) => {
      if (this.#isDisposed || this.#options.mayClose()) return;
      request.refuse();
      present(window);
    });
    window.on("closed", () => this.#forget(window));
    window.page.on("processGone", () => {
      // Schedule the return first. Otherwise the program would quit, because its last window is gone.
      if (this.window === window && !this.#isDisposed) this.#planReturn();
      this.#forget(window);
      if (!window.isDestroyed) window.destroy();
    });
    // If the page can't be loaded, the window stays empty, and the operator can close it.
    window.page.load(rendererUrl("controller")).catch(() => {
      if (this.window === window) this.#hasAppeared = true;
    });
    return window;
  }

  /** Resolves when the page has sent its unsaved edits and the window is closed. */
  async close(): Promise<void> {
    const { window } = this;
    if (!window) return;
    const closed = new Promise((resolve) => window.on("closed", resolve));
    window.close();
    await closed;
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#cancelReturn();
  }

  /**
   * Reopens the window, at once after the first crash and later after each further one, in case the page crashes at its
   * start.
   */
  #planReturn(): void {
    const now = Date.now();
    this.#deaths = [...this.#deaths.filter((death) => now - death < DEATHS_REMEMBERED_MS), now];
    const repeated = this.#deaths.length - 1;
    const open = () => {
      if (this.#isReturning) this.open();
    };
    this.#isReturning = true;
    // When the engine has died, windows return in the order in which they are opened here.
    if (repeated === 0) queueMicrotask(open);
    else this.#pause = setTimeout(open, Math.min(250 * 2 ** repeated, LONGEST_PAUSE_MS));
  }

  #cancelReturn(): void {
    this.#isReturning = false;
    clearTimeout(this.#pause);
  }

  #forget(window: ShellWindow): void {
    if (this.window !== window) return;
    this.window = null;
    this.#lastPlace = window.place;
    this.#options.onGone();
  }
}

function present(window: ShellWindow): void {
  if (!shouldPresentWindows()) return;
  if (window.isMinimized) window.restore();
  window.show();
  window.focus();
}
