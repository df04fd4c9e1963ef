import { displayAt } from "./audience-stages";
import type { Display, Displays, Rectangle } from "./contract";

/**
 * Where a window belongs: its display, and its place there outside of full screen. Displays come and go, and the
 * window manager moves windows as it likes; that does not change where they belong.
 */
export class WindowHome {
  readonly #displays: Displays;
  #bounds: Rectangle;
  #display: Display | null;

  constructor(displays: Displays, bounds: Rectangle) {
    this.#displays = displays;
    this.#bounds = bounds;
    this.#display = displayAt(displays.list(), bounds);
  }

  get bounds(): Rectangle {
    return this.#bounds;
  }

  /** As it was when the window got its place. */
  get display(): Display | null {
    return this.#display;
  }

  get displayId(): number | null {
    return this.#display?.id ?? null;
  }

  /** The program or the user has put the window here. */
  moveTo(bounds: Rectangle): void {
    this.#bounds = bounds;
    this.#display = displayAt(this.#displays.list(), bounds, this.displayId);
  }

  /** The user has moved the window while it was full screen. Its place outside of full screen goes with it. */
  moveFullScreenTo(area: Rectangle): void {
    const display = displayAt(this.#displays.list(), area, this.displayId);
    if (display) this.follow(display);
  }

  /** The window keeps its place relative to this display, which is another one or has moved. */
  follow(display: Display): void {
    const before = this.#display?.bounds ?? display.bounds;
    const [x, y] = [
      this.#bounds.x + display.bounds.x - before.x,
      this.#bounds.y + display.bounds.y - before.y,
    ];
    this.#bounds = { ...this.#bounds, x, y };
    this.#display = display;
  }
}
