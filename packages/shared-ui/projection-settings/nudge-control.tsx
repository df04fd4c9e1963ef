/*
 * Shifts the captions in steps with four arrow buttons and a reset button. A press builds a
 * function from old offsets to new ones and hands it to `onMove`, so nothing is stored here. The
 * offset props feed just the readout, which is shown above the pad and announced when it changes.
 */
import { fillText } from "@lanternquill/texts/fill-text";
import { formatSignedPercent } from "@lanternquill/texts/signed-percent";
import { useAnnouncedChange } from "../announcements/use-announcement";
import type { ProjectionSetupCopy } from "./editor-choices";
import { clampPercent } from "./editor-numbers";

/**
 * Ten presses from 0 reach the limit of 20 in `clampPercent`.
 */
const STEP_PERCENT = 2;

type Offsets = { readonly offsetXPercent: number; readonly offsetYPercent: number };

type ProjectionSettingsNudgeControlProps = Offsets & {
  readonly copy: ProjectionSetupCopy;
  /** Passes a function instead of values, because each edited output moves from its own position. */
  readonly onMove: (move: (offsets: Offsets) => Offsets) => void;
};

export function ProjectionSettingsNudgeControl({
  copy: { labels, actions },
  offsetXPercent,
  offsetYPercent,
  onMove,
}: ProjectionSettingsNudgeControlProps) {
  // An axis given 0 is left unclamped, so a larger offset from a preset survives a move along the
  // other axis. From x 30 and y 0, down gives x 30 and y 2, but left gives x 20, because 28 is
  // over the limit.
  const moveBy = (x: -1 | 0 | 1, y: -1 | 0 | 1) =>
    onMove((from) => ({
      offsetXPercent: x ? clampPercent(from.offsetXPercent + x * STEP_PERCENT) : from.offsetXPercent,
      offsetYPercent: y ? clampPercent(from.offsetYPercent + y * STEP_PERCENT) : from.offsetYPercent,
    }));
  const arrows = [
    { place: "up", sign: "↑", name: actions.moveSubtitlesUp, move: () => moveBy(0, -1) },
    { place: "left", sign: "←", name: actions.moveSubtitlesLeft, move: () => moveBy(-1, 0) },
    { place: "right", sign: "→", name: actions.moveSubtitlesRight, move: () => moveBy(1, 0) },
    { place: "down", sign: "↓", name: actions.moveSubtitlesDown, move: () => moveBy(0, 1) },
  ];
  // Built from the props, so it describes the one output shown, even if the move changes several.
  const readout = fillText(labels.fineTuneReadout, {
    x: formatSignedPercent(offsetXPercent),
    y: formatSignedPercent(offsetYPercent),
  });
  useAnnouncedChange(readout);
  return (
    <fieldset className="setting-field">
      <legend>{labels.fineTune}</legend>
      <p>{readout}</p>
      <div className="nudge-pad" dir="ltr">
        {arrows.map(({ place, sign, name, move }) => (
          <button
            key={place}
            type="button"
            className="button"
            data-place={place}
            aria-label={name}
            onClick={move}
          >
            {sign}
          </button>
        ))}
        <button
          type="button"
          className="button"
          data-place="reset"
          onClick={() => onMove(() => ({ offsetXPercent: 0, offsetYPercent: 0 }))}
        >
          {actions.resetOffset}
        </button>
      </div>
    </fieldset>
  );
}
