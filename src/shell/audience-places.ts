import type { Display, Displays, Rectangle } from "./contract";
import { isSameArea } from "./same-area";

/** A black area that outlives every page. */
export interface Curtain {
  cover(bounds: Rectangle): void;
  /** In front of every window. */
  raise(): void;
  /** Directly behind this window of the desktop. Rejects when the window has just got another frame. */
  putBehind(frame: number): Promise<void>;
  drop(): void;
}

interface Place {
  readonly curtain: Curtain;
  bounds: Rectangle;
  /** The window is lost, and black stands in for it. */
  isDark: boolean;
}

/**
 * Where the audience looks. Behind each window hangs a black curtain: when the window vanishes, nothing else
 * comes to light, and a moment later the curtain is in front of everything.
 */
export class AudiencePlaces {
  readonly #displays: Displays;
  readonly #hangCurtain: (onPressed: () => void) => Curtain;
  readonly #places = new Map<number, Place>();
  /** Unplugged while the audience was looking. If they come back, then black. */
  readonly #unplugged = new Set<number>();

  constructor(displays: Displays, hangCurtain: (onPressed: () => void) => Curtain) {
    this.#displays = displays;
    this.#hangCurtain = hangCurtain;
    displays.on("removed", ({ id }) => {
      if (this.#places.has(id)) this.#unplugged.add(id);
      this.clear(id);
    });
    displays.on("added", ({ id, bounds }) => {
      if (this.#unplugged.delete(id) && !this.#isPrimary(id)) this.darken(id, bounds);
    });
    displays.on("changed", ({ display }) => {
      // Where the lost window was has moved with its display; only the whole display surely covers it.
      if (this.#places.get(display.id)?.isDark) this.darken(display.id, display.bounds);
    });
  }

  /** Black that a killed program has left in front of its audience. */
  takeOver(bounds: Rectangle, takeCurtain: (onPressed: () => void) => Curtain): void {
    const id = displayAt(this.#displays.list(), bounds)?.id;
    const curtain = takeCurtain(() => id !== undefined && this.#pressed(id));
    if (id === undefined || this.#isPrimary(id) || this.#places.has(id)) curtain.drop();
    else this.#places.set(id, { curtain, bounds, isDark: true });
  }

  /** A window has painted here. */
  async back(displayId: number, bounds: Rectangle, frame: number): Promise<void> {
    const place = this.#take(displayId, bounds);
    if (!place) return;
    place.isDark = false;
    await place.curtain.putBehind(frame);
  }

  darken(displayId: number, bounds: Rectangle): void {
    const place = this.#take(displayId, bounds);
    if (!place) return;
    place.isDark = true;
    place.curtain.raise();
  }

  /** A window that the desktop brings forward must not come before the black. */
  raiseDark(): void {
    for (const { curtain, isDark } of this.#places.values()) if (isDark) curtain.raise();
  }

  /** The operator has the display back. */
  release(displayId: number): void {
    this.#unplugged.delete(displayId);
    if (this.#places.get(displayId)?.isDark) this.clear(displayId);
  }

  clear(displayId: number): void {
    this.#places.get(displayId)?.curtain.drop();
    this.#places.delete(displayId);
  }

  clearAll(): void {
    for (const displayId of [...this.#places.keys()]) this.clear(displayId);
  }

  /** Null when the area is not on that display: windows of an unplugged display jump to another one. */
  #take(displayId: number, bounds: Rectangle): Place | null {
    if (displayAt(this.#displays.list(), bounds)?.id !== displayId) return null;
    const known = this.#places.get(displayId);
    const place = known ?? {
      curtain: this.#hangCurtain(() => this.#pressed(displayId)),
      bounds,
      isDark: false,
    };
    if (!known || !isSameArea(known.bounds, bounds)) place.curtain.cover(bounds);
    place.bounds = bounds;
    this.#places.set(displayId, place);
    return place;
  }

  /** On the primary display the black may hide the console: a click clears the way to it. */
  #pressed(displayId: number): void {
    if (this.#isPrimary(displayId)) this.release(displayId);
  }

  #isPrimary(displayId: number): boolean {
    return displayId === this.#displays.primary().id;
  }
}

/** The display that holds the middle of the area. */
export function displayAt(displays: readonly Display[], area: Rectangle): Display | null {
  const [x, y] = [area.x + area.width / 2, area.y + area.height / 2];
  const holdsMiddle = ({ bounds }: Display) =>
    x >= bounds.x && x < bounds.x + bounds.width && y >= bounds.y && y < bounds.y + bounds.height;
  return displays.find(holdsMiddle) ?? null;
}
