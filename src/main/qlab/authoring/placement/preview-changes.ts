/*
 * Decides for each selected caption whether sending would create it, update it or stop at a
 * conflict, without changing anything in QLab. The rows first get the numbers they would have in
 * QLab, and are then indexed by key and by number together with the cues that were read. Each key
 * goes through a series of checks in which the first match decides, so their order determines the
 * reason that the operator reads. The actions are counted along the way.
 */
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type {
  QlabAuthoringChange,
  QlabAuthoringCounts,
  QlabAuthoringPrepareRequest,
} from "../../../../common/qlab/authoring-records";
import type { QlabAuthoringReadbackCue, QlabAuthoringTargetReadback } from "../reading/readback-records";
import { AuthoringFailure } from "./authoring-failure";
import { resolveAuthoringCueNumbers } from "./cue-numbers";
import { selectedCueMap } from "./owned-cues";
import { hasProtectedTimingEdits, hasUnknownText } from "./protected-timing";

export function emptyCounts(selected = 0): QlabAuthoringCounts {
  return { selected, create: 0, update: 0, conflict: 0, completed: 0, failed: 0, skipped: 0 };
}

/** Determines what sending would do to each selected caption, in the order of the request. */
export function previewChanges(
  {
    selectedStableCueKeys: keys,
    overwriteSettings = false,
  }: Pick<QlabAuthoringPrepareRequest, "selectedStableCueKeys" | "overwriteSettings">,
  rows: readonly QlabProjectionCueRow[],
  readback: QlabAuthoringTargetReadback,
): {
  readonly changes: readonly QlabAuthoringChange[];
  readonly counts: QlabAuthoringCounts;
  /** Whether another cue in the workspace has the number of a selected caption. */
  readonly isNumberTaken: boolean;
} {
  // Rows and cues are looked up by key, so a repeated key would give the same caption two changes
  // and count it twice.
  if (new Set(keys).size < keys.length) {
    throw new AuthoringFailure("invalid_request", "Cue selection contains duplicate stable keys.");
  }
  // This must come before numbers are compared. A placed caption takes over its number from QLab,
  // and a new one may move from "A1" to "A1.1", so neither is reported for a number that it won't
  // use.
  const numberedRows = resolveAuthoringCueNumbers(rows, readback);
  const rowsByKey = new Map(numberedRows.map((row) => [row.stableCueKey, row]));
  const placed = selectedCueMap(readback, keys);
  const selectedNumbers = byNumber(numberedRows);
  const workspaceNumbers = byNumber(readback.occupiedCueNumbers);
  // Set by `changeOf`, so it is final only after all keys have been mapped.
  let isNumberTaken = false;

  const changeOf = (key: string): Omit<QlabAuthoringChange, "stableCueKey"> => {
    const row = rowsByKey.get(key);
    if (!row) return conflict("This cue is not exportable under the selected QLab options.");
    const cues = placed.get(key) ?? [];
    // Undefined both when the caption is missing and when it is there more than once. The checks
    // below tell these apart by the length of `cues`.
    const cue = cues.length === 1 ? cues[0] : undefined;
    const number = comparedNumber(row.cueNumber);
    // Cues without a number all share the empty one, which is no conflict.
    if (number !== "" && (selectedNumbers.get(number)?.length ?? 0) > 1) {
      const reason = `Cue number ${row.cueNumber} is assigned to more than one selected row.`;
      return conflict(reason, ["cue number"]);
    }
    // A placed caption may hold its own number. Without a single cue to compare with, any holder
    // of the number is a conflict.
    if (number !== "" && workspaceNumbers.get(number)?.some(({ uniqueId }) => uniqueId !== cue?.uniqueId)) {
      // If the caption is there twice, the number may be its own.
      if (cues.length < 2) isNumberTaken = true;
      const reason = `Cue number ${row.cueNumber} is already used by another cue in this QLab workspace.`;
      return conflict(reason, ["cue number"]);
    }
    // Copies get this far only if their row has no number or no cue in the workspace holds it.
    // Otherwise the check above has already reported them.
    if (cues.length > 1) return conflict("More than one owned QLab cue uses this stable cue key.");
    if (!cue) return { action: "create", reason: null, changedFields: ["cue", "text", "style"] };
    return updateOf(cue, row, overwriteSettings);
  };

  const counts = { ...emptyCounts(keys.length) };
  const changes = keys.map((stableCueKey) => {
    const change = changeOf(stableCueKey);
    // The name of the action is also the name of its count, so create, update and conflict add up
    // to the number of selected keys.
    counts[change.action] += 1;
    return { stableCueKey, ...change };
  });
  return { changes, counts, isNumberTaken };
}

function updateOf(
  cue: QlabAuthoringReadbackCue,
  row: QlabProjectionCueRow,
  overwriteSettings: boolean,
): Omit<QlabAuthoringChange, "stableCueKey"> {
  // Overwriting the settings doesn't lift this conflict, unlike the one about timing below.
  if (hasUnknownText(cue, row)) {
    return conflict("A Text cue of this caption has other notes now, and can't be recognised.", ["text"]);
  }
  if (!overwriteSettings && hasProtectedTimingEdits(cue, row)) {
    return conflict(
      "This owned QLab cue has custom group or wait timing. Restore Orrivane Cue timing before updating it.",
      ["group mode", "pre-wait", "post-wait", "duration"],
    );
  }
  return {
    action: "update",
    reason: "Update the existing same-job cue created by Orrivane Cue and its owned children.",
    changedFields: overwriteSettings
      ? ["text", "style", "stage", "timing", "bridge identity"]
      : ["text", "bridge identity"],
  };
}

function conflict(reason: string, changedFields: readonly string[] = []) {
  return { action: "conflict", reason, changedFields } as const;
}

function byNumber<Cue extends { readonly cueNumber: string }>(
  cues: readonly Cue[],
): ReadonlyMap<string, readonly Cue[]> {
  const index = new Map<string, Cue[]>();
  for (const cue of cues) {
    const number = comparedNumber(cue.cueNumber);
    const others = index.get(number);
    if (others) others.push(cue);
    else index.set(number, [cue]);
  }
  return index;
}

/** QLab treats numbers that differ only in case as equal. */
function comparedNumber(cueNumber: string): string {
  // The locale is fixed so that the result doesn't depend on the computer's language: in Turkish,
  // "I" would become a dotless "ı". " Q7" and "q7" both give "q7".
  return cueNumber.trim().toLocaleLowerCase("en-US");
}
