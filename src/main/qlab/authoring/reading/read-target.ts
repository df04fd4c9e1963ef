/*
 * Sends one AppleScript to QLab that first proves the destination is still usable and then reads
 * from it. Workspace, list, parent Group, editability and anchor are checked in that order before
 * any caption is read. After that the script takes one of three ways: it stops for a quick check,
 * reads exactly the cues it was given, or searches the direct cues for the show's notes. The
 * TypeScript side hands over the arguments and a private JSON file, and accepts the answer only if
 * it fits the readback schema.
 */
import { QLAB_JOB_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";
import {
  QLAB_AUTHORING_BATCH_SIZE,
  type QlabAuthoringTarget,
} from "../../../../common/qlab/authoring-records";
import { QlabAutomationError } from "../scripts/automation-error";
import { TELL_QLAB } from "../scripts/json-helpers";
import { parseJson } from "../scripts/parse-script-json";
import { withPrivateFiles } from "../scripts/private-files";
import { targetChanged } from "../scripts/script-failure";
import { AUTHORING_TIMEOUT_MS } from "../scripts/script-runner";
import { FEW_CUES, MANY_CUES } from "./known-cue-script";
import { OWNED_CUE_HANDLERS } from "./owned-cue-script";
import { readTogether, UNFINISHED_CAPTION } from "./place-script";
import { type QlabAccess, type QlabReadOptions, requireMac } from "./qlab-access";
import { type QlabAuthoringTargetReadback, QlabAuthoringTargetReadbackSchema } from "./readback-records";

/** Limit for the transfer markers that a script receives. Further ones are left out. */
export const MAX_MARKERS = 10_000;
/**
 * Shorter than for a full read, because a quick check returns before it reads cue numbers, notes
 * or captions.
 */
const TARGET_ONLY_TIMEOUT_MS = 15_000;

/** Checks that captions may be written to a cue list or Group, and reads those that are directly in it. */
export const READ_TARGET_SCRIPT = `${OWNED_CUE_HANDLERS}
-- The white space that JavaScript trims.
property lnqBlanks : character id {9, 10, 11, 12, 13, 32, 160, 5760, 8192, 8193, 8194, 8195, 8196, 8197, 8198, 8199, 8200, 8201, 8202, 8232, 8233, 8239, 8287, 12288, 65279}

-- The designer's cues may have any number. One that no caption can have never causes a conflict.
on lnqIsCaptionNumber(theNumber)
	if (count of theNumber) > 64 then return false
	if (count of theNumber) > 16 then
		set theUnits to (current application's NSString's stringWithString:theNumber)'s |length|()
		if (theUnits as integer) > 64 then return false
	end if
	repeat with thePosition from 1 to count of theNumber
		if lnqBlanks does not contain (character thePosition of theNumber) then return true
	end repeat
	return false
end lnqIsCaptionNumber

on lnqChildIds(theWorkspace, theId)
	${TELL_QLAB}
		if q type of cue id theId of theWorkspace is not "Group" then return {}
		return uniqueID of cues of cue id theId of theWorkspace
	end tell
end lnqChildIds

-- The cue numbers in use. The next run deletes unfinished cues, so their numbers are free. Right after a run
-- there are none, which saves reading the notes.
on lnqOccupiedNumbers(theWorkspace, isAfterRun)
	if isAfterRun then
		${readTogether({ lnqIds: "uniqueID", lnqNumbers: "q number" }, "cues of theWorkspace")}
		set lnqNotes to lnqNumbers
	else
		${readTogether({ lnqIds: "uniqueID", lnqNumbers: "q number", lnqNotes: "notes" }, "cues of theWorkspace")}
	end if
	-- A new cue in the draft Group may have a number but no mark yet.
	set theDraftIds to {}
	set thePosition to 0
	repeat with theItem in my lnqNotes
		set thePosition to thePosition + 1
		if contents of theItem is "${UNFINISHED_CAPTION}" then
			set theDraftIds to theDraftIds & {item thePosition of my lnqIds} & lnqChildIds(theWorkspace, item thePosition of my lnqIds)
		end if
	end repeat
	set theEntries to lnqNewList()
	set thePosition to 0
	repeat with theItem in my lnqNumbers
		set thePosition to thePosition + 1
		set theNumber to lnqText(contents of theItem)
		if lnqIsCaptionNumber(theNumber) and item thePosition of my lnqIds is not in theDraftIds then
			set theEntry to lnqNewDictionary()
			lnqPutText(theEntry, "uniqueId", item thePosition of my lnqIds)
			lnqPut(theEntry, "cueNumber", theNumber)
			lnqAdd(theEntries, theEntry)
		end if
	end repeat
	return theEntries
end lnqOccupiedNumbers

on run argv
	if (count of argv) < 5 then ${targetChanged("missing target identity")}
	set theWorkspaceId to item 1 of argv
	set theListId to item 2 of argv
	set theParentId to item 3 of argv
	set theJobMarker to "${QLAB_JOB_LABEL}" & (item 4 of argv)
	set theAnchorId to item 5 of argv
	set isTargetOnly to false
	if (count of argv) > 6 then set isTargetOnly to item 7 of argv is "target-only"
	set theMarkers to {}
	set theReceiptIds to {}
	if (count of argv) > 5 then
		set theExpected to lnqReadJsonFile(item 6 of argv)
		if theExpected is missing value then ${targetChanged("transfer identity file missing")}
		set theMarkers to (theExpected's objectForKey:"markers") as list
		set theReceiptIds to (theExpected's objectForKey:"cueUniqueIds") as list
	end if

	set theIdentity to lnqNewDictionary()
	lnqPut(theIdentity, "workspaceUniqueId", theWorkspaceId)
	lnqPut(theIdentity, "cueListUniqueId", theListId)
	lnqPutMaybeText(theIdentity, "parentCueUniqueId", theParentId)
	set theResult to lnqNewDictionary()
	lnqPut(theResult, "identity", theIdentity)
	lnqPut(theResult, "checkedAt", lnqNow())

	lnqRequireQlab()
	set theWorkspace to lnqFindWorkspace(theWorkspaceId)
	set theDestination to lnqFindList(theWorkspace, theListId)
	if theParentId is not "" then set theDestination to lnqFindParent(theWorkspace, theParentId, theListId)
	lnqRequireEditable(theWorkspace)
	${TELL_QLAB}
		set theDestinationId to uniqueID of theDestination
		set theDirectIds to uniqueID of cues of theDestination
	end tell
	if theAnchorId is not "" and theAnchorId is not in theDirectIds then ${targetChanged("insertion anchor is no longer a direct child")}

	lnqPutBool(theResult, "workspaceRunning", false)
	lnqPutBool(theResult, "isEditMode", true)
	lnqPutBool(theResult, "isShowMode", false)
	lnqPutNull(theResult, "isDemoMode")
	lnqPut(theResult, "cueCount", lnqCountCues(theDestination))
	lnqPutMaybeText(theResult, "anchorCueUniqueId", theAnchorId)
	set theCues to lnqNewList()
	lnqPut(theResult, "cues", theCues)
	if isTargetOnly then
		lnqPut(theResult, "occupiedCueNumbers", lnqNewList())
		return lnqJsonEncode(theResult)
	end if
	lnqPut(theResult, "occupiedCueNumbers", lnqOccupiedNumbers(theWorkspace, (count of theReceiptIds) > 0))

	if (count of theReceiptIds) > 0 then
		if (count of theReceiptIds) > ${FEW_CUES} and (count of lnqIds) < ${MANY_CUES} then lnqReadAllCues(theWorkspace)
		repeat with theItem in theReceiptIds
			set theCueId to contents of theItem
			if theCueId is not in theDirectIds then ${targetChanged("receipt cue left the direct destination")}
			lnqAdd(theCues, lnqReadOwnedCue(theWorkspace, theCueId))
		end repeat
		return lnqJsonEncode(theResult)
	end if

	${readTogether({ lnqIds: "uniqueID", lnqNotes: "notes" }, "cues of theDestination")}
	set theOwnedIds to {}
	set theOwnedNotes to {}
	set thePosition to 0
	repeat with theItem in my lnqNotes
		set thePosition to thePosition + 1
		set theNotes to contents of theItem
		if lnqIsOwned(theNotes, theJobMarker, theMarkers) and not lnqIsCaptionChild(theNotes) then
			set end of theOwnedIds to item thePosition of my lnqIds
			set end of theOwnedNotes to theNotes
		end if
	end repeat
	if (count of theOwnedIds) > ${FEW_CUES} then lnqReadAllCues(theWorkspace)
	repeat with thePosition from 1 to count of theOwnedIds
		set theId to item thePosition of theOwnedIds
		if lnqFindCueNow(theWorkspace, theId) is missing value then ${targetChanged("cue ownership changed during readback")}
		set theRecord to lnqReadOwnedCue(theWorkspace, theId)
		if not lnqHasNotes(theRecord, item thePosition of theOwnedNotes) then ${targetChanged("cue ownership changed during readback")}
		lnqAdd(theCues, theRecord)
	end repeat
	return lnqJsonEncode(theResult)
end run
`;

/**
 * The last two options exclude each other. Without either of them, the captions are found by their
 * notes and returned in QLab's order.
 */
export type ReadTargetOptions = QlabReadOptions & {
  /** Must be directly in the target. Defaults to the target's own anchor. */
  readonly anchorCueUniqueId?: string | null;
  /** Markers of captions that were dragged into QLab. */
  readonly markers?: readonly string[];
  /** Reads exactly these cues in this order, at most 25. */
  readonly cueUniqueIds?: readonly string[];
  /** Only checks the target, without reading any cue. */
  readonly targetOnly?: boolean;
};

/**
 * The script writes the running, edit and Show mode fields as constants, which holds only because
 * it has required an editable workspace before. Its order matters further down too: reading the
 * occupied numbers fills lnqIds with the cues of the whole workspace, and the choice between
 * reading all cues at once or singly uses that count. When captions are searched by notes, the
 * notes are compared again after each read, so a cue edited in between ends in target_changed
 * instead of a mixed record.
 */
export async function readQlabAuthoringTarget(
  access: QlabAccess,
  target: QlabAuthoringTarget,
  jobId: string,
  options: ReadTargetOptions = {},
): Promise<QlabAuthoringTargetReadback> {
  // The default applies only when the option is left out. An explicit null therefore means no
  // anchor, and the script skips that check, even if the target names one.
  const { anchorCueUniqueId = target.anchorCueUniqueId, markers = [], cueUniqueIds, signal } = options;
  const { targetOnly = false } = options;
  requireMac(access);
  // An empty list has to be refused here. In the script it would look the same as no list, and the
  // search by notes would run instead of reading nothing. This happens before a file is written or
  // QLab is asked.
  if (cueUniqueIds && (targetOnly || !isBatch(cueUniqueIds))) throw new QlabAutomationError("target_changed");
  // Both keys are written even when empty, because the script fetches both from the file. With
  // 10,001 markers the last one is not passed on.
  const expected = { markers: markers.slice(0, MAX_MARKERS), cueUniqueIds: cueUniqueIds ?? [] };
  const files = { "markers.json": expected };
  // The script opens the file by its path while it runs, so the whole run has to stay inside this
  // callback.
  return withPrivateFiles(access.folders.temporary, "lanternquill-qlab-readback-", files, async (paths) => {
    const { workspaceUniqueId, cueListUniqueId, parentCueUniqueId } = target;
    // Arguments are text and can't be null, so an empty string says that the captions go directly
    // into the cue list.
    const place = [workspaceUniqueId, cueListUniqueId, parentCueUniqueId ?? ""];
    // The script reads these by position: three for the place, then job, anchor, file and flag.
    // The file has to be passed for a quick check as well. Without it "target-only" would become
    // item 6 and be opened as a path.
    const values = [
      ...place,
      jobId,
      anchorCueUniqueId ?? "",
      ...paths,
      ...(targetOnly ? ["target-only"] : []),
    ];
    const answer = await access.runQlabAppleScript(["-e", READ_TARGET_SCRIPT, ...values], {
      timeoutMs: targetOnly ? TARGET_ONLY_TIMEOUT_MS : AUTHORING_TIMEOUT_MS,
      signal,
    });
    // Parsing also changes values: carriage returns in cue texts become line feeds, and occupied
    // numbers are trimmed, so " 8 " arrives as "8". An unknown or oversized field makes the whole
    // read fail.
    return QlabAuthoringTargetReadbackSchema.parse(parseJson(answer));
  });
}

/**
 * Duplicates are refused, since the script would add the same cue twice. For two equal ids the set
 * has size 1 and the length is 2, so the result is false.
 */
function isBatch(ids: readonly string[]): boolean {
  const isWithinLimits = ids.length >= 1 && ids.length <= QLAB_AUTHORING_BATCH_SIZE;
  return isWithinLimits && new Set(ids).size === ids.length;
}
