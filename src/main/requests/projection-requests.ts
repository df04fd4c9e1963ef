import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { configuredOutputModels } from "../show/configured-outputs";
import { activationBlocked } from "../show/locks";
import { scheduleRecoveryStateWrite } from "../show/recovery/recovery-state-write";
import type { ShowState } from "../show/show-state";
import { resolveProjectionWindowMutationRejection } from "../windows/projection-mutation-policy";
import type { DodazezevWindowManager } from "../windows/window-manager";

/** Opens an output on a display. It is black until the show, the operator or a preview gives it a picture. */
export function openProjection(
  show: ShowState,
  windows: DodazezevWindowManager,
  { outputId, displayId }: { readonly outputId: ProjectionOutputId; readonly displayId: string },
): DodazezevActionResult {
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
    // A show that is live goes on when its package runs out.
    packageAvailable: show.showLive || show.packageAdmission.isValid(),
  });
  if (rejection) return actionResult(false, rejection);

  show.readinessTracker.invalidateOutput(outputId);
  show.projectionRenderRevision += 1;
  try {
    if (!windows.openNamedProjection(outputId, displayId)) {
      // The other outputs must draw the new revision, or what they tell of their picture counts no more.
      windows.broadcastSnapshot();
      return actionResult(false, "display_missing");
    }
  } catch {
    return actionResult(false, "internal_error", "DODAZEZEV_PROJECTION_OPEN_WINDOW_FAILED");
  }
  show.liveLifecycle.clearRecovery();
  show.readinessTracker.outputOpened(outputId);
  if (show.showLive) windows.clearProjectionRecovery(outputId);
  scheduleRecoveryStateWrite(show);
  windows.broadcastSnapshot();
  return actionResult(true, "ok");
}

/** The operator can always take a picture off the wall, also while the show is live. */
export function closeProjection(
  { readinessTracker }: ShowState,
  windows: DodazezevWindowManager,
  { outputId }: { readonly outputId: ProjectionOutputId },
): DodazezevActionResult {
  readinessTracker.invalidateOutput(outputId);
  windows.closeProjection(outputId);
  return actionResult(true, "ok");
}
