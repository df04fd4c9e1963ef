import { IdentifierSchema, UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import { QlabProjectionPackManifestSchema } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { RevisionSchema, StableCueKeySchema } from "@lanternquill/runtime-client/qlab/record-fields";
import * as z from "zod";
import type { DeepReadonly } from "../../../../common/contract/deep-readonly";
import {
  QLAB_AUTHORING_BATCH_SIZE,
  QLAB_WORKSPACE_CUE_LIMIT,
  QlabAuthoringTargetSchema,
} from "../../../../common/qlab/authoring-records";

// The operation that the importer carries out, and the receipt that it returns.

const NotesSchema = z.string().max(16_384);
const MarkerSchema = z.string().min(1).max(512);

/** A Group that was dragged into QLab, as it was read before the importer completes it. */
const NativeBindingSchema = z.strictObject({
  groupUniqueId: IdentifierSchema,
  parentNotes: NotesSchema,
  marker: MarkerSchema,
  children: z
    .array(z.strictObject({ uniqueId: IdentifierSchema, notes: NotesSchema }))
    .min(1)
    .max(16),
  scriptUniqueId: IdentifierSchema.nullable(),
  scriptNotes: NotesSchema.nullable(),
  scriptSource: NotesSchema.nullable(),
});

export const QlabAuthoringSelectionOperationSchema = z
  .strictObject({
    kind: z.literal("lanternquill.qlab-authoring-operation"),
    schemaVersion: z.literal(1),
    /** "native_finalize" completes Groups that were dragged into QLab, without moving them. */
    mode: z.enum(["selection", "native_finalize"]),
    /** Only updates the text of existing cues, and keeps the look that they have in QLab. */
    preserveExistingSettings: z.boolean().optional(),
    nativeBindings: z.array(NativeBindingSchema).min(1).max(QLAB_AUTHORING_BATCH_SIZE).optional(),
    /** Marks the cues of captions that were removed from the show. */
    reconcileRemoved: z
      .strictObject({
        retainedStableCueKeys: z.array(StableCueKeySchema).max(QLAB_WORKSPACE_CUE_LIMIT),
        removedCueIds: z.array(IdentifierSchema).min(1).max(QLAB_WORKSPACE_CUE_LIMIT),
      })
      .optional(),
    /** Cues of lines that have no text any more. Their captions are emptied. */
    emptiedCueIds: z.array(IdentifierSchema).min(1).max(QLAB_WORKSPACE_CUE_LIMIT).optional(),
    /** Copies of captions' cues that the designer uses for something else. They become ordinary cues. */
    reusedCueIds: z.array(IdentifierSchema).max(QLAB_WORKSPACE_CUE_LIMIT).optional(),
    source: z.strictObject({
      packageId: UuidSchema,
      projectId: UuidSchema,
      showId: IdentifierSchema,
      jobId: UuidSchema,
      sourceRevisionId: RevisionSchema,
      sourcePayloadChecksum: RevisionSchema,
    }),
    target: QlabAuthoringTargetSchema,
    manifest: QlabProjectionPackManifestSchema.refine(({ rows }) => rows.length <= QLAB_AUTHORING_BATCH_SIZE),
  })
  .refine(
    ({ mode, nativeBindings, reconcileRemoved, manifest }) =>
      mode === "selection"
        ? nativeBindings === undefined
        : nativeBindings?.length === manifest.rows.length && reconcileRemoved === undefined,
    "Native finalization requires one receipt binding per row and no reconciliation.",
  );

export const QlabAuthoringImporterRowReceiptSchema = z.strictObject({
  stableCueKey: StableCueKeySchema,
  action: z.enum(["create", "update"]),
  uniqueId: IdentifierSchema,
});

/** One row for each row of the operation, in the same order. */
export const QlabAuthoringImporterReceiptSchema = z.strictObject({
  schemaVersion: z.literal(1),
  rows: z.array(QlabAuthoringImporterRowReceiptSchema).max(QLAB_AUTHORING_BATCH_SIZE),
});

/** One Group of a drag, as the program created it. */
export const QlabAuthoringNativeTransferSchema = z.strictObject({
  transferId: UuidSchema,
  stableCueKey: StableCueKeySchema,
  groupCueUniqueId: IdentifierSchema,
  marker: MarkerSchema,
});

export type QlabAuthoringSelectionOperation = Readonly<z.infer<typeof QlabAuthoringSelectionOperationSchema>>;
export type QlabAuthoringImporterReceipt = DeepReadonly<z.infer<typeof QlabAuthoringImporterReceiptSchema>>;
export type QlabAuthoringImporterRowReceipt = QlabAuthoringImporterReceipt["rows"][number];
export type QlabAuthoringNativeTransfer = DeepReadonly<z.infer<typeof QlabAuthoringNativeTransferSchema>>;
