import {
  QlabActionDiagnosticCodeSchema,
  QlabDiscoveryDiagnosticCodeSchema,
} from "@lanternquill/projection-core/support/support-codes";
import { IdentifierSchema, UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import { QlabAuthoringOptionsSchema } from "@lanternquill/runtime-client/qlab/authoring-options";
import { RevisionSchema, StableCueKeySchema } from "@lanternquill/runtime-client/qlab/record-fields";
import * as z from "zod";
import type { DeepReadonly } from "../contract/deep-readonly";

/** The maximum number of cues in one request. */
export const QLAB_SELECTION_LIMIT = 10_000;
/** Number of cues that are written into QLab before they are read back. */
export const QLAB_AUTHORING_BATCH_SIZE = 25;
/** Size limit of the archive on the drag pasteboard. */
export const QLAB_AUTHORING_MAX_ARCHIVE_BYTES = 128 * 1024 * 1024;

/** The maximum number of cues in a QLab workspace. */
export const QLAB_WORKSPACE_CUE_LIMIT = 100_000;

/** Problems in QLab that the operator can solve. Each has its own message on the page. */
export const QLAB_STOP_REASONS = [
  /** A cue runs, or the workspace is in Show mode. */
  "not_editable",
  "stage_missing",
  /** Cues were selected in QLab while captions were being written. */
  "cues_selected",
  /** Another cue has the number of a new caption. */
  "number_taken",
  /** The chosen Stages or positions would show one language over another. */
  "languages_overlap",
] as const;
export type QlabStopReason = (typeof QLAB_STOP_REASONS)[number];
export const QlabStopReasonSchema = z.enum(QLAB_STOP_REASONS);

const NameSchema = z.string().max(256);
const MessageSchema = z.string().max(512).nullable();
const DateTimeSchema = z.iso.datetime();

export const QlabAuthoringTargetSchema = z
  .strictObject({
    workspaceUniqueId: IdentifierSchema,
    cueListUniqueId: IdentifierSchema,
    /** The Group that receives the new cues. Null for the cue list itself. */
    parentCueUniqueId: IdentifierSchema.nullable(),
    anchorCueUniqueId: IdentifierSchema.nullable(),
    placement: z.enum(["before", "after", "end"]),
  })
  .superRefine(({ placement, anchorCueUniqueId }, context) => {
    const isEnd = placement === "end";
    if (isEnd === (anchorCueUniqueId === null)) return;
    context.addIssue({
      code: "custom",
      path: ["anchorCueUniqueId"],
      message: isEnd
        ? "End placement cannot include an anchor cue."
        : "Before/after placement requires an exact anchor cue.",
    });
  });

export const QlabAuthoringPrepareRequestSchema = z.strictObject({
  packageId: UuidSchema,
  expectedSourceRevisionId: RevisionSchema,
  /** The operator has to confirm that this isn't a Demo workspace, because QLab doesn't report it. */
  normalWorkspaceConfirmed: z.literal(true),
  /** Absent or false keeps settings that were changed in QLab. */
  overwriteSettings: z.boolean().optional(),
  selectedStableCueKeys: z
    .array(StableCueKeySchema)
    .min(1)
    .max(QLAB_SELECTION_LIMIT)
    .refine((keys) => new Set(keys).size === keys.length, "Cue selection contains duplicate stable keys."),
  options: QlabAuthoringOptionsSchema,
  target: QlabAuthoringTargetSchema,
});

/** A possible target for new cues, as QLab reports it. */
export const QlabAuthoringTargetSummarySchema = z.strictObject({
  workspaceUniqueId: IdentifierSchema,
  workspaceName: NameSchema,
  cueListUniqueId: IdentifierSchema,
  cueListName: NameSchema,
  parentCueUniqueId: IdentifierSchema.nullable(),
  parentCueName: NameSchema.nullable(),
  /** The selected cue in QLab, if there is only one and it is directly in this cue list. */
  selectedAnchorUniqueId: IdentifierSchema.nullable(),
  selectedAnchorName: NameSchema.nullable(),
  cueCount: z.int().min(0).max(QLAB_WORKSPACE_CUE_LIMIT),
  workspaceRunning: z.boolean().nullable(),
  isEditMode: z.boolean().nullable(),
  isShowMode: z.boolean().nullable(),
  isDemoMode: z.boolean().nullable(),
});

export const QlabAuthoringDiscoverySchema = z.strictObject({
  checkedAt: DateTimeSchema,
  status: z.enum(["available", "qlab_not_running", "automation_denied", "failed"]),
  targets: z.array(QlabAuthoringTargetSummarySchema).max(200),
  message: MessageSchema,
  diagnosticCode: QlabDiscoveryDiagnosticCodeSchema.optional(),
});

/** What a plan would do with one of the selected captions. */
export const QlabAuthoringChangeSchema = z.strictObject({
  stableCueKey: StableCueKeySchema,
  action: z.enum(["create", "update", "conflict"]),
  reason: MessageSchema,
  changedFields: z.array(z.string().max(128)).max(32),
});

const SelectionCountSchema = z.int().min(0).max(QLAB_SELECTION_LIMIT);

export const QlabAuthoringCountsSchema = z.strictObject({
  selected: SelectionCountSchema,
  create: SelectionCountSchema,
  update: SelectionCountSchema,
  conflict: SelectionCountSchema,
  /** Written and confirmed by reading back. */
  completed: SelectionCountSchema,
  failed: SelectionCountSchema,
  skipped: SelectionCountSchema,
});

const ChangesSchema = z.array(QlabAuthoringChangeSchema).max(QLAB_SELECTION_LIMIT);

export const QlabAuthoringPreviewSchema = z.strictObject({
  planId: UuidSchema,
  packageId: UuidSchema,
  showId: IdentifierSchema,
  jobId: UuidSchema,
  sourceRevisionId: RevisionSchema,
  target: QlabAuthoringTargetSummarySchema,
  expiresAt: DateTimeSchema,
  status: z.enum(["ready", "blocked"]),
  message: MessageSchema.optional(),
  changes: ChangesSchema,
  counts: QlabAuthoringCountsSchema,
});

export const QlabAuthoringResultSchema = z.strictObject({
  planId: UuidSchema,
  /** "partial" means that cues in QLab may have changed without being confirmed. */
  status: z.enum(["running", "completed", "partial", "cancelled", "blocked", "failed"]),
  counts: QlabAuthoringCountsSchema,
  changes: ChangesSchema,
  message: MessageSchema,
});

export const QlabUpdatePlacedRequestSchema = z.strictObject({
  workspaceUniqueId: IdentifierSchema,
  options: QlabAuthoringOptionsSchema,
  /** Null updates every caption of the show that is in QLab. */
  keys: z.array(z.string().min(1).max(512)).max(QLAB_SELECTION_LIMIT).nullable(),
  normalWorkspaceConfirmed: z.boolean(),
  overwriteSettings: z.boolean().optional(),
});

export const QlabUpdatePlacedResultSchema = z.strictObject({
  ok: z.boolean(),
  code: z.string().max(64),
  diagnosticCode: QlabActionDiagnosticCodeSchema.optional(),
  reason: QlabStopReasonSchema.optional(),
  updated: z.int().min(0),
  message: z.string().max(1024).nullable(),
});

export const QlabPlacementStatusSchema = z.strictObject({
  workspaceUniqueId: IdentifierSchema,
  checkedAt: DateTimeSchema,
  /** Whether the workspace can be changed: it is in Edit mode and no cue is running. */
  editable: z.boolean(),
  /** Number of cues in QLab whose captions were removed from the show and aren't marked yet. */
  removedCount: z.int().min(0).max(QLAB_WORKSPACE_CUE_LIMIT).optional(),
  rows: z
    .array(
      z.strictObject({
        stableCueKey: z.string().min(1).max(512),
        state: z.enum(["missing", "current", "outdated", "duplicate"]),
      }),
    )
    .max(QLAB_WORKSPACE_CUE_LIMIT),
});

export type QlabAuthoringTarget = DeepReadonly<z.infer<typeof QlabAuthoringTargetSchema>>;
export type QlabAuthoringPrepareRequest = DeepReadonly<z.infer<typeof QlabAuthoringPrepareRequestSchema>>;
export type QlabAuthoringTargetSummary = DeepReadonly<z.infer<typeof QlabAuthoringTargetSummarySchema>>;
export type QlabAuthoringDiscovery = DeepReadonly<z.infer<typeof QlabAuthoringDiscoverySchema>>;
export type QlabAuthoringChange = DeepReadonly<z.infer<typeof QlabAuthoringChangeSchema>>;
export type QlabAuthoringCounts = DeepReadonly<z.infer<typeof QlabAuthoringCountsSchema>>;
export type QlabAuthoringPreview = DeepReadonly<z.infer<typeof QlabAuthoringPreviewSchema>>;
export type QlabUpdatePlacedRequest = DeepReadonly<z.infer<typeof QlabUpdatePlacedRequestSchema>>;
export type QlabUpdatePlacedResult = DeepReadonly<z.infer<typeof QlabUpdatePlacedResultSchema>>;
export type QlabPlacementStatus = DeepReadonly<z.infer<typeof QlabPlacementStatusSchema>>;
