import { Sha256Schema, UuidSchema } from "@lanternquill/projection-core/show-package/field-rules";
import * as z from "zod";
import { CloudVersionSchema } from "../../../common/contract/field-rules";

/** Tenant and job. */
export const ScopeSchema = z.string().regex(/^[0-9a-f-]{36}:[0-9a-f-]{36}$/);

const AttemptSchema = z.strictObject({
  scope: ScopeSchema,
  /** Of the show's deployment. */
  generation: CloudVersionSchema,
  /** The correction that is being applied. */
  id: UuidSchema,
  /** Of this attempt to apply it. */
  nonce: UuidSchema,
  sourceRevision: CloudVersionSchema,
  /** Staged in every region. */
  revision: CloudVersionSchema.optional(),
  packageRevision: Sha256Schema.optional(),
});

/** Written down before a correction of the running show's text changes anything. Earlier programs wrote version 1. */
export const NativeSubtitleReceiptSchema = z.discriminatedUnion("version", [
  AttemptSchema.extend({ version: z.literal(1) }),
  AttemptSchema.extend({
    version: z.literal(2),
    phase: z.enum(["pending", "activated"]),
    /** The operator's lease that began it. */
    owner: z.strictObject({ generation: CloudVersionSchema, leaseId: UuidSchema }).nullable(),
    cancelRequired: z.boolean().default(false),
  }),
]);

/** One attempt to bring a correction to the stage and to all phones. */
export type SubtitleAttempt = Readonly<
  Extract<z.output<typeof NativeSubtitleReceiptSchema>, { readonly version: 2 }>
>;

export const SUBTITLE_RECEIPT_FILE = "subtitle-update-receipt-v1.json";
export const MAX_SUBTITLE_RECEIPT_BYTES = 16_384;
