/*
 * Derives one of three states from the latest snapshot: manual, following or waiting. While
 * waiting, it lists the conditions with those already met ticked, and offers a way to prepare the
 * cues. The toggle sends a request over the bridge but doesn't change the shown state itself. That
 * happens when the parent passes a new snapshot.
 */
import { useState } from "react";
import type { QlabBridge } from "../../../common/contract/controller-bridge";
import type { QlabWorkspaceSnapshot } from "../../../common/qlab/window-contract";
import { formatQlabCopy, qlabPageCopy } from "../../../common/texts/qlab-page-copy";
import { showEntryCopy } from "../../../common/texts/show-list-copy";
import { copiedCuesNotice } from "./placement/copied-cues-notice";

type QlabFollowPanelProps = {
  /**
   * Asks for just the one method it calls, so a caller can pass a small substitute for the bridge.
   */
  readonly bridge: { readonly qlab: Pick<QlabBridge, "input"> };
  readonly snapshot: QlabWorkspaceSnapshot | null;
  readonly locale: string;
  readonly onPrepareQlab: () => void;
  readonly show: {
    readonly live: boolean;
    readonly blackout: boolean;
    readonly phonesInSync: boolean;
  };
};

/** Shows whether QLab leads the show or what is missing, and lets the operator take over. */
export function QlabFollowPanel({ bridge, snapshot, locale, onPrepareQlab, show }: QlabFollowPanelProps) {
  // True from the press until the answer, to keep a second press from sending another request.
  const [isBusy, setIsBusy] = useState(false);
  // Must stay below `useState`, because React needs the same hooks on each render, even when
  // nothing is shown.
  if (!snapshot?.platformSupported) return null;

  const { follow, armed, lastInput } = snapshot.input;
  const copy = qlabPageCopy(locale);
  const copies = copiedCuesNotice(snapshot, locale);
  // Asks for the opposite of the mode in the snapshot with which the panel was last rendered.
  const switchFollowing = async () => {
    setIsBusy(true);
    try {
      await bridge.qlab.input(follow ? "manual" : "follow");
    } finally {
      // Also runs if the call fails. Otherwise the button would stay disabled and the operator
      // couldn't take over.
      setIsBusy(false);
    }
  };

  // Manual mode is checked first, so it is shown even if the input is armed. Following without
  // being armed leaves the state at waiting.
  let state = { name: "waiting", text: copy.followWaiting };
  if (!follow) state = { name: "manual", text: copy.manualOn };
  else if (armed) state = { name: "following", text: copy.followOn };
  // The line about the phones stands outside the conditions, as it is useful in each state of a
  // live show. The last GO is named by its cue number, or by its label if the number is null. The
  // toggle is available in all three states, so the operator can switch to manual even before QLab
  // leads.
  return (
    <div className="qlab-follow">
      <p className="qlab-follow__state" data-state={state.name} role="status">
        {state.text}
      </p>
      {state.name === "waiting" && (
        <>
          <p>{copy.followIntro}</p>
          <ul>
            <Condition isMet={snapshot.confirmedCueSet} text={copy.checkCues}>
              {copies && `${copies} `}
              <button
                type="button"
                id="qlab-prepare-cues"
                className="lnq-operator-button"
                onClick={onPrepareQlab}
              >
                {showEntryCopy(locale).goToPrepareQlab}
              </button>
            </Condition>
            <Condition isMet={show.live} text={copy.checkLive} />
            <Condition isMet={!show.blackout} text={copy.checkBlackoutOff} />
            {/* The program only connects to QLab during a live show. */}
            {show.live && (
              <Condition isMet={snapshot.input.receiver === "connected"} text={copy.checkReceiver} />
            )}
          </ul>
        </>
      )}
      {show.live && (
        <p>
          {show.phonesInSync ? "✓" : "○"} {copy.checkPhonesSynced}
        </p>
      )}
      {lastInput && <p>{formatQlabCopy(copy.lastGo, { cue: lastInput.cueNumber ?? lastInput.label })}</p>}
      <button
        type="button"
        id="qlab-follow-toggle"
        className="lnq-operator-button"
        disabled={isBusy}
        onClick={() => void switchFollowing()}
      >
        {follow ? copy.switchManual : copy.resumeFollow}
      </button>
    </div>
  );
}

type ConditionProps = {
  readonly isMet: boolean;
  readonly text: string;
  /** A button that helps to meet the condition. Hidden when it is met. */
  readonly children?: React.ReactNode;
};

/**
 * The mark shows the result as text, and `data-met` carries the same value as an attribute. The
 * children disappear as soon as the condition is met.
 */
function Condition({ isMet, text, children }: ConditionProps) {
  return (
    <li className="qlab-follow__condition" data-met={isMet}>
      <span>{isMet ? "✓" : "○"}</span> {text} {!isMet && children}
    </li>
  );
}
