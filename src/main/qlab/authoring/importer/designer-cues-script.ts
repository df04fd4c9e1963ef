import { QLAB_JOB_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";
import { CUES_WITH_PARENT, readTogether } from "../reading/place-script";
import { TELL_QLAB } from "../scripts/json-helpers";
import { importerStopped } from "../scripts/script-failure";
import { SELECTION_HANDLERS } from "./selection-script";

// The designer's cues can get among the new ones in two ways: a new Group takes in the selected cues if there are at
// least two, and QLab puts what the designer creates or pastes below the selected cue, which may be one of the importer.

/** AppleScript handlers of the importer that put the designer's cues back to where they belong. */
export const DESIGNER_CUES_HANDLERS = `${SELECTION_HANDLERS}
-- Each cue of the workspace and, at the same position, the cue list or Group that contains it.
property lnqPlacedIds : {}
property lnqHolderIds : {}

on lnqRememberPlaces(theWorkspace, theList)
	try
		${readTogether({ lnqPlacedIds: "uniqueID", lnqHolderIds: "uniqueID of parent" }, CUES_WITH_PARENT)}
		return
	on error theMessage number theNumber
		lnqPassOn(theMessage, theNumber)
	end try
	set lnqPlacedIds to {}
	set lnqHolderIds to {}
	lnqRememberPlacesIn(theWorkspace, theList)
end lnqRememberPlaces

-- Fallback for a QLab that can't filter cues by a condition. Skips the cues inside captions, because each
-- caption would cost an event.
on lnqRememberPlacesIn(theWorkspace, theHolder)
	${TELL_QLAB}
		set theHolderId to uniqueID of theHolder
		set theIds to uniqueID of cues of theHolder
		set theTypes to q type of cues of theHolder
		set theNotesOfAll to notes of cues of theHolder
	end tell
	repeat with thePosition from 1 to count of theIds
		set theId to item thePosition of theIds
		set end of lnqPlacedIds to theId
		set end of lnqHolderIds to theHolderId
		if item thePosition of theTypes is "Group" and item thePosition of theNotesOfAll does not contain "${QLAB_JOB_LABEL}" then lnqRememberPlacesIn(theWorkspace, lnqFindCue(theWorkspace, theId))
	end repeat
end lnqRememberPlacesIn

-- Moves the designer's cues out of a new Group. If QLab has taken in the selected cues, they go back to where they
-- were, and the importer stops.
on lnqReturnTakenCues(theWorkspace, theGroupId)
	${TELL_QLAB}
		set theIds to uniqueID of cues of cue id theGroupId of theWorkspace
	end tell
	if (count of theIds) is 0 then return
	set theNewIds to lnqWithout(theIds, lnqPlacedIds)
	-- The designer has cut and pasted a single one.
	if (count of theIds) is (count of theNewIds) + 1 then set theNewIds to theIds
	lnqReturnNewCues(theWorkspace, theNewIds)
	if (count of theIds) is (count of theNewIds) then
		-- The designer may have pasted another one meanwhile.
		lnqReturnTakenCues(theWorkspace, theGroupId)
	else
		repeat with thePosition from 1 to count of lnqPlacedIds
			set theId to item thePosition of my lnqPlacedIds
			if theId is in theIds then lnqReturnCue(theWorkspace, theId, thePosition, theIds)
		end repeat
		${importerStopped("cues_selected")}
	end if
end lnqReturnTakenCues

-- Moves cues that the designer has created or pasted below the designer's selected one.
on lnqReturnNewCues(theWorkspace, theIds)
	if (count of theIds) is 0 then return
	set theFormerIds to lnqSelectedIds
	repeat with theItem in theIds
		lnqReturnNewCue(theWorkspace, contents of theItem)
	end repeat
	-- QLab had selected the last one before the importer restored the selection.
	if lnqReadSelection(theWorkspace) is theFormerIds then lnqSelect(theWorkspace, {lnqFindCue(theWorkspace, item 1 of lnqSelectedIds)})
end lnqReturnNewCues

on lnqReturnNewCue(theWorkspace, theId)
	${TELL_QLAB}
		set theType to q type of cue id theId of theWorkspace
		set theName to q name of cue id theId of theWorkspace
	end tell
	-- The importer may have used the designer's empty cue in place of this one.
	if theName is "" and theType is in {"Group", "Text", "Script", "Memo"} and not lnqHasContent(theWorkspace, theId, theType) then lnqClearNumber(theWorkspace, theId)
	set theHolderId to lnqParentId(theWorkspace, theId)
	set theOtherId to ""
	if (count of lnqSelectedIds) > 0 then set theOtherId to last item of lnqSelectedIds
	if theOtherId is not "" and lnqFindCue(theWorkspace, theOtherId) is missing value then set theOtherId to ""
	-- Beside a cue in the same Group, it would stay there.
	if theOtherId is not "" and lnqParentId(theWorkspace, theOtherId) is theHolderId then set theOtherId to ""
	if theOtherId is not "" then
		lnqMoveTo(theWorkspace, missing value, theId, "after", theOtherId)
	else
		lnqMoveTo(theWorkspace, lnqFindList(theWorkspace, lnqOpenListId), theId, "end", "")
	end if
	-- It would be deleted with the Group.
	if lnqParentId(theWorkspace, theId) is theHolderId then error "QLab did not move a cue."
	set lnqSelectedIds to {theId}
end lnqReturnNewCue

-- Puts a cue back after its former neighbour. Cues are returned in order, so that neighbour is already in its
-- place.
on lnqReturnCue(theWorkspace, theId, thePlace, theTakenIds)
	set theHolderId to item thePlace of my lnqHolderIds
	repeat with theStep from 1 to thePlace - 1
		if item (thePlace - theStep) of my lnqHolderIds is theHolderId then
			lnqMoveTo(theWorkspace, missing value, theId, "after", item (thePlace - theStep) of my lnqPlacedIds)
			return
		end if
	end repeat
	repeat with thePosition from thePlace + 1 to count of lnqPlacedIds
		if item thePosition of my lnqHolderIds is theHolderId and item thePosition of my lnqPlacedIds is not in theTakenIds then
			lnqMoveTo(theWorkspace, missing value, theId, "before", item thePosition of my lnqPlacedIds)
			return
		end if
	end repeat
	lnqMoveTo(theWorkspace, missing value, theId, "end", theHolderId)
end lnqReturnCue
`;
