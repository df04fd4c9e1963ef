import type { QlabAuthoringActionResult } from "../../../../common/qlab/window-contract";
import { previewChanges } from "../placement/preview-changes";
import { stableJson } from "../placement/stable-json";
import { targetFingerprint } from "../placement/target-fingerprint";
import type { QlabAuthoringTargetReadback } from "../reading/readback-records";
import { refused } from "./action-result";
import { exportSelection } from "./admission";
import type { AuthoringContext } from "./authoring-context";
import type { QlabAuthoringPlan } from "./authoring-plan";
import type { QlabLocalExport } from "./local-export";
import { sendBatches } from "./send-batches";
import { assertWorkspaceSelection, readTargetSafe } from "./target-checks";
import { findTargetHazard } from "./target-safety";

/** Carries out what the operator was shown, if show and workspace are still the same. */
export async function executePlan(
  context: AuthoringContext,
  plans: Map<string, QlabAuthoringPlan>,
  planId: string,
): Promise<QlabAuthoringActionResult> {
  const plan = plans.get(planId);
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
  try {
    const admitted = await admitPlan(context, plan);
    if ("code" in admitted) return admitted;
    plan.phase = "batch";
    return await sendBatches(context, plan, admitted.localExport, admitted.readback);
  } finally {
    // What was written is never written again. What was only checked may be tried once more.
    if (plan.phase === "batch") plans.delete(planId);
    plan.phase = "idle";
  }
}

type Admitted = { readonly localExport: QlabLocalExport; readonly readback: QlabAuthoringTargetReadback };

async function admitPlan(
  context: AuthoringContext,
  plan: QlabAuthoringPlan,
): Promise<Admitted | QlabAuthoringActionResult> {
  const { request, sourcePackage, preview } = plan;
  plan.phase = "admission";
  const localExport = exportSelection(context, request, sourcePackage);
  if (localExport.manifest.show.sourceRevisionId !== preview.sourceRevisionId) {
    return refused(
      "source_changed",
      "The signed show source or Orrivane Cue Vezevod state changed after preview. Prepare again.",
    );
  }
  if (stableJson(localExport.selectedRows) !== stableJson(plan.selectedRows)) {
    return refused("source_changed", "The current export rows no longer match the reviewed preview.");
  }
  plan.phase = "preflight";
  context.report(0, localExport.selectedRows.length, "checking");
  const readback = await readTargetSafe(context, request.target, localExport.jobId);
  await assertWorkspaceSelection(context, sourcePackage, localExport, request.target);
  const hazard = findTargetHazard(readback, request.normalWorkspaceConfirmed);
  if (hazard !== null) return refused("target_unavailable", hazard);
  if (!isAsReviewed(plan, localExport, readback)) {
    return refused(
      "target_changed",
      "The selected QLab cues or target changed after preview. Prepare again.",
    );
  }
  if (!context.mayAuthor(sourcePackage)) {
    return refused("cancelled", "QLab authoring state changed before the first batch.");
  }
  return { localExport, readback };
}

function isAsReviewed(
  { request, changes: reviewed, initialReadback }: QlabAuthoringPlan,
  { selectedRows }: QlabLocalExport,
  readback: QlabAuthoringTargetReadback,
): boolean {
  const { changes, counts } = previewChanges(request, selectedRows, readback);
  const { selectedStableCueKeys: keys, target } = request;
  return (
    counts.conflict === 0 &&
    stableJson(changes) === stableJson(reviewed) &&
    targetFingerprint(readback, keys) === targetFingerprint(initialReadback, keys) &&
    readback.anchorCueUniqueId === target.anchorCueUniqueId
  );
}
