/*
 * Builds the console's footer from the host's model and actions: cue transport with subtitle
 * options in the middle, notices and QLab control in the status area. The only state held here is
 * the text of the jump field; the rest comes in through props. A jump ends in the same cleanup
 * whether it was typed and confirmed by the host or chosen from the results and reported through
 * `jumped`.
 */
import { type RefObject, useEffect, useEffectEvent, useState } from "react";
import type {
  OperatorControlBarActions,
  OperatorControlBarModel,
  OperatorControlState,
} from "../console-records";
import { operatorAuxiliaryCopy } from "../copy/auxiliary-copy";
import { useDozLocale } from "../copy/copy-provider";
import { OperatorConsoleCueTransport } from "./operator-console-cue-transport";
import { OperatorConsoleFooter } from "./operator-console-footer";
import { QlabControl } from "./qlab-control";
import { StatusNotices } from "./status-notices";
import { SubtitleOptions } from "./subtitle-options";

export type OperatorControlChannelBarProps = OperatorControlBarModel &
  OperatorControlBarActions & {
    /** Set to the element around the cue controls. */
    readonly transport?: RefObject<HTMLDivElement | null>;
  };

/** Footer of the console, with the controls that the operator needs at every cue. */
export function OperatorControlChannelBar(props: OperatorControlChannelBarProps) {
  const { copy, navigationState, previousState, nextState, blackoutState } = props;
  const auxiliaryCopy = operatorAuxiliaryCopy(useDozLocale().locale);
  const [jumpText, setJumpText] = useState("");

  // Clears and leaves the field after a successful jump to `text`. The current text is read from
  // the DOM, because a jump that had to wait still sees the jumpText of the render in which it
  // started.
  const finishJump = (text: string) => {
    const field = document.querySelector<HTMLInputElement>("#jump-cue");
    // The operator has already typed the next jump.
    if (field?.value !== text) return;
    setJumpText("");
    // Otherwise the next Space would be typed here instead of triggering a blackout.
    field.blur();
  };
  const jump = async () => {
    // Text made up of spaces and a locked navigation both end here, before the host is called.
    if (jumpText.trim() === "" || navigationState.disabled) return;
    // If the host answers false, the text and the focus stay as they are.
    if (await props.onJumpSequence(jumpText)) finishJump(jumpText);
  };
  // finishJump is a new function on each render. As an effect event it can be called from the
  // effect below without being a dependency, which would run the effect after every render.
  const finishChosenJump = useEffectEvent(finishJump);
  const { jumped = null } = props;
  // Runs when `jumped` is a different object, even if its text is the same as before, so the host
  // has to pass a new record for each chosen result and keep the same one otherwise.
  useEffect(() => {
    if (jumped) finishChosenJump(jumped.text);
  }, [jumped]);

  return (
    <OperatorConsoleFooter
      fixed
      className={`${props.footerTone}${props.lowGlareMode ? " lnq-operator-console-footer--low-glare" : ""}`}
      utility={props.auxiliaryUtility}
      transport={
        <OperatorConsoleCueTransport
          ref={props.transport}
          currentCueLabel={copy.lineLabel}
          currentCueValue={props.currentSequence}
          jumpInputId="jump-cue"
          jumpButtonId="jump-submit"
          jumpActionLabel={copy.jumpAction}
          jumpPlaceholder={copy.jumpPlaceholder}
          jumpValue={jumpText}
          jumpDisabled={navigationState.disabled}
          jumpResults={props.jumpResults}
          onJump={() => void jump()}
          onJumpValueChange={setJumpText}
          optionControls={<SubtitleOptions {...props} qlabHint={auxiliaryCopy.qlabActiveOptionsHint} />}
          navigationDisabledReason={reasonIfDisabled(navigationState)}
          previousId="previous-cue"
          previousLabel={copy.previousTitle}
          previousDisabled={previousState.disabled}
          previousDisabledReason={previousState.reason}
          onPrevious={() => void props.goPrevious()}
          nextId="next-cue"
          nextLabel={copy.nextTitle}
          nextDisabled={nextState.disabled}
          nextDisabledReason={nextState.reason}
          onNext={() => void props.goNext()}
          blackoutId="blackout"
          blackoutLabel={copy.blackout}
          blackoutActive={props.blackoutActive}
          blackoutDisabled={blackoutState.disabled}
          blackoutDisabledReason={reasonIfDisabled(blackoutState)}
          onToggleBlackout={() => void props.onToggleBlackout()}
        />
      }
      status={
        <>
          <StatusNotices {...props} />
          <QlabControl {...props} copy={auxiliaryCopy} />
        </>
      }
    />
  );
}

/** Hosts may provide a reason even if the control is enabled. */
function reasonIfDisabled({ disabled, reason }: OperatorControlState): string | undefined {
  // For example, { disabled: false, reason: "Not ready." } gives undefined.
  return disabled ? reason : undefined;
}
