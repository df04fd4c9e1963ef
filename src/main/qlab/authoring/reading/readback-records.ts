import { IdentifierSchema } from "@lanternquill/projection-core/validation/field-rules";
import { QlabTextAlignmentSchema } from "@lanternquill/runtime-client/qlab/record-fields";
import * as z from "zod";
import type { DeepReadonly } from "../../../../common/contract/deep-readonly";
import { QLAB_WORKSPACE_CUE_LIMIT } from "../../../../common/qlab/authoring-records";

// QLab's cues as the scripts read them. Only these records prove that a caption was written.

const DateTimeSchema = z.iso.datetime();
const StateSchema = z.boolean().nullable();
const FontSchema = z.string().max(256).nullable().optional();
const MeasurementSchema = z.number().nullable();

export const QlabReadbackFontRunsSchema = z
  .array(z.strictObject({ fontFamily: z.string().min(1).max(256), fontName: z.string().min(1).max(256) }))
  .max(128);

/** QLab may return line ends as carriage returns. */
function withLineFeeds(text: string): string {
  return text.replace(/\r\n?/g, "\n");
}

const anyCue = {
  uniqueId: IdentifierSchema,
  qlabCueType: z.string().max(32),
  qName: z.string().max(512),
  notes: z.string().max(16_384),
  /** Only Text cues have the fields from here to `textColor`. */
  text: z.string().max(100_000).transform(withLineFeeds).nullable(),
  stageName: z.string().max(256).nullable(),
  stageId: z.string().max(256).nullable(),
  layer: z.int().nullable(),
  textAlignment: QlabTextAlignmentSchema.nullable(),
  translationY: MeasurementSchema,
  translationX: MeasurementSchema.optional(),
  /** All fields of the style are null when the text mixes sizes or colours. */
  fontFamily: FontSchema,
  fontName: FontSchema,
  fontRuns: QlabReadbackFontRunsSchema.optional(),
  fontSize: MeasurementSchema.optional(),
  fixedWidth: MeasurementSchema.optional(),
  textColor: z.string().max(64).nullable().optional(),
  groupMode: z.string().max(32).nullable(),
  /** All times are in seconds. Null if the cue has no such setting. */
  preWait: MeasurementSchema,
  postWait: MeasurementSchema,
  duration: MeasurementSchema,
  fadeAndStopOthers: z.int().nullable(),
  fadeAndStopOthersTime: MeasurementSchema,
};

export const QlabAuthoringReadbackChildSchema = z.strictObject({
  ...anyCue,
  scriptSource: z.string().max(16_384).nullable(),
});

const ownedCue = {
  ...anyCue,
  /** Empty when the cue has no number. */
  cueNumber: z.string().max(64),
  children: z.array(QlabAuthoringReadbackChildSchema).max(64),
};

export const QlabAuthoringReadbackCueSchema = z.strictObject(ownedCue);

export const QlabAuthoringTargetIdentitySchema = z.strictObject({
  workspaceUniqueId: IdentifierSchema,
  cueListUniqueId: IdentifierSchema,
  parentCueUniqueId: IdentifierSchema.nullable(),
});

/** A cue list or Group, and the captions directly in it. */
export const QlabAuthoringTargetReadbackSchema = z.strictObject({
  identity: QlabAuthoringTargetIdentitySchema,
  checkedAt: DateTimeSchema,
  workspaceRunning: StateSchema,
  isEditMode: StateSchema,
  isShowMode: StateSchema,
  isDemoMode: StateSchema,
  cueCount: z.int().min(0).max(QLAB_WORKSPACE_CUE_LIMIT),
  /** All cue numbers of the workspace. */
  occupiedCueNumbers: z
    .array(z.strictObject({ uniqueId: IdentifierSchema, cueNumber: z.string().trim().min(1).max(64) }))
    .max(QLAB_WORKSPACE_CUE_LIMIT),
  anchorCueUniqueId: IdentifierSchema.nullable(),
  cues: z.array(QlabAuthoringReadbackCueSchema).max(QLAB_WORKSPACE_CUE_LIMIT),
});

/** Every caption of the show in a workspace, at any depth. */
export const QlabWorkspaceScanSchema = z.strictObject({
  workspaceUniqueId: IdentifierSchema,
  checkedAt: DateTimeSchema,
  workspaceRunning: StateSchema,
  isEditMode: StateSchema,
  isShowMode: StateSchema,
  groups: z
    .array(
      z.strictObject({
        ...ownedCue,
        cueListUniqueId: IdentifierSchema,
        parentCueUniqueId: IdentifierSchema.nullable(),
      }),
    )
    .max(QLAB_WORKSPACE_CUE_LIMIT),
});

export type QlabAuthoringReadbackChild = DeepReadonly<z.infer<typeof QlabAuthoringReadbackChildSchema>>;
export type QlabAuthoringReadbackCue = DeepReadonly<z.infer<typeof QlabAuthoringReadbackCueSchema>>;
export type QlabAuthoringTargetReadback = DeepReadonly<z.infer<typeof QlabAuthoringTargetReadbackSchema>>;
export type QlabWorkspaceScan = DeepReadonly<z.infer<typeof QlabWorkspaceScanSchema>>;
