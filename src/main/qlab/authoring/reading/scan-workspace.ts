/*
 * Goes through the notes of all cues in a workspace with one script and returns full records of
 * those that belong to the show. Ids, types and notes are read together first, and only the
 * matching Groups, Text and Memo cues are then read in detail. Each record also gets its cue list
 * and parent, so a caption can be located at any depth. Unlike the target check, the scan reports
 * running cues and Show mode as values and goes on.
 */
import { QLAB_JOB_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";
import { TELL_QLAB } from "../scripts/json-helpers";
import { parseJson } from "../scripts/parse-script-json";
import { withPrivateFiles } from "../scripts/private-files";
import { targetChanged } from "../scripts/script-failure";
import { AUTHORING_TIMEOUT_MS } from "../scripts/script-runner";
import { FEW_CUES } from "./known-cue-script";
import { OWNED_CUE_HANDLERS } from "./owned-cue-script";
import { readTogether } from "./place-script";
import { type QlabAccess, type QlabReadOptions, requireMac } from "./qlab-access";
import { MAX_MARKERS } from "./read-target";
import { type QlabWorkspaceScan, QlabWorkspaceScanSchema } from "./readback-records";

/** Finds the show's captions anywhere in a workspace. */
export const SCAN_WORKSPACE_SCRIPT = `${OWNED_CUE_HANDLERS}
on run argv
	if (count of argv) < 2 then ${targetChanged("missing workspace identity")}
	set theWorkspaceId to item 1 of argv
	set theJobMarker to "${QLAB_JOB_LABEL}" & (item 2 of argv)
	set theMarkers to {}
	if (count of argv) > 2 then
		set theExpected to lnqReadJsonFile(item 3 of argv)
		if theExpected is missing value then ${targetChanged("transfer identity file missing")}
		set theMarkers to theExpected as list
	end if
	lnqRequireQlab()
	set theWorkspace to lnqFindWorkspace(theWorkspaceId)
	${TELL_QLAB}
		set isRunning to (count of (active cues of theWorkspace)) > 0
		set isEditing to edit mode of theWorkspace
		set isShowing to show mode of theWorkspace
	end tell

	${readTogether({ lnqIds: "uniqueID", lnqTypes: "q type", lnqNotes: "notes" }, "cues of theWorkspace")}
	set theOwnedIds to {}
	set theOwnedNotes to {}
	set thePosition to 0
	repeat with theItem in my lnqNotes
		set thePosition to thePosition + 1
		set theNotes to contents of theItem
		if lnqIsOwned(theNotes, theJobMarker, theMarkers) and not lnqIsCaptionChild(theNotes) then
			if item thePosition of my lnqTypes is in {"Group", "Text", "Memo"} then
				set end of theOwnedIds to item thePosition of my lnqIds
				set end of theOwnedNotes to theNotes
			end if
		end if
	end repeat

	if (count of theOwnedIds) > ${FEW_CUES} then lnqReadAllCues(theWorkspace)
	set theGroups to lnqNewList()
	repeat with thePosition from 1 to count of theOwnedIds
		set theId to item thePosition of theOwnedIds
		if lnqFindCueNow(theWorkspace, theId) is missing value then ${targetChanged("cue ownership changed during scan")}
		set theRecord to lnqReadOwnedCue(theWorkspace, theId)
		if not lnqHasNotes(theRecord, item thePosition of theOwnedNotes) then ${targetChanged("cue ownership changed during scan")}
		set theKnown to lnqKnownPosition(theId)
		if theKnown > 0 then
			set theListId to item theKnown of my lnqListIds
			set theHolderId to item theKnown of my lnqHolderIds
		else
			${TELL_QLAB}
				set theListId to uniqueID of parent list of cue id theId of theWorkspace
				set theHolderId to uniqueID of parent of cue id theId of theWorkspace
			end tell
		end if
		lnqPut(theRecord, "cueListUniqueId", theListId)
		if theHolderId is theListId then set theHolderId to ""
		lnqPutMaybeText(theRecord, "parentCueUniqueId", theHolderId)
		lnqAdd(theGroups, theRecord)
	end repeat

	set theResult to lnqNewDictionary()
	lnqPut(theResult, "workspaceUniqueId", theWorkspaceId)
	lnqPut(theResult, "checkedAt", lnqNow())
	lnqPutBool(theResult, "workspaceRunning", isRunning)
	lnqPutBool(theResult, "isEditMode", isEditing)
	lnqPutBool(theResult, "isShowMode", isShowing)
	lnqPut(theResult, "groups", theGroups)
	return lnqJsonEncode(theResult)
end run
`;

/**
 * These find captions in addition to the job's own label.
 */
export type ScanOptions = QlabReadOptions & {
  /** Markers of captions that were dragged into QLab. */
  readonly markers?: readonly string[];
};

/**
 * Any change during the scan rejects the whole result: a caption that is gone, or whose notes
 * differ after reading, gives target_changed. The parent is null when QLab names the cue list
 * itself as the parent. List and parent come from the cues already read together where possible,
 * and from a further question to QLab otherwise.
 */
export async function scanQlabWorkspace(
  access: QlabAccess,
  workspaceUniqueId: string,
  jobId: string,
  { markers = [], signal }: ScanOptions = {},
): Promise<QlabWorkspaceScan> {
  // Comes first, so that on other systems the promise rejects before a file is written.
  requireMac(access);
  // The file holds a plain list here, which the script turns into its markers directly. The target
  // script expects an object with two keys under the same file name, so the two shapes can't be
  // exchanged.
  const files = { "markers.json": markers.slice(0, MAX_MARKERS) };
  return withPrivateFiles(access.folders.temporary, "lanternquill-qlab-scan-", files, async (paths) => {
    // The order is fixed by the script: workspace, job, then the path of the file.
    const answer = await access.runQlabAppleScript(
      ["-e", SCAN_WORKSPACE_SCRIPT, workspaceUniqueId, jobId, ...paths],
      { timeoutMs: AUTHORING_TIMEOUT_MS, signal },
    );
    return QlabWorkspaceScanSchema.parse(parseJson(answer));
  });
}
