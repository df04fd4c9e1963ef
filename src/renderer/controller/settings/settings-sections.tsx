/*
 * Connects the settings editor to the two shared panels for the look of the captions. Values flow
 * down from the selected output, the snapshot and the editor's list of visible outputs. Changes
 * flow back through the editor's methods, and nothing is stored here. The basic panel also gets
 * the list of screens and the scale texts, while the advanced one needs just the copy, the
 * settings and `edit`.
 */
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { ProjectionSetupAdvancedPanel } from "@lanternquill/shared-ui/projection-settings/advanced-panel";
import { ProjectionSetupBasicPanel } from "@lanternquill/shared-ui/projection-settings/basic-panel";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { outputLetter } from "../../../common/output-letter";
import { projectionToolbarCopy } from "../../../common/texts/projection-toolbar-copy";
import { outputName } from "../outputs/output-name";
import type { SettingsScales } from "./settings-scales";
import type { EditedOutput, useSettingsEditor } from "./use-settings-editor";

type SettingsSectionsProps = {
  readonly snapshot: DodazezevSnapshot;
  /** Whether the settings are the selected surface. */
  readonly active: boolean;
  readonly editor: ReturnType<typeof useSettingsEditor>;
  readonly selected: EditedOutput;
  readonly scales: SettingsScales;
};

/** Settings for the look of the captions. */
export function SettingsSections({ snapshot, active, editor, selected, scales }: SettingsSectionsProps) {
  const { locale, package: activePackage } = snapshot;
  const { visible, edit } = editor;
  const { output, settings } = selected;
  const copy = getDozCopy(locale).projectionV1.projectionSetup;
  // In automatic mode the size in the preset isn't the one in use, so the panel shows the size
  // from the output's model instead.
  const isAutomatic = settings.setup.fontSizeMode === "auto";
  // The panel hands back ids as plain strings. Looking one up among the visible outputs gives it
  // the proper type again, or undefined if that output is no longer visible.
  const idOf = (id: string) => visible.find((one) => one.output.outputId === id)?.output.outputId;
  // Both panels get the same settings and the same `edit`, so a change in one shows up in the
  // other.
  const section = { copy, settings, edit };
  return (
    <>
      <ProjectionSetupBasicPanel
        {...section}
        locale={locale}
        shownFontSize={isAutomatic ? output.model.visual.fontSizePx : settings.preset.fontSizePx}
        sizeHelp={
          <div className="size-help">
            <p>{scales.canvas}</p>
            <p>{`${scales.preview} · ${scales.output}`}</p>
            <p>{projectionToolbarCopy(locale).scalingHint}</p>
          </div>
        }
        onAutoFit={() => void editor.autoFit()}
        onSafeModeChange={(isSafe) => void editor.setSafeMode(isSafe)}
        screens={visible.map((one) => ({
          outputId: one.output.outputId,
          label: outputName(one.output.outputId, locale),
          letter: outputLetter(one.output.outputId),
          language: one.settings.preset.language,
        }))}
        selectedOutputId={output.outputId}
        screenCount={editor.screenCount}
        mode={editor.mode}
        languages={activePackage?.languages ?? []}
        onScreenCountChange={(count) => void editor.setScreenCount(count)}
        isActive={active}
        onCopySettings={editor.copyFrom}
        onModeChange={(mode) => void editor.changeMode(mode)}
        onSelectScreen={(id) => {
          // An id that isn't visible is ignored, so the selection stays where it is.
          const outputId = idOf(id);
          if (outputId) editor.selectOutput(outputId);
        }}
        onLanguageChange={(id, language) => {
          // The language may be set for a screen other than the selected one, so the id comes from
          // the panel and not from `selected`.
          const outputId = idOf(id);
          if (outputId) editor.setLanguage(outputId, language);
        }}
      />
      <ProjectionSetupAdvancedPanel {...section} />
    </>
  );
}
