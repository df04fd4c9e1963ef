import { readQlabStableCueKey } from "@lanternquill/runtime-client/qlab/owned-notes";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { QlabAuthoringTargetReadback } from "../reading/readback-records";
import { selectedCueMap } from "./owned-cues";

const MAX_LENGTH = 64;

/**
 * Gives each row the number that its cue will have in QLab. Existing cues keep their number. A new caption
 * whose number belongs to another caption gets the next free one. If the number belongs to one of the
 * designer's own cues, it stays as it is and is later reported as a conflict.
 */
export function resolveAuthoringCueNumbers(
  rows: readonly QlabProjectionCueRow[],
  readback: QlabAuthoringTargetReadback,
): readonly QlabProjectionCueRow[] {
  const placed = selectedCueMap(
    readback,
    rows.flatMap(({ stableCueKey }) => stableCueKey ?? []),
  );
  const holders = new Map(
    readback.occupiedCueNumbers.map(({ cueNumber, uniqueId }) => [cueNumber.toLowerCase(), uniqueId]),
  );
  const captionIds = new Set(
    readback.cues.filter(({ notes }) => readQlabStableCueKey(notes) !== null).map(({ uniqueId }) => uniqueId),
  );
  return rows.map((row) => {
    const [cue, ...others] = placed.get(row.stableCueKey ?? "") ?? [];
    if (cue && others.length === 0) return { ...row, cueNumber: cue.cueNumber };
    const isCaptions = captionIds.has(holders.get(row.cueNumber.toLowerCase()) ?? "");
    const cueNumber = !cue && isCaptions ? nextFreeNumber(row.cueNumber, holders) : row.cueNumber;
    // Reserves the number for the new cue, which has no id yet.
    if (!holders.has(cueNumber.toLowerCase())) holders.set(cueNumber.toLowerCase(), "");
    return { ...row, cueNumber };
  });
}

function nextFreeNumber(cueNumber: string, holders: ReadonlyMap<string, string>): string {
  for (let count = 1; ; count += 1) {
    const suffix = `.${count}`;
    const candidate = cueNumber.slice(0, MAX_LENGTH - suffix.length) + suffix;
    if (!holders.has(candidate.toLowerCase())) return candidate;
  }
}
