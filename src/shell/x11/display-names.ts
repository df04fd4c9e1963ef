import { isSameArea } from "../areas";
import type { Rectangle } from "../contract";
import type { WaylandOutput } from "../wayland-outputs";

export interface DisplayName {
  readonly name: string;
  readonly description: string;
}

const SEARCH_MS = 5_000;

/** An output of the X server that is in use, in the server's pixels. */
export interface OutputPlace {
  readonly output: string;
  readonly area: Rectangle;
}

/**
 * The lasting names of displays. Outputs of an X server with hardware have them already. That of a Wayland desktop
 * numbers its displays as they come, so the desktop is asked which display is at that place.
 *
 * Once a number has a name, it keeps it: a display that changed its name would look like one that was unplugged, and
 * take the caption with it.
 */
export class DisplayNames {
  readonly #readOutputs: () => Promise<readonly WaylandOutput[]>;
  readonly #known = new Map<string, DisplayName>();
  readonly #searchedSince = new Map<string, number>();

  constructor(readOutputs: () => Promise<readonly WaylandOutput[]>) {
    this.#readOutputs = readOutputs;
  }

  /**
   * The names of all outputs in use, by output. One without a name must be asked for again, with fresh places: the
   * desktop and its X server learn of a change one after the other. The width is that of the whole desktop.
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
      // Mirrored displays are at the same place, and each has its own name.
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

/** Between the units of the Wayland desktop and the pixels of its X server lies one factor for all displays. */
function stretched(
  { x, y, width, height }: Rectangle,
  outputs: readonly WaylandOutput[],
  desktopWidth: number,
): Rectangle {
  const factor = desktopWidth / Math.max(...outputs.map(({ bounds }) => bounds.x + bounds.width));
  const [left, top, wide, high] = [x, y, width, height].map((value) => Math.round(value * factor));
  return { x: left ?? 0, y: top ?? 0, width: wide ?? 0, height: high ?? 0 };
}
