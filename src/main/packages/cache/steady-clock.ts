import { uptime } from "node:os";
import { MAX_CLOCK_SKEW_MS } from "../verification/package-admission";

/** Time since the computer was started, in ms. Nobody can set this clock, and it doesn't stop during sleep. */
export function uptimeMs(): number {
  return uptime() * 1000;
}

/**
 * How far a date that is set ahead is believed. The other half of the tolerance is needed once the date is corrected:
 * clocks are never exact.
 */
export const MAX_LEAD_MS = MAX_CLOCK_SKEW_MS / 2;

/**
 * Creates a clock that returns the system's time, in ms since 1970. If the date is set ahead while the program runs, it
 * only follows by `MAX_LEAD_MS`. The cache stores the latest time and refuses every show at an earlier one, so a wrong
 * date would lock the operator out once it is corrected.
 */
export function createSteadyClock(): () => number {
  const startedAt = Date.now() - uptimeMs();
  return () => Math.min(Date.now(), startedAt + uptimeMs() + MAX_LEAD_MS);
}
