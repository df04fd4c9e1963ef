import * as z from "zod";
import { QlabDisplayStyleSchema } from "./display-style";
import {
  QlabCaptionPositionSchema,
  QlabLayerSchema,
  QlabOutputIdSchema,
  QlabOutputLabelSchema,
  QlabRoutingModeSchema,
  QlabStageDirectionModeSchema,
  QlabStageNameSchema,
  QlabTextAlignmentSchema,
} from "./record-fields";

const LanguageSchema = z.string().trim().min(2).max(35);

export const QlabLanguageLayoutSchema = z.enum([
  "single",
  "bilingual_stacked",
  "multilingual_stacked",
  "projection_outputs",
]);
export const QlabBlackoutModeSchema = z.enum(["blank_text_cue", "stop_caption_layer", "skip"]);
export const QlabUtilityCueModeSchema = z.enum(["text_cue", "skip"]);
export const QlabCueNumberModeSchema = z.enum(["preserve", "generated", "prefixed"]);

/** One Text cue per caption, in one language. If it has no stage name, the one of the options as a whole is used. */
export const QlabAuthoringProjectionOutputSchema = z.strictObject({
  id: z.string().trim().pipe(QlabOutputIdSchema).optional(),
  displayStyle: QlabDisplayStyleSchema.optional(),
  language: LanguageSchema,
  label: QlabOutputLabelSchema.optional(),
  qlabStageName: QlabStageNameSchema.optional(),
  qlabLayer: QlabLayerSchema.nullish(),
  textAlignment: QlabTextAlignmentSchema.nullish(),
  captionPosition: QlabCaptionPositionSchema.nullish(),
});

/** The operator's choices for the captions in QLab. */
export const QlabAuthoringOptionsSchema = z.strictObject({
  languageLayout: QlabLanguageLayoutSchema.optional(),
  primaryLanguage: LanguageSchema.optional(),
  secondaryLanguage: LanguageSchema.nullish(),
  stageDirectionMode: QlabStageDirectionModeSchema.optional(),
  blackoutMode: QlabBlackoutModeSchema.optional(),
  standbyMode: QlabUtilityCueModeSchema.optional(),
  testCardMode: QlabUtilityCueModeSchema.optional(),
  cueNumberMode: QlabCueNumberModeSchema.optional(),
  cueNumberPrefix: z.string().max(32).nullish(),
  qlabStageName: QlabStageNameSchema.optional(),
  qlabLayer: QlabLayerSchema.optional(),
  /** For outputs without a stage name: true for QLab's default stage, false for none. Absent leaves it to QLab. */
  useDefaultStage: z.boolean().optional(),
  textAlignment: QlabTextAlignmentSchema.optional(),
  captionPosition: QlabCaptionPositionSchema.optional(),
  showSpeakerName: z.boolean().optional(),
  projectionRoutingMode: QlabRoutingModeSchema.optional(),
  projectionOutputs: z.array(QlabAuthoringProjectionOutputSchema).max(16).optional(),
});

type Options = z.infer<typeof QlabAuthoringOptionsSchema>;

export type QlabAuthoringOptions = Readonly<Omit<Options, "projectionOutputs">> & {
  readonly projectionOutputs?:
    | readonly Readonly<NonNullable<Options["projectionOutputs"]>[number]>[]
    | undefined;
};
