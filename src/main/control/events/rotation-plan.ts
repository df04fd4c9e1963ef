const MINUTE_MS = 60_000;

/** The service closes a stream after an hour, unless it announces another lifetime. */
export const STREAM_LIFETIME_MS = 60 * MINUTE_MS;
const MIN_STREAM_LIFETIME_MS = 10 * MINUTE_MS;
/** A stream is replaced this long before its expected end. */
const ROTATE_MARGIN_MS = 5 * MINUTE_MS;
/** Time limit for a new stream to report the current state. */
export const CANDIDATE_MS = 30_000;
const RETRY_MS = 30_000;
const BACK_OFF_MS = 5 * MINUTE_MS;
const QUICK_RETRIES = 3;

interface StreamAge {
  readonly ageMs: number;
  readonly lifetimeMs: number;
}

/** Random, so that stations don't all rotate at the same moment. */
export function untilRotationMs({ ageMs, lifetimeMs }: StreamAge, random: () => number): number {
  return Math.max(0, lifetimeMs - ROTATE_MARGIN_MS - Math.floor(random() * 30_000) - ageMs);
}

interface Retry {
  readonly delayMs: number;
  /** Number of failed attempts, for the next call. */
  readonly attempts: number;
}

/** Waits longer after a few failed attempts, unless the running stream would end before. */
export function planRetry({ ageMs, lifetimeMs }: StreamAge, attempts: number, random: () => number): Retry {
  const quickMs = RETRY_MS + Math.floor(random() * 5_000);
  const remainingMs = lifetimeMs - ageMs;
  const wouldMissTheEnd = remainingMs > 0 && BACK_OFF_MS + CANDIDATE_MS + quickMs >= remainingMs;
  if (attempts < QUICK_RETRIES) return { delayMs: quickMs, attempts };
  return { delayMs: wouldMissTheEnd ? quickMs : BACK_OFF_MS, attempts: 0 };
}

/** Applies the lifetime that the service announces. It can only shorten the planned one. */
export function announcedLifetimeMs(announcedMs: unknown, plannedMs: number): number {
  if (!Number.isSafeInteger(announcedMs) || Number(announcedMs) <= 0) return plannedMs;
  return Math.min(plannedMs, Math.max(MIN_STREAM_LIFETIME_MS, Number(announcedMs)));
}

/** Lifetime to expect of the next streams after this one was closed early. The last minute counts as planned. */
export function learnedLifetimeMs({ ageMs, lifetimeMs }: StreamAge, plannedMs: number): number {
  const isEarlyEnd = ageMs >= MIN_STREAM_LIFETIME_MS && ageMs < lifetimeMs - MINUTE_MS;
  return isEarlyEnd ? Math.min(plannedMs, Math.floor(ageMs)) : plannedMs;
}
