/*
 * Finds reused cues within the given groups, removes the lines with our marker word from their
 * notes, and sends the remaining notes to QLab in one operation. The groups come from the caller's
 * scan, and no second scan confirms the result.
 */
import type { QlabUpdatePlacedRequest } from "../../../../common/qlab/authoring-records";
import type { ImportedPackage } from "../../../packages/imported-package";
import type { PlacedGroup } from "../placement/owned-cues";
import { findReusedCues } from "../placement/reused-cues";
import type { AuthoringContext } from "../service/authoring-context";
import { buildOperation } from "../service/batch-checks";

/** Removes our entries from the notes of all cues that the designer uses for something else. */
export async function releaseReusedCues(
  context: AuthoringContext,
  active: ImportedPackage,
  { workspaceUniqueId, options }: QlabUpdatePlacedRequest,
  groups: readonly PlacedGroup[],
): Promise<void> {
  const releasedCues = groups.flatMap(findReusedCues).map(({ uniqueId, notes }) => {
    // Whole lines are dropped and the others keep their order. Windows and old Mac line ends
    // become "\n", so "Fade\r\nLoud" is sent as "Fade\nLoud" even if no line was dropped.
    const ownLines = notes.split(/\r\n?|\n/).filter((line) => !line.includes("Lanternquill"));
    return { uniqueId, notes: ownLines.join("\n") };
  });
  const target = {
    workspaceUniqueId,
    cueListUniqueId: groups[0]?.cueListUniqueId ?? "",
    parentCueUniqueId: null,
    anchorCueUniqueId: null,
    placement: "end",
  } as const;
  const localExport = context.exports.buildLocalExport(active, options);
  await context.adapter.executeOperation(buildOperation({}, localExport, [], target, { releasedCues }));
}
