import { rendererUrl } from "../../common/page-address";
import type { Shell, ShellWindow } from "../../shell/contract";
import { installNavigationGuards } from "./local-app-protocol";
import { shouldPresentWindows } from "./window-presentation";

/** Deaths of the page within this time count together. */
const DEATHS_REMEMBERED_MS = 10_000;
const LONGEST_PAUSE_MS = 8_000;

interface ControllerWindowOptions {
  readonly shell: Pick<Shell, "windows">;
  readonly bridgeScript: string;
  readonly title: () => string;
  readonly mayClose: () => boolean;
  /** Closed, or lost with its page. */
  readonly onGone: () => void;
}

/** The operator's window. It comes back by itself when its page's process dies. */
export class ControllerWindow {
  window: ShellWindow | null = null;
  readonly #options: ControllerWindowOptions;
  #deaths: readonly number[] = [];
  #isReturning = false;
  #pause: NodeJS.Timeout | undefined;
  #isDisposed = false;

  constructor(options: ControllerWindowOptions) {
    this.#options = options;
  }

  get isReturning(): boolean {
    return this.#isReturning;
  }

  /** Brings the window forward, or opens it when there is none. */
  open(): ShellWindow {
    if (this.window && !this.window.isDestroyed) {
      present(this.window);
      return this.window;
    }
    this.#cancelReturn();
    const window = this.#options.shell.windows.open({
      title: this.#options.title(),
      backgroundColor: "#0b0d10",
      contentSize: { width: 1180, height: 752 },
      minimumContentSize: { width: 920, height: 640 },
      hasFrame: true,
      hasShadow: true,
      isTransparent: false,
      isForAudience: false,
      menuBar: "shown",
      bridgeScript: this.#options.bridgeScript,
    });
    this.window = window;
    installNavigationGuards(window.page);
    window.on("firstPaintReady", () => {
      if (shouldPresentWindows()) window.show();
    });
    window.on("closeRequested", (request) => {
      if (this.#isDisposed || this.#options.mayClose()) return;
      request.refuse();
      present(window);
    });
    window.on("closed", () => this.#forget(window));
    window.page.on("processGone", () => {
      // Planned before the window goes, so that its end does not look like the end of the last window.
      if (this.window === window && !this.#isDisposed) this.#planReturn();
      this.#forget(window);
      if (!window.isDestroyed) window.destroy();
    });
    // A page that cannot be loaded leaves an empty window, which the operator can close.
    window.page.load(rendererUrl("controller")).catch(() => undefined);
    return window;
  }

  /** Done when its page has handed over what it held, and is gone. */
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

  /** At once after the first death; later after each further one, so that a page that dies at start rests. */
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
    this.#options.onGone();
  }
}

function present(window: ShellWindow): void {
  if (!shouldPresentWindows()) return;
  if (window.isMinimized) window.restore();
  window.show();
  window.focus();
}
