/*
 * Renders the three subtitle options as toggles and works out which are locked and what their
 * tooltips say. QLab control locks all three; otherwise skipping stage directions has a lock of
 * its own, and the other two share one.
 */
import type { OperatorControlBarActions, OperatorControlBarModel } from "../console-records";
import { OperatorConsoleToggle } from "./operator-console-toggle";

type SubtitleOptionsProps = Pick<
  OperatorControlBarModel,
  | "copy"
  | "skipStage"
  | "hideCharacterNames"
  | "showPreviousLine"
  | "skipStageDisabled"
  | "mobileSubtitleControlsDisabled"
  | "qlabControlActive"
  | "navigationState"
> &
  Pick<
    OperatorControlBarActions,
    "setSkipStage" | "onToggleHideCharacterNames" | "onToggleShowPreviousLine"
  > & {
    /** Tooltip: QLab must be disconnected before an option can change. */
    readonly qlabHint: string;
  };

export function SubtitleOptions({ copy, qlabControlActive, qlabHint, ...props }: SubtitleOptionsProps) {
  const { mobileSubtitleControlsDisabled } = props;
  // The projector preview doesn't lock this option: with only mobileSubtitleControlsDisabled set,
  // it can still be changed.
  const isSkipLocked = props.skipStageDisabled || qlabControlActive;
  const arePhoneOptionsLocked = mobileSubtitleControlsDisabled || qlabControlActive;

  // Stays undefined if neither cause applies, and the toggle then uses its label as the tooltip.
  // QLab is tested first, so its hint wins when both causes apply. A skip option locked only by
  // skipStageDisabled finds no text here and falls back to the navigation's reason.
  let lockText: string | undefined;
  if (qlabControlActive) lockText = qlabHint;
  else if (mobileSubtitleControlsDisabled) lockText = copy.mobileControlsProjectorPreviewNotice;

  return (
    <>
      <OperatorConsoleToggle
        label={copy.skipStageDirections}
        title={isSkipLocked ? (lockText ?? props.navigationState.reason) : undefined}
        checked={props.skipStage}
        disabled={isSkipLocked}
        onChange={props.setSkipStage}
      />
      <OperatorConsoleToggle
        label={copy.hideCharacterNames}
        title={lockText}
        checked={props.hideCharacterNames}
        disabled={arePhoneOptionsLocked}
        onChange={() => void props.onToggleHideCharacterNames()}
      />
      <OperatorConsoleToggle
        label={copy.showPreviousLine}
        title={lockText}
        checked={props.showPreviousLine}
        disabled={arePhoneOptionsLocked}
        onChange={() => void props.onToggleShowPreviousLine()}
      />
    </>
  );
}
