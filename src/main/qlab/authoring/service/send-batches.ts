/*
 * Writes the captions of a reviewed plan batch by batch and turns the outcome into one result for
 * the operator. A place, made up of the target and the cues known to be there, is handed from
 * batch to batch: preparing a batch reads it, and sending one returns its successor. Without that,
 * later batches would get numbers and positions based on outdated cues. The first error ends the
 * run, and a stop request takes effect between batches. Errors while a batch is sent don't escape
 * but become part of the result, next to the count of what was confirmed.
 */
import { readQlabStableCueKey } from "@lanternquill/runtime-client/qlab/owned-notes";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import {
  QLAB_AUTHORING_BATCH_SIZE,
  type QlabAuthoringTarget,
  type QlabStopReason,
} from "../../../../common/qlab/authoring-records";
import type { QlabAuthoringActionResult } from "../../../../common/qlab/window-contract";
import {
  QlabAuthoringImporterReceiptSchema,
  type QlabAuthoringSelectionOperation,
} from "../importer/operation-records";
import { AuthoringFailure } from "../placement/authoring-failure";
import { findReusedCues, retainPlacedCaptionLayout } from "../placement/caption-text";
import { resolveAuthoringCueNumbers } from "../placement/cue-numbers";
import { selectedCueMap } from "../placement/owned-cues";
import { preservedQlabSettingsMatch } from "../placement/readback-match";
import type { QlabAuthoringTargetReadback } from "../reading/readback-records";
import { QlabAutomationError } from "../scripts/automation-error";
import { actionResult, codeOf, supportCodeOf } from "./action-result";
import type { AuthoringContext } from "./authoring-context";
import type { QlabAuthoringPlan } from "./authoring-plan";
import { assertReceipt, buildOperation, verifyWrittenRow } from "./batch-checks";
import { readTargetSafe } from "./target-checks";

type Batch = {
  readonly rows: readonly QlabProjectionCueRow[];
  readonly operation: QlabAuthoringSelectionOperation;
};

/** The target of the captions, and the cues that are there. */
type Place = { readonly target: QlabAuthoringTarget; readonly readback: QlabAuthoringTargetReadback };

/** Sends the captions of a plan in batches. Each batch is read back before the next one is written. */
export async function sendBatches(
  context: AuthoringContext,
  plan: QlabAuthoringPlan,
  readback: QlabAuthoringTargetReadback,
): Promise<QlabAuthoringActionResult> {
  const { selectedRows } = plan.localExport;
  const total = selectedRows.length;
  // Evaluated anew at each use, because the show can go live or be replaced while a batch is being
  // written.
  const isStopped = () => plan.cancelRequested || !context.mayAuthor(plan.sourcePackage);
  let place: Place = { target: plan.request.target, readback };
  let completed = 0;
  let failed = 0;
  let failure: AuthoringFailure | null = null;
  context.report(0, total);
  while (completed < total && !isStopped()) {
    // The last batch may be shorter: if the batch size were 20, 45 captions would go out as 20, 20
    // and 5.
    const rows = selectedRows.slice(completed, completed + QLAB_AUTHORING_BATCH_SIZE);
    const report = (phase?: "writing" | "verifying") => context.report(completed, total, phase);
    const batch = prepareBatch(plan, rows, place);
    try {
      place = await sendBatch({ context, plan, place, batch, report });
    } catch (error) {
      failure = batchFailure(error, context.scope.isAborted);
      // The whole batch counts as failed, even if the error concerns one row, because the others
      // weren't all confirmed either.
      failed = rows.length;
      break;
    }
    completed += rows.length;
    report();
  }
  const isCancelled = isStopped();
  // If the second batch of 20 fails out of 50 captions, 20 are completed, 20 failed and 10
  // skipped. If the run is stopped after the first batch instead, 30 are skipped.
  const skipped = failure || isCancelled ? total - completed - failed : 0;
  const outcome = { completed, failed, skipped };
  if (failure) {
    const code = supportCodeOf(failure, failure.code);
    const progress = `completed=${completed} total=${total} unconfirmed=${failed}`;
    console.warn(`[dodazezev-qlab] authoring_batch ${code} ${progress}`);
  }
  context.changed();
  return describeRun(plan, outcome, failure, isCancelled);
}

