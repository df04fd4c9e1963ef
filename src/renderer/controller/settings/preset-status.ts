import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import type { PresetStatus } from "@lanternquill/shared-ui/projection-settings/preset-toolbar";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { projectionToolbarCopy } from "../../../common/texts/projection-toolbar-copy";
import type { useSettingsEditor } from "./use-settings-editor";

/** Describes whether all edits are saved, and what the operator should do about the selected screen. */
export function describePresetStatus(
  { locale, projection: { outputs } }: DodazezevSnapshot,
  { drafts, selected }: Pick<ReturnType<typeof useSettingsEditor>, "drafts" | "selected">,
): PresetStatus & { readonly hasFailed: boolean } {
  const toolbar = projectionToolbarCopy(locale);
  const { presetStatus } = getDozCopy(locale).projectionV1.projectionSetup;
  const states = outputs.map(({ settings }) => settings.saveState);
  const hasFailed = states.includes("failed");
  const isSaving = drafts.size > 0 || states.some((state) => state === "pending" || state === "saving");
  const isDirty = !!selected && (selected.output.settings.dirty || drafts.has(selected.output.outputId));
  const isSaved = selected?.output.settings.savedLocal;
  const { detail } = isDirty
    ? presetStatus.unsavedChanges
    : isSaved
      ? presetStatus.savedInThisBrowser
      : presetStatus.notSaved;
  return {
    label: hasFailed ? toolbar.saveSettingsFailed : isSaving ? toolbar.savingSettings : toolbar.autoSaved,
    detail,
    tone: hasFailed || isDirty ? "warning" : "ready",
    hasFailed,
  };
}
