/*
 * Handles two kinds of leftover cues in a single QLab operation: captions whose line is gone from
 * the show, and captions whose line remains but has no text in the chosen languages. The first
 * kind gets a notice, the second is emptied. One scan selects the cues and a later one confirms
 * them, and both kinds must be confirmed before a count is returned.
 */
import { readQlabStableCueKey } from "@lanternquill/runtime-client/qlab/owned-notes";
import type { QlabUpdatePlacedRequest } from "../../../../common/qlab/authoring-records";
import type { ImportedPackage } from "../../../packages/imported-package";
import { AuthoringFailure } from "../placement/authoring-failure";
import { captionTextsOf, findReusedCues, removedCaptionMatches } from "../placement/caption-text";
import { isOwnedByJob, type PlacedGroup } from "../placement/owned-cues";
import type { AuthoringContext } from "../service/authoring-context";
import { buildOperation } from "../service/batch-checks";
import { isEditable } from "../service/target-safety";
import { findRemovedCues, findSilentCues, retainedKeysOf, scanForShow } from "./inspect-placement";

/**
 * Marks the cues of captions that were removed from the show, and empties those of lines that have no text any more.
 * Returns their number.
 */
export async function retireCaptions(
  context: AuthoringContext,
  active: ImportedPackage,
  { workspaceUniqueId, options, normalWorkspaceConfirmed }: QlabUpdatePlacedRequest,
): Promise<number> {
  const localExport = context.exports.buildLocalExport(active, options);
  const scan = await scanForShow(context, active, workspaceUniqueId);
  const removed = findRemovedCues(active, scan);
  const silent = findSilentCues(active, localExport.manifest, scan);
  // Either kind alone is reason enough to continue. The first cue found also supplies the cue list
  // for the target below.
  const [first] = [...removed, ...silent];
  if (!first) return 0;
  // The workspace state comes from the scan just made, while `mayAuthor` is asked now, so a change
  // of show during the scan is noticed before anything is written.
  if (!normalWorkspaceConfirmed || !context.mayAuthor(active) || !isEditable(scan)) {
    throw new AuthoringFailure(
      "not_ready",
      "QLab or the show changed before removed captions could be marked.",
    );
  }
  const target = {
    workspaceUniqueId,
    cueListUniqueId: first.cueListUniqueId,
    parentCueUniqueId: null,
    anchorCueUniqueId: null,
    placement: "end",
  } as const;
  const idsOf = (cues: readonly PlacedGroup[]) => cues.map(({ uniqueId }) => uniqueId);
  const retainedStableCueKeys = [...retainedKeysOf(active.verified)];
  // Spreading `false` adds nothing, so a kind without cues leaves its key out. With two removed
  // and no silent cues, the operation has `reconcileRemoved` with two ids and no `emptiedCueIds`.
  // `reusedCueIds` is sent in either case and may be empty.
  await context.adapter.executeOperation(
    buildOperation({}, localExport, [], target, {
      ...(removed.length > 0 && {
        reconcileRemoved: { retainedStableCueKeys, removedCueIds: idsOf(removed) },
      }),
      ...(silent.length > 0 && { emptiedCueIds: idsOf(silent) }),
      reusedCueIds: [...removed, ...silent].flatMap((cue) => findReusedCues(cue)),
    }),
  );

  const { groups } = await scanForShow(context, active, workspaceUniqueId);
  const after = new Map(groups.map((cue) => [cue.uniqueId, cue]));
  // Looks the cue up by its old id and requires the same job and caption key, so that a cue whose
  // notes were changed meanwhile doesn't count as done. `isDone` adds the test for its kind.
  const isRetired = (before: PlacedGroup, isDone: (cue: PlacedGroup) => boolean) => {
    const cue = after.get(before.uniqueId);
    return (
      cue !== undefined &&
      isOwnedByJob(cue, localExport.jobId) &&
      readQlabStableCueKey(cue.notes) === readQlabStableCueKey(before.notes) &&
      isDone(cue)
    );
  };
  // Removed cues must show the notice, and silent ones must have no text left. A silent cue for
  // which no texts are found at all passes too, because `every` is true for an empty list.
  const isConfirmed =
    removed.every((cue) => isRetired(cue, removedCaptionMatches)) &&
    silent.every((cue) => isRetired(cue, (now) => captionTextsOf(now).every((text) => !text)));
  // No caption is counted twice: removed cues have keys that the show no longer contains, and
  // silent ones have keys that it still does. Two removed and three silent cues give 5.
  if (isConfirmed) return removed.length + silent.length;
  throw new AuthoringFailure(
    "partial",
    "QLab could not confirm removed-caption marking. Refresh and try again.",
  );
}
