import type { ProjectionSetupCopy } from "./editor-choices";
import { ProjectionSettingsTextField } from "./setting-fields";

type ProjectionSetupPresetToolbarProps = {
  readonly copy: ProjectionSetupCopy;
  readonly presetName: string;
  readonly setPresetName: (name: string) => void;
  readonly savePreset: () => void;
  readonly exportPresetFile: () => void;
  readonly openImportPresetFile: () => void;
};

export function ProjectionSetupPresetToolbar(props: ProjectionSetupPresetToolbarProps) {
  const { labels, actions, tooltips } = props.copy;
  const buttons = [
    { name: actions.savePreset, title: tooltips.savePreset, run: props.savePreset },
    { name: actions.downloadPreset, title: tooltips.downloadPreset, run: props.exportPresetFile },
    { name: actions.uploadPreset, title: tooltips.uploadPreset, run: props.openImportPresetFile },
  ];
  return (
    <div className="preset-toolbar">
      <ProjectionSettingsTextField
        label={labels.presetName}
        value={props.presetName}
        onType={(text) => {
          // A blank at the end may be on its way to a second word, and an emptied name to another one.
          const name = text.trim();
          if (name && name !== props.presetName) props.setPresetName(name);
        }}
      />
      {buttons.map(({ name, title, run }) => (
        <button key={name} type="button" className="button" title={title} onClick={run}>
          {name}
        </button>
      ))}
    </div>
  );
}
