import { randomUUID } from "node:crypto";
import {
  QlabAuthoringPreviewSchema,
  type QlabAuthoringTarget,
  type QlabAuthoringTargetSummary,
} from "../../../../common/qlab/authoring-records";
import type { QlabAuthoringActionResult } from "../../../../common/qlab/window-contract";
import { AuthoringFailure } from "../placement/authoring-failure";
import { previewChanges } from "../placement/preview-changes";
import { QlabAutomationError } from "../scripts/automation-error";
import { actionResult, refused } from "./action-result";
import { admitRequest, exportSelection } from "./admission";
import type { AuthoringContext } from "./authoring-context";
import { PLAN_TTL_MS, type QlabAuthoringPlan } from "./authoring-plan";
import { assertWorkspaceSelection, readTargetSafe } from "./target-checks";
import { findTargetHazard } from "./target-safety";

/** Shows what sending the captions would change. Only a plan that may be carried out is kept. */
export async function preparePlan(
  context: AuthoringContext,
  plans: Map<string, QlabAuthoringPlan>,
  requested: unknown,
): Promise<QlabAuthoringActionResult> {
  const admitted = admitRequest(context, requested);
  if (admitted instanceof AuthoringFailure) return refused(admitted.code, admitted.message);
  const { request, active } = admitted;
  const localExport = exportSelection(context, request, active);
  const { manifest, selectedRows, packageId, showId, jobId } = localExport;
  context.report(0, selectedRows.length, "checking");

  const place = await findPlace(context, request.target);
  if (!place) {
    return refused("target_changed", "The selected QLab workspace or cue list is no longer available.");
  }
  const { anchorCueUniqueId } = request.target;
  if (anchorCueUniqueId !== null && anchorCueUniqueId !== place.selectedAnchorUniqueId) {
    return refused(
      "target_changed",
      "Select the intended direct-child anchor cue in QLab, then prepare again.",
    );
  }
  // A workspace that may not be changed is not read either, and the reason is known now.
  const knownHazard = findTargetHazard(place, request.normalWorkspaceConfirmed);
  if (knownHazard !== null) return refused("target_unavailable", knownHazard);
  const initialReadback = await readTargetSafe(context, request.target, jobId);
  await assertWorkspaceSelection(context, active, localExport, request.target);
  const hazard = findTargetHazard(initialReadback, request.normalWorkspaceConfirmed);
  if (hazard === null) context.attest(request.target, active);

  const { changes, counts } = previewChanges(request, selectedRows, initialReadback);
  const { cueCount, identity, isDemoMode } = initialReadback;
  let obstacle = hazard;
  if (obstacle === null && counts.create > 0 && cueCount > 0 && anchorCueUniqueId === null) {
    obstacle = "Choose a selected direct-child anchor for insertion into a non-empty QLab destination.";
  } else if (obstacle === null && counts.conflict > 0) {
    obstacle = "Resolve the selected cue conflicts and prepare again.";
  }
  const message = obstacle ?? (isDemoMode === null ? DEMO_MODE_ADVICE : null);
  const preview = QlabAuthoringPreviewSchema.parse({
    planId: randomUUID(),
    packageId,
    showId,
    jobId,
    sourceRevisionId: manifest.show.sourceRevisionId,
    target: { ...place, parentCueUniqueId: identity.parentCueUniqueId, cueCount },
    expiresAt: new Date(context.options.access.now() + PLAN_TTL_MS).toISOString(),
    status: obstacle === null ? "ready" : "blocked",
    ...(message !== null && { message }),
    changes,
    counts,
  });
  if (context.scope.isAborted) return actionResult(false, "cancelled");
  if (obstacle !== null) {
    return actionResult(false, hazard === null ? "conflict" : "target_unavailable", { preview, message });
  }
  plans.set(preview.planId, {
    preview,
    request,
    sourcePackage: active,
    selectedRows,
    initialReadback,
    changes,
    phase: "idle",
    cancelRequested: false,
  });
  return actionResult(true, "ok", { preview, message });
}

const DEMO_MODE_ADVICE =
  "QLab does not report Demo mode. You confirmed this is a normal, non-Demo workspace; QLab may still reject authoring.";

/** The place as QLab has it now; undefined when it is gone. */
async function findPlace(
  { adapter }: AuthoringContext,
  target: QlabAuthoringTarget,
): Promise<QlabAuthoringTargetSummary | undefined> {
  const { status, targets, message, diagnosticCode } = await adapter.discoverTargets();
  if (status !== "available") {
    const code = status === "automation_denied" ? status : "target_unavailable";
    const cause = new QlabAutomationError("failed", diagnosticCode);
    throw new AuthoringFailure(code, message ?? "QLab is not available.", cause);
  }
  return targets.find(
    ({ workspaceUniqueId, cueListUniqueId, parentCueUniqueId }) =>
      workspaceUniqueId === target.workspaceUniqueId &&
      cueListUniqueId === target.cueListUniqueId &&
      (parentCueUniqueId === target.parentCueUniqueId ||
        (target.placement === "end" && parentCueUniqueId === null)),
  );
}
