import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { outputChanged } from "../show/actions/show-change";
import { configuredOutputModels } from "../show/configured-outputs";
import { activationBlocked } from "../show/locks";
import { scheduleRecoveryStateWrite } from "../show/recovery/recovery-state-write";
import type { ShowState } from "../show/show-state";
import { resolveProjectionWindowMutationRejection } from "../windows/projection-mutation-policy";
import { failedResult } from "./failed-result";

/** Opens an output on a display. It is black until the show, the operator or a preview changes that. */
export function openProjection(
  show: ShowState,
  { outputId, displayId }: { readonly outputId: ProjectionOutputId; readonly displayId: string },
): DodazezevActionResult {
  const { windows } = show;
  if (!show.dozAccess.allowsLocal()) return actionResult(false, "doz_unlock_failed");
  const openOutputs = windows.getProjectionState().outputs.filter(({ open }) => open);
  const own = openOutputs.find((output) => output.outputId === outputId);
  if (own)
    return own.displayId === displayId ? actionResult(true, "ok") : actionResult(false, "display_in_use");

  const rejection = resolveProjectionWindowMutationRejection({
    action: "open",
    displayOccupied: openOutputs.some((output) => output.displayId === displayId),
    outputConfigured: configuredOutputModels(show).some(
      (output) => output.outputId === outputId && output.enabled,
    ),
    packageActivationRunning: activationBlocked(show),
    // A live show may continue after its package has expired.
    packageAvailable: show.showLive || show.packageAdmission.isValid(),
  });
  if (rejection) return actionResult(false, rejection);

  outputChanged(show, outputId);
  try {
    if (!windows.openNamedProjection(outputId, displayId)) {
      // The revision has changed, so the other outputs need it. Otherwise their reports would be ignored.
      windows.broadcastSnapshot();
      return actionResult(false, "display_missing");
    }
  } catch (error) {
    return failedResult("internal_error", "DODAZEZEV_PROJECTION_OPEN_WINDOW_FAILED", error);
  }
  show.liveLifecycle.clearRecovery();
  show.readinessTracker.outputOpened(outputId);
  if (show.showLive) windows.clearProjectionRecovery(outputId);
  scheduleRecoveryStateWrite(show);
  windows.broadcastSnapshot();
  return actionResult(true, "ok");
}

/** Always allowed, because the operator must be able to take a picture off the display. */
export function closeProjection(
  { readinessTracker, windows }: ShowState,
  { outputId }: { readonly outputId: ProjectionOutputId },
): DodazezevActionResult {
  readinessTracker.invalidateOutput(outputId);
  windows.closeProjection(outputId);
  return actionResult(true, "ok");
}
