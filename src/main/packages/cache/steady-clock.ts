import { MAX_CLOCK_SKEW_MS } from "../verification/package-admission";

/**
 * Creates a clock that returns the system's time, in ms since 1970. If the date is set ahead while the program runs, it
 * only follows by the tolerated difference. The cache stores the latest time and refuses every show at an earlier one, so
 * a wrong date would lock the operator out once it is corrected.
 */
export function createSteadyClock(): () => number {
  const startedAt = Date.now() - performance.now();
  return () => Math.min(Date.now(), startedAt + performance.now() + MAX_CLOCK_SKEW_MS);
}
