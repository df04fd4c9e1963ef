/*
 * Lets the operator choose where the captions stand: an anchor for each axis, a fine offset, and a
 * guide that can be switched on. The panel keeps no state. It shows the values of `settings`,
 * sends changes through `edit`, and leaves the guide to its caller.
 */
import {
  PROJECTION_SETUP_OPTIONS,
  type ProjectionSettings,
} from "@lanternquill/projection-core/settings/output-setup";
import { ProjectionSettingsActionButton } from "./action-button";
import type { ProjectionSetupCopy } from "./editor-choices";
import { ProjectionSettingsNudgeControl } from "./nudge-control";
import { ProjectionSettingsChoiceGroup } from "./setting-fields";
import type { EditSettings } from "./settings-edits";

type ProjectionSetupPositionPanelProps = {
  readonly copy: ProjectionSetupCopy;
  readonly settings: ProjectionSettings;
  /**
   * The two anchors are written as the same value to the edited outputs through `preset`. The
   * nudge goes through `each` instead, so that outputs at x 0 and x 4 move to 2 and 6 and keep
   * their distance.
   */
  readonly edit: EditSettings;
  /**
   * Sets both the look and the pressed state of the guide button, which changes only once the
   * caller passes a new value after `onGuideToggle`.
   */
  readonly isGuideShown: boolean;
  readonly onGuideToggle: () => void;
};

/** Fields for the position of the captions on the screen. */
export function ProjectionSetupPositionPanel({
  copy,
  settings: { preset, setup },
  edit,
  isGuideShown,
  onGuideToggle,
}: ProjectionSetupPositionPanelProps) {
  const { sections, labels, position, actions } = copy;
  return (
    <section className="settings-section position-panel">
      <h2>{sections.position}</h2>
      <ProjectionSettingsChoiceGroup
        label={labels.vertical}
        value={preset.verticalAnchor}
        options={PROJECTION_SETUP_OPTIONS.verticalAnchors.map((value) => ({ value, label: position[value] }))}
        onChange={(verticalAnchor) => edit.preset({ verticalAnchor })}
      />
      <ProjectionSettingsChoiceGroup
        label={labels.horizontal}
        value={preset.horizontalAlign}
        options={PROJECTION_SETUP_OPTIONS.horizontalAlignments.map((value) => ({
          value,
          label: position[value],
        }))}
        areSides
        onChange={(horizontalAlign) => edit.preset({ horizontalAlign })}
      />
      <ProjectionSettingsNudgeControl
        copy={copy}
        offsetXPercent={setup.offsetXPercent}
        offsetYPercent={setup.offsetYPercent}
        onMove={(move) => edit.each((own) => ({ ...own, setup: { ...own.setup, ...move(own.setup) } }))}
      />
      <ProjectionSettingsActionButton
        isPrimary={isGuideShown}
        isPressed={isGuideShown}
        onClick={onGuideToggle}
      >
        {actions.showSafeAreaGuide}
      </ProjectionSettingsActionButton>
    </section>
  );
}
