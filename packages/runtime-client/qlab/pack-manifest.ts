/*
 * Describes the pack as zod schemas and derives the TypeScript types from them, so that the check
 * at run time and the types in the builder agree. The smaller shapes for identity, placement and
 * output are plain objects that are spread into several schemas. A pack holds its rows, each row
 * holds its outputs, and a caption that moves the show also holds a sync record with the identity
 * of its source.
 */
import {
  CueTextSchema,
  IdentifierSchema,
  MAX_CUES,
  UuidSchema,
} from "@lanternquill/projection-core/validation/field-rules";
import * as z from "zod";
import { QLAB_DOZ_SYNC_MAX_TARGET_INDEX } from "./control-map";
import { QlabDisplayStyleSchema } from "./display-style";
import {
  QlabCaptionPositionSchema,
  QlabLanguageSchema,
  QlabLayerSchema,
  QlabOutputIdSchema,
  QlabOutputLabelSchema,
  QlabRoutingModeSchema,
  QlabStageDirectionModeSchema,
  QlabStageNameSchema,
  QlabTextAlignmentSchema,
  RevisionSchema,
  StableCueKeySchema,
} from "./record-fields";

/**
 * Written by the builder and required literally by the schema, so a pack with any other value is
 * refused.
 */
export const QLAB_PROJECTION_PACK_SCHEMA_VERSION = "lanternquill.qlab-projection-pack.v1";

/**
 * Applies to the outputs of a row, to those of the export profile and to their count in the
 * summary.
 */
const OUTPUT_LIMIT = 16;

/**
 * Utility cues count towards this limit too, since `rowCount` includes them.
 */
const RowCountSchema = z.int().min(0).max(MAX_CUES);
const QNameSchema = z.string().max(512);
/**
 * Text rather than a number, because values such as "12a" and "STBY" occur.
 */
const CueNumberSchema = z.string().max(64);
/**
 * Null for stage directions and accessibility captions, among others.
 */
const SpeakerSchema = z.string().max(512).nullable();
/**
 * Never empty where a sync record exists. The pack's own `dozSync` section allows null instead,
 * for a pack that was built without sync.
 */
const SourceIdentityKeySchema = z.string().min(1).max(128);

// These schemas keep unknown members. A newer cloud may add some, and the comparison with a rebuilt pack must notice
// them.

const sourceIdentity = {
  showId: IdentifierSchema.nullable(),
  jobId: UuidSchema,
  sourceRevisionId: RevisionSchema.nullable(),
  sourcePayloadChecksum: RevisionSchema,
};

/**
 * In a row, `layer`, `textAlignment`, `captionPosition` and `translationY` may also be null, as in
 * a Stop cue. The row schema replaces them after spreading this object, and with the order
 * reversed the stricter rules would win. `translationX` and `displayStyle` may be absent, but not
 * null.
 */
const outputPlacement = {
  stageName: QlabStageNameSchema,
  layer: QlabLayerSchema,
  textAlignment: QlabTextAlignmentSchema,
  captionPosition: QlabCaptionPositionSchema,
  translationY: z.number(),
  translationX: z.number().optional(),
  displayStyle: QlabDisplayStyleSchema.optional(),
};

/**
 * Shared by the outputs of a row and those of the export profile, so both name an output in the
 * same way.
 */
const output = { id: QlabOutputIdSchema, language: QlabLanguageSchema, label: QlabOutputLabelSchema };

/** The text of one output for one caption. */
export const QlabProjectionOutputSchema = z.looseObject({
  ...output,
  speaker: SpeakerSchema,
  text: CueTextSchema,
  qlab: z.looseObject({ qName: QNameSchema, ...outputPlacement }),
});

/** Identifies the caption to which a GO in QLab refers. */
export const QlabLocalBridgeIdentitySchema = z.looseObject({
  sourceIdentityKey: SourceIdentityKeySchema,
  sourceIdentityKeyV2: SourceIdentityKeySchema,
  ...sourceIdentity,
  revisionLabel: z.string().min(1).max(64),
  targetIndex: z.int().min(0).max(QLAB_DOZ_SYNC_MAX_TARGET_INDEX),
  lineId: IdentifierSchema.nullable(),
  stableCueKey: StableCueKeySchema.nullable(),
  cueNumber: CueNumberSchema,
});

/**
 * `enabled` can only be true, because a row without sync has null instead of this record. The
 * limit on `bridgeMessage` counts UTF-16 units, not bytes.
 */
