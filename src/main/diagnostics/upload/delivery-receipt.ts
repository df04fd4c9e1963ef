import * as z from "zod";

/** More than both log files can contain. */
const MAX_DELIVERED = 5000;
export const MAX_FAILURES = 10;

export const ReceiptSchema = z.strictObject({
  /** Ids of the reports that were already sent and are still in the log. */
  delivered: z.array(z.string().regex(/^[a-f0-9]{32}$/)).max(MAX_DELIVERED),
  /** Time of the next attempt in ms since 1970. 0 for immediately. */
  retryAt: z.int().min(0),
  /** Number of failures since the last successful upload. */
  failures: z.int().min(0).max(MAX_FAILURES),
  /** Whether the service has requested the delay. */
  serverDeferred: z.boolean(),
});

export type DeliveryReceipt = Readonly<z.infer<typeof ReceiptSchema>>;

export const emptyReceipt: DeliveryReceipt = {
  delivered: [],
  retryAt: 0,
  failures: 0,
  serverDeferred: false,
};

export function receiptOfDelivery(delivered: readonly string[]): DeliveryReceipt {
  return { ...emptyReceipt, delivered: delivered.slice(-MAX_DELIVERED) };
}
