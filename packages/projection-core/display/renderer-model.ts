import type { ProjectionPayload } from "../captions/payload";
import { isProjectionStageLine } from "../captions/stage-direction";
import type { ProjectionV1State } from "../session/state";
import { DEFAULT_PROJECTION_SETUP_STATE } from "../settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "../settings/preset";
import type { ProjectionPreset } from "../settings/preset-schema";
import type { ProjectionSetup } from "../settings/setup-schema";
import {
  buildProjectionDisplayModel,
  type ProjectionDisplayModel,
  type ProjectionPreviousLine,
} from "./display-model";

export type ProjectionRendererMode = "cue" | "blackout" | "standby" | "test_card" | "empty";

export type ProjectionRendererVisual = Pick<
  ProjectionPreset,
  | "backgroundColor"
  | "textColor"
  | "fontFamily"
  | "fontSizePx"
  | "fontWeight"
  | "lineHeight"
  | "horizontalAlign"
  | "safeAreaPercent"
  | "maxWidthPercent"
  | "maxLines"
> &
  Pick<ProjectionSetup, "offsetXPercent" | "offsetYPercent" | "shadowMode" | "outlineMode"> & {
    readonly verticalPosition: "top" | "center" | "bottom";
    readonly shadow: boolean;
    readonly outline: boolean;
  };

/** Calculated font size and number of lines of a single caption. */
export type ProjectionCaptionFit = Pick<ProjectionRendererVisual, "fontSizePx" | "maxLines">;

/** Everything that a projection window draws. */
export type ProjectionRendererModel = {
  readonly mode: ProjectionRendererMode;
  readonly safeAreaGuideActive: boolean;
  readonly text: string;
  readonly roleLabel: string | null;
  readonly previousLine: ProjectionPreviousLine | null;
  readonly isStageDirection: boolean;
  readonly language: string;
  readonly presetId: string;
  /** Look of all captions on this output. */
  readonly visual: ProjectionRendererVisual;
  /** Undefined if the operator has chosen the size without safe mode. Captions keep it then, even if they don't fit. */
  readonly captionFit?: ProjectionCaptionFit | undefined;
  /**
   * Positions in the text where a line may begin, besides spaces and punctuation. If undefined, a line may begin
   * anywhere.
   */
  readonly phraseStarts?: readonly number[] | undefined;
  readonly debug: {
    readonly cueIndex: number | null;
    readonly lineId: string | null;
    /** Why no caption is shown. */
    readonly reason: string | null;
  };
};

export type ProjectionRendererInput = {
  /** Determines the cue, the language and the preset's id. */
  readonly state: Pick<
    ProjectionV1State,
    | "localProjectionIndex"
    | "language"
    | "presetId"
    | "blackoutActive"
    | "standbyActive"
    | "testCardActive"
    | "hideCharacterNames"
    | "showPreviousLine"
    | "safeAreaGuideActive"
  >;
  readonly payload: ProjectionPayload;
  /** Determines the look, and how names and stage directions are shown. */
  readonly preset: ProjectionPreset;
  readonly setup?: ProjectionSetup | undefined;
};

const RENDERER_MODES: Readonly<Record<ProjectionDisplayModel["mode"], ProjectionRendererMode>> = {
  cue: "cue",
  blackout: "blackout",
  standby: "standby",
  "test-card": "test_card",
  blank: "empty",
};

const VERTICAL_POSITIONS = { top: "top", middle: "center", bottom: "bottom" } as const;

export function buildProjectionRendererModel({
  state,
  payload,
  preset,
  setup,
}: ProjectionRendererInput): ProjectionRendererModel {
  const cueIndex = state.localProjectionIndex;
  const display = buildProjectionDisplayModel({
    payload,
    preset: { ...preset, language: state.language },
    cueIndex,
    blackoutActive: state.blackoutActive,
    standbyActive: state.standbyActive,
    testCardActive: state.testCardActive,
    hideCharacterNames: state.hideCharacterNames,
    showPreviousLine: state.showPreviousLine,
  });
  const mode = RENDERER_MODES[display.mode];
  return {
    mode,
    safeAreaGuideActive: state.safeAreaGuideActive,
    text: display.text,
    roleLabel: display.roleLabel,
    previousLine: display.previousLine,
    // Without a line id, the operator has chosen something other than the cue.
    isStageDirection:
      cueIndex !== null && display.lineId !== null && isProjectionStageLine(payload.lines[cueIndex]),
    language: display.language,
    presetId: state.presetId,
    visual: buildRendererVisual(preset, setup),
    debug: { cueIndex, lineId: display.lineId, reason: display.hiddenReason },
  };
}

/** Content of an output without a valid show package. */
export function createBlackProjectionModel(): ProjectionRendererModel {
  return {
    mode: "blackout",
    safeAreaGuideActive: false,
    text: "",
    roleLabel: null,
    previousLine: null,
    isStageDirection: false,
    language: DEFAULT_PROJECTION_PRESET.language,
    presetId: DEFAULT_PROJECTION_PRESET.id,
    visual: buildRendererVisual(DEFAULT_PROJECTION_PRESET, DEFAULT_PROJECTION_SETUP_STATE),
    debug: { cueIndex: null, lineId: null, reason: "No validated show package is active." },
  };
}

export function buildRendererVisual(
  preset: ProjectionPreset,
  setup: ProjectionSetup | undefined,
): ProjectionRendererVisual {
  const shadowMode = setup?.shadowMode ?? (preset.shadow ? "soft" : "off");
  const outlineMode = setup?.outlineMode ?? (preset.outline ? "thin" : "off");
  return {
    backgroundColor: preset.backgroundColor,
    textColor: preset.textColor,
    fontFamily: preset.fontFamily,
    fontSizePx: preset.fontSizePx,
    fontWeight: preset.fontWeight,
    lineHeight: preset.lineHeight,
    verticalPosition: VERTICAL_POSITIONS[preset.verticalAnchor],
    horizontalAlign: preset.horizontalAlign,
    safeAreaPercent: preset.safeAreaPercent,
    maxWidthPercent: preset.maxWidthPercent,
    maxLines: preset.maxLines,
    offsetXPercent: setup?.offsetXPercent ?? 0,
    offsetYPercent: setup?.offsetYPercent ?? 0,
    shadow: shadowMode !== "off",
    shadowMode,
    outline: outlineMode !== "off",
    outlineMode,
  };
}
