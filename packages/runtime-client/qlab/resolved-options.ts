/*
 * Describes the options after `resolveQlabProjectionPackOptions` has filled every gap, so that
 * later steps needn't handle missing choices. Null remains only where having no value is a valid
 * choice.
 */
import type { QlabAuthoringOptions } from "./authoring-options";
import type { QlabDisplayStyle } from "./display-style";
import type {
  QlabCaptionPosition,
  QlabRoutingMode,
  QlabStageDirectionMode,
  QlabTextAlignment,
} from "./record-fields";

/** An output: one Text cue per caption, in one language. */
export type QlabProjectionOutputOption = {
  readonly id: string;
  readonly language: string;
  readonly label: string | null;
  /**
   * If present, it determines the position instead of `captionPosition`.
   */
  readonly displayStyle?: QlabDisplayStyle;
  /**
   * Null takes over the stage name of the options, the only field with such a fallback.
   */
  readonly qlabStageName: string | null;
  readonly qlabLayer: number;
  readonly textAlignment: QlabTextAlignment;
  readonly captionPosition: QlabCaptionPosition;
};

/** The operator's options with all defaults applied. */
export type QlabProjectionPackOptions = {
  /**
   * Is "projection_outputs" whenever outputs are listed, whatever layout was asked for.
   */
  readonly languageLayout: NonNullable<QlabAuthoringOptions["languageLayout"]>;
  readonly primaryLanguage: string;
  readonly secondaryLanguage: string | null;
  readonly stageDirectionMode: QlabStageDirectionMode;
  readonly blackoutMode: NonNullable<QlabAuthoringOptions["blackoutMode"]>;
  readonly standbyMode: NonNullable<QlabAuthoringOptions["standbyMode"]>;
  readonly testCardMode: NonNullable<QlabAuthoringOptions["testCardMode"]>;
  readonly cueNumberMode: NonNullable<QlabAuthoringOptions["cueNumberMode"]>;
  readonly cueNumberPrefix: string | null;
  readonly qlabStageName: string | null;
  readonly qlabLayer: number;
  readonly textAlignment: QlabTextAlignment;
  readonly captionPosition: QlabCaptionPosition;
  readonly showSpeakerName: boolean;
  readonly projectionRoutingMode: QlabRoutingMode;
  /**
   * If empty, `resolveQlabProjectionOutputs` builds one output from the fields above.
   */
  readonly projectionOutputs: readonly QlabProjectionOutputOption[];
};
