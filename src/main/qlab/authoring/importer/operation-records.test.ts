/*
 * Checks which combinations of mode, row count and extra fields the operation schema accepts. Each
 * case cuts the rows of one prepared show to its rowCount and spreads its changes over a valid
 * selection operation, so that a changed mode replaces the default one. Only the verdict is
 * compared, not the reason for a refusal.
 */
import { expect, test } from "vitest";
import { numberedLines, qlabShow } from "../../../../../tests/builders/qlab-show";
import { QlabAuthoringSelectionOperationSchema } from "./operation-records";

/**
 * One line more than the 25 rows that still pass, so that the slice in the second case can exceed
 * the batch limit.
 */
const { manifest, qlabPrepared } = qlabShow(numberedLines(26)).verified;
const { packageId, source } = manifest;
const rows = qlabPrepared?.rows ?? [];

/**
 * The three script fields may be null but not left out, and children needs at least one entry.
 */
const binding = {
  groupUniqueId: "group",
  parentNotes: "",
  marker: "marker",
  children: [{ uniqueId: "child", notes: "" }],
  scriptUniqueId: null,
  scriptNotes: null,
  scriptSource: null,
};
/**
 * An empty list of retained keys is allowed, while removedCueIds needs an entry, which the case "a
 * mark of nothing" takes away.
 */
const removed = { retainedStableCueKeys: [], removedCueIds: ["cue"] };

// With native_finalize the bindings must match the rows in number: one binding passes with one row
// and fails with two.
test.each<{ name: string; rowCount: number; changes: object; isValid: boolean }>([
  { name: "a batch", rowCount: 25, changes: {}, isValid: true },
  { name: "a batch that is too long", rowCount: 26, changes: {}, isValid: false },
  { name: "a mark of removed captions", rowCount: 0, changes: { reconcileRemoved: removed }, isValid: true },
  {
    name: "a mark of nothing",
    rowCount: 0,
    changes: { reconcileRemoved: { ...removed, removedCueIds: [] } },
    isValid: false,
  },
  { name: "new captions with bindings", rowCount: 1, changes: { nativeBindings: [binding] }, isValid: false },
  {
    name: "a received Group",
    rowCount: 1,
    changes: { mode: "native_finalize", nativeBindings: [binding] },
    isValid: true,
  },
  {
    name: "a received Group too few",
    rowCount: 2,
    changes: { mode: "native_finalize", nativeBindings: [binding] },
    isValid: false,
  },
  {
    name: "a received Group beside a mark of removed captions",
    rowCount: 1,
    changes: { mode: "native_finalize", nativeBindings: [binding], reconcileRemoved: removed },
    isValid: false,
  },
])("$name is a valid operation: $isValid", ({ rowCount, changes, isValid }) => {
  const { success } = QlabAuthoringSelectionOperationSchema.safeParse({
    kind: "lanternquill.qlab-authoring-operation",
    schemaVersion: 1,
    mode: "selection",
    source: {
      packageId,
      projectId: source.projectId,
      showId: source.showId,
      jobId: source.jobId,
      sourceRevisionId: source.revisionId,
      sourcePayloadChecksum: qlabPrepared?.show.sourcePayloadChecksum,
    },
    target: {
      workspaceUniqueId: "workspace",
      cueListUniqueId: "list",
      parentCueUniqueId: null,
      anchorCueUniqueId: null,
      placement: "end",
    },
    manifest: { ...qlabPrepared, rows: rows.slice(0, rowCount) },
    ...changes,
  });
  expect(success).toBe(isValid);
});
