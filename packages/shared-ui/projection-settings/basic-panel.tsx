import { ScreenFields, type ScreenFieldsProps } from "./screen-fields";
import { TextFields } from "./text-fields";

type ProjectionSetupBasicPanelProps = ScreenFieldsProps & { readonly shownFontSize: number };

export function ProjectionSetupBasicPanel({ shownFontSize, ...props }: ProjectionSetupBasicPanelProps) {
  const { copy, settings, edit } = props;
  const { sections } = copy;
  return (
    <section className="settings-section">
      <h2>{sections.basicSetup}</h2>
      <div className="settings-section__columns">
        <div>
          <h3>{sections.screen}</h3>
          <ScreenFields {...props} />
        </div>
        <div>
          <h3>{sections.text}</h3>
          <TextFields copy={copy} settings={settings} edit={edit} shownFontSize={shownFontSize} />
        </div>
      </div>
    </section>
  );
}
