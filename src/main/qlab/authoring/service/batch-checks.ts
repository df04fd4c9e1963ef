/*
 * Guards both ends of one batch: turns caption rows into a schema-checked operation before the
 * write, and compares the report and the cues with those rows afterwards. The operation is built
 * first; once it has run, the receipt as a whole is checked and then each row against the cues
 * that were read back. The receipt has to come first, because the row check looks up a cue by the
 * id and key that the receipt names. A mismatch is thrown with the code "partial", since QLab may
 * have been changed by then.
 */
import { readQlabStableCueKey } from "@lanternquill/runtime-client/qlab/owned-notes";
import {
  type QlabProjectionCueRow,
  QlabProjectionPackManifestSchema,
} from "@lanternquill/runtime-client/qlab/pack-manifest";
import type {
  QlabAuthoringChange,
  QlabAuthoringPrepareRequest,
  QlabAuthoringTarget,
} from "../../../../common/qlab/authoring-records";
import {
  type QlabAuthoringImporterReceipt,
  type QlabAuthoringImporterRowReceipt,
  type QlabAuthoringSelectionOperation,
  QlabAuthoringSelectionOperationSchema,
} from "../importer/operation-records";
import { AuthoringFailure } from "../placement/authoring-failure";
import { isOwnedByJob } from "../placement/owned-cues";
import { type ReadbackRules, readbackRowMatches } from "../placement/readback-match";
import type { QlabAuthoringTargetReadback } from "../reading/readback-records";
import type { QlabLocalExport } from "./local-export";

/** Builds the importer's operation for one batch of captions. */
export function buildOperation(
  { overwriteSettings }: Pick<QlabAuthoringPrepareRequest, "overwriteSettings">,
  { manifest, packageId, projectId, showId, jobId, sourceRevisionId }: Omit<QlabLocalExport, "selectedRows">,
  rows: readonly QlabProjectionCueRow[],
  target: QlabAuthoringTarget,
  further: Partial<QlabAuthoringSelectionOperation> = {},
): QlabAuthoringSelectionOperation {
  // The row count is set again, because the spread brings in the count of the whole show: 20 rows
  // out of 300 must be declared as 20.
  const batch = QlabProjectionPackManifestSchema.parse({
    ...manifest,
    rows,
    summary: { ...manifest.summary, rowCount: rows.length },
  });
  const { sourcePayloadChecksum } = batch.show;
  // `further` can replace the fields above it, such as the mode, but not the source, target or
  // manifest, which follow it.
  return QlabAuthoringSelectionOperationSchema.parse({
    kind: "lanternquill.qlab-authoring-operation",
    schemaVersion: 1,
    mode: "selection",
    preserveExistingSettings: !overwriteSettings,
    ...further,
    source: { packageId, projectId, showId, jobId, sourceRevisionId, sourcePayloadChecksum },
    target,
    manifest: batch,
  });
}

/** Checks that the importer has reported every caption in order, and has done what the preview showed. */
export function assertReceipt(
  { rows: receipts }: QlabAuthoringImporterReceipt,
  rows: readonly QlabProjectionCueRow[],
  changes: readonly QlabAuthoringChange[],
): void {
  if (receipts.length !== rows.length) {
    throw new AuthoringFailure("partial", "QLab did not report every selected cue in the batch.");
  }
  // Receipts are paired with rows by position, but with changes by key, because `changes` covers
  // the whole selection and not just this batch.
  const isExpected = receipts.every(
    ({ stableCueKey, action }, index) =>
      stableCueKey === rows[index]?.stableCueKey &&
      action === changes.find((change) => change.stableCueKey === stableCueKey)?.action,
  );
  if (!isExpected) throw new AuthoringFailure("partial", "QLab importer returned an unexpected cue receipt.");
}

export function verifyWrittenRow(
  { cues }: QlabAuthoringTargetReadback,
  { uniqueId, stableCueKey }: QlabAuthoringImporterRowReceipt,
  row: QlabProjectionCueRow,
  jobId: string,
  rules: ReadbackRules,
): void {
  // Exactly one cue may match. A second one with the same id, job and key fails the check just as
  // a missing one does.
  const [cue, ...others] = cues.filter(
    (candidate) =>
      candidate.uniqueId === uniqueId &&
      isOwnedByJob(candidate, jobId) &&
      readQlabStableCueKey(candidate.notes) === stableCueKey,
  );
  if (cue && others.length === 0 && readbackRowMatches(cue, row, rules)) return;
  throw new AuthoringFailure("partial", `QLab readback did not confirm cue ${stableCueKey}.`);
}
