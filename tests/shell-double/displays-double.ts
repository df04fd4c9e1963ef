import type { Display, DisplayEvents, DisplayMetric, Displays } from "../../src/shell/contract";
import { TypedEmitter } from "../../src/shell/typed-emitter";

/** A display of 1920 by 1080 pixels, to the right of the one with the previous number. */
export function displayDouble(id: number, changes: Partial<Display> = {}): Display {
  const bounds = { x: (id - 1) * 1920, y: 0, width: 1920, height: 1080 };
  const resolution = { width: 1920, height: 1080 };
  return {
    id,
    label: `Screen ${id}`,
    isInternal: id === 1,
    bounds,
    resolution,
    workArea: bounds,
    ...changes,
  };
}

/** Displays 1 to 3 at first. The first one in the list is the primary display. */
export class DisplaysDouble extends TypedEmitter<DisplayEvents> implements Displays {
  displays: readonly Display[] = [displayDouble(1), displayDouble(2), displayDouble(3)];
  /** Kept after the last display was unplugged. */
  #primary = displayDouble(1);

  list(): readonly Display[] {
    return this.displays;
  }

  primary(): Display {
    this.#primary = this.displays[0] ?? this.#primary;
    return this.#primary;
  }

  plugIn(display: Display): void {
    this.displays = [...this.displays, display];
    this.emit("added", display);
  }

  unplug(id: number): void {
    const display = this.#find(id);
    this.displays = this.displays.filter((other) => other !== display);
    this.emit("removed", display);
  }

  change(id: number, changes: Partial<Display>, metrics: readonly DisplayMetric[] = ["bounds"]): void {
    const earlier = this.#find(id);
    const display = { ...earlier, ...changes };
    this.displays = this.displays.map((other) => (other === earlier ? display : other));
    this.emit("changed", { display, metrics });
  }

  #find(id: number): Display {
    const display = this.displays.find((candidate) => candidate.id === id);
    if (!display) throw new Error(`There is no display ${id}.`);
    return display;
  }
}
