import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { ProjectionSetupAdvancedPanel } from "@lanternquill/shared-ui/projection-settings/advanced-panel";
import { ProjectionSetupBasicPanel } from "@lanternquill/shared-ui/projection-settings/basic-panel";
import { ProjectionSetupPositionPanel } from "@lanternquill/shared-ui/projection-settings/position-panel";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { projectionToolbarCopy } from "../../../common/texts/projection-toolbar-copy";
import { outputName } from "../console/output-name";
import type { useSettingsEditor } from "./use-settings-editor";

type SettingsSectionsProps = {
  readonly snapshot: DodazezevSnapshot;
  readonly editor: ReturnType<typeof useSettingsEditor>;
};

/** The look of the captions on every screen. */
export function SettingsSections({ snapshot, editor }: SettingsSectionsProps) {
  const { locale, package: activePackage } = snapshot;
  const { selected, visible, edit } = editor;
  if (!selected) return null;
  const { output, settings } = selected;
  const copy = getDozCopy(locale).projectionV1.projectionSetup;
  const isAutomatic = settings.setup.fontSizeMode === "auto";
  const idOf = (id: string) => visible.find((one) => one.output.outputId === id)?.output.outputId;
  const section = { copy, settings, edit };
  return (
    <>
      <SaveState snapshot={snapshot} hasDrafts={editor.drafts.size > 0} />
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
