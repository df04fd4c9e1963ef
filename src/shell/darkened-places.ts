import type { Display, Displays, Rectangle } from "./contract";

interface Curtain {
  raise(): void;
  drop(): void;
}

interface DarkenedPlace {
  readonly displayId: number;
  readonly bounds: Rectangle;
  readonly curtain: Curtain;
}

/** Where black stands in for a window that the audience was looking at. */
export class DarkenedPlaces {
  readonly #displays: Displays;
  readonly #hangCurtain: (bounds: Rectangle, onPressed: () => void) => Curtain;
  #places: readonly DarkenedPlace[] = [];

  constructor(displays: Displays, hangCurtain: (bounds: Rectangle, onPressed: () => void) => Curtain) {
    this.#displays = displays;
    this.#hangCurtain = hangCurtain;
    displays.on("removed", ({ id }) => this.clear(id));
    displays.on("changed", ({ display, metrics }) => {
      // What was there has moved with its display, and only the whole display is certain to cover it.
      if (metrics.includes("bounds") && this.#isDark(display.id)) {
        this.clear(display.id);
        this.darken(display.bounds, display.id);
      }
    });
  }

  /** Nothing happens when the area is not on that display, or the display is gone. */
  darken(bounds: Rectangle, displayId: number): void {
    const display = displayAt(this.#displays.list(), bounds);
    if (display?.id !== displayId) return;
    const earlier = this.#places.filter(({ displayId }) => displayId === display.id);
    const curtain = this.#hangCurtain(bounds, () => this.#pressed(display.id));
    this.#places = [...this.#places, { displayId: display.id, bounds, curtain }];
    for (const place of earlier) if (isSame(place.bounds, bounds)) this.#drop(place);
  }

  clearAt(bounds: Rectangle): void {
    const display = displayAt(this.#displays.list(), bounds);
    if (display) this.clear(display.id);
  }

  clear(displayId: number): void {
    for (const place of this.#places) if (place.displayId === displayId) this.#drop(place);
  }

  /** A window that the desktop brings forward must not come before the black. */
  raise(): void {
    for (const { curtain } of this.#places) curtain.raise();
  }

  /** With one display only, the black may hide the console: a click clears the way to it. */
  #pressed(displayId: number): void {
    if (this.#displays.list().length === 1) this.clear(displayId);
  }

  #isDark(displayId: number): boolean {
    return this.#places.some((place) => place.displayId === displayId);
  }

  #drop(place: DarkenedPlace): void {
    place.curtain.drop();
    this.#places = this.#places.filter((other) => other !== place);
  }
}

/** The display that holds the middle of the area. */
export function displayAt(displays: readonly Display[], area: Rectangle): Display | null {
  const [x, y] = [area.x + area.width / 2, area.y + area.height / 2];
  const holdsMiddle = ({ bounds }: Display) =>
    x >= bounds.x && x < bounds.x + bounds.width && y >= bounds.y && y < bounds.y + bounds.height;
  return displays.find(holdsMiddle) ?? null;
}

function isSame(a: Rectangle, b: Rectangle): boolean {
  return a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
}
