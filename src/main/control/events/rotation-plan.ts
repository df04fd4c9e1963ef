const MINUTE_MS = 60_000;

/** The service ends a stream after an hour, if it does not say otherwise. */
export const STREAM_LIFETIME_MS = 60 * MINUTE_MS;
const MIN_STREAM_LIFETIME_MS = 10 * MINUTE_MS;
/** How long before its planned end a stream is replaced. */
const ROTATE_MARGIN_MS = 5 * MINUTE_MS;
/** The time in which a new stream must prove itself. */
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
  /** What the next retry counts on from. */
  readonly attempts: number;
}

/** After a few tries in vain it waits longer, unless the running stream would end meanwhile. */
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
