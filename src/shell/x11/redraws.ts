/** The page, the window manager and its compositor need some time to handle a change, especially on a busy computer. */
export const REDRAW_AFTER_MS = [60, 300, 1_000, 3_000] as const;

/** Redraws a window several times after a change, because compositors may miss it and keep showing the old picture. */
export class Redraws {
  readonly #delaysMs: readonly number[];
  readonly #redraw: () => void;
  #timers: readonly NodeJS.Timeout[] = [];

  constructor(delaysMs: readonly number[], redraw: () => void) {
    this.#delaysMs = delaysMs;
    this.#redraw = redraw;
  }

  /** Starts again if the last redraws are still to come. */
  start(): void {
    for (const timer of this.#timers) clearTimeout(timer);
    this.#timers = this.#delaysMs.map((delayMs) => setTimeout(this.#redraw, delayMs).unref());
  }
}
