import { type DeliveryReceipt, MAX_FAILURES } from "./delivery-receipt";

const FIRST_BACKOFF_MS = 60_000;
const MAX_BACKOFF_MS = 15 * 60_000;
/** The longest delay, whatever the service requests or the file contains. */
export const MAX_DEFERRAL_MS = 24 * 60 * 60_000;

interface Answer {
  /** The "Retry-After" header: seconds or a date. */
  readonly retryAfter: string | null;
  /** ms since 1970 */
  readonly now: number;
  readonly random: () => number;
}

/** Calculates the next attempt after a refusal or a missing reply. */
export function receiptOfRefusal(
  receipt: DeliveryReceipt,
  { retryAfter, now, random }: Answer,
): DeliveryReceipt {
  const failures = Math.min(receipt.failures + 1, MAX_FAILURES);
  // The random part prevents all theatres from retrying at the same time.
  const backoffMs = Math.min(FIRST_BACKOFF_MS * 2 ** (failures - 1) * (1 + random() * 0.2), MAX_BACKOFF_MS);
  const askedMs = serverDelayMs(retryAfter?.trim() ?? "", now);
  return {
    ...receipt,
    failures,
    retryAt: Math.ceil(now + Math.max(askedMs, backoffMs)),
    serverDeferred: askedMs > 0,
  };
}

function serverDelayMs(retryAfter: string, now: number): number {
  const delay = /^\d{1,8}$/.test(retryAfter) ? Number(retryAfter) * 1000 : Date.parse(retryAfter) - now;
  return Number.isFinite(delay) ? Math.min(Math.max(delay, 0), MAX_DEFERRAL_MS) : 0;
}
