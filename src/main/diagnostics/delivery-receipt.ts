import * as z from "zod";

const MAX_DELIVERED = 5000;
const MAX_FAILURES = 10;
const FIRST_PAUSE_MS = 60_000;
const LONGEST_PAUSE_MS = 15 * 60_000;
/** Neither the service nor a clock that was set back can put an upload off for longer. */
const LONGEST_DEFERRAL_MS = 24 * 60 * 60_000;

const ReceiptSchema = z.strictObject({
  /** The reports that the service has taken and that are still in the log. */
  delivered: z.array(z.string().regex(/^[0-9a-f]{32}$/)).max(MAX_DELIVERED),
  /** In ms since 1970: no upload before. */
  retryAt: z.int().min(0),
  /** Since the last upload that the service took. */
  failures: z.int().min(0).max(MAX_FAILURES),
  /** The service itself asked for the delay. */
  serverDeferred: z.boolean(),
});

/** What is remembered of the uploads from run to run. */
export type DeliveryReceipt = Readonly<z.infer<typeof ReceiptSchema>>;

const emptyReceipt: DeliveryReceipt = { delivered: [], retryAt: 0, failures: 0, serverDeferred: false };

/** Without a valid receipt everything is sent again: the service knows the reports by their ids. */
export function readReceipt(stored: unknown): DeliveryReceipt {
  return ReceiptSchema.safeParse(stored).data ?? emptyReceipt;
}

/** The same receipt, unless it would put the next upload off for too long. */
export function withinLongestDeferral(receipt: DeliveryReceipt, now: number): DeliveryReceipt {
  const latest = now + LONGEST_DEFERRAL_MS;
  return receipt.retryAt > latest ? { ...receipt, retryAt: latest } : receipt;
}

export function receiptAfterSuccess(delivered: readonly string[]): DeliveryReceipt {
  return { ...emptyReceipt, delivered: delivered.slice(-MAX_DELIVERED) };
}

/** `chance` is from 0 to below 1: it keeps stations that failed together from coming back together. */
export function receiptAfterFailure(
  { delivered, failures: before }: DeliveryReceipt,
  { now, retryAfter, chance }: { readonly now: number; readonly retryAfter: string; readonly chance: number },
): DeliveryReceipt {
  const failures = Math.min(before + 1, MAX_FAILURES);
  const ownDelayMs = Math.min(LONGEST_PAUSE_MS, FIRST_PAUSE_MS * 2 ** (failures - 1) * (1 + chance * 0.2));
  const askedDelayMs = delayAskedFor(retryAfter, now);
  return {
    delivered,
    retryAt: Math.ceil(now + Math.max(ownDelayMs, askedDelayMs)),
    failures,
    serverDeferred: askedDelayMs > 0,
  };
}

/** The header names a number of seconds or a date. */
function delayAskedFor(retryAfter: string, now: number): number {
  const isInSeconds = /^\d{1,8}$/.test(retryAfter);
  const delayMs = isInSeconds ? Number(retryAfter) * 1000 : Date.parse(retryAfter) - now;
  return Number.isFinite(delayMs) ? Math.min(Math.max(delayMs, 0), LONGEST_DEFERRAL_MS) : 0;
}
