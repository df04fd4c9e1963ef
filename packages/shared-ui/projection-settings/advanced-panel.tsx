/*
 * Renders the collapsible part of the projection settings with the less common choices. It keeps
 * no state: the values shown come from the settings prop, and a choice goes back through edit,
 * whose owner must supply new settings before the panel shows it. Choices are offered as strings,
 * so a handler turns its value back into a number, a known mode or a boolean before passing it on.
 * Some choices touch two fields that have to agree, and these are written in a single edit.
 */
import {
  PROJECTION_SETUP_OPTIONS,
  type ProjectionSettings,
} from "@lanternquill/projection-core/settings/output-setup";
import { ProjectionSettingsActionButton } from "./action-button";
import { ProjectionSettingsColorPicker } from "./color-picker";
import { numberChoices, type ProjectionSetupCopy } from "./editor-choices";
import { withAdvancedDefaults } from "./setting-defaults";
import { ProjectionSettingsChoiceGroup, ProjectionSettingsSelectField } from "./setting-fields";
import type { EditSettings } from "./settings-edits";

type ProjectionSetupAdvancedPanelProps = {
  readonly copy: ProjectionSetupCopy;
  readonly settings: ProjectionSettings;
  /**
   * The preset and setup functions take only the fields that change. The each function takes a
   * callback that gets settings and returns them with both parts changed as needed.
   */
  readonly edit: EditSettings;
};

export function ProjectionSetupAdvancedPanel({
  copy,
  settings: { preset, setup },
  edit,
}: ProjectionSetupAdvancedPanelProps) {
  // All visible words come from copy. The modes are also the keys of their labels in options, so a
  // new mode needs a label there.
  const { sections, labels, options, actions, tooltips } = copy;
  const { emptyCueModes, outlineModes, characterNameModes } = PROJECTION_SETUP_OPTIONS;
  // React isn't given the open state of the details element, so the browser keeps it, and an edit
  // that renders the panel again doesn't fold it up.
  return (
    <details className="settings-section">
      <summary>{sections.advancedSettings}</summary>
      <div className="settings-section__grid">
        <ProjectionSettingsSelectField
          label={labels.emptyCueMode}
          value={setup.emptyCueMode}
          options={emptyCueModes.map((value) => ({ value, label: options[value] }))}
          onChange={(chosen) => {
            // Looking the value up in the list gives it the type of a mode. A value that isn't
            // listed gives undefined and changes nothing.
            const emptyCueMode = emptyCueModes.find((mode) => mode === chosen);
            if (emptyCueMode) edit.setup({ emptyCueMode });
          }}
        />
        <ProjectionSettingsSelectField
          label={labels.lineHeight}
          value={String(preset.lineHeight)}
          options={numberChoices(PROJECTION_SETUP_OPTIONS.lineHeights, preset.lineHeight)}
          onChange={(chosen) => edit.preset({ lineHeight: Number(chosen) })}
        />
        <ProjectionSettingsSelectField
          label={labels.safeArea}
          value={String(preset.safeAreaPercent)}
          options={numberChoices(PROJECTION_SETUP_OPTIONS.safeAreas, preset.safeAreaPercent, "%")}
          onChange={(chosen) => edit.preset({ safeAreaPercent: Number(chosen) })}
        />
        <ProjectionSettingsSelectField
          label={labels.maxWidth}
          value={String(preset.maxWidthPercent)}
          options={numberChoices(PROJECTION_SETUP_OPTIONS.maxWidths, preset.maxWidthPercent, "%")}
          onChange={(chosen) => edit.preset({ maxWidthPercent: Number(chosen) })}
        />
        <ProjectionSettingsSelectField
          label={labels.outline}
          value={setup.outlineMode}
          options={outlineModes.map((value) => ({ value, label: options[value] }))}
          onChange={(chosen) => {
            const outlineMode = outlineModes.find((mode) => mode === chosen);
            if (!outlineMode) return;
            // The outline is stored twice: as a mode in the setup and as a boolean in the preset.
            // Both change in one edit so that they can't disagree: "off" gives false, and any
            // other mode gives true. The callback spreads own, the settings it is handed, rather
            // than the ones shown here, so their other fields stay as they are.
            edit.each((own) => ({
              preset: { ...own.preset, outline: outlineMode !== "off" },
              setup: { ...own.setup, outlineMode },
            }));
          }}
        />
        <ProjectionSettingsColorPicker
          copy={copy}
          label={labels.textColor}
          value={preset.textColor}
          options={PROJECTION_SETUP_OPTIONS.textColors}
          onChange={(textColor) => edit.preset({ textColor })}
        />
        <ProjectionSettingsColorPicker
          copy={copy}
          label={labels.backgroundColor}
          value={preset.backgroundColor}
          options={PROJECTION_SETUP_OPTIONS.backgroundColors}
          // A blackout must have the same colour as the background, or it would stand out.
          onChange={(color) => edit.preset({ backgroundColor: color, blackoutColor: color })}
        />
        <ProjectionSettingsChoiceGroup
          label={labels.speakerNames}
          value={preset.showCharacterNames ? "show" : "hide"}
          options={characterNameModes.map((value) => ({ value, label: options[value] }))}
          onChange={(mode) => edit.preset({ showCharacterNames: mode === "show" })}
        />
        <div className="settings-section__end">
          <ProjectionSettingsActionButton
            title={tooltips.restoreAdvancedDefaults}
            onClick={() => edit.each(withAdvancedDefaults)}
          >
            {actions.restoreAdvancedDefaults}
          </ProjectionSettingsActionButton>
        </div>
      </div>
    </details>
  );
}
