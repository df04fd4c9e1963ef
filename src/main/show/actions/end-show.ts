import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import type { ImportedPackage } from "../../packages/imported-package";
import { leaveLocked } from "../locks";
import type { ShowState } from "../show-state";
import { endLocalCuePerformance } from "./cue-action";
import { applyProjection, closeUnusedOutputs, pushAndSave, stageDirectionTimeline } from "./show-change";

/**
 * Always ends the show on this computer at once. The result reports whether that was saved, and confirmed by the cloud.
 */
export async function endShow(
  show: ShowState,
  activePackage: ImportedPackage,
): Promise<DodazezevActionResult> {
  const { dozAccess } = show;
  if (show.showLive) {
    const { manifest, cues } = activePackage.verified;
    show.projectionSettings.followPackage();
    const timeline = stageDirectionTimeline(cues.cues);
    applyProjection(show, endLocalCuePerformance(show.projectionState, manifest.cueCount, timeline));
    pushAndSave(show, { type: "end_show" });
    closeUnusedOutputs(show);
  } else if (!mayRetryEnd(show)) {
    return actionResult(false, "not_ready");
  }
  const isConfirmed = await dozAccess.end();
  if (dozAccess.endRecoveryFailed()) return actionResult(false, "local_storage_failed");
  return isConfirmed ? actionResult(true, "ok") : actionResult(false, "control_unavailable");
}

/** Whether an earlier End Show wasn't confirmed by the cloud, or wasn't saved on this computer. */
export function mayRetryEnd({ services, dozAccess }: ShowState): boolean {
  return services.connectedControl.endStatus().retryAvailable || dozAccess.endRecoveryFailed();
}

export async function leaveShow(show: ShowState): Promise<DodazezevActionResult> {
  const { windows, dozAccess, readinessTracker } = show;
  if (show.showLive) return actionResult(false, "live_locked");
  if (leaveLocked(show)) return actionResult(false, "control_unavailable");
  for (const { outputId, open } of windows.getProjectionState().outputs) {
    if (open) readinessTracker.invalidateOutput(outputId);
  }
  // Includes lost outputs. They have left their displays black, and without a show the operator couldn't change that.
  windows.closeAllProjections();
  if (await dozAccess.leave()) return actionResult(true, "ok");
  return actionResult(false, "local_storage_failed", "DODAZEZEV_LEAVE_LOCAL_RECEIPT_WRITE_FAILED");
}
