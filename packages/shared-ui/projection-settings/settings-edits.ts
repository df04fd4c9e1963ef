import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import { SAFE_MODE_MAX_LINES } from "@lanternquill/projection-core/settings/setup-options";
import type { ProjectionSetup } from "@lanternquill/projection-core/settings/setup-schema";

/** An edit by the operator: returns the new settings of an output for its current ones. */
export type SettingsEdit = (settings: ProjectionSettings) => ProjectionSettings;

/** Functions that change the settings of all edited outputs. */
export type EditSettings = {
  readonly each: (edit: SettingsEdit) => void;
  readonly preset: (changes: Partial<ProjectionPreset>) => void;
  readonly setup: (changes: Partial<ProjectionSetup>) => void;
};

export function editSettings(each: (edit: SettingsEdit) => void): EditSettings {
  return {
    each,
    preset: (changes) => each((settings) => ({ ...settings, preset: { ...settings.preset, ...changes } })),
    setup: (changes) => each((settings) => ({ ...settings, setup: { ...settings.setup, ...changes } })),
  };
}

export const withSafeMode: SettingsEdit = ({ preset, setup }) => ({
  preset: { ...preset, maxLines: SAFE_MODE_MAX_LINES },
  setup: { ...setup, bestModeEnabled: true },
});

/** Sets the text size and turns off its automatic calculation. */
export function withManualFontSize(fontSizePx: number): SettingsEdit {
  return ({ preset, setup }) => ({
    preset: { ...preset, fontSizePx },
    setup: { ...setup, fontSizeMode: "manual" },
  });
}
