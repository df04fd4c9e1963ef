import { setTimeout as pause } from "node:timers/promises";
import { inTheMiddleOf } from "./areas";
import { displayAt } from "./audience-backdrops";
import type { Display, ShellWindow, WindowOptions, WindowPlace, Windows } from "./contract";
import { PageWindow, type WindowSurroundings } from "./page-window";
import { TypedEmitter } from "./typed-emitter";

const DEFAULT_CONTENT_SIZE = { width: 1000, height: 700 };
const RETURN_AFTER_MS = [50, 300, 1_000, 2_000] as const;
/** By this time, most desktops have moved the windows along with their displays. */
const FOLLOW_AFTER_MS = 300;
const LAYOUT_SETTLING_MS = 2_500;
const CLEARING_TIMEOUT_MS = 2_000;

type SharedSurroundings = Omit<WindowSurroundings, "onClosed" | "isLayoutSettling" | "isScaleSettling">;

interface WindowsEvents {
  readonly opened: PageWindow;
  readonly focused: PageWindow;
  readonly allClosed: undefined;
}

/** All windows of the application. */
export class PageWindows extends TypedEmitter<WindowsEvents> implements Windows {
  /** The engine always paints an opaque background. */
  readonly supportsTransparency = false;
  readonly #surroundings: SharedSurroundings;
  readonly #open = new Set<PageWindow>();
  #lastFocused: PageWindow | null = null;
  #layoutChangedAt = Number.NEGATIVE_INFINITY;
  #scale: number;
  #scaleChangedAt = Number.NEGATIVE_INFINITY;

