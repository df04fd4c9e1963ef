import { displayAt } from "./audience-backdrops";
import type { Display, Displays, Rectangle, WindowPlace } from "./contract";

/**
 * The display and bounds that the program or the user chose for a window, outside of full screen. They stay the same
 * when displays change or the window manager moves the window.
 */
export class WindowHome implements WindowPlace {
  readonly #displays: Displays;
  #bounds: Rectangle;
  #display: Display | null;

  constructor(displays: Displays, { bounds, display }: WindowPlace) {
    this.#displays = displays;
    this.#bounds = bounds;
    this.#display = display;
  }

  get bounds(): Rectangle {
    return this.#bounds;
  }

  /** The display as it was when the window was placed there. */
  get display(): Display | null {
    return this.#display;
  }

  get displayId(): number | null {
    return this.#display?.id ?? null;
  }

  /**
   * Sets the bounds that the program or the user has chosen. A window that was dragged beyond the edge of its display
   * still belongs to it. Otherwise its black backdrop would stay there when it closes.
   */
  moveTo(bounds: Rectangle): void {
    this.#bounds = bounds;
    this.#display = displayAt(this.#displays.list(), bounds, this.displayId) ?? this.#display;
  }

  /**
   * Changes the display after the user has moved a full-screen window. The bounds outside of full screen move along.
   */
  moveFullScreenTo(area: Rectangle): void {
    const display = displayAt(this.#displays.list(), area, this.displayId);
    if (display) this.follow(display);
  }

  /**
   * Moves the bounds to this display, which is another one or has moved itself. The position within the display
   * stays.
   */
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
