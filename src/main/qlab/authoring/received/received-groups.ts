/*
 * Links each dropped Group to its caption and judges its state at the different stages of
 * completion. findReceivedGroups builds the records from a scan, and the other functions derive
 * the importer's input from them or compare them with later readings. A record keeps the Group as
 * it was first scanned, so later changes are measured against that state. Two versions of the
 * caption are kept, because Stages may be assigned only after the rest is confirmed.
 */
import { QLAB_REVISION_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { QlabStageBinding } from "../importer/assign-stages";
import type {
  QlabAuthoringNativeTransfer,
  QlabAuthoringSelectionOperation,
} from "../importer/operation-records";
import { deferQlabStageRouting } from "../placement/appearance-match";
import {
  bridgeChildrenOf,
  indexOwnedQlabGroups,
  outputChildrenOf,
  outputIdOf,
  type PlacedGroup,
} from "../placement/owned-cues";
import { readbackRowMatches } from "../placement/readback-match";
import type { QlabAuthoringReadbackCue, QlabWorkspaceScan } from "../reading/readback-records";
import type { ReceivedNativeTransfer } from "./received-transfer";

/** A Group as it was dropped, and the caption that it becomes. */
export type ReceivedGroup = {
  readonly transfer: QlabAuthoringNativeTransfer;
  /**
   * A snapshot from the first scan that isn't refreshed after writing.
   */
  readonly cue: PlacedGroup;
  /** The finished caption, with its Stages. */
  readonly row: QlabProjectionCueRow;
  /** The caption as it must be before it gets its Stages. */
  readonly expected: QlabProjectionCueRow;
};

/** Finds the dropped Groups and checks that they are unchanged. Otherwise returns the check that failed. */
export function findReceivedGroups(
  { manifest, options }: ReceivedNativeTransfer,
  transfers: readonly QlabAuthoringNativeTransfer[],
  scan: QlabWorkspaceScan,
  tokenFilePath: string | undefined,
): readonly ReceivedGroup[] | "CUE_IDENTITY" | "CUE_CONTENT" {
  const { jobId, sourceRevisionId } = manifest.show;
  const placed = indexOwnedQlabGroups(scan, jobId);
  const rows = new Map(manifest.rows.map((row) => [row.stableCueKey, row]));
  const groups: ReceivedGroup[] = [];
  for (const transfer of transfers) {
    const row = rows.get(transfer.stableCueKey);
    // One key can lead to several Groups, for example after a copy in QLab. Any second one leads
    // to a refusal, even if the first has the right id.
    const [cue, ...copies] = placed.get(transfer.stableCueKey) ?? [];
    const isExpected =
      cue?.uniqueId === transfer.groupCueUniqueId &&
      copies.length === 0 &&
      cue.notes.includes(transfer.marker) &&
      cue.notes.includes(`${QLAB_REVISION_LABEL}${sourceRevisionId}`);
    if (!row || !cue || !isExpected) return "CUE_IDENTITY";
    const expected = options ? deferQlabStageRouting(row) : row;
    // A fresh drop has no Script cue yet and must still pass here. The later checks leave
    // stagedNative out and so demand the finished caption.
    const rules = { tokenFilePath, stagedNative: true };
    // No bridge is normal for a fresh drop and one is normal on a repeated attempt, but with two
    // it would be unclear which to update.
    if (bridgeChildrenOf(cue).length > 1 || !readbackRowMatches(cue, expected, rules)) return "CUE_CONTENT";
    groups.push({ transfer, cue, row, expected });
  }
  return groups;
}

/**
 * Whether a Group is still the one that was dropped. Cues may have been added, but none deleted or renamed.
 */
export function isPreserved(before: QlabAuthoringReadbackCue, after: QlabAuthoringReadbackCue): boolean {
  const isSameCue =
    after.uniqueId === before.uniqueId &&
    after.notes === before.notes &&
    after.qName === before.qName &&
    after.cueNumber === before.cueNumber;
  return (
    isSameCue &&
    before.children.every(({ uniqueId, qlabCueType, notes, qName }) => {
      const child = after.children.find((other) => other.uniqueId === uniqueId);
      // A Script cue only has to exist still, because completing the caption may rewrite it.
      // Children of other types are ignored, while a Text cue must keep its notes and name.
      if (qlabCueType !== "Text") return qlabCueType !== "Script" || child !== undefined;
      return child?.notes === notes && child.qName === qName;
    })
  );
}

type NativeBinding = NonNullable<QlabAuthoringSelectionOperation["nativeBindings"]>[number];

/** The ids and notes by which the importer checks that it has found the right Group. */
export function nativeBindingOf({ transfer, cue }: ReceivedGroup): NativeBinding {
  // On the first attempt there is no Script cue, so the three script fields are null. On a later
  // attempt they describe the one already there.
  const [bridge] = bridgeChildrenOf(cue);
  return {
    groupUniqueId: cue.uniqueId,
    parentNotes: cue.notes,
    marker: transfer.marker,
    children: outputChildrenOf(cue).map(({ uniqueId, notes }) => ({ uniqueId, notes })),
    scriptUniqueId: bridge?.uniqueId ?? null,
    scriptNotes: bridge?.notes ?? null,
    scriptSource: bridge?.scriptSource ?? null,
  };
}

export function stageBindingsOf({ cue, row }: ReceivedGroup): readonly QlabStageBinding[] {
  return row.projectionOutputs.flatMap(({ id, qlab }) => {
    const child = outputChildrenOf(cue).find((other) => outputIdOf(other) === id);
    // An output without a matching Text cue is skipped here rather than reported.
    if (!child) return [];
    const { stageName, useDefaultStage } = qlab;
    const binding = {
      groupUniqueId: cue.uniqueId,
      cueUniqueId: child.uniqueId,
      parentNotes: cue.notes,
      childNotes: child.notes,
      stageName,
    };
    // Adds the field only for true or false, so that an unset choice leaves it out entirely.
    return [typeof useDefaultStage === "boolean" ? { ...binding, useDefaultStage } : binding];
  });
}

/** Whether the finished caption is still where it was dropped. */
export function isFinished(
  { transfer, cue, row }: ReceivedGroup,
  placed: ReadonlyMap<string, readonly PlacedGroup[]>,
  tokenFilePath: string | undefined,
): boolean {
  const [now, ...copies] = placed.get(transfer.stableCueKey) ?? [];
  // Expects a new scan in `placed`. The comparison uses the row with its Stages, so a caption that
  // is complete except for its Stage isn't finished.
  return (
    now !== undefined &&
    copies.length === 0 &&
    isPreserved(cue, now) &&
    now.cueListUniqueId === cue.cueListUniqueId &&
    now.parentCueUniqueId === cue.parentCueUniqueId &&
    readbackRowMatches(now, row, { tokenFilePath })
  );
}
