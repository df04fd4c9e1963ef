import * as z from "zod";

/** More than both files of the log can hold. */
const MAX_DELIVERED = 5000;
export const MAX_FAILURES = 10;

export const ReceiptSchema = z.strictObject({
  /** The ids of the reports that the service has taken and that are still in the log. */
  delivered: z.array(z.string().regex(/^[a-f0-9]{32}$/)).max(MAX_DELIVERED),
  /** ms since 1970; 0 when nothing has to wait. */
  retryAt: z.int().min(0),
  /** Since the last upload that was taken. */
  failures: z.int().min(0).max(MAX_FAILURES),
  /** The service itself has asked for the delay. */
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
