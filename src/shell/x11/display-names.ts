import { isSameArea } from "../areas";
import type { Rectangle } from "../contract";
import type { WaylandOutput } from "../wayland-outputs";

export interface DisplayName {
  readonly name: string;
  readonly description: string;
}

const SEARCH_MS = 5_000;
const PAUSE_MS = 100;

/**
 * Under what name a display is known. Outputs of an X server with hardware have lasting names. That of a Wayland
 * desktop numbers its displays as they come, so the desktop is asked which one stands there.
 *
 * What a number once meant, it means until the end: a display that changed its name would look like one that was
 * unplugged, and take the caption with it.
 */
export class DisplayNames {
  readonly #readOutputs: () => Promise<readonly WaylandOutput[]>;
  readonly #known = new Map<string, Promise<DisplayName>>();

  constructor(readOutputs: () => Promise<readonly WaylandOutput[]>) {
    this.#readOutputs = readOutputs;
  }

  /** The area and the width of the whole desktop are in the X server's pixels. */
  of(output: string, area: Rectangle, desktopWidth: number): Promise<DisplayName> {
    if (!output.startsWith("XWAYLAND")) return Promise.resolve({ name: output, description: "" });
    const known = this.#known.get(output) ?? this.#lookUp(output, area, desktopWidth);
    this.#known.set(output, known);
    return known;
  }

  async #lookUp(output: string, area: Rectangle, desktopWidth: number): Promise<DisplayName> {
    for (const startedAt = performance.now(); performance.now() - startedAt < SEARCH_MS; ) {
      const outputs = await this.#readOutputs();
      const found = outputs.find(({ bounds }) => isSameArea(stretched(bounds, outputs, desktopWidth), area));
      if (found?.name) return found;
      // The two may learn of a new display one after the other.
      await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    }
    return { name: output, description: "" };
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
