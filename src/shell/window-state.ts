import { isSameArea } from "./areas";
import { displayAt } from "./audience-backdrops";
import type { Display, Displays, Rectangle, WindowEvents, WindowPlace } from "./contract";
import { TypedEmitter } from "./typed-emitter";
import { WindowHome } from "./window-home";
import type { ManagedWindowState } from "./window-system";

const PLACING_MS = 1_000;
/** Waiting time after the last move, because a dragged window may pass other displays. */
const SETTLING_MS = 1_000;

interface WindowStateEvents
  extends Pick<
    WindowEvents,
    "moved" | "resized" | "fullScreenEntered" | "fullScreenLeft" | "displayChanged"
  > {
  /** The desktop has reported a new state. Sent before the more specific events. */
  readonly reported: undefined;
  /** The window is no longer minimised. */
  readonly restored: undefined;
  /** The window has stayed in its new place, which is its home from now on. */
  readonly settled: undefined;
}

interface WindowStateOptions {
  readonly displays: Displays;
  readonly place: WindowPlace;
  readonly isForAudience: boolean;
  /** True shortly after displays have changed, while the desktop may be moving windows. */
  readonly isLayoutSettling: () => boolean;
  /** Resolves when the desktop has handled all earlier changes, and the present displays are known. */
  readonly catchUp: () => Promise<void>;
}

/** The last requested state of a window, or the one that the desktop has reported since. */
export class WindowState extends TypedEmitter<WindowStateEvents> {
  readonly home: WindowHome;
  readonly #displays: Displays;
  readonly #isForAudience: boolean;
  readonly #isLayoutSettling: () => boolean;
  readonly #catchUp: () => Promise<void>;
  #reported: ManagedWindowState;
  /** Requested values that the desktop hasn't confirmed yet. */
  #askedBounds: Rectangle | null = null;
  #askedFullScreen: boolean | null = null;
  #placedAt = Number.NEGATIVE_INFINITY;
  /** Runs while the user may still be moving the window. */
  #settling: NodeJS.Timeout | null = null;
  /** True until the window has settled in a place that isn't the user's choice. */
  #isPlacedByDesktop = false;

  constructor(options: WindowStateOptions) {
    super();
    const { displays, place, isForAudience, isLayoutSettling, catchUp } = options;
    this.#displays = displays;
    this.#isForAudience = isForAudience;
    this.#isLayoutSettling = isLayoutSettling;
    this.#catchUp = catchUp;
    this.#reported = { bounds: place.bounds, isFullScreen: false, isMinimized: false };
    this.home = new WindowHome(displays, place);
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

  /** Where the desktop has actually put the window. */
  get reportedBounds(): Rectangle {
    return this.#reported.bounds;
  }

  /** The display at the reported bounds, which may differ from the one that was chosen. */
  get reportedDisplay(): Display | null {
    return displayAt(this.#displays.list(), this.#reported.bounds, this.home.displayId);
  }

  /** Whether the window is on its display, or where the user has left it, beyond the edge of all displays. */
  get isAtHome(): boolean {
    const { displayId, bounds } = this.home;
    return this.reportedDisplay?.id === displayId || isSameArea(this.reportedBounds, bounds);
  }

  /** True while an audience window is being placed. It must not take the keyboard focus then. */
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
   * Whether an audience window is being moved to its display. It leaves full screen for a moment then, which the user
   * didn't ask for. If the display is unplugged at that moment, the output must still open in full screen next time.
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
    this.emit("reported", undefined);
    if (before.isMinimized && !state.isMinimized) {
      this.leavePlaceToDesktop();
      this.emit("restored", undefined);
    }
    if (state.isFullScreen && !before.isFullScreen) this.emit("fullScreenEntered", undefined);
    if (!state.isFullScreen && before.isFullScreen) this.emit("fullScreenLeft", undefined);
    if (hasMoved || hasNewSize) this.#settleLater();
    if (hasMoved) this.emit("moved", undefined);
    if (hasNewSize) this.emit("resized", undefined);
  }

  /**
   * Call this when the window is shown again, or moved into sight. If its display is unplugged, the next place isn't the
   * user's choice, and the window returns with its display.
   */
  leavePlaceToDesktop(): void {
    this.#settleLater();
    this.#isPlacedByDesktop = this.#settling !== null;
  }

  /**
   * Saves the place to which the user has just moved the window. Call it before full screen, which hides that place.
   */
  settleNow(): void {
    if (this.#settling) this.#settle();
  }

  stopSettling(): void {
    if (this.#settling) clearTimeout(this.#settling);
    this.#settling = null;
  }

  /** The desktop may choose the wrong display for a window that becomes full screen. */
  get #isEnteringFullScreen(): boolean {
    return this.isFullScreen && this.isBeingPlaced;
  }

  #settleLater(): void {
    if (this.#isEnteringFullScreen) return;
    this.stopSettling();
    const settling = setTimeout(() => {
      const settle = () => {
        if (this.#settling === settling) this.#settle();
      };
      // An overloaded desktop moves the windows some seconds before it reports the change of the displays.
      this.#catchUp().then(settle, () => undefined);
    }, SETTLING_MS).unref();
    this.#settling = settling;
  }

  /** Saves the place to which the user has moved the window. */
  #settle(): void {
    this.stopSettling();
    const isPlacedByDesktop = this.#isPlacedByDesktop;
    this.#isPlacedByDesktop = false;
    if (isPlacedByDesktop || this.#isLayoutSettling() || this.#isEnteringFullScreen) return;
    if (this.#mayMoveTo(displayAt(this.#displays.list(), this.bounds, this.home.displayId))) {
      if (this.isFullScreen) this.home.moveFullScreenTo(this.bounds);
      else this.home.moveTo(this.bounds);
    }
    this.emit("settled", undefined);
  }

  /** Asks the listeners if the user has moved the window to another display. */
  #mayMoveTo(display: Display | null): boolean {
    if (!display || display.id === this.home.displayId) return true;
    let isRefused = false;
    const refuse = () => {
      isRefused = true;
    };
    this.emit("displayChanged", { displayId: display.id, refuse });
    return !isRefused;
  }
}
