import { shownCueText } from "@lanternquill/projection-core/display/display-model";
import {
  projectionTextVisualUnits,
  resolveOutputCanvas,
} from "@lanternquill/projection-core/settings/output-setup";
import type {
  ProjectionSettingsPreview,
  ProjectionSettingsPreviewRequest,
} from "../../common/contract/settings-preview";
import { readableFontSize } from "../../common/projection-auto-fit";
import { countLongCues } from "./caption-fit";
import { measureCueLengths } from "./cue-lengths";
import { findOutputSettings } from "./local-profiles";
import { buildOutputModel, type OutputModelsInput } from "./output-models";

export type SettingsPreviewInput = Pick<
  OutputModelsInput,
  "profiles" | "payload" | "state" | "settingsByOutput" | "contentLane"
> &
  Pick<ProjectionSettingsPreviewRequest, "outputId" | "target" | "presentation"> & {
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
}: SettingsPreviewInput): ProjectionSettingsPreview | null {
  const { lines, masterLanguage } = payload;
  const output = profiles.outputs.find((candidate) => candidate.outputId === outputId);
  const baseline = findOutputSettings(profiles, outputId);
  if (!output || !baseline || lines.length === 0) return null;
  const settings = settingsByOutput?.get(outputId) ?? baseline;
  const preset = { ...settings.preset, language: language ?? settings.preset.language };

  const cueLengthsIn = (cueLanguage: string) =>
    measureCueLengths(payload, cueLanguage, state.skipStageDirections, preset);
  // The longest cue in the script's own language, because that is what the operator can shorten.
  const requestedIndex = target === "longest" ? cueLengthsIn(masterLanguage).longestIndex : target;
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
  const cueLengths = cueLengthsIn(preset.language);
  const line = lines[cueIndex];
  const text = line ? shownCueText(line, preset.language, masterLanguage) : "";
  // In the output's language, another cue may be the longest. The automatic size is calculated from that one.
  const visualUnits = target === "longest" ? cueLengths.estimatedUnits : projectionTextVisualUnits(text);
  // Phones can scroll, so no text is too long for them.
  const hasLimit = contentLane !== "mobile" && settings.setup.bestModeEnabled;
  const longCueCount = hasLimit
    ? countLongCues(cueLengths, model, resolveOutputCanvas(settings), readableFontSize(settings))
    : 0;
  return { count: lines.length, cueIndex, visualUnits, longCueCount, model };
}
