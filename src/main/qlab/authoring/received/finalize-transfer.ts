/*
 * Takes Groups that already sit in QLab through four steps: admit them, write what is missing,
 * assign Stages and confirm the result with a new scan. The ReceivedGroup records from the first
 * scan pass through all later steps and serve as the "before" state there. A failed check is
 * thrown as Refused from any step and becomes the return value, while other errors reach the
 * caller. Nothing is rolled back, so a later attempt finds the earlier work in QLab and skips
 * batches that already match.
 */
import {
  QLAB_AUTHORING_BATCH_SIZE,
  type QlabAuthoringTarget,
} from "../../../../common/qlab/authoring-records";
import {
  type QlabAuthoringSelectionOperation,
  QlabAuthoringSelectionOperationSchema,
} from "../importer/operation-records";
import { indexOwnedQlabGroups } from "../placement/owned-cues";
import { readbackRowMatches } from "../placement/readback-match";
import type { AuthoringProgress } from "../service/authoring-context";
import type { QlabAuthoringAdapter } from "../service/qlab-adapter";
import { isEditable } from "../service/target-safety";
import {
  findReceivedGroups,
  isFinished,
  isPreserved,
  nativeBindingOf,
  type ReceivedGroup,
  stageBindingsOf,
} from "./received-groups";
import { type ReceivedNativeTransfer, readTransfers } from "./received-transfer";

/** The check that failed for captions that were dragged into QLab. */
export type ReceiptRefusal =
  | "SELECTION_SCHEMA"
  | "WORKSPACE_READBACK"
  | "CUE_IDENTITY"
  | "CUE_CONTENT"
  | "CANCELLED"
  | "ROUTING_READBACK";

/**
 * The flags are functions because their answers can change during any await, so the steps ask
 * again after reading QLab and before writing.
 */
export type FinalizationServices = {
  readonly adapter: Pick<
    QlabAuthoringAdapter,
    "scanWorkspace" | "readTarget" | "executeOperation" | "assignStages"
  >;
  readonly source: QlabAuthoringSelectionOperation["source"];
  readonly tokenFilePath: string | undefined;
  /** Whether the same show is still open and QLab may be changed. */
  readonly isAllowed: () => boolean;
  readonly isCancelled: () => boolean;
  /** Called before the first check. From then on the transfer counts as unfinished until it is confirmed. */
  readonly onBegun: () => void;
  /**
   * Both numbers count Groups, not batches or steps.
   */
  readonly onProgress: (completed: number, total: number, phase: AuthoringProgress["phase"]) => void;
};

/**
 * Separates a failed check from an unexpected error, so that the catch below turns nothing else
 * into a return value.
 */
class Refused extends Error {
  constructor(readonly phase: ReceiptRefusal) {
    super(phase);
  }
}

/**
 * Completes the Groups that were dragged into QLab with their Script cues and Stages. Returns null when all
 * are confirmed, or the check that failed. Another attempt continues with the unfinished ones.
 */
export async function finalizeNativeQlabTransfer(
  received: ReceivedNativeTransfer,
  services: FinalizationServices,
): Promise<ReceiptRefusal | null> {
  try {
    // The order matters: Stages are assigned to children whose content has been confirmed, and
    // only the last scan compares the captions with their Stages.
    const groups = await admitGroups(received, services);
    await completeGroups(received, groups, services);
    await assignStages(received, groups, services);
    await confirmGroups(received, groups, services);
    return null;
  } catch (error) {
    if (!(error instanceof Refused)) throw error;
    console.warn(`[dodazezev-qlab] DODAZEZEV_QLAB_NATIVE_RECEIPT_${error.phase}`);
    return error.phase;
  }
}

async function admitGroups(
  received: ReceivedNativeTransfer,
  { adapter, source, tokenFilePath, isAllowed, onBegun, onProgress }: FinalizationServices,
): Promise<readonly ReceivedGroup[]> {
  const transfers = readTransfers(received);
  if (!transfers) throw new Refused("SELECTION_SCHEMA");
  // Comes after the schema check, so a malformed drop is never remembered, but before the first
  // scan, so a drop stays pending even if QLab can't be read.
  onBegun();
  onProgress(0, transfers.length, "checking");
  const markers = transfers.map(({ marker }) => marker);
  const scan = await adapter.scanWorkspace(received.target.workspaceUniqueId, source.jobId, { markers });
  // The show may have been closed or changed while the scan ran, so permission is checked after
  // it.
  if (!isAllowed() || !isEditable(scan)) throw new Refused("WORKSPACE_READBACK");
  const groups = findReceivedGroups(received, transfers, scan, tokenFilePath);
  if (typeof groups === "string") throw new Refused(groups);
  return groups;
}

async function completeGroups(
  received: ReceivedNativeTransfer,
  groups: readonly ReceivedGroup[],
  services: FinalizationServices,
): Promise<void> {
  const { isAllowed, isCancelled, onProgress, tokenFilePath } = services;
  let completed = 0;
  for (const batch of batchesByPlace(groups)) {
    // A cancellation takes effect between batches. A batch that has started is still written and
    // read back.
    if (!isAllowed() || isCancelled()) throw new Refused("CANCELLED");
    // One incomplete Group is enough to write the whole batch again, including Groups that already
    // match.
    const isComplete = batch.every(({ cue, expected }) =>
      readbackRowMatches(cue, expected, { tokenFilePath }),
    );
    if (!isComplete) {
      onProgress(completed, groups.length, "writing");
      // The callback runs between writing and reading back, so it still reports the old count. The
      // batch is added only once it is confirmed.
      await completeBatch(received, batch, services, () => onProgress(completed, groups.length, "verifying"));
    }
    completed += batch.length;
    onProgress(completed, groups.length, "verifying");
  }
}

