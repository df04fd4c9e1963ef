import { ScreenFields, type ScreenFieldsProps } from "./screen-fields";
import { TextFields } from "./text-fields";

type ProjectionSetupBasicPanelProps = ScreenFieldsProps & {
  readonly shownFontSize: number;
  readonly onAutoFit: () => void;
  readonly onSafeModeChange: (isSafe: boolean) => void;
};

export function ProjectionSetupBasicPanel({
  shownFontSize,
  onAutoFit,
  onSafeModeChange,
  ...props
}: ProjectionSetupBasicPanelProps) {
  const { copy, settings, edit } = props;
  const { sections, labels, tooltips } = copy;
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
    </section>
  );
}