export const QlabDozSyncRowSchema = z.looseObject({
  enabled: z.literal(true),
  qlabCueType: z.literal("script"),
  qName: QNameSchema,
  bridgeMessage: z.string().min(2).max(16_384),
  localBridge: QlabLocalBridgeIdentitySchema,
});

/** A caption in QLab, or a utility cue after the last caption. */
export const QlabProjectionCueRowSchema = z.looseObject({
  sequence: z.int().min(1),
  cueNumber: CueNumberSchema,
  qlabCueType: z.enum(["text", "memo", "stop", "group"]),
  action: z.enum(["show_cue", "stage_direction", "standby", "test_card", "blackout", "note"]),
  stableCueKey: StableCueKeySchema.nullable(),
  lineId: IdentifierSchema.nullable(),
  /** The caption's index in the show. Null for a utility cue. */
  targetIndex: z.int().min(0).nullable(),
  speaker: SpeakerSchema,
  text: CueTextSchema,
  textByLanguage: z.record(QlabLanguageSchema, CueTextSchema),
  projectionOutputs: z.array(QlabProjectionOutputSchema).max(OUTPUT_LIMIT),
  isStageDirection: z.boolean(),
  notes: z.string().max(2048).nullable(),
  timecode: z.string().max(64).nullable(),
  qlab: z.looseObject({
    qName: QNameSchema,
    ...outputPlacement,
    layer: QlabLayerSchema.nullable(),
    textAlignment: QlabTextAlignmentSchema.nullable(),
    captionPosition: QlabCaptionPositionSchema.nullable(),
    translationY: z.number().nullable(),
  }),
  dozSync: QlabDozSyncRowSchema.nullable(),
});

/** All data for the QLab cues of one revision of a show. */
export const QlabProjectionPackManifestSchema = z.looseObject({
  schemaVersion: z.literal(QLAB_PROJECTION_PACK_SCHEMA_VERSION),
  generatedAt: z.iso.datetime(),
  qlabImport: z.looseObject({
    cueListName: z.string().max(512),
    revisionLabel: z.string().max(64),
    reimportMode: z.literal("patch_existing_by_stable_cue_key"),
  }),
  show: z.looseObject({ ...sourceIdentity, title: z.string().max(512).nullable() }),
  exportProfile: z.looseObject({
    mode: z.literal("qlab_text_cues"),
    qlabVersionTarget: z.literal("5"),
    primaryLanguage: QlabLanguageSchema,
    projectionOutputs: z
      .array(z.looseObject({ ...output, qlab: z.looseObject(outputPlacement) }))
      .max(OUTPUT_LIMIT),
    projectionRoutingMode: QlabRoutingModeSchema,
    stageDirectionMode: QlabStageDirectionModeSchema,
    showSpeakerName: z.boolean(),
  }),
  dozSync: z.looseObject({
    enabled: z.boolean(),
    mode: z.enum(["none", "timeline_group_with_bridge_child"]),
    sourceIdentityKey: z.string().max(128).nullable(),
    sourceIdentityKeyV2: z.string().max(128).nullable(),
    syncedCueCount: RowCountSchema,
  }),
  qlabDefaults: z.looseObject({
    stageName: QlabStageNameSchema,
    layer: QlabLayerSchema,
    textAlignment: QlabTextAlignmentSchema,
    captionPosition: QlabCaptionPositionSchema,
    translationY: z.number().nullable(),
    fontFamily: z.string().max(256).nullable(),
    fontSize: z.number().nullable(),
  }),
  summary: z.looseObject({
    sourceLineCount: RowCountSchema,
    rowCount: RowCountSchema,
    projectionOutputCount: z.int().min(0).max(OUTPUT_LIMIT),
  }),
  warnings: z.array(z.string().max(1024)).max(128),
  rows: z.array(QlabProjectionCueRowSchema).max(MAX_CUES),
});

/**
 * `Readonly` protects only the members at the top. Lists inside are still mutable types, so a
 * read-only list has to be copied before it fits, as the builder does with its outputs.
 */
export type QlabProjectionOutput = Readonly<z.infer<typeof QlabProjectionOutputSchema>>;
export type QlabDozSyncRow = Readonly<z.infer<typeof QlabDozSyncRowSchema>>;
export type QlabProjectionCueRow = Readonly<z.infer<typeof QlabProjectionCueRowSchema>>;
/**
 * Members that the schema doesn't list, such as `summary.skippedLineCount`, have the type
 * `unknown` and pass without a check. The compiler therefore doesn't report a misspelt optional or
 * additional member.
 */
export type QlabProjectionPackManifest = Readonly<z.infer<typeof QlabProjectionPackManifestSchema>>;
