/*
 * Takes a stored plan through its one write: it refuses a plan that is gone, expired, busy or
 * cancelled, reads QLab again, and hands over to the batches only if nothing relevant differs from
 * the preview. The plan's phase is the lock and also decides its fate. A plan that fails in
 * "preflight" stays in the map until it expires, while one that reached "batch" is removed however
 * the sending ends.
 */
import type { QlabAuthoringActionResult } from "../../../../common/qlab/window-contract";
import { AuthoringFailure } from "../placement/authoring-failure";
import { previewChanges } from "../placement/preview-changes";
import { stableJson } from "../placement/stable-json";
import { targetFingerprint } from "../placement/target-fingerprint";
import type { QlabAuthoringTargetReadback } from "../reading/readback-records";
import { refused, refusedFor } from "./action-result";
import type { AuthoringContext } from "./authoring-context";
import type { QlabAuthoringPlan } from "./authoring-plan";
import { sendBatches } from "./send-batches";
import { assertNoOtherCopy, discoverTargetsSafe, findPlace, readTargetSafe } from "./target-checks";

/** Carries out a plan if the show and the workspace are still as the preview showed them. */
export async function executePlan(
  context: AuthoringContext,
  plans: Map<string, QlabAuthoringPlan>,
  planId: string,
): Promise<QlabAuthoringActionResult> {
  const plan = plans.get(planId);
  // A plan is refused from the very millisecond of its expiry, so one prepared at 0 ms with a
  // lifetime of 120,000 ms can last be started at 119,999 ms.
  if (!plan || Date.parse(plan.preview.expiresAt) <= context.options.access.now()) {
    plans.delete(planId);
    return refused("not_ready", "This QLab preview expired. Prepare the selection again.");
  }
  if (plan.phase !== "idle") {
    return refused("not_ready", "This QLab plan is already running or has completed.");
  }
  if (plan.cancelRequested || !context.mayAuthor(plan.sourcePackage)) {
    plans.delete(planId);
    return refused("cancelled", "QLab authoring was cancelled because the show or package state changed.");
  }
  // This must be set before the first await. A second call for the same plan then finds it busy
  // and can't write the captions twice.
  plan.phase = "preflight";
  try {
    const readback = await reviewPlan(context, plan);
    if (readback instanceof AuthoringFailure) return refusedFor(readback);
    plan.phase = "batch";
    return await sendBatches(context, plan, readback);
  } finally {
    // A plan that has begun to write can't be repeated. After a failed check it may be tried again.
    if (plan.phase === "batch") plans.delete(planId);
    plan.phase = "idle";
  }
}

/**
 * Reads the target again. The show needs no second check, because `mayAuthor` has compared the package, which never
 * changes.
 */
async function reviewPlan(
  context: AuthoringContext,
  plan: QlabAuthoringPlan,
): Promise<QlabAuthoringTargetReadback | AuthoringFailure> {
  const { request, sourcePackage, localExport } = plan;
  context.report(0, localExport.selectedRows.length, "checking");
  const place = findPlace(await discoverTargetsSafe(context), request.target);
  if (place instanceof AuthoringFailure) return place;
  const readback = await readTargetSafe(context, request.target, localExport.jobId);
  await assertNoOtherCopy(context, sourcePackage, localExport, request.target);
  // The request and rows are those of the preview, so a difference in the changes can only come
  // from what QLab now contains.
  const { changes, isNumberTaken } = previewChanges(request, localExport.selectedRows, readback);
  const { selectedStableCueKeys: keys } = request;
  // Both comparisons are needed: equal changes alone wouldn't show that the target differs in
  // something else that the fingerprint covers.
  const isAsReviewed =
    stableJson(changes) === stableJson(plan.changes) &&
    targetFingerprint(readback, keys) === targetFingerprint(plan.initialReadback, keys);
  if (isAsReviewed) return readback;
  return new AuthoringFailure(
    "target_changed",
    "The selected QLab cues or target changed after preview. Prepare again.",
    undefined,
    isNumberTaken ? "number_taken" : undefined,
  );
}
