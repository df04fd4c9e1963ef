import { resolveProjectionOutputDimensions, resolveProjectionOutputProfileOption } from "./output-profile";
import type { ProjectionPreset } from "./preset-schema";
import type { ProjectionSetup } from "./setup-schema";

export * from "./auto-font-size";
export * from "./output-profile";
export { PROJECTION_SETUP_LIMITS } from "./setup-limits";
export * from "./setup-options";

export type ProjectionSettings = {
  readonly preset: ProjectionPreset;
  readonly setup: ProjectionSetup;
};

export const DEFAULT_PROJECTION_SETUP_STATE: ProjectionSetup = {
  bestModeEnabled: true,
  customScreenWidth: "",
  customScreenHeight: "",
  emptyCueMode: "blackout",
  fontSizeMode: "auto",
  offsetXPercent: 0,
  offsetYPercent: 0,
  outlineMode: "off",
  screenCount: "1",
  secondaryLanguage: "",
  shadowMode: "soft",
  tertiaryLanguage: "",
};

/** In px. The maximum side that can be sent to a projection window. */
const LONGEST_CANVAS_SIDE = 16_384;

/**
 * Returns the size of the canvas for an output and its previews. If a saved custom size is too large, returns the
 * default size of the profile.
 */
export function resolveOutputCanvas({ preset, setup }: ProjectionSettings): {
  readonly width: number;
  readonly height: number;
} {
  const shape = { ...setup, outputProfile: preset.outputProfile };
  const canvas = resolveProjectionOutputDimensions(shape);
  if (Math.max(canvas.width, canvas.height) <= LONGEST_CANVAS_SIDE) return canvas;
  return resolveProjectionOutputDimensions({ ...shape, customScreenWidth: "", customScreenHeight: "" });
}

/** Changes the screen shape of an output and sets the matching geometry. The look stays the same. */
export function applyProjectionOutputProfileDefaults(
  settings: ProjectionSettings,
  outputProfile: string,
): ProjectionSettings {
  const { value, defaults } = resolveProjectionOutputProfileOption(outputProfile);
  return {
    preset: {
      ...settings.preset,
      outputProfile: value,
      verticalAnchor: defaults.verticalAnchor,
      safeAreaPercent: defaults.safeAreaPercent,
      maxWidthPercent: defaults.maxWidthPercent,
      maxLines: defaults.maxLines,
    },
    setup: {
      ...settings.setup,
      customScreenWidth: String(defaults.screenWidth),
      customScreenHeight: String(defaults.screenHeight),
    },
  };
}

export const PROJECTION_SETUP_EXPERIENCE_VERSION = 1;

/** One output's settings as the controller window shows them. */
export type ProjectionSettingsPresentation = ProjectionSettings & {
  readonly experienceVersion: typeof PROJECTION_SETUP_EXPERIENCE_VERSION;
  readonly effective: Pick<ProjectionSetup, "outlineMode" | "shadowMode"> & {
    readonly characterNamesMode: "show" | "hide";
  };
};

export function presentProjectionSettings({
  preset,
  setup,
}: ProjectionSettings): ProjectionSettingsPresentation {
  return {
    experienceVersion: PROJECTION_SETUP_EXPERIENCE_VERSION,
    preset: { ...preset },
    setup: { ...setup },
    effective: {
      characterNamesMode: preset.showCharacterNames ? "show" : "hide",
      outlineMode: setup.outlineMode,
      shadowMode: setup.shadowMode,
    },
  };
}