function describeRun(
  { preview, changes }: QlabAuthoringPlan,
  outcome: { readonly completed: number; readonly failed: number; readonly skipped: number },
  failure: AuthoringFailure | null,
  isCancelled: boolean,
): QlabAuthoringActionResult {
  let status: "completed" | "partial" | "cancelled" = "completed";
  let message: string | null = null;
  // A failure outranks a cancellation. A batch that was aborted midway may have left changes, so
  // it is reported as "partial" even when nothing was confirmed.
  if (failure) {
    status = "partial";
    message = `QLab may have changed one or more cues in an unconfirmed batch. Inspect the target before retrying. ${failure.message}`;
  } else if (isCancelled) {
    // "cancelled" is kept for a run that stopped before any batch was confirmed.
    status = outcome.completed > 0 ? "partial" : "cancelled";
    message = "The verified batch finished; remaining cues were cancelled.";
  }
  const { planId, counts } = preview;
  const result = { planId, status, counts: { ...counts, ...outcome }, changes, message };
  const code = failure?.code ?? (isCancelled ? "cancelled" : "ok");
  return {
    ...actionResult(code === "ok", code, { result }),
    ...(failure && { diagnosticCode: supportCodeOf(failure, failure.code) }),
    ...(failure?.reason && { reason: failure.reason }),
  };
}

/** Adapts the rows to the existing cues, which keep their numbers and line breaks. */
function prepareBatch(
  { request, localExport }: QlabAuthoringPlan,
  rows: readonly QlabProjectionCueRow[],
  { target, readback }: Place,
): Batch {
  // Rows without a key contribute nothing to the lookup, and below they are treated as captions
  // that have no cue yet.
  const placed = selectedCueMap(
    readback,
    rows.flatMap(({ stableCueKey }) => stableCueKey ?? []),
  );
  const laidOut = rows.map((row) => {
    const [cue] = placed.get(row.stableCueKey ?? "") ?? [];
    return cue && !request.overwriteSettings
      ? retainPlacedCaptionLayout(row, cue, localExport.manifest)
      : row;
  });
  // Looks at the rows as exported, not at the laid-out ones, and collects the reused ids from all
  // cues found for a row.
  const reusedCueIds = rows.flatMap((row) =>
    (placed.get(row.stableCueKey ?? "") ?? []).flatMap((cue) => findReusedCues(cue, row)),
  );
  // Numbers are resolved against the latest readback, which includes the cues that earlier batches
  // of this run have made.
  const numbered = resolveAuthoringCueNumbers(laidOut, readback);
  // The returned rows are the ones in the operation. The check after the write must compare with
  // these, because the exported rows may differ in line breaks and numbers.
  return {
    rows: numbered,
    operation: buildOperation(request, localExport, numbered, target, { reusedCueIds }),
  };
}

type BatchRun = {
  readonly context: AuthoringContext;
  readonly plan: QlabAuthoringPlan;
  readonly place: Place;
  readonly batch: Batch;
  readonly report: (phase: "writing" | "verifying") => void;
};