  constructor(surroundings: SharedSurroundings) {
    super();
    this.#surroundings = surroundings;
    surroundings.browser.on("died", () => {
      // Lost captions come back black and wait for the operator, so the console is reopened first.
      const consoleFirst = this.list().toSorted((a, b) => Number(a.isForAudience) - Number(b.isForAudience));
      for (const window of consoleFirst) window.page.lose("crashed");
    });
    const { system, backdrops } = surroundings;
    backdrops.on("focusedEmpty", (displayId) => {
      if (!this.#isAwaited(displayId)) this.#operatorWindow?.focus();
    });
    this.#scale = system.scale;
    system.displays.on("added", (display) => this.#returnTo(display));
    system.displays.on("changed", ({ display, metrics }) => {
      this.#returnTo(display);
      // On a busy computer, the change is noticed late, and the desktop may still be moving the windows.
      if (metrics.includes("bounds")) this.#layoutChanged();
    });
    system.on("displaysRearranged", () => this.#layoutChanged());
  }

  list(): readonly PageWindow[] {
    return [...this.#open];
  }

  open(options: WindowOptions): ShellWindow {
    const window = new PageWindow(options, options.place ?? this.#newPlace(options), {
      ...this.#surroundings,
      isLayoutSettling: () => performance.now() - this.#layoutChangedAt < LAYOUT_SETTLING_MS,
      isScaleSettling: () => performance.now() - this.#scaleChangedAt < LAYOUT_SETTLING_MS,
      onClosed: (closed, isLost) => this.#closed(closed, isLost),
    });
    this.#open.add(window);
    window.on("focused", () => this.#focused(window));
    this.emit("opened", window);
    return window;
  }

  #newPlace({ bounds: wanted, contentSize = DEFAULT_CONTENT_SIZE, displayId }: WindowOptions): WindowPlace {
    const { displays } = this.#surroundings.system;
    const bounds = wanted ?? inTheMiddleOf(displays.primary().workArea, contentSize);
    return { bounds, display: displayAt(displays.list(), bounds, displayId) };
  }

  /**
   * Takes over the backdrops of killed programs. Only call this in the process that holds the single-instance lock.
   * Another process ends at once, and the black would disappear in front of the audience.
   */
  async adoptAbandonedBackdrops(): Promise<void> {
    const abandoned = await this.#surroundings.system.findAbandonedBackdrops();
    for (const backdrop of abandoned) this.#surroundings.backdrops.adopt(backdrop);
  }

  releaseDisplay(displayId: number): void {
    this.#surroundings.backdrops.release(displayId);
  }

  releaseAllDisplays(): void {
    this.#surroundings.backdrops.releaseAll();
  }

  /**
   * Removes all black before the program ends. The display server ignores requests that it hasn't read by then, so this
   * waits for it, but not forever.
   */
  async clearDisplays(): Promise<void> {
    this.releaseAllDisplays();
    await Promise.race([this.#surroundings.system.settled(), pause(CLEARING_TIMEOUT_MS)]);
  }

  /** Keeps a dialog of another process above the operator's window. */
  async keepDialogAbove(processId: number): Promise<void> {
    const dialog = await this.#surroundings.system.findWindowOf(processId);
    if (dialog !== null) this.#operatorWindow?.attachDialog(dialog);
  }

  get #operatorWindow(): PageWindow | undefined {
    return this.list().find(({ isForAudience, isShown }) => isShown && !isForAudience);
  }

  /**
   * Moves the windows back several times, because the window manager may move them before or after this program learns
   * of the change.
   */
  #layoutChanged(): void {
    const changedAt = performance.now();
    this.#layoutChangedAt = changedAt;
    const { scale } = this.#surroundings.system;
    if (scale !== this.#scale) this.#scaleChangedAt = changedAt;
    this.#scale = scale;
    const isLatest = () => this.#layoutChangedAt === changedAt;
    for (const window of this.list())
      window.followLayout(LAYOUT_SETTLING_MS, isLatest).catch(() => undefined);
    for (const delayMs of RETURN_AFTER_MS) {
      setTimeout(() => {
        for (const display of this.#surroundings.system.displays.list()) this.#returnTo(display);
        if (isLatest() && delayMs >= FOLLOW_AFTER_MS)
          for (const window of this.list()) window.followDisplay();
      }, delayMs).unref();
    }
  }

  #returnTo(display: Display): void {
    for (const window of this.list()) window.returnTo(display);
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
      // The window manager gave the focus to an audience window unasked, so it returns to the operator's window.
      last.regainKeyboard();
      return;
    }
    this.#lastFocused = window;
    window.takeKeys();
    if (!window.isForAudience) this.#uncover(window);
    this.emit("focused", window);
  }

  /** Removes the black that lost audience windows have left on the display of this operator's window. */
  #uncover({ displayId }: PageWindow): boolean {
    const isAwaited = (id: number) => this.#isAwaited(id);
    return displayId !== null && this.#surroundings.backdrops.uncover(displayId, isAwaited);
  }

  #closed(window: PageWindow, isLost: boolean): void {
    this.#open.delete(window);
    const { displayId, isForAudience } = window;
    // This runs in a microtask, so a new window that was opened right after closing this one is already listed.
    if (isForAudience && displayId !== null && !isLost && !this.#isAwaited(displayId)) {
      this.#surroundings.backdrops.release(displayId);
    }
    // By then, the program has opened another window if it replaces the lost one.
    if (isForAudience && isLost) setImmediate(() => this.#returnToOperator(window));
    if (this.#open.size === 0) this.emit("allClosed", undefined);
  }

  /** Makes sure that the black of a lost window neither covers the operator's window nor keeps the keyboard focus. */
  #returnToOperator({ hasKeyboard }: PageWindow): void {
    const operators = this.#operatorWindow;
    // Don't take the focus from another program or a dialog.
    if (operators && this.#uncover(operators) && (hasKeyboard || operators.hasKeyboard)) operators.focus();
    this.#surroundings.backdrops.checkFocus();
  }

  /** Whether an audience window is about to be shown on this display. */
  #isAwaited(displayId: number): boolean {
    return this.list().some(
      (window) => window.isForAudience && !window.isShown && window.displayId === displayId,
    );
  }
}
