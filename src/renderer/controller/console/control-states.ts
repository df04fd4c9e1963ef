import type { OperatorControlState } from "@lanternquill/shared-ui/operator-console/console-records";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import { showLifecycleCopy } from "@lanternquill/shared-ui/operator-console/copy/show-lifecycle-copy";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { dodazezevReadinessAllowsGoLive } from "../../../common/contract/show-readiness";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { qlabPageCopy } from "../../../common/texts/qlab-page-copy";
import { packageRefusalMessage } from "../page/package-refusal";

export type ConsoleControlStates = {
  readonly navigationState: OperatorControlState;
  readonly previousState: OperatorControlState;
  readonly nextState: OperatorControlState;
  readonly blackoutState: OperatorControlState;
  readonly intermission: OperatorControlState;
  /** State of the button that starts and ends the show. */
  readonly liveDisabled: OperatorControlState;
};

/** Decides which controls of the console are enabled, and gives the reason for the disabled ones. */
export function presentControlStates({
  snapshot,
  currentIndex,
  isQlabArmed,
}: {
  readonly snapshot: DodazezevSnapshot;
  readonly currentIndex: number | null;
  readonly isQlabArmed: boolean;
}): ConsoleControlStates {
  const { locale, phase, package: activePackage, localStatus, phoneControl } = snapshot;
  const copy = dodazezevCopy(locale);

  const reason = navigationReason(snapshot);
  const enabled: OperatorControlState = { disabled: false, reasonKey: null, reason };
  let showState = enabled;
  if (!activePackage) {
    showState = { disabled: true, reasonKey: "show_required", reason };
  } else if (localStatus !== "ready") {
    showState = { disabled: true, reasonKey: "projection_not_ready", reason };
  }

  // The operator can always take the captions off the stage, even if QLab moves the cues or the controls are paused.
  const blackoutState = phase === "live" ? enabled : showState;
  const navigationState: OperatorControlState = isQlabArmed
    ? { disabled: true, reasonKey: "qlab_control", reason: qlabPageCopy(locale).consoleLocked }
    : showState;

  const cueCount = activePackage?.cueCount ?? 0;
  const { lineLabel } = getDozCopy(locale).projectionV1.operatorShell.controlChannelBar;
  const position = `${lineLabel} ${currentIndex === null ? "—" : currentIndex + 1} / ${cueCount}`;
  const stepState = (isAtEnd: boolean): OperatorControlState =>
    navigationState.disabled
      ? navigationState
      : { disabled: isAtEnd, reasonKey: "cue_boundary", reason: position };

  return {
    navigationState,
    previousState: stepState(currentIndex === null || currentIndex === 0),
    nextState: stepState(currentIndex === null || currentIndex >= cueCount - 1),
    blackoutState,
    intermission:
      phoneControl.status === "connected"
        ? { disabled: false, reasonKey: null }
        : {
            disabled: true,
            reasonKey: "phone_control_unavailable",
            reason: phoneControl.status === "replaced" ? copy.phoneReplaced : copy.phoneOffline,
          },
    liveDisabled: liveState(snapshot),
  };
}

function navigationReason(snapshot: DodazezevSnapshot): string {
  const { locale, phase, package: activePackage, showReadiness } = snapshot;
  if (!activePackage) return dodazezevCopy(locale).noPackageHint;
  if (!showReadiness.checks.packageValidated) return packageRefusalMessage(snapshot);
  // The hint below is only about going live.
  if (phase === "live") return getDozCopy(locale).projectionV1.subtitleUpdates.paused;
  const { cannotSaveHint, calibrationHint } = dodazezevCopy(locale);
  return showReadiness.checks.recoveryLedgerWritable ? calibrationHint : cannotSaveHint;
}

/**
 * A live show can always be ended. The next one can start once that is saved on this computer, even if the phones
 * haven't received the end yet.
 */
function liveState(snapshot: DodazezevSnapshot): OperatorControlState {
  const { locale, phase, localStatus, showReadiness, cloudEnd } = snapshot;
  const isEndUnsaved = cloudEnd.localRecoveryFailed;
  const isBlocked = localStatus !== "ready" || !dodazezevReadinessAllowsGoLive(showReadiness) || isEndUnsaved;
  if (phase === "live" || !isBlocked) return { disabled: false, reasonKey: null };
  const reason = isEndUnsaved ? showLifecycleCopy(locale).leaveShowBlocked : navigationReason(snapshot);
  return { disabled: true, reasonKey: "show_not_ready", reason };
}
