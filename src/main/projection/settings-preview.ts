import { shownCueText } from "@lanternquill/projection-core/display/display-model";
import { resolveOutputCanvas } from "@lanternquill/projection-core/settings/output-setup";
import type {
  ProjectionSettingsPreview,
  ProjectionSettingsPreviewRequest,
} from "../../common/contract/settings-preview";
import { countLongCues } from "./caption-fit";
import { letterWidths } from "./caption-letters";
import { captionVisualUnits, measureCueLengths } from "./cue-lengths";
import { findOutputSettings } from "./local-profiles";
import { buildOutputModel, type OutputModelsInput } from "./output-models";

export type SettingsPreviewInput = Pick<
  OutputModelsInput,
  "profiles" | "payload" | "state" | "settingsByOutput" | "contentLane"
> &
  Pick<ProjectionSettingsPreviewRequest, "outputId" | "target" | "presentation" | "maxLines"> & {
    readonly safeAreaGuideActive?: boolean | undefined;
    /** Replaces the output's own language in this preview. */
    readonly language?: string | undefined;
  };

/** Builds the model of an output for one cue, or for the longest. Null if the output or the cues are missing. */
export function buildProjectionSettingsPreviewModel({
  profiles,
  payload,
  state,
  settingsByOutput,
  contentLane,
  outputId,
  target,
  presentation,
  safeAreaGuideActive = false,
  language,
  maxLines,
}: SettingsPreviewInput): ProjectionSettingsPreview | null {
  const { lines, masterLanguage } = payload;
  const output = profiles.outputs.find((candidate) => candidate.outputId === outputId);
  const baseline = findOutputSettings(profiles, outputId);
  if (!output || !baseline || lines.length === 0) return null;
  const settings = settingsByOutput?.get(outputId) ?? baseline;
  const preset = { ...settings.preset, language: language ?? settings.preset.language };

  const longestIn = (cueLanguage: string): number =>
    measureCueLengths(payload, cueLanguage, state.skipStageDirections, preset).longestIndex;
  // The longest cue in the script's own language, because that is what the operator can shorten.
  const requestedIndex = target === "longest" ? longestIn(masterLanguage) : target;
  const cueIndex = Math.min(Math.max(0, requestedIndex), lines.length - 1);
  const model = buildOutputModel(
    {
      payload,
      contentLane,
      state: {
        ...state,
        operatorIntentIndex: cueIndex,
        localProjectionIndex: cueIndex,
        blackoutActive: presentation === "blackout",
        testCardActive: presentation === "test_card",
        standbyActive: false,
        safeAreaGuideActive: presentation === "cue" && safeAreaGuideActive,
      },
    },
    output.profileId,
    { ...settings, preset },
  );
  // In this language, another cue may be the longest. The automatic size has to fit that one.
  const measuredIndex = target === "longest" ? longestIn(preset.language) : cueIndex;
  const line = lines[measuredIndex];
  const text = line ? shownCueText(line, preset.language, masterLanguage) : "";
  const visualUnits = captionVisualUnits(text, maxLines ?? preset.maxLines, letterWidths(preset));
  // Phones can scroll, so no text is too long for them.
  const hasLimit = contentLane !== "mobile" && settings.setup.bestModeEnabled;
  const longCueCount = hasLimit
    ? countLongCues(
        measureCueLengths(payload, preset.language, state.skipStageDirections, preset),
        model,
        resolveOutputCanvas(settings),
      )
    : 0;
  return { count: lines.length, cueIndex, visualUnits, longCueCount, model };
}
