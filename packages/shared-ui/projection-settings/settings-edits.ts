import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import type { ProjectionSetup } from "@lanternquill/projection-core/settings/setup-schema";

/** One step of the operator. It reads what an output has and gives what it shall have. */
export type SettingsEdit = (settings: ProjectionSettings) => ProjectionSettings;

/** Changes every output that is being edited. */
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

/** Captions that must stay readable have no more lines. */
export const SAFE_MODE_MAX_LINES = 2;

export const withSafeMode: SettingsEdit = ({ preset, setup }) => ({
  preset: { ...preset, maxLines: SAFE_MODE_MAX_LINES },
  setup: { ...setup, bestModeEnabled: true },
});

/** A size that the operator gives takes the place of the automatic one. */
export function withManualFontSize(fontSizePx: number): SettingsEdit {
  return ({ preset, setup }) => ({
    preset: { ...preset, fontSizePx },
    setup: { ...setup, fontSizeMode: "manual" },
  });
}
