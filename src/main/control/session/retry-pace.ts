const LONGEST_DELAY_MS = 6000;
/** With a longer delay, the lease would expire. */
const LONGEST_RETRY_AFTER_MS = 30_000;
/** After this long without a failure the delays start over. */
const RECOVERED_MS = 10_000;

/** Spaces out repeated attempts, so that stations all over the world don't flood a service that struggles. */
export class RetryPace {
  #failures = 0;
  #lastAttemptAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly random: () => number) {}

  get isStruggling(): boolean {
    return performance.now() < this.#lastAttemptAt + RECOVERED_MS;
  }

  /** Call this when an attempt is made without a delay. */
  startOver(): void {
    this.#failures = 0;
    this.#lastAttemptAt = performance.now();
  }

  /** Doubles with every failure in a row, and is never shorter than the service asks for. */
  nextDelayMs(firstDelayMs: number, retryAfterMs: number | null = null): number {
    if (!this.isStruggling) this.#failures = 0;
    const longestMs = Math.max(firstDelayMs, LONGEST_DELAY_MS);
    const ownDelayMs = Math.min(firstDelayMs * 2 ** this.#failures, longestMs) * (0.75 + this.random() / 2);
    const delayMs = Math.max(ownDelayMs, Math.min(retryAfterMs ?? 0, LONGEST_RETRY_AFTER_MS));
    this.#failures += 1;
    this.#lastAttemptAt = performance.now() + delayMs;
    return delayMs;
  }
}
