import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { ProjectionSettingsActionButton } from "@lanternquill/shared-ui/projection-settings/action-button";
import { fillText } from "@lanternquill/texts/fill-text";

type PreviewFooterProps = {
  readonly locale: string;
  /** For example "3 / 120". */
  readonly cuePosition: string;
  readonly hidesNames: boolean;
  readonly skipsStageDirections: boolean;
  readonly isTestCardShown: boolean;
  readonly onHideNames: (hides: boolean) => void;
  readonly onSkipStageDirections: (skips: boolean) => void;
  readonly onStep: (direction: -1 | 1) => void;
  readonly onShowLongest: () => void;
  readonly onTestCard: () => void;
};

/** Controls for the preview cue, and for what the captions leave out. */
export function PreviewFooter(props: PreviewFooterProps) {
  const { labels, actions } = getDozCopy(props.locale).projectionV1.projectionSetup;
  const options = [
    { label: actions.hideCharacterNames, isOn: props.hidesNames, set: props.onHideNames },
    {
      label: actions.skipStageDirections,
      isOn: props.skipsStageDirections,
      set: props.onSkipStageDirections,
    },
  ];
  return (
    <footer className="live-preview__footer">
      <span>{fillText(labels.cuePosition, { position: props.cuePosition })}</span>
      {options.map(({ label, isOn, set }) => (
        <label key={label}>
          <input
            type="checkbox"
            checked={isOn}
            onChange={({ currentTarget }) => set(currentTarget.checked)}
          />{" "}
          {label}
        </label>
      ))}
      <div className="live-preview__cues">
        <ProjectionSettingsActionButton onClick={props.onShowLongest}>
          {actions.longestSentence}
        </ProjectionSettingsActionButton>
        <ProjectionSettingsActionButton onClick={() => props.onStep(-1)}>
          {actions.previousCue}
        </ProjectionSettingsActionButton>
        <ProjectionSettingsActionButton onClick={() => props.onStep(1)}>
          {actions.nextCue}
        </ProjectionSettingsActionButton>
        <ProjectionSettingsActionButton isPrimary={props.isTestCardShown} onClick={props.onTestCard}>
          {actions.testCard}
        </ProjectionSettingsActionButton>
      </div>
    </footer>
  );
}
