import type {
  ProjectionPayload,
  ProjectionPayloadLine,
} from "@lanternquill/projection-core/captions/payload";
import { previousSpokenLine } from "@lanternquill/projection-core/display/display-model";
import {
  buildProjectionRendererModel,
  createBlackProjectionModel,
  type ProjectionRendererModel,
} from "@lanternquill/projection-core/display/renderer-model";
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import { isOutputEnabled } from "@lanternquill/projection-core/settings/enabled-outputs";
import {
  DEFAULT_PROJECTION_SETUP_STATE,
  type ProjectionSettings,
  type ProjectionSettingsPresentation,
  presentProjectionSettings,
  resolveOutputCanvas,
  SAFE_MODE_MAX_LINES,
} from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import type { ShowPackageProfilesV1 } from "@lanternquill/projection-core/show-package/documents";
import { shortLanguageTag } from "../../common/contract/field-rules";
import { errorKind } from "../../common/error-kind";
import { calculateNativeProjectionAutoFit } from "../../common/projection-auto-fit";
import { findFittingPhraseStarts, fitCaption } from "./caption-fit";
import { measureCueLengths } from "./cue-lengths";
import { findOutputSettings } from "./local-profiles";
import type { ConfiguredSettings } from "./settings-in-force";

/** The look of an output, and what it shows now. */
export type ConfiguredOutputModel = {
  readonly outputId: ProjectionOutputId;
  /** Whether the show uses the output. The model of an unused one is complete as well. */
  readonly enabled: boolean;
  readonly profileId: string;
  readonly language: string;
  readonly expectedDisplayId: string | null;
  /** As saved. Safe mode only affects the model. */
  readonly settings: ProjectionSettingsPresentation & {
    /** Edited since the last save. */
    readonly dirty: boolean;
    readonly savedLocal: boolean;
  };
  readonly model: ProjectionRendererModel;
};

export type OutputModelsInput = Partial<ConfiguredSettings> & {
  /** Profiles for all outputs of this computer, not only for those in the package. */
  readonly profiles: ShowPackageProfilesV1;
  readonly payload: ProjectionPayload;
  readonly state: ProjectionV1State;
  /** Whether the model is for the projection outputs, or for a preview of the phones. */
  readonly contentLane?: "projector" | "mobile" | undefined;
};

const DEFAULT_SETTINGS: ProjectionSettings = {
  preset: DEFAULT_PROJECTION_PRESET,
  setup: DEFAULT_PROJECTION_SETUP_STATE,
};

/** One model for each output, in the order of the profiles. */
export function buildConfiguredOutputModels(input: OutputModelsInput): readonly ConfiguredOutputModel[] {
  const { profiles, settingsByOutput, dirtyOutputIds = settingsByOutput, savedOutputIds } = input;
  const settingsOf = (outputId: ProjectionOutputId) =>
    settingsByOutput?.get(outputId) ?? findOutputSettings(profiles, outputId) ?? DEFAULT_SETTINGS;
  const [first] = profiles.outputs;
  const firstSetup = first ? settingsOf(first.outputId).setup : DEFAULT_PROJECTION_SETUP_STATE;

  return profiles.outputs.map(({ outputId, profileId, expectedDisplayId }, index) => {
    const settings = settingsOf(outputId);
    return {
      outputId,
      enabled: isOutputEnabled(index, firstSetup),
      profileId,
      language: shortLanguageTag(settings.preset.language),
      expectedDisplayId,
      settings: {
        ...presentProjectionSettings(settings),
        dirty: dirtyOutputIds?.has(outputId) ?? false,
        savedLocal: savedOutputIds?.has(outputId) ?? false,
      },
      model: modelOrBlack(outputId, () => buildOutputModel(input, profileId, settings)),
    };
  });
}

/** Shown while no show is open. */
export function buildDefaultConfiguredOutputModel(): ConfiguredOutputModel {
  return {
    outputId: "main",
    enabled: true,
    profileId: DEFAULT_PROJECTION_PRESET.id,
    language: DEFAULT_PROJECTION_PRESET.language,
    expectedDisplayId: null,
    settings: { ...presentProjectionSettings(DEFAULT_SETTINGS), dirty: false, savedLocal: false },
    model: createBlackProjectionModel(),
  };
}

