import { Sha256Schema, UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import { CloudVersionSchema } from "../../../common/contract/field-rules";

/** Tenant id and job id. */
export const ScopeSchema = z.string().regex(/^[0-9a-f-]{36}:[0-9a-f-]{36}$/);

const AttemptSchema = z.strictObject({
  scope: ScopeSchema,
  /** Deployment generation of the show. */
  generation: CloudVersionSchema,
  /** Id of the correction. */
  id: UuidSchema,
  /** Id of this attempt to apply it. */
  nonce: UuidSchema,
  /** Content revision that is corrected. Equal to `revision` as soon as the corrected script was on the stage. */
  sourceRevision: CloudVersionSchema,
  /** Content revision that is staged in every region. */
  revision: CloudVersionSchema.optional(),
  packageRevision: Sha256Schema.optional(),
});

/** Saved before a correction changes anything. Earlier programs saved version 1. */
export const NativeSubtitleReceiptSchema = z.discriminatedUnion("version", [
  AttemptSchema.extend({ version: z.literal(1) }),
  AttemptSchema.extend({
    version: z.literal(2),
    phase: z.enum(["pending", "activated"]),
    /** The lease with which the operator approved the correction. */
    owner: z.strictObject({ generation: CloudVersionSchema, leaseId: UuidSchema }).nullable(),
    cancelRequired: z.boolean().default(false),
  }),
]);

/** An attempt to bring a correction to the stage and to all phones. */
export type SubtitleAttempt = Readonly<
  Extract<z.output<typeof NativeSubtitleReceiptSchema>, { readonly version: 2 }>
>;

export const SUBTITLE_RECEIPT_FILE = "subtitle-update-receipt-v1.json";
export const MAX_SUBTITLE_RECEIPT_BYTES = 16_384;
