import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import { isSameJson } from "@lanternquill/projection-core/validation/json-values";
import type { ProjectionOutputRuntime } from "../../../common/contract/controller-projection";
import type { UpdateProjectionSettingsRequest } from "../../../common/contract/requests/settings-requests";

/** Edited settings by output, until the show contains them. */
export type SettingsDrafts = ReadonlyMap<ProjectionOutputId, UpdateProjectionSettingsRequest>;

/** Returns the settings of an output with all pending edits applied. */
export function workingSettings(
  drafts: SettingsDrafts,
  { outputId, settings: { preset, setup } }: Pick<ProjectionOutputRuntime, "outputId" | "settings">,
): UpdateProjectionSettingsRequest {
  return drafts.get(outputId) ?? { outputId, preset, setup };
}

/** Removes the drafts that the outputs now contain. Returns the same map if there are none. */
export function reconcileProjectionSettingsDrafts(
  drafts: SettingsDrafts,
  outputs: readonly Pick<ProjectionOutputRuntime, "outputId" | "settings">[],
): SettingsDrafts {
  const arrived = outputs.filter(({ outputId, settings }) => {
    const draft = drafts.get(outputId);
    return draft && isSameJson(draft.preset, settings.preset) && isSameJson(draft.setup, settings.setup);
  });
  if (arrived.length === 0) return drafts;
  return new Map([...drafts].filter(([outputId]) => !arrived.some((output) => output.outputId === outputId)));
}

/**
 * Key that is equal for outputs with the same editable settings. Ignores what is different for each output, like the
 * language.
 */
export function editableProjectionSettingsKey({ preset, setup }: ProjectionSettings): string {
  const { id: _id, language: _language, fontSizePx, ...look } = preset;
  const { screenCount: _count, secondaryLanguage: _second, tertiaryLanguage: _third, ...shape } = setup;
  // An automatic text size depends on the language, so it may differ.
  return JSON.stringify([look, shape, setup.fontSizeMode === "manual" ? fontSizePx : null]);
}

export function projectionSettingsAreUnified(settings: readonly ProjectionSettings[]): boolean {
  return new Set(settings.map(editableProjectionSettingsKey)).size < 2;
}

/** Copies the settings of one output to another, which keeps its languages. */
export function copyEditableProjectionSettings(
  source: ProjectionSettings,
  { preset: { id, language }, setup }: ProjectionSettings,
): ProjectionSettings {
  const { screenCount, secondaryLanguage, tertiaryLanguage } = setup;
  return {
    preset: { ...source.preset, id, language },
    setup: { ...source.setup, screenCount, secondaryLanguage, tertiaryLanguage },
  };
}
