import { isSameArea } from "./areas";
import { displayAt } from "./audience-stages";
import type { Display, Displays, Rectangle, WindowNotices } from "./contract";
import { NoticeBoard } from "./notice-board";
import { WindowHome } from "./window-home";
import type { ManagedWindowState } from "./window-system";

const PLACING_MS = 1_000;
/** After the last move. A window that is dragged passes other displays. */
const SETTLING_MS = 1_000;

interface WindowStateNotices
  extends Pick<
    WindowNotices,
    "moved" | "resized" | "fullScreenEntered" | "fullScreenLeft" | "displayChanged"
  > {
  /** The desktop has reported a new state. Comes before the notices of what is new about it. */
  readonly reported: undefined;
  /** No longer minimised. */
  readonly restored: undefined;
  /** The place where the user has left the window is its own now. */
  readonly settled: undefined;
}

interface WindowStateOptions {
  readonly displays: Displays;
  readonly bounds: Rectangle;
  readonly isForAudience: boolean;
  /** Displays have just come, gone or moved, and windows with them. */
  readonly isLayoutSettling: () => boolean;
}

/** Where a window stands: as it was last asked for, or as the desktop has reported it since. */
export class WindowState extends NoticeBoard<WindowStateNotices> {
  readonly home: WindowHome;
  readonly #displays: Displays;
  readonly #isForAudience: boolean;
  readonly #isLayoutSettling: () => boolean;
  #reported: ManagedWindowState;
  /** Asked for, and not yet answered by the desktop. */
  #askedBounds: Rectangle | null = null;
  #askedFullScreen: boolean | null = null;
  #placedAt = Number.NEGATIVE_INFINITY;
  /** Runs while the user may still be moving the window. */
  #settling: NodeJS.Timeout | null = null;

  constructor({ displays, bounds, isForAudience, isLayoutSettling }: WindowStateOptions) {
    super();
    this.#displays = displays;
    this.#isForAudience = isForAudience;
    this.#isLayoutSettling = isLayoutSettling;
    this.#reported = { bounds, isFullScreen: false, isMinimized: false };
    this.home = new WindowHome(displays, bounds);
  }

  get bounds(): Rectangle {
    return this.#askedBounds ?? this.#reported.bounds;
  }

  get isFullScreen(): boolean {
    return this.#askedFullScreen ?? this.#reported.isFullScreen;
  }

  get isMinimized(): boolean {
    return this.#reported.isMinimized;
  }

  /** Where the desktop has put the window. */
  get reportedBounds(): Rectangle {
    return this.#reported.bounds;
  }

  /** The display there, which may be another one than that of the window's home. */
  get reportedDisplay(): Display | null {
    return displayAt(this.#displays.list(), this.#reported.bounds, this.home.displayId);
  }

  /** An audience window that is put in its place must not take the keyboard with it. */
  get isBeingPlaced(): boolean {
    return this.#isForAudience && performance.now() - this.#placedAt < PLACING_MS;
  }

  beginPlacing(): void {
    this.#placedAt = performance.now();
  }

  endPlacing(): void {
    this.#placedAt = Number.NEGATIVE_INFINITY;
  }

  askForBounds(bounds: Rectangle): void {
    this.#askedBounds = bounds;
    this.home.moveTo(bounds);
  }

  askForFullScreen(isFullScreen: boolean): void {
    this.#askedFullScreen = isFullScreen;
  }

  /**
   * On its way to its display, a caption leaves full screen for a moment. That is no wish of the user: if the display is
   * unplugged right then, the output must open in full screen the next time.
   */
  get #isOnWayToDisplay(): boolean {
    const isOnWay = this.isBeingPlaced || this.#isLayoutSettling();
    return this.#isForAudience && this.#reported.isFullScreen && this.isFullScreen && isOnWay;
  }

  report(reported: ManagedWindowState): void {
    const before = this.#reported;
    const state = this.#isOnWayToDisplay ? { ...reported, isFullScreen: true } : reported;
    this.#reported = state;
    const hasMoved = state.bounds.x !== before.bounds.x || state.bounds.y !== before.bounds.y;
    const { width, height } = state.bounds;
    const hasNewSize = width !== before.bounds.width || height !== before.bounds.height;
    if (!isSameArea(state.bounds, before.bounds)) this.#askedBounds = null;
    if (state.isFullScreen === this.#askedFullScreen) this.#askedFullScreen = null;
    this.tell("reported", undefined);
    if (before.isMinimized && !state.isMinimized) this.tell("restored", undefined);
    if (state.isFullScreen && !before.isFullScreen) this.tell("fullScreenEntered", undefined);
    if (!state.isFullScreen && before.isFullScreen) this.tell("fullScreenLeft", undefined);
    if (hasMoved || hasNewSize) this.#settleLater();
    if (hasMoved) this.tell("moved", undefined);
    if (hasNewSize) this.tell("resized", undefined);
  }

  /** Before full screen, which hides where the user has just moved the window. */
  settleNow(): void {
    if (this.#settling) this.#settle();
  }

  stopSettling(): void {
    if (this.#settling) clearTimeout(this.#settling);
    this.#settling = null;
  }

  #settleLater(): void {
    // The desktop may choose the wrong display for a window that becomes full screen.
    if (this.isFullScreen && this.isBeingPlaced) return;
    this.stopSettling();
    this.#settling = setTimeout(() => this.#settle(), SETTLING_MS).unref();
  }

  /** Makes the place where the user has left the window its own. */
  #settle(): void {
    this.stopSettling();
    if (this.#isLayoutSettling()) return;
    const displayIdBefore = this.home.displayId;
    if (this.isFullScreen) this.home.moveFullScreenTo(this.bounds);
    else this.home.moveTo(this.bounds);
    this.tell("settled", undefined);
    const { displayId } = this.home;
    if (displayId !== null && displayId !== displayIdBefore) this.tell("displayChanged", { displayId });
  }
}