/** Splits the Groups into batches of at most 25, each from a single cue list or Group. */
function batchesByPlace(groups: readonly ReceivedGroup[]): readonly (readonly ReceivedGroup[])[] {
  const places = new Map<string, ReceivedGroup[]>();
  for (const group of groups) {
    const place = `${group.cue.cueListUniqueId}:${group.cue.parentCueUniqueId}`;
    places.set(place, [...(places.get(place) ?? []), group]);
  }
  // With a batch size of 25, 60 Groups in one place give Math.ceil(60 / 25) = 3 slices of 25, 25
  // and 10. Groups in different places never share a batch, even if both batches are small.
  return [...places.values()].flatMap((inPlace) =>
    Array.from({ length: Math.ceil(inPlace.length / QLAB_AUTHORING_BATCH_SIZE) }, (_, index) =>
      inPlace.slice(index * QLAB_AUTHORING_BATCH_SIZE, (index + 1) * QLAB_AUTHORING_BATCH_SIZE),
    ),
  );
}

async function completeBatch(
  { manifest, target }: ReceivedNativeTransfer,
  batch: readonly ReceivedGroup[],
  { adapter, source, tokenFilePath, isAllowed }: FinalizationServices,
  onWritten: () => void,
): Promise<void> {
  // The first Group can speak for the batch because batchesByPlace puts only Groups with the same
  // list and parent together.
  const place: QlabAuthoringTarget = {
    workspaceUniqueId: target.workspaceUniqueId,
    cueListUniqueId: batch[0]?.cue.cueListUniqueId ?? "",
    parentCueUniqueId: batch[0]?.cue.parentCueUniqueId ?? null,
    anchorCueUniqueId: null,
    placement: "end",
  };
  // The rows are the captions without deferred Stages, and rowCount has to describe this batch
  // instead of the whole show. If the schema rejects the operation, parse throws before anything
  // is written.
  const operation = QlabAuthoringSelectionOperationSchema.parse({
    kind: "lanternquill.qlab-authoring-operation",
    schemaVersion: 1,
    mode: "native_finalize",
    nativeBindings: batch.map(nativeBindingOf),
    source,
    target: place,
    manifest: {
      ...manifest,
      rows: batch.map(({ expected }) => expected),
      summary: { ...manifest.summary, rowCount: batch.length },
    },
  });
  const receipt = await adapter.executeOperation(operation);
  // The receipt must answer in batch order. Any action other than "update" means that a dropped
  // Group wasn't the cue that was changed.
  const isAnswered =
    receipt.rows.length === batch.length &&
    receipt.rows.every(({ action, uniqueId, stableCueKey }, index) => {
      const transfer = batch[index]?.transfer;
      const isExpected = uniqueId === transfer?.groupCueUniqueId && stableCueKey === transfer.stableCueKey;
      return action === "update" && isExpected;
    });
  if (!isAnswered) throw new Refused("CUE_IDENTITY");
  onWritten();
  const cueUniqueIds = batch.map(({ cue }) => cue.uniqueId);
  const readback = await adapter.readTarget(place, source.jobId, { anchorCueUniqueId: null, cueUniqueIds });
  if (!isAllowed() || !isEditable(readback)) throw new Refused("WORKSPACE_READBACK");
  // The receipt alone isn't enough: each Group is compared with its state in the first scan and
  // with the caption it should now show.
  const isConfirmed = batch.every(({ cue, expected }) => {
    const now = readback.cues.find(({ uniqueId }) => uniqueId === cue.uniqueId);
    return now && isPreserved(cue, now) && readbackRowMatches(now, expected, { tokenFilePath });
  });
  if (!isConfirmed) throw new Refused("CUE_CONTENT");
}

async function assignStages(
  { target, options }: ReceivedNativeTransfer,
  groups: readonly ReceivedGroup[],
  { adapter, source, isAllowed, isCancelled }: FinalizationServices,
): Promise<void> {
  if (!isAllowed() || isCancelled()) throw new Refused("CANCELLED");
  // Without options the Stages weren't deferred, so the rows were already compared in full and
  // this step has nothing to do.
  const stageBindings = options ? groups.flatMap(stageBindingsOf) : [];
  if (stageBindings.length === 0) return;
  await adapter.assignStages(target.workspaceUniqueId, source.jobId, stageBindings);
}

async function confirmGroups(
  { target }: ReceivedNativeTransfer,
  groups: readonly ReceivedGroup[],
  { adapter, source, tokenFilePath, isAllowed, isCancelled }: FinalizationServices,
): Promise<void> {
  // Scans the whole workspace again instead of reading known ids, so that copies and moved Groups
  // are noticed too.
  const scan = await adapter.scanWorkspace(target.workspaceUniqueId, source.jobId);
  const placed = indexOwnedQlabGroups(scan, source.jobId);
  // A cancellation at this point also ends as ROUTING_READBACK, so the caller has to consult its
  // own flag to tell the two apart.
  const isConfirmed =
    isAllowed() &&
    !isCancelled() &&
    isEditable(scan) &&
    groups.every((group) => isFinished(group, placed, tokenFilePath));
  if (!isConfirmed) throw new Refused("ROUTING_READBACK");
}
