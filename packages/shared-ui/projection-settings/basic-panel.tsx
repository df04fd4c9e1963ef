/*
 * Renders the main part of the projection settings: the safe mode checkbox, the screen fields
 * beside the text fields, and a button that restores the defaults. It holds no state and passes
 * edits on to its owner.
 */
import type { ReactNode } from "react";
import { ProjectionSettingsActionButton } from "./action-button";
import { ScreenFields, type ScreenFieldsProps } from "./screen-fields";
import { withBasicDefaults } from "./setting-defaults";
import { TextFields } from "./text-fields";

type ProjectionSetupBasicPanelProps = ScreenFieldsProps & {
  /**
   * Passed separately from the settings, and handed to the text fields as it is.
   */
  readonly shownFontSize: number;
  /** Explains what a size in px means on this screen. */
  readonly sizeHelp: ReactNode;
  readonly onAutoFit: () => void;
  /**
   * The checkbox shows bestModeEnabled from the setup. Unless the owner changes that value in
   * response, React sets the box back to its old state.
   */
  readonly onSafeModeChange: (isSafe: boolean) => void;
};

export function ProjectionSetupBasicPanel({
  shownFontSize,
  sizeHelp,
  onAutoFit,
  onSafeModeChange,
  ...props
}: ProjectionSetupBasicPanelProps) {
  // These stay in props as well, because the screen fields get that object whole. The four props
  // taken out above don't reach them.
  const { copy, settings, edit } = props;
  const { sections, labels, actions, tooltips } = copy;
  return (
    <section className="settings-section">
      <header>
        <h2>{sections.basicSetup}</h2>
        <label title={tooltips.safeMode}>
          <input
            type="checkbox"
            checked={settings.setup.bestModeEnabled}
            onChange={({ currentTarget }) => onSafeModeChange(currentTarget.checked)}
          />{" "}
          {labels.safeMode}
        </label>
      </header>
      <div className="settings-section__columns">
        <div>
          <h3>{sections.screen}</h3>
          <ScreenFields {...props} />
        </div>
        <div>
          {sizeHelp}
          <h3>{sections.text}</h3>
          <TextFields
            copy={copy}
            settings={settings}
            edit={edit}
            shownFontSize={shownFontSize}
            onAutoFit={onAutoFit}
          />
        </div>
      </div>
      <div className="settings-section__end">
        <ProjectionSettingsActionButton
          title={tooltips.restoreBasicDefaults}
          onClick={() => edit.each(withBasicDefaults)}
        >
          {actions.restoreBasicDefaults}
        </ProjectionSettingsActionButton>
      </div>
    </section>
  );
}