/**
 * Settings that keep captions readable: at most two lines, in a size that depends on the longest cue, unless the
 * operator has set one.
 */
export function safeModePreset(
  payload: ProjectionPayload,
  { preset, setup }: ProjectionSettings,
  { skipStageDirections }: Pick<ProjectionV1State, "skipStageDirections">,
  language: string,
): ProjectionPreset {
  if (!setup.bestModeEnabled) return preset;
  const safePreset = { ...preset, maxLines: SAFE_MODE_MAX_LINES };
  if (setup.fontSizeMode === "manual") return safePreset;
  const { estimatedUnits } = measureCueLengths(payload, language, skipStageDirections, preset);
  const { fontSizePx } = calculateNativeProjectionAutoFit({ preset, setup }, estimatedUnits);
  return { ...safePreset, fontSizePx };
}

export function buildOutputModel(
  { payload, state, contentLane }: Pick<OutputModelsInput, "payload" | "state" | "contentLane">,
  profileId: string,
  settings: ProjectionSettings,
): ProjectionRendererModel {
  const isMobile = contentLane === "mobile";
  const { language } = settings.preset;
  const preset = safeModePreset(payload, settings, state, language);
  const model = buildProjectionRendererModel({
    payload,
    setup: settings.setup,
    preset: {
      ...preset,
      blackoutColor: preset.backgroundColor,
      showCharacterNames: isMobile || preset.showCharacterNames,
      stageDirectionMode: state.skipStageDirections ? "hide" : "show",
    },
    // These options of the operator only affect phones.
    state: {
      ...state,
      language,
      presetId: profileId,
      hideCharacterNames: isMobile && state.hideCharacterNames,
      showPreviousLine: isMobile && state.showPreviousLine,
    },
  });
  const named = withoutTypeNames(model, payload);
  const shown = named.mode === "cue" ? withFittedCaption(named, settings) : named;
  return { ...shown, language: shortLanguageTag(shown.language) };
}

function withFittedCaption(
  model: ProjectionRendererModel,
  settings: ProjectionSettings,
): ProjectionRendererModel {
  const canvas = resolveOutputCanvas(settings);
  const { bestModeEnabled, fontSizeMode } = settings.setup;
  const isFitted = bestModeEnabled || fontSizeMode === "auto";
  const captionFit = isFitted ? fitCaption(model, canvas) : undefined;
  const phraseStarts = findFittingPhraseStarts({ ...model, captionFit }, canvas);
  return { ...model, ...(captionFit && { captionFit }), ...(phraseStarts && { phraseStarts }) };
}

/** If a line has no role, the renderer model uses its type instead. The audience must not read "dialogue". */
function withoutTypeNames(
  model: ProjectionRendererModel,
  payload: ProjectionPayload,
): ProjectionRendererModel {
  const { roleLabel, previousLine, debug } = model;
  if (debug.cueIndex === null || (roleLabel === null && previousLine === null)) return model;
  const hasRole = (line: ProjectionPayloadLine | undefined) => Boolean(line?.role?.trim());
  return {
    ...model,
    roleLabel: hasRole(payload.lines[debug.cueIndex]) ? roleLabel : null,
    previousLine:
      previousLine && !hasRole(previousSpokenLine(payload, debug.cueIndex))
        ? { ...previousLine, roleLabel: null }
        : previousLine,
  };
}

/**
 * If an output's model can't be built, that output becomes black, because its last caption would soon be wrong. The
 * others continue.
 */
function modelOrBlack(
  outputId: ProjectionOutputId,
  buildModel: () => ProjectionRendererModel,
): ProjectionRendererModel {
  try {
    return buildModel();
  } catch (error) {
    console.error(`[dodazezev-show] output-model-failed output=${outputId} error=${errorKind(error)}`);
    return createBlackProjectionModel();
  }
}
