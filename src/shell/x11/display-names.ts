import { isSameArea } from "../areas";
import type { Rectangle } from "../contract";
import type { WaylandOutput } from "../wayland-outputs";

export interface DisplayName {
  readonly name: string;
  readonly description: string;
}

const SEARCH_MS = 5_000;

/** An active output of the X server, in the server's pixels. */
export interface OutputPlace {
  readonly output: string;
  readonly area: Rectangle;
}

/**
 * Finds lasting names for displays. An X server with its own hardware provides them. The one of a Wayland desktop
 * numbers the displays in the order in which they appear, so the name is looked up by position in the desktop's own
 * list.
 *
 * A name never changes once it is known: a display with a new name would look like an unplugged one, and its caption
 * would disappear.
 */
export class DisplayNames {
  readonly #readOutputs: () => Promise<readonly WaylandOutput[]>;
  readonly #known = new Map<string, DisplayName>();
  readonly #searchedSince = new Map<string, number>();

  constructor(readOutputs: () => Promise<readonly WaylandOutput[]>) {
    this.#readOutputs = readOutputs;
  }

  /**
   * Returns the names of all active outputs, by output. If one is missing, call this again with updated places,
   * because the desktop and its X server report a change at different times. `desktopWidth` is in pixels.
   */
  async of(places: readonly OutputPlace[], desktopWidth: number): Promise<ReadonlyMap<string, DisplayName>> {
    const isNumbered = ({ output }: OutputPlace) => output.startsWith("XWAYLAND");
    const unknown = places.filter((place) => isNumbered(place) && !this.#known.has(place.output));
    if (unknown.length > 0) this.#search(unknown, places, await this.#readOutputs(), desktopWidth);
    const names = new Map<string, DisplayName>();
    for (const place of places) {
      const { output } = place;
      const name = isNumbered(place) ? this.#known.get(output) : { name: output, description: "" };
      if (name) names.set(output, name);
    }
    return names;
  }

  #search(
    unknown: readonly OutputPlace[],
    places: readonly OutputPlace[],
    outputs: readonly WaylandOutput[],
    desktopWidth: number,
  ): void {
    for (const { output, area } of unknown) {
      // Mirrored displays have the same place but different names.
      const taken = places.map((place) => this.#known.get(place.output)?.name);
      const found = outputs.find(
        ({ name, bounds }) =>
          name !== "" && !taken.includes(name) && isSameArea(stretched(bounds, outputs, desktopWidth), area),
      );
      const searchedSince = this.#searchedSince.get(output) ?? performance.now();
      this.#searchedSince.set(output, searchedSince);
      if (found) this.#known.set(output, found);
      else if (performance.now() - searchedSince > SEARCH_MS) {
        this.#known.set(output, { name: output, description: "" });
      }
    }
  }
}

/** Converts the units of the Wayland desktop to pixels of its X server. The factor is the same for all displays. */
function stretched(
  { x, y, width, height }: Rectangle,
  outputs: readonly WaylandOutput[],
  desktopWidth: number,
): Rectangle {
  const factor = desktopWidth / Math.max(...outputs.map(({ bounds }) => bounds.x + bounds.width));
  const [left, top, wide, high] = [x, y, width, height].map((value) => Math.round(value * factor));
  return { x: left ?? 0, y: top ?? 0, width: wide ?? 0, height: high ?? 0 };
}
