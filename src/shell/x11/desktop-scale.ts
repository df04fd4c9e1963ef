import type { Rectangle } from "../contract";
import { TypedEmitter } from "../typed-emitter";

/**
 * Pixels per unit of the desktop's coordinates, which is the same for all displays. The user can change it while the
 * program runs, and KDE changes it when a display with a larger scale is plugged in.
 */
export class DesktopScale extends TypedEmitter<{ readonly changed: undefined }> {
  #factor: number;

  /** `resources` are the settings that desktop toolkits read. */
  constructor(resources: string) {
    super();
    this.#factor = factorIn(resources);
  }

  get factor(): number {
    return this.#factor;
  }

  update(resources: string): void {
    const factor = factorIn(resources);
    if (factor === this.#factor) return;
    this.#factor = factor;
    this.emit("changed", undefined);
  }

  toPixels(area: Rectangle): Rectangle {
    return multiplied(area, this.#factor);
  }

  fromPixels(area: Rectangle): Rectangle {
    return multiplied(area, 1 / this.#factor);
  }
}

function factorIn(resources: string): number {
  const dotsPerInch = Number(/^Xft\.dpi:\s*([\d.]+)/m.exec(resources)?.[1] ?? 96);
  const factor = Number(process.env.GDK_SCALE) || Math.round((dotsPerInch / 96) * 100) / 100;
  return Number.isFinite(factor) ? Math.min(Math.max(factor, 1), 4) : 1;
}

function multiplied({ x, y, width, height }: Rectangle, factor: number): Rectangle {
  return {
    x: Math.round(x * factor),
    y: Math.round(y * factor),
    width: Math.round(width * factor),
    height: Math.round(height * factor),
  };
}
