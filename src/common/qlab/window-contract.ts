import {
  QlabActionDiagnosticCodeSchema,
  QlabAuthoringActionCodeSchema,
} from "@lanternquill/projection-core/support/support-codes";
import { MAX_CUES, UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
import { QlabAuthoringOptionsSchema } from "@lanternquill/runtime-client/qlab/authoring-options";
import { QlabStageDirectionModeSchema } from "@lanternquill/runtime-client/qlab/record-fields";
import * as z from "zod";
import type { DeepReadonly } from "../contract/deep-readonly";
import { CountSchema, CueIndexSchema } from "../contract/field-rules";
import {
  QLAB_SELECTION_LIMIT,
  QlabAuthoringPreviewSchema,
  QlabAuthoringResultSchema,
  QlabStopReasonSchema,
} from "./authoring-records";

/** More aren't named to the operator. */
export const MAX_COPIED_CUES = 10;

const CuePositionSchema = z.int().min(0).max(MAX_CUES);
const SelectionCountSchema = z.int().min(0).max(QLAB_SELECTION_LIMIT);
const CueKeySchema = z.string().min(1).max(300);

export const QlabDragStateSchema = z.strictObject({
  status: z.enum([
    "idle",
    "preparing",
    "ready",
    "verifying",
    "confirmed",
    "cancelled",
    "unverified",
    "unavailable",
    "failed",
  ]),
  transferId: UuidSchema.nullable(),
  /** Caption Groups in the prepared drag. */
  count: CountSchema,
  code: z.string().max(512).nullable(),
  diagnosticCode: QlabActionDiagnosticCodeSchema.optional(),
});

export const QlabInputReceiverSchema = z.enum([
  "disconnected",
  "connecting",
  "connected",
  "busy",
  "unsupported",
  "unavailable",
]);

export const QlabInputOutcomeSchema = z.enum(["tested", "applied", "rejected"]);

/** The last GO that came from QLab. */
export const QlabInputLastEventSchema = z.strictObject({
  eventId: z.string().max(128).nullable(),
  targetIndex: CountSchema.nullable(),
  lineId: z.string().max(512).nullable(),
  cueNumber: z.string().max(64).nullable(),
  label: z.string().max(128),
  result: QlabInputOutcomeSchema,
  reason: z.string().max(128).nullable(),
  receivedAt: z.iso.datetime({ offset: true }),
});

export const QlabInputSnapshotSchema = z.strictObject({
  receiver: QlabInputReceiverSchema,
  /** "borrowed" when another process runs the bridge. */
  receiverOwner: z.enum(["dodazezev", "borrowed"]).nullable(),
  /** Whether QLab's GOs move the live cue. */
  armed: z.boolean(),
  /** Whether the input is armed automatically as soon as possible. */
  follow: z.boolean(),
  testing: z.boolean(),
  lastInput: QlabInputLastEventSchema.nullable(),
  code: z.string().max(128).nullable(),
});

const AuthoringProgressSchema = z
  .strictObject({
    phase: z.enum(["checking", "writing", "verifying"]).optional(),
    completed: SelectionCountSchema,
    total: SelectionCountSchema,
  })
  .refine(({ completed, total }) => completed <= total, {
    path: ["completed"],
    message: "More cues are completed than there are.",
  });

export const QlabWorkspaceSnapshotSchema = z.strictObject({
  platformSupported: z.boolean(),
  /** Whether captions may be prepared and sent now. */
  preparationAllowed: z.boolean(),
  /** Whether an open workspace has the captions of the open show, so that GOs can move it. */
  confirmedCueSet: z.boolean(),
  /** Numbers or names of captions that are in QLab more than once. Until that is changed, no GO can move the show. */
  copiedCues: z.array(z.string().max(512)).max(MAX_COPIED_CUES),
  qlabEnabled: z.boolean(),
  /** False until the cloud has reported whether QLab may lead the show. */
  qlabEnabledKnown: z.boolean(),
  /** Unlike `qlabEnabled`, stays true after the end of the show or a lost connection. */
  qlabConfigured: z.boolean(),
  drag: QlabDragStateSchema,
  authoringProgress: AuthoringProgressSchema.nullish(),
  input: QlabInputSnapshotSchema,
});

export const QlabInputActionSchema = z.enum(["connect", "test", "arm", "manual", "follow", "disconnect"]);

export const QlabInputResultCodeSchema = z.enum([
  "not_ready",
  "qlab_disabled",
  "cue_set_unconfirmed",
  "show_not_live",
  "doz_not_admitted",
  "control_disconnected",
  "resync_required",
  "blackout_active",
  "source_identity_missing",
  "source_revision_missing",
  "test_required",
  "action_pending",
  "receiver_unavailable",
  "receiver_unsupported",
  "receiver_busy",
  "source_changed",
  "manual_takeover",
  "cancelled",
]);

export const QlabInputResultSchema = z.discriminatedUnion("ok", [
  z.strictObject({ ok: z.literal(true) }),
  z.strictObject({ ok: z.literal(false), code: QlabInputResultCodeSchema }),
]);

const libraryFilter = {
  packageId: UuidSchema,
  language: z.string().min(2).max(35),
  query: z.string().trim().max(128),
  stageDirectionMode: QlabStageDirectionModeSchema,
};

export const QlabLibraryQuerySchema = z.strictObject({
  ...libraryFilter,
  offset: CuePositionSchema.default(0),
  limit: z.int().min(1).max(200).default(100),
});

/** Two positions in the filtered list, in either order; both belong to the range. */
export const QlabLibraryRangeSchema = z.strictObject({
  ...libraryFilter,
  from: CueIndexSchema,
  to: CueIndexSchema,
});

export const QlabLibraryRowSchema = z.strictObject({
  key: CueKeySchema,
  /** Index in the filtered list. */
  position: CountSchema,
  /** Index in the show. */
  sequence: CountSchema,
  cueNumber: z.string().max(64).nullable(),
  roleLabel: z.string().max(512).nullable(),
  kind: z.enum(["dialogue", "stage_direction", "other"]),
  accessibilityCaption: z.boolean(),
  text: z.string().max(1000),
  exportable: z.boolean(),
  reason: z.enum(["translation_missing", "empty_text"]).nullable(),
});

export const QlabLibraryPageSchema = z.strictObject({
  packageId: UuidSchema,
  sourceRevisionId: z.string().min(1).max(256),
  total: CuePositionSchema,
  filtered: CuePositionSchema,
  exportable: CuePositionSchema,
  offset: CuePositionSchema,
  rows: z.array(QlabLibraryRowSchema).max(200),
});

export const QlabLibrarySelectionSchema = z.strictObject({
  packageId: UuidSchema,
  keys: z.array(CueKeySchema).max(QLAB_SELECTION_LIMIT),
  code: z.enum(["ok", "selection_too_large"]),
});

const CoordinateSchema = z.number().min(0);

/** In device-independent pixels, relative to the window's content. */
export const DragRowRectSchema = z.strictObject({
  x: CoordinateSchema,
  y: CoordinateSchema,
  width: z.number().positive(),
  height: z.number().positive(),
});

export const QlabDragMountSchema = z
  .strictObject({
    transferId: UuidSchema,
    rect: z
      .strictObject({
        x: CoordinateSchema,
        y: CoordinateSchema,
        width: z.number().positive().max(400),
        height: z.number().positive().max(100),
      })
      .optional(),
    /** An empty list removes all drag zones but keeps the prepared drag. */
    rows: z.array(DragRowRectSchema).max(200).optional(),
  })
  .refine(({ rect, rows }) => (rect === undefined) !== (rows === undefined), {
    message: "Mount either a handle or selected rows.",
  });

export const QlabPlanIdSchema = UuidSchema;

// An id from QLab, which must not be changed.
export const QlabWorkspaceIdSchema = z.string().min(1).max(256);

export const QlabInspectRequestSchema = z.strictObject({
  workspaceUniqueId: QlabWorkspaceIdSchema,
  options: QlabAuthoringOptionsSchema,
});

export const QlabStageListSchema = z.discriminatedUnion("status", [
  z.strictObject({ status: z.literal("ok"), stages: z.array(z.string().min(1).max(256)).max(200) }),
  z.strictObject({ status: z.enum(["unsaved", "unavailable"]) }),
]);

/** A successful cancellation has `ok` true and the code "cancelled", so `ok` doesn't follow from the code. */
export const QlabAuthoringActionResultSchema = z.strictObject({
  ok: z.boolean(),
  code: QlabAuthoringActionCodeSchema,
  diagnosticCode: QlabActionDiagnosticCodeSchema.optional(),
  reason: QlabStopReasonSchema.optional(),
  preview: QlabAuthoringPreviewSchema.nullish(),
  result: QlabAuthoringResultSchema.nullish(),
  message: z.string().max(512).nullish(),
});

export type QlabDragState = DeepReadonly<z.infer<typeof QlabDragStateSchema>>;
export type QlabInputLastEvent = DeepReadonly<z.infer<typeof QlabInputLastEventSchema>>;
export type QlabInputSnapshot = DeepReadonly<z.infer<typeof QlabInputSnapshotSchema>>;
export type QlabWorkspaceSnapshot = DeepReadonly<z.infer<typeof QlabWorkspaceSnapshotSchema>>;
export type QlabInputAction = z.infer<typeof QlabInputActionSchema>;
export type QlabInputResultCode = z.infer<typeof QlabInputResultCodeSchema>;
export type QlabInputResult = DeepReadonly<z.infer<typeof QlabInputResultSchema>>;
export type QlabLibraryQuery = DeepReadonly<z.infer<typeof QlabLibraryQuerySchema>>;
export type QlabLibraryRange = DeepReadonly<z.infer<typeof QlabLibraryRangeSchema>>;
export type QlabLibraryRow = DeepReadonly<z.infer<typeof QlabLibraryRowSchema>>;
export type QlabLibraryPage = DeepReadonly<z.infer<typeof QlabLibraryPageSchema>>;
export type QlabLibrarySelection = DeepReadonly<z.infer<typeof QlabLibrarySelectionSchema>>;
export type QlabDragMount = DeepReadonly<z.infer<typeof QlabDragMountSchema>>;
export type QlabInspectRequest = DeepReadonly<z.infer<typeof QlabInspectRequestSchema>>;
export type QlabStageList = DeepReadonly<z.infer<typeof QlabStageListSchema>>;
export type QlabAuthoringActionResult = DeepReadonly<z.infer<typeof QlabAuthoringActionResultSchema>>;
