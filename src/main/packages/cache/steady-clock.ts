import { MAX_CLOCK_SKEW_MS } from "../verification/package-admission";

/**
 * Returns the system's clock, in ms since 1970, without the days that it may be set ahead by mistake while the program
 * runs. The cache remembers the latest time it has seen, and would refuse every show once the date is right again.
 */
export function createSteadyClock(): () => number {
  const startedAt = Date.now() - performance.now();
  return () => Math.min(Date.now(), startedAt + performance.now() + MAX_CLOCK_SKEW_MS);
}
