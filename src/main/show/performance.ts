/*
 * Starts, ends and leaves a show by changing the shared `ShowState`, and answers each request with
 * a result code. Going live checks first and changes the state only when nothing can refuse any
 * more. Ending works the other way round: the local show stops before the code waits for the
 * phones. Leaving is refused until the show has ended and its End no longer blocks.
 */
import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import type { DodazezevOperatorAction } from "../../common/contract/operator-action";
import { dodazezevReadinessAllowsGoLive } from "../../common/contract/show-readiness";
import type { ImportedPackage } from "../packages/imported-package";
import { applyLocalCueAction, startLocalCuePerformance } from "./local-cue-session";
import { activationBlocked, goLiveLocked, leaveLocked } from "./locks";
import { endOutputRecovery, publishPhoneState, pushAndWriteDown, raiseRenderRevision } from "./show-change";
import { currentLocalStatus, currentReadiness } from "./show-readiness";
import { isAnyOutputOpen, type ShowState } from "./show-state";

// The beginning and the end of a performance.

export async function goLive(
  show: ShowState,
  activePackage: ImportedPackage,
  action: Extract<DodazezevOperatorAction, { readonly type: "go_live" }>,
): Promise<DodazezevActionResult> {
  const { packageId, cueCount } = activePackage.verified.manifest;
  if (!mayGoLive(show)) return actionResult(false, "not_ready");
  // A request may name the package it was meant for. If another one is open by now, it is refused;
  // without an id, it applies to the open package.
  if (action.packageId !== undefined && action.packageId !== packageId) {
    return actionResult(false, "not_ready");
  }

  const isLocalOnly = action.audience === "local";
  if (isLocalOnly) {
    if (!(await show.dozAccess.startLocalOnly())) return actionResult(false, "cancelled");
    // While the phones were let go, anything may have happened to the show.
    const isUnchanged = show.activePackage === activePackage && show.dozAccess.allowsLocal();
    // The checks above are out of date after the `await`: the package may have been replaced, a
    // quit begun or a lock closed. Without this second look, the show could start with the cue
    // count of a package that is no longer open.
    if (!isUnchanged || show.quitDraining || activationBlocked(show) || !mayGoLive(show)) {
      return actionResult(false, "not_ready");
    }
  } else {
    // This branch doesn't wait, so the first checks still hold. The state of the phones becomes
    // part of the detail code.
    const phones = show.dozAccess.prepareGoLive();
    if (phones !== "ready") {
      return actionResult(false, "cloud_not_connected", `DODAZEZEV_GO_LIVE_${phones.toUpperCase()}`);
    }
  }

  // No `await` from here to the end, so no other action can run between these changes and see a
  // show that is half live.
  show.projectionState = startLocalCuePerformance(show.projectionState, action, cueCount);
  raiseRenderRevision(show);
  show.showLive = true;
  show.windows.clearProjectionSettingsPreviews();
  endOutputRecovery(show);
  show.liveLifecycle.setLive(true);
  pushAndWriteDown(show, action);
  if (!isLocalOnly) publishPhoneState(show, action);
  return actionResult(true, "ok");
}

/**
 * `goLiveLocked` includes a live show, so a second request to go live is answered with
 * `not_ready`.
 */
function mayGoLive(show: ShowState): boolean {
  return (
    !goLiveLocked(show) &&
    currentLocalStatus(show) === "ready" &&
    dodazezevReadinessAllowsGoLive(currentReadiness(show))
  );
}

/** The show here ends at once and in every case; the answer tells whether that is written down and confirmed. */
export async function endShow(
  show: ShowState,
  activePackage: ImportedPackage,
): Promise<DodazezevActionResult> {
  const { dozAccess } = show;
  if (show.showLive) {
    const { cueCount } = activePackage.verified.manifest;
    const action = { type: "end_show" } as const;
    show.showLive = false;
    // An output that is still open keeps the displays awake, and quitting still needs a
    // confirmation.
    show.liveLifecycle.setLive(isAnyOutputOpen(show));
    // Blackout and end are both applied before the state is pushed, so the outputs don't get a
    // step in between.
    const blackedOut = applyLocalCueAction(show.projectionState, { type: "blackout" }, cueCount);
    show.projectionState = applyLocalCueAction(blackedOut, action, cueCount);
    raiseRenderRevision(show);
    pushAndWriteDown(show, action);
  } else if (!mayRetryEnd(show)) {
    // Without a live show, only a failed End may be repeated. A repeat skips the local changes and
    // goes straight to the phones and the disk.
    return actionResult(false, "not_ready");
  }
  const isConfirmed = await dozAccess.end();
  // Checked before the confirmation: if the phones have confirmed but the record failed, the
  // answer is still `local_storage_failed`, and `mayRetryEnd` allows another try.
  if (dozAccess.endRecoveryFailed()) return actionResult(false, "local_storage_failed");
  return isConfirmed ? actionResult(true, "ok") : actionResult(false, "control_unavailable");
}

/** An earlier End was not confirmed by the cloud, or not written down here. */
export function mayRetryEnd({ services, dozAccess }: ShowState): boolean {
  return services.connectedControl.endStatus().retryAvailable || dozAccess.endRecoveryFailed();
}

/**
 * Closes the open outputs before access is given up. If the receipt can't be written, the outputs
 * stay closed, although the answer is a failure.
 */
export async function leaveShow(show: ShowState): Promise<DodazezevActionResult> {
  const { windows, dozAccess, readinessTracker } = show;
  if (show.showLive) return actionResult(false, "live_locked");
  if (leaveLocked(show)) return actionResult(false, "control_unavailable");
  for (const { outputId, open } of windows.getProjectionState().outputs) {
    if (!open) continue;
    readinessTracker.invalidateOutput(outputId);
    windows.closeProjection(outputId);
  }
  if (await dozAccess.leave()) return actionResult(true, "ok");
  return actionResult(false, "local_storage_failed", "DODAZEZEV_LEAVE_LOCAL_RECEIPT_WRITE_FAILED");
}
