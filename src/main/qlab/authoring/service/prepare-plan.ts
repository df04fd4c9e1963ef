/*
 * Works out what a send would do and keeps the result under a random id, so that a later call can
 * carry out just what was shown. The request is admitted and exported before QLab is touched; then
 * QLab is tidied, its targets are discovered and the destination is read. Those readings decide
 * between a ready plan, which is stored, and a blocked preview, which is only returned. The stored
 * readback and changes are the baseline for the check before writing.
 */
import { randomUUID } from "node:crypto";
import { QlabAuthoringPreviewSchema } from "../../../../common/qlab/authoring-records";
import type { QlabAuthoringActionResult } from "../../../../common/qlab/window-contract";
import { AuthoringFailure } from "../placement/authoring-failure";
import { previewChanges } from "../placement/preview-changes";
import { actionResult, refused, refusedFor } from "./action-result";
import { admitRequest, exportSelection } from "./admission";
import type { AuthoringContext } from "./authoring-context";
import { PLAN_TTL_MS, type QlabAuthoringPlan } from "./authoring-plan";
import { assertNoOtherCopy, discoverTargetsSafe, findPlace, readTargetSafe } from "./target-checks";

/** Previews what sending the captions would change. Only a plan that can be carried out is stored. */
export async function preparePlan(
  context: AuthoringContext,
  plans: Map<string, QlabAuthoringPlan>,
  requested: unknown,
): Promise<QlabAuthoringActionResult> {
  const admitted = admitRequest(context, requested);
  if (admitted instanceof AuthoringFailure) return refusedFor(admitted);
  const { request, active } = admitted;
  const localExport = exportSelection(context, request, active);
  const { manifest, selectedRows, packageId, showId, jobId } = localExport;
  context.report(0, selectedRows.length, "checking");

  // May select the last finished caption, so that the next ones follow it.
  await context.adapter.cleanUp();
  // Discovery has to follow the cleanup, which can change the selection that the anchor is
  // compared with below.
  const place = findPlace(await discoverTargetsSafe(context), request.target);
  if (place instanceof AuthoringFailure) return refusedFor(place);
  const { anchorCueUniqueId } = request.target;
  // A null anchor skips this check. Whether the destination needs one is decided later, when its
  // cues have been counted.
  if (anchorCueUniqueId !== null && anchorCueUniqueId !== place.selectedAnchorUniqueId) {
    return refused(
      "target_changed",
      "Select the intended direct-child anchor cue in QLab, then prepare again.",
    );
  }
  const initialReadback = await readTargetSafe(context, request.target, jobId);
  await assertNoOtherCopy(context, active, localExport, request.target);
  // Reached only if the target could be read and the check for other copies didn't throw, so a
  // failed attempt leaves no attestation.
  context.attest(request.target, active);

  const { changes, counts, isNumberTaken } = previewChanges(request, selectedRows, initialReadback);
  const { cueCount, identity, isDemoMode } = initialReadback;
  let obstacle: string | null = null;
  // With 3 captions to create and 12 cues present, a missing anchor blocks the plan, as their
  // position would be undefined. In an empty destination, or if there are only updates, no anchor
  // is needed.
  if (counts.create > 0 && cueCount > 0 && anchorCueUniqueId === null) {
    obstacle = "Choose a selected direct-child anchor for insertion into a non-empty QLab destination.";
  } else if (counts.conflict > 0) {
    obstacle = "Resolve the selected cue conflicts and prepare again.";
  }
  // An obstacle takes precedence over the Demo mode advice, which is shown with a ready plan and
  // doesn't block it.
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
  // There is no await between this check and storing the plan, so a cancellation can't slip in and
  // leave a plan behind.
  if (context.scope.isAborted) return actionResult(false, "cancelled");
  if (obstacle !== null) {
    const blocked = actionResult(false, "conflict", { preview, message });
    return isNumberTaken ? { ...blocked, reason: "number_taken" } : blocked;
  }
  plans.set(preview.planId, {
    preview,
    request,
    sourcePackage: active,
    localExport,
    initialReadback,
    changes,
    phase: "idle",
    cancelRequested: false,
  });
  return actionResult(true, "ok", { preview, message });
}

const DEMO_MODE_ADVICE =
  "QLab does not report Demo mode. You confirmed this is a normal, non-Demo workspace; QLab may still reject authoring.";
