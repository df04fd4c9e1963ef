import { projectionSettingsSharedCopy } from "@lanternquill/projection-core/settings/projection-settings-copy";
import { fillText } from "@lanternquill/texts/fill-text";

type PreviewCueControlsProps = {
  readonly locale: string;
  /** Counted from 0. */
  readonly cueIndex: number;
  readonly cueCount: number;
  readonly onStep: (direction: -1 | 1) => void;
  readonly onShowLongest: () => void;
};

/** Chooses the cue on which the outputs are calibrated. */
export function PreviewCueControls({
  locale,
  cueIndex,
  cueCount,
  onStep,
  onShowLongest,
}: PreviewCueControlsProps) {
  const { labels, actions } = projectionSettingsSharedCopy(locale);
  return (
    <div className="preview-cue-controls">
      <p role="status">{fillText(labels.previewCue, { position: `${cueIndex + 1} / ${cueCount}` })}</p>
      <button type="button" className="button" onClick={() => onStep(-1)}>
        {actions.previousCue}
      </button>
      <button type="button" className="button" onClick={() => onStep(1)}>
        {actions.nextCue}
      </button>
      <button type="button" className="button" onClick={onShowLongest}>
        {actions.longestSentence}
      </button>
    </div>
  );
}
