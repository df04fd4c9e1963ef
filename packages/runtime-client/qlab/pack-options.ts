import { isJsonObject } from "@lanternquill/projection-core/validation/json-values";
import {
  type QlabAuthoringOptions,
  QlabBlackoutModeSchema,
  QlabCueNumberModeSchema,
  QlabLanguageLayoutSchema,
  QlabUtilityCueModeSchema,
} from "./authoring-options";
import { normalizeQlabDisplayStyle } from "./display-style";
import { alignmentOf, choiceOf, layerOf, textOrNull, trimmedText, uniqueTexts } from "./option-values";
import { nextOutputId } from "./output-id";
import {
  type QlabCaptionPosition,
  QlabCaptionPositionSchema,
  QlabRoutingModeSchema,
  QlabStageDirectionModeSchema,
} from "./record-fields";
import type { QlabProjectionOutputOption, QlabProjectionPackOptions } from "./resolved-options";

export * from "./display-style";
export { DEFAULT_QLAB_LAYER, DEFAULT_TEXT_ALIGNMENT } from "./option-values";
export * from "./projection-outputs";
export type * from "./resolved-options";

export const DEFAULT_CAPTION_POSITION: QlabCaptionPosition = "middle_center";

/**
 * The cloud prepares a show's QLab cues with the same options. If a value here changed, every prepared show would be
 * refused.
 */
export function buildDefaultQlabAuthoringOptions(language: string): QlabAuthoringOptions {
  return {
    primaryLanguage: language,
    languageLayout: "projection_outputs",
    projectionRoutingMode: "same_screen",
    projectionOutputs: [
      {
        id: "output-1",
        language,
        qlabStageName: null,
        qlabLayer: 1,
        captionPosition: "bottom_center",
        textAlignment: "center",
      },
    ],
    stageDirectionMode: "text",
    showSpeakerName: false,
    qlabStageName: null,
    qlabLayer: 1,
    blackoutMode: "skip",
    standbyMode: "skip",
    testCardMode: "skip",
  };
}

export function resolveQlabProjectionPackOptions({
  input,
  scriptMasterLanguage,
  availableLanguages,
}: {
  /** Authoring options with fields of any type. */
  readonly input?: unknown;
  readonly scriptMasterLanguage: unknown;
  readonly availableLanguages: readonly string[];
}): QlabProjectionPackOptions {
  const given = isJsonObject(input) ? input : {};
  const secondaryLanguage = textOrNull(given.secondaryLanguage);
  const projectionOutputs = normalizeProjectionOutputs(given.projectionOutputs);
  const layout = choiceOf(
    given.languageLayout,
    QlabLanguageLayoutSchema.options,
    secondaryLanguage === null ? "single" : "bilingual_stacked",
  );
  return {
    languageLayout: projectionOutputs.length > 0 ? "projection_outputs" : layout,
    primaryLanguage:
      trimmedText(given.primaryLanguage) ||
      trimmedText(scriptMasterLanguage) ||
      (availableLanguages[0] ?? "en"),
    secondaryLanguage,
    stageDirectionMode: choiceOf(given.stageDirectionMode, QlabStageDirectionModeSchema.options, "skip"),
    blackoutMode: choiceOf(given.blackoutMode, QlabBlackoutModeSchema.options, "skip"),
    standbyMode: choiceOf(given.standbyMode, QlabUtilityCueModeSchema.options, "skip"),
    testCardMode: choiceOf(given.testCardMode, QlabUtilityCueModeSchema.options, "skip"),
    cueNumberMode: choiceOf(given.cueNumberMode, QlabCueNumberModeSchema.options, "preserve"),
    cueNumberPrefix: textOrNull(given.cueNumberPrefix),
    qlabStageName: textOrNull(given.qlabStageName),
    qlabLayer: layerOf(given.qlabLayer),
    textAlignment: alignmentOf(given.textAlignment),
    captionPosition: captionPositionOf(given.captionPosition),
    showSpeakerName: given.showSpeakerName === true,
    projectionRoutingMode: choiceOf(
      given.projectionRoutingMode,
      QlabRoutingModeSchema.options,
      "same_screen",
    ),
    projectionOutputs,
  };
}

function normalizeProjectionOutputs(value: unknown): QlabProjectionOutputOption[] {
  const outputs: QlabProjectionOutputOption[] = [];
  for (const given of Array.isArray(value) ? value : []) {
    if (!isJsonObject(given)) continue;
    const language = trimmedText(given.language);
    if (language === "") continue;
    const displayStyle = normalizeQlabDisplayStyle(given.displayStyle);
    outputs.push({
      id: nextOutputId(
        given.id,
        outputs.map(({ id }) => id),
      ),
      language,
      label: textOrNull(given.label),
      ...(displayStyle ? { displayStyle } : {}),
      qlabStageName: textOrNull(given.qlabStageName),
      qlabLayer: layerOf(given.qlabLayer),
      textAlignment: alignmentOf(given.textAlignment),
      captionPosition: captionPositionOf(given.captionPosition),
    });
  }
  return outputs;
}

function captionPositionOf(value: unknown): QlabCaptionPosition {
  return choiceOf(value, QlabCaptionPositionSchema.options, DEFAULT_CAPTION_POSITION);
}

/** The languages that a caption contains, in order. */
export function resolveLegacyQlabLanguages(
  availableLanguages: readonly string[],
  options: QlabProjectionPackOptions,
): readonly string[] {
  const { languageLayout, primaryLanguage, secondaryLanguage, projectionOutputs } = options;
  if (projectionOutputs.length > 0) return uniqueTexts(projectionOutputs.map(({ language }) => language));
  if (languageLayout === "bilingual_stacked") return uniqueTexts([primaryLanguage, secondaryLanguage]);
  if (languageLayout === "multilingual_stacked") {
    return uniqueTexts([primaryLanguage, secondaryLanguage, ...availableLanguages]);
  }
  return uniqueTexts([primaryLanguage]);
}
