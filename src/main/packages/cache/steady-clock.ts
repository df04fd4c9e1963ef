import { uptime } from "node:os";
import { MAX_CLOCK_SKEW_MS } from "../verification/package-admission";

/** Time since the computer was started, in ms. Nobody can set this clock, and it doesn't stop during sleep. */
export function uptimeMs(): number {
  return uptime() * 1000;
}

/**
 * Creates a clock that returns the system's time, in ms since 1970. If the date is set ahead while the program runs, it
 * only follows by the tolerated difference. The cache stores the latest time and refuses every show at an earlier one, so
 * a wrong date would lock the operator out once it is corrected.
 */
export function createSteadyClock(): () => number {
  const startedAt = Date.now() - uptimeMs();
  return () => Math.min(Date.now(), startedAt + uptimeMs() + MAX_CLOCK_SKEW_MS);
}
