import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { ProjectionSetupAdvancedPanel } from "@lanternquill/shared-ui/projection-settings/advanced-panel";
import { ProjectionSetupBasicPanel } from "@lanternquill/shared-ui/projection-settings/basic-panel";
import { ProjectionSetupPositionPanel } from "@lanternquill/shared-ui/projection-settings/position-panel";
import { ProjectionSetupPresetToolbar } from "@lanternquill/shared-ui/projection-settings/preset-toolbar";
import {
  withAdvancedDefaults,
  withBasicDefaults,
} from "@lanternquill/shared-ui/projection-settings/setting-defaults";
import type { DodazezevActionResult } from "../../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { projectionToolbarCopy } from "../../../common/texts/projection-toolbar-copy";
import { outputName } from "../console/output-name";
import type { SettingsFiles } from "./settings-files";
import type { useSettingsEditor } from "./use-settings-editor";

type SettingsSectionsProps = {
  readonly snapshot: DodazezevSnapshot;
  readonly editor: ReturnType<typeof useSettingsEditor>;
  readonly files: SettingsFiles;
  readonly report: (failure: DodazezevActionResult | undefined, operation: string) => void;
};

/** The look of the captions on every screen. */
export function SettingsSections({ snapshot, editor, files, report }: SettingsSectionsProps) {
  const { locale, package: activePackage } = snapshot;
  const { selected, visible, edit } = editor;
  if (!selected) return null;
  const { output, settings } = selected;
  const copy = getDozCopy(locale).projectionV1.projectionSetup;
  const isAutomatic = settings.setup.fontSizeMode === "auto";
  const idOf = (id: string) => visible.find((one) => one.output.outputId === id)?.output.outputId;
  const { outputId } = output;
  /** A file that the operator did not choose after all is no failure. */
  const run = async (operation: string, work: Promise<DodazezevActionResult>) => {
    const result = await work;
    if (result.code !== "cancelled") report(result.ok ? undefined : result, operation);
  };
  const section = { copy, settings, edit };
  return (
    <>
      <SaveState snapshot={snapshot} hasDrafts={editor.drafts.size > 0} />
      <ProjectionSetupPresetToolbar
        copy={copy}
        presetName={settings.preset.name}
        setPresetName={(name) => edit.preset({ name })}
        savePreset={() => void run("save", files.save(outputId))}
        exportPresetFile={() => void run("export", files.exportPreset(outputId))}
        openImportPresetFile={() => void run("import", files.importPreset(outputId))}
      />
      <ProjectionSetupPositionPanel {...section} />
      <ProjectionSetupBasicPanel
        {...section}
        locale={locale}
        shownFontSize={isAutomatic ? output.model.visual.fontSizePx : settings.preset.fontSizePx}
        onAutoFit={() => void editor.autoFit()}
        onSafeModeChange={(isSafe) => void editor.setSafeMode(isSafe)}
        screens={visible.map((one) => ({
          outputId: one.output.outputId,
          label: outputName(one.output.outputId, locale),
          language: one.settings.preset.language,
        }))}
        selectedOutputId={output.outputId}
        screenCount={editor.screenCount}
        mode={editor.mode}
        languages={activePackage?.languages ?? []}
        onScreenCountChange={(count) => void editor.setScreenCount(count)}
        onCopySettings={editor.copyFrom}
        onModeChange={(mode) => void editor.changeMode(mode)}
        onSelectScreen={(id) => {
          const outputId = idOf(id);
          if (outputId) editor.selectOutput(outputId);
        }}
        onLanguageChange={(id, language) => {
          const outputId = idOf(id);
          if (outputId) editor.setLanguage(outputId, language);
        }}
      />
      <ProjectionSetupAdvancedPanel {...section} />
      <div className="setting-field__choices">
        <button
          type="button"
          className="button"
          title={copy.tooltips.restoreBasicDefaults}
          onClick={() => edit.each(withBasicDefaults)}
        >
          {copy.actions.restoreBasicDefaults}
        </button>
        <button
          type="button"
          className="button"
          title={copy.tooltips.restoreAdvancedDefaults}
          onClick={() => edit.each(withAdvancedDefaults)}
        >
          {copy.actions.restoreAdvancedDefaults}
        </button>
        <button
          type="button"
          className="button"
          disabled={!editor.drafts.has(outputId) && !output.settings.dirty && !output.settings.savedLocal}
          onClick={() => void run("restore", files.restorePreset(outputId))}
        >
          {copy.actions.restoreShowPreset}
        </button>
      </div>
    </>
  );
}

function SaveState({ snapshot, hasDrafts }: { snapshot: DodazezevSnapshot; hasDrafts: boolean }) {
  const copy = projectionToolbarCopy(snapshot.locale);
  const states = snapshot.projection.outputs.map(({ settings }) => settings.saveState);
  const isSaving = hasDrafts || states.some((state) => state === "pending" || state === "saving");
  const hasFailed = states.includes("failed");
  return (
    <p className="settings-save-state" role="status" data-failed={hasFailed}>
      {hasFailed ? copy.saveSettingsFailed : isSaving ? copy.savingSettings : copy.autoSaved}
    </p>
  );
}