/** Writes and checks one batch. Returns the target for the next one. */
async function sendBatch({ context, plan, place, batch, report }: BatchRun): Promise<Place> {
  const { request, changes, localExport } = plan;
  const { jobId } = localExport;
  const { target } = place;
  report("writing");
  const answer = await context.adapter.executeOperation(batch.operation);
  // The answer is parsed before anything relies on it. If it doesn't fit the schema, the batch
  // counts as failed, although QLab may have carried it out.
  const receipt = QlabAuthoringImporterReceiptSchema.parse(answer);
  assertReceipt(receipt, batch.rows, changes);

  report("verifying");
  const cueUniqueIds = receipt.rows.map(({ uniqueId }) => uniqueId);
  // Asks only for the cues of this batch, which saves reading the whole target again after each
  // one.
  const written = await readTargetSafe(context, target, jobId, { cueUniqueIds });
  // Compare keys instead of ids, because a cue that changes its type is replaced and gets a new id.
  const keys = new Set(receipt.rows.map(({ stableCueKey }) => stableCueKey));
  // If there were 100 cues and a batch of 20 updates 5 and creates 15, 95 old cues are kept and 20
  // read ones added, which makes 115. A cue without a key in its notes stays among the old ones.
  const others = place.readback.cues.filter(({ notes }) => !keys.has(readQlabStableCueKey(notes) ?? ""));
  const readback = { ...written, cues: [...others, ...written.cues] };
  const keepsSettings = !request.overwriteSettings;
  const tokenFilePath = context.tokenFilePath();
  for (const [index, row] of batch.rows.entries()) {
    const rowReceipt = receipt.rows[index];
    // Satisfies the type checker: `assertReceipt` has already made sure that there is a receipt
    // for each row.
    if (!rowReceipt) continue;
    // An updated cue that keeps its settings may rightly look different from the row. A created
    // cue has no earlier settings, so its appearance is compared too.
    const ignoreAppearance = keepsSettings && rowReceipt.action === "update";
    verifyWrittenRow(readback, rowReceipt, row, jobId, { tokenFilePath, ignoreAppearance });
    const isThis = ({ uniqueId }: { readonly uniqueId: string }) => uniqueId === rowReceipt.uniqueId;
    // Found by id, so a new or replaced cue has no earlier state here and the comparison of
    // settings is skipped for it.
    const before = place.readback.cues.find(isThis);
    const after = written.cues.find(isThis);
    // A cue that was there before but is missing from the new reading fails as well.
    if (keepsSettings && before && !(after && preservedQlabSettingsMatch(before, after))) {
      throw new AuthoringFailure(
        "partial",
        "QLab content changed but its existing display settings could not be confirmed.",
      );
    }
  }
  // The last created cue, not the last row, becomes the next anchor. A batch of updates only
  // leaves the target as it was.
  const lastMade = receipt.rows.findLast(({ action }) => action === "create");
  // With "before", each batch automatically lands after the previous one.
  if (!lastMade || target.placement === "before") return { target, readback };
  // If A, B and C were placed after X, the next batch has to follow C. With X still as the anchor,
  // it would land between X and A.
  return { target: { ...target, placement: "after", anchorCueUniqueId: lastMade.uniqueId }, readback };
}

/**
 * Cancellation is tested first, because an aborted script can surface as any kind of error.
 */
function batchFailure(error: unknown, isCancelled: boolean): AuthoringFailure {
  if (isCancelled) {
    return new AuthoringFailure(
      "cancelled",
      "QLab authoring was cancelled; inspect any unconfirmed batch before retrying.",
    );
  }
  // Keeps the code and reason that the checks chose, such as "partial" for an unconfirmed cue.
  if (error instanceof AuthoringFailure) return error;
  const message = "QLab could not confirm this batch.";
  if (!(error instanceof QlabAutomationError)) return new AuthoringFailure("failed", message, error);
  const { reason } = error;
  // An error without a reason falls back to the general message.
  const stopMessage = reason && STOP_MESSAGES[reason];
  return new AuthoringFailure(codeOf(error, "failed"), stopMessage ?? message, error, reason);
}

/**
 * The Record type demands a message for each stop reason, so a new reason doesn't compile until it
 * has one here.
 */
const STOP_MESSAGES: Readonly<Record<QlabStopReason, string>> = {
  not_editable: "QLab runs a cue or is in Show mode.",
  stage_missing: "The QLab workspace has no Stage of this name.",
  cues_selected: "Cues were selected in QLab while captions were written. They are back in their places.",
  number_taken: "Another cue in QLab has the number of a new caption.",
  languages_overlap: "Two languages have the same Stage and position.",
};
