import type { QlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/authoring-options";
import type { QlabCaptionPosition } from "@lanternquill/runtime-client/qlab/record-fields";
import { defaultStyle } from "../display/display-settings";
import type { PlacementChoices } from "./placement-choices";

const HIGHEST_LAYER = 9999;

/** Positions from top to bottom for one, two and three languages. */
const POSITIONS: readonly (readonly QlabCaptionPosition[])[] = [
  ["middle_center"],
  ["top_center", "bottom_center"],
  ["top_center", "middle_center", "bottom_center"],
];

/** The layer of the first language. Each further one is a layer higher, and all must fit into QLab's range. */
function firstLayer(layer: number, languageCount: number): number {
  return Math.min(HIGHEST_LAYER - (languageCount - 1), Math.max(1, Math.round(layer)));
}

/**
 * Builds the options from which QLab's cues are created. `extras` contains an empty text for each unused language.
 */
export function buildPlacementOptions(
  choices: PlacementChoices,
  language: string,
  extras: readonly string[],
): QlabAuthoringOptions {
  const { routing, unpatched, displaySettings } = choices;
  const stageName = (name: string) => (unpatched ? null : name.trim() || null);
  const outputs = [
    { language, stage: choices.stage },
    ...extras.map((extra, slot) => ({
      language: extra,
      stage: routing === "same_screen" ? choices.stage : (choices.extraStages[slot] ?? ""),
    })),
  ].filter((output) => output.language !== "");
  const layer = firstLayer(choices.layer, outputs.length);
  return {
    primaryLanguage: language,
    languageLayout: "projection_outputs",
    projectionRoutingMode: routing,
    projectionOutputs: outputs.map((output, index) => {
      const { textAlignment, ...displayStyle } =
        displaySettings.get(output.language) ?? defaultStyle(index, outputs.length);
      return {
        id: `output-${index + 1}`,
        language: output.language,
        qlabStageName: stageName(output.stage),
        qlabLayer: layer + index,
        captionPosition: POSITIONS[outputs.length - 1]?.[index] ?? "middle_center",
        textAlignment,
        displayStyle,
      };
    }),
    stageDirectionMode: choices.stageMode,
    showSpeakerName: choices.speaker,
    qlabStageName: stageName(choices.stage),
    qlabLayer: layer,
    blackoutMode: "skip",
    standbyMode: "skip",
    testCardMode: "skip",
    useDefaultStage: !unpatched,
  };
}
