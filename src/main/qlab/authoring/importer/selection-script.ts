import { TELL_QLAB } from "../scripts/json-helpers";
import { CUE_HANDLERS } from "./cue-script";

// QLab puts a new cue beside the selected one and selects it. A designer may be working in the workspace at the same
// time, so the importer changes the selection only while it makes cues, and restores it right afterwards.

/** AppleScript handlers of the importer that save and restore the designer's selection in QLab. */
export const SELECTION_HANDLERS = `${CUE_HANDLERS}
-- The cue list in which captions are made, and the one that QLab shows.
property lnqListId : ""
property lnqShownListId : ""
-- The designer's cue list and selected cues.
property lnqOpenListId : ""
property lnqSelectedIds : {}
property mustRestoreSelection : false
-- The selection when the run began.
property lnqFirstSelectedIds : missing value
-- Whether the selected cue was an unfinished one of an interrupted run.
property hasLostSelection : false
-- The latest new caption.
property lnqLatestId : ""

on lnqReadSelection(theWorkspace)
	set theIds to {}
	${TELL_QLAB}
		set theSelection to (selected of theWorkspace) as list
		repeat with theItem in theSelection
			set theCue to contents of theItem
			set end of theIds to uniqueID of theCue
		end repeat
	end tell
	return theIds
end lnqReadSelection

on lnqSaveSelection(theWorkspace)
	if mustRestoreSelection then return
	${TELL_QLAB}
		set lnqOpenListId to uniqueID of current cue list of theWorkspace
	end tell
	set lnqShownListId to lnqOpenListId
	set lnqSelectedIds to lnqWithout(lnqReadSelection(theWorkspace), lnqMadeIds)
	set mustRestoreSelection to true
	if lnqFirstSelectedIds is missing value then set lnqFirstSelectedIds to lnqSelectedIds
end lnqSaveSelection

on lnqRestoreSelection(theWorkspace)
	if not mustRestoreSelection then return
	set theCues to {}
	repeat with theItem in lnqSelectedIds
		set theCue to lnqFindCue(theWorkspace, contents of theItem)
		if theCue is not missing value then set end of theCues to theCue
	end repeat
	lnqShowList(theWorkspace, lnqOpenListId)
	-- QLab may be unable to select nothing. Without a selection, new cues go to the end of the list, where the draft
	-- Group is.
	if (count of theCues) is 0 and lnqOpenListId is lnqListId and lnqDraftId is not "" then set theCues to {lnqFindCue(theWorkspace, lnqDraftId)}
	lnqSelect(theWorkspace, theCues)
	set mustRestoreSelection to false
end lnqRestoreSelection

-- A refusal, for example to select nothing, is no reason to stop.
on lnqSelect(theWorkspace, theCues)
	${TELL_QLAB}
		try
			set selected of theWorkspace to theCues
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
	end tell
end lnqSelect

-- Opening a cue list may clear its selection, so it is only done for another one.
on lnqShowList(theWorkspace, theListId)
	if lnqShownListId is theListId then return
	set theList to lnqFindList(theWorkspace, theListId)
	${TELL_QLAB}
		set current cue list of theWorkspace to theList
	end tell
	set lnqShownListId to theListId
end lnqShowList

-- Selects the latest new caption, so that the next ones can follow it, unless the designer has selected another cue
-- since the run began.
on lnqSelectCaption(theWorkspace, theTarget)
	if lnqLatestId is "" or lnqFindCue(theWorkspace, lnqLatestId) is missing value then return
	if not hasLostSelection then
		if lnqWithout(lnqReadSelection(theWorkspace), lnqMadeIds) is not lnqFirstSelectedIds then return
	end if
	lnqShowList(theWorkspace, lnqValue(theTarget, "cueListUniqueId"))
	lnqSelect(theWorkspace, {lnqFindCue(theWorkspace, lnqLatestId)})
end lnqSelectCaption

-- If the designer has selected a cue after the importer, QLab has put the new cue below that one or into it.
on lnqFindSelected(theWorkspace, theNewId)
	set theSelectedId to lnqParentId(theWorkspace, theNewId)
	${TELL_QLAB}
		set theIds to uniqueID of cues of parent of cue id theNewId of theWorkspace
	end tell
	repeat with theItem in theIds
		if contents of theItem is theNewId then exit repeat
		set theSelectedId to contents of theItem
	end repeat
	${TELL_QLAB}
		set theListId to uniqueID of parent list of cue id theNewId of theWorkspace
	end tell
	if theSelectedId is theListId or theSelectedId is in lnqMadeIds or theSelectedId is in lnqForeignIds then return
	set lnqOpenListId to theListId
	set lnqSelectedIds to {theSelectedId}
	set mustRestoreSelection to true
	lnqRestoreSelection(theWorkspace)
end lnqFindSelected

on lnqWithout(theIds, theOtherIds)
	set theRest to {}
	repeat with theItem in theIds
		set theId to contents of theItem
		if theId is not in theOtherIds then set end of theRest to theId
	end repeat
	return theRest
end lnqWithout
`;
