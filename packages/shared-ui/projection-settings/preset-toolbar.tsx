/*
 * Shows the name and status of the preset, with buttons to save it, download it or upload another.
 * It holds no state of its own: the buttons call straight back to the caller, and the name is
 * checked against the preset schema before it is passed on.
 */
import { ProjectionPresetSchema } from "@lanternquill/projection-core/settings/preset-schema";
import { ProjectionSettingsActionButton } from "./action-button";
import type { ProjectionSetupCopy } from "./editor-choices";
import { ProjectionSettingsTextField } from "./setting-fields";

export type PresetStatus = {
  readonly label: string;
  readonly detail: string;
  /**
   * Written to `data-tone` on the status label, so a style can depend on these exact words.
   */
  readonly tone: "ready" | "warning";
};

type ProjectionSetupPresetToolbarProps = {
  readonly copy: ProjectionSetupCopy;
  /**
   * The stored name. The field shows it again once it is left, so a text that was never valid
   * disappears then.
   */
  readonly presetName: string;
  readonly status: PresetStatus;
  readonly setPresetName: (name: string) => void;
  readonly savePreset: () => void;
  readonly exportPresetFile: () => void;
  readonly openImportPresetFile: () => void;
};

export function ProjectionSetupPresetToolbar(props: ProjectionSetupPresetToolbarProps) {
  const { copy, presetName, status } = props;
  const { labels, actions, tooltips } = copy;
  return (
    <section className="settings-section preset-toolbar">
      <ProjectionSettingsTextField
        label={labels.presetName}
        value={presetName}
        onType={(text) => {
          // Save the name only if it is valid. A trailing space may be followed by another word, and an empty field by
          // a new name. An invalid name would also block all other edits of this output.
          const { data: name } = ProjectionPresetSchema.shape.name.safeParse(text);
          // `safeParse` doesn't throw: for an invalid text, `data` is undefined and the stored
          // name stays. The comparison avoids an edit when the parsed name is the one already
          // stored.
          if (name && name !== presetName) props.setPresetName(name);
        }}
      />
      <div className="preset-toolbar__buttons">
        <h2>{labels.presetStatus}</h2>
        <ProjectionSettingsActionButton isPrimary title={tooltips.savePreset} onClick={props.savePreset}>
          {actions.savePreset}
        </ProjectionSettingsActionButton>
        <div className="preset-toolbar__files">
          <ProjectionSettingsActionButton title={tooltips.downloadPreset} onClick={props.exportPresetFile}>
            {actions.downloadPreset}
          </ProjectionSettingsActionButton>
          <ProjectionSettingsActionButton title={tooltips.uploadPreset} onClick={props.openImportPresetFile}>
            {actions.uploadPreset}
          </ProjectionSettingsActionButton>
        </div>
      </div>
      <p className="preset-toolbar__status">
        <span className="settings-status" data-tone={status.tone}>
          {status.label}
        </span>{" "}
        {status.detail}
      </p>
    </section>
  );
}
