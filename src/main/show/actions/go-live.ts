import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { dodazezevReadinessAllowsGoLive } from "../../../common/contract/show-readiness";
import type { ImportedPackage } from "../../packages/imported-package";
import { activationBlocked, goLiveLocked } from "../locks";
import { currentLocalStatus, currentReadiness } from "../readiness/show-readiness";
import type { ShowState } from "../show-state";
import { startLocalCuePerformance } from "./cue-action";
import { applyProjection, publishPhoneState, pushAndSave } from "./show-change";

export async function goLive(
  show: ShowState,
  activePackage: ImportedPackage,
  action: Extract<DodazezevOperatorAction, { readonly type: "go_live" }>,
): Promise<DodazezevActionResult> {
  const { packageId, cueCount } = activePackage.verified.manifest;
  if (!mayGoLive(show)) return actionResult(false, "not_ready");
  if (action.packageId !== undefined && action.packageId !== packageId) {
    return actionResult(false, "not_ready");
  }

  const isLocalOnly = action.audience === "local";
  if (isLocalOnly) {
    if (!(await show.dozAccess.startLocalOnly())) return actionResult(false, "cancelled");
    // The show may have changed while the phones were being disconnected.
    const isUnchanged = show.activePackage === activePackage && show.dozAccess.allowsLocal();
    if (!isUnchanged || show.quitDraining || activationBlocked(show) || !mayGoLive(show)) {
      return actionResult(false, "not_ready");
    }
  } else {
    const phones = show.dozAccess.prepareGoLive();
    if (phones !== "ready") {
      return actionResult(false, "cloud_not_connected", `DODAZEZEV_GO_LIVE_${phones.toUpperCase()}`);
    }
  }

  applyProjection(show, startLocalCuePerformance(show.projectionState, action, cueCount));
  show.windows.clearProjectionSettingsPreviews();
  show.liveLifecycle.clearRecovery();
  show.windows.clearProjectionRecovery();
  pushAndSave(show, action);
  if (!isLocalOnly) publishPhoneState(show, action);
  return actionResult(true, "ok");
}

/**
 * A new reason to refuse is a lock if something must end first, and a readiness check if the show or an output isn't in
 * order. Reasons that only concern the phones belong in `prepareGoLive`, because the show can also start without them.
 */
function mayGoLive(show: ShowState): boolean {
  return (
    !goLiveLocked(show) &&
    currentLocalStatus(show) === "ready" &&
    dodazezevReadinessAllowsGoLive(currentReadiness(show))
  );
}
