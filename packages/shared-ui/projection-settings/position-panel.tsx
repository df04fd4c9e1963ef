import {
  PROJECTION_SETUP_OPTIONS,
  type ProjectionSettings,
} from "@lanternquill/projection-core/settings/output-setup";
import type { ProjectionSetupCopy } from "./editor-choices";
import { ProjectionSettingsNudgeControl } from "./nudge-control";
import { ProjectionSettingsChoiceGroup } from "./setting-fields";
import type { EditSettings } from "./settings-edits";

type ProjectionSetupPositionPanelProps = {
  readonly copy: ProjectionSetupCopy;
  readonly settings: ProjectionSettings;
  readonly edit: EditSettings;
};

/** Where the captions stand on the screen. */
export function ProjectionSetupPositionPanel({
  copy,
  settings: { preset, setup },
  edit,
}: ProjectionSetupPositionPanelProps) {
  const { sections, labels, position } = copy;
  return (
    <section className="settings-section">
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
        onChange={(horizontalAlign) => edit.preset({ horizontalAlign })}
      />
      <ProjectionSettingsNudgeControl
        copy={copy}
        offsetXPercent={setup.offsetXPercent}
        offsetYPercent={setup.offsetYPercent}
        onMove={(move) => edit.each((own) => ({ ...own, setup: { ...own.setup, ...move(own.setup) } }))}
      />
    </section>
  );
}
