/*
 * Scans the workspace, asks QLab to mark the cues whose captions are gone from the show, and scans
 * again to prove that it happened. The cues found by the first scan are the reference for the
 * second, which must find each of them again by its unique id. The count is returned only if the
 * whole set is confirmed.
 */
import { readQlabStableCueKey } from "@lanternquill/runtime-client/qlab/owned-notes";
import type { QlabUpdatePlacedRequest } from "../../../../common/qlab/authoring-records";
import type { ImportedPackage } from "../../../packages/imported-package";
import { AuthoringFailure } from "../placement/authoring-failure";
import { removedCaptionMatches } from "../placement/caption-text";
import { isOwnedByJob } from "../placement/owned-cues";
import type { AuthoringContext } from "../service/authoring-context";
import { buildOperation } from "../service/batch-checks";
import { isEditable } from "../service/target-safety";
import { findRemovedCues, retainedKeysOf, scanForShow } from "./inspect-placement";

/** Makes the cues of captions that have left the show say so. Gives their number. */
export async function markRemovedCues(
  context: AuthoringContext,
  active: ImportedPackage,
  { workspaceUniqueId, options, normalWorkspaceConfirmed }: QlabUpdatePlacedRequest,
): Promise<number> {
  const localExport = context.exports.buildLocalExport(active, options);
  const scan = await scanForShow(context, active, workspaceUniqueId);
  const removed = findRemovedCues(active, scan);
  const [first] = removed;
  // This comes before the readiness check, so a workspace with nothing to mark succeeds even while
  // it is in Show mode or a cue is running.
  if (!first) return 0;
  if (!normalWorkspaceConfirmed || !context.mayAuthor(active) || !isEditable(scan)) {
    throw new AuthoringFailure(
      "not_ready",
      "QLab or the show changed before removed captions could be marked.",
    );
  }
  // An operation needs one cue list, so that of the first cue is used. The other cues may be in
  // different lists, and are named by their ids below.
  const target = {
    workspaceUniqueId,
    cueListUniqueId: first.cueListUniqueId,
    parentCueUniqueId: null,
    anchorCueUniqueId: null,
    placement: "end",
  } as const;
  const reconcileRemoved = {
    retainedStableCueKeys: [...retainedKeysOf(active.verified)],
    removedCueIds: removed.map(({ uniqueId }) => uniqueId),
  };
  await context.adapter.executeOperation(buildOperation({}, localExport, [], target, reconcileRemoved));

  const { jobId } = localExport;
  const after = new Map(
    (await scanForShow(context, active, workspaceUniqueId)).groups.map((cue) => [cue.uniqueId, cue]),
  );
  // The id alone is not enough: the cue must still belong to this job, keep the same caption key
  // and carry the notice. If two of three cues pass, the result is a failure, although those two
  // may already be changed in QLab.
  const isMarked = removed.every(({ uniqueId, notes }) => {
    const cue = after.get(uniqueId);
    return (
      cue !== undefined &&
      isOwnedByJob(cue, jobId) &&
      readQlabStableCueKey(cue.notes) === readQlabStableCueKey(notes) &&
      removedCaptionMatches(cue)
    );
  });
  if (isMarked) return removed.length;
  throw new AuthoringFailure(
    "partial",
    "QLab could not confirm removed-caption marking. Refresh and try again.",
  );
}
