import { TELL_QLAB } from "../scripts/json-helpers";
import { CUE_HANDLERS } from "./cue-script";

// QLab puts a new cue beside the selected one and selects it. A designer may be working in the workspace at the same
// time, so the importer changes the selection only while it makes cues, and restores it right afterwards.

// A script of its own, because the importer would not compile if QLab doesn't have this command.
const COLLAPSE_SCRIPT = `on run argv
	set theIds to item 2 of argv
	${TELL_QLAB}
		set theWorkspaces to workspaces
		repeat with theItem in theWorkspaces
			set theWorkspace to contents of theItem
			if unique id of theWorkspace is item 1 of argv then
				repeat with theIdItem in theIds
					set theId to contents of theIdItem
					-- Only a Group can be collapsed.
					try
						collapse cue id theId of theWorkspace
					end try
				end repeat
			end if
		end repeat
	end tell
end run`;

/** AppleScript handlers of the importer that save and restore the designer's selection in QLab. */
export const SELECTION_HANDLERS = `${CUE_HANDLERS}
-- The Group in which new cues are built, and a Memo in it. New cues are made beside the Memo.
property lnqDraftId : ""
property lnqDraftAnchorId : ""
-- The cue list of the draft Group, and the one that QLab shows.
property lnqListId : ""
property lnqShownListId : ""
-- The designer's cue list and selected cues, when they were last read.
property lnqOpenListId : ""
property lnqSelectedIds : {}
-- Whether the selected cue was an unfinished one of an interrupted run.
property hasLostSelection : false
-- Ids of the new captions.
property lnqFinishedIds : {}
-- Ids of the latest cues that the importer has made. QLab has selected the last of them.
property lnqNewestIds : {}

on lnqReadSelection(theWorkspace)
	${TELL_QLAB}
		set theSelection to (selected of theWorkspace) as list
	end tell
	return lnqIdsOf(theSelection)
end lnqReadSelection

on lnqIdsOf(theCues)
	set theIds to {}
	${TELL_QLAB}
		repeat with theItem in theCues
			set theCue to contents of theItem
			set end of theIds to uniqueID of theCue
		end repeat
	end tell
	return theIds
end lnqIdsOf

-- Saves what the designer has selected, unless it is a cue of the importer. Then selects the anchor in the draft Group, if
-- there is one already, before the designer can select another cue.
on lnqSaveSelection(theWorkspace)
	${TELL_QLAB}
		set lnqShownListId to uniqueID of current cue list of theWorkspace
	end tell
	set theAnchor to missing value
	if lnqDraftId is not "" then
		if lnqShownListId is not lnqListId then lnqBringDraft(theWorkspace)
		set theAnchor to lnqFindCue(theWorkspace, lnqDraftAnchorId)
	end if
	set theOpenListId to lnqShownListId
	${TELL_QLAB}
		set theSelection to (selected of theWorkspace) as list
	end tell
	if theAnchor is not missing value then
		lnqShowList(theWorkspace, lnqListId)
		lnqSelect(theWorkspace, {theAnchor})
	end if
	set theIds to lnqIdsOf(theSelection)
	if lnqIsOwnSelected(theIds) then return
	set lnqOpenListId to theOpenListId
	set lnqSelectedIds to theIds
end lnqSaveSelection

-- Moves the draft Group to the end of the cue list that QLab shows, because QLab makes cues only there. A cart may not take
-- a Group.
on lnqBringDraft(theWorkspace)
	set theList to lnqFindList(theWorkspace, lnqShownListId)
	${TELL_QLAB}
		if q type of theList is not "Cue List" then return
	end tell
	lnqMoveTo(theWorkspace, theList, lnqDraftId, "end", "")
	set lnqListId to lnqShownListId
	${TELL_QLAB}
		set lnqShownListId to uniqueID of current cue list of theWorkspace
	end tell
end lnqBringDraft

on lnqIsOwnSelected(theIds)
	return (count of theIds) is 1 and item 1 of theIds is in {lnqDraftId, lnqDraftAnchorId} & lnqNewestIds
end lnqIsOwnSelected

-- Selects the designer's cues again, unless the designer has selected others since.
on lnqRestoreSelection(theWorkspace)
	set theCues to {}
	repeat with theItem in lnqSelectedIds
		set theCue to lnqFindCue(theWorkspace, contents of theItem)
		if theCue is not missing value then set end of theCues to theCue
	end repeat
	-- QLab may be unable to select nothing. Without a selection, new cues go to the end of the list.
	if (count of theCues) is 0 and lnqOpenListId is lnqListId and lnqDraftId is not "" then
		set theLastId to lnqCueAbove(theWorkspace, lnqDraftId, {})
		if theLastId is lnqListId then set theLastId to lnqDraftId
		set theCues to {lnqFindCue(theWorkspace, theLastId)}
	end if
	if lnqIsOwnSelected(lnqReadSelection(theWorkspace)) then
		lnqShowList(theWorkspace, lnqOpenListId)
		lnqSelect(theWorkspace, theCues)
	end if
	set lnqNewestIds to {}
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

-- Selects the cue that the captions were to follow, if the selected one was unfinished and has been deleted.
on lnqSelectAnchor(theWorkspace, theTarget)
	if not hasLostSelection or (count of lnqReadSelection(theWorkspace)) > 0 then return
	set theAnchor to lnqFindCue(theWorkspace, lnqValue(theTarget, "anchorCueUniqueId"))
	if theAnchor is not missing value then lnqSelect(theWorkspace, {theAnchor})
end lnqSelectAnchor

-- Selects the latest new caption, so that the next ones can follow it, unless the designer has selected another cue than
-- the one beside which the captions were made.
on lnqSelectCaption(theWorkspace, theTarget)
	if (count of lnqFinishedIds) is 0 then
		lnqSelectAnchor(theWorkspace, theTarget)
		return
	end if
	-- QLab may put what the designer pastes into a selected Group that is open.
	try
		run script ${JSON.stringify(COLLAPSE_SCRIPT)} with parameters {lnqValue(theTarget, "workspaceUniqueId"), lnqFinishedIds}
	on error theMessage number theNumber
		lnqPassOn(theMessage, theNumber)
	end try
	set theCaption to lnqFindCue(theWorkspace, last item of lnqFinishedIds)
	if theCaption is missing value then return
	set theIds to lnqReadSelection(theWorkspace)
	if lnqIsOwnSelected(theIds) then set theIds to lnqSelectedIds
	if (count of theIds) > 0 and theIds is not {lnqValue(theTarget, "anchorCueUniqueId")} and not hasLostSelection then return
	lnqShowList(theWorkspace, lnqValue(theTarget, "cueListUniqueId"))
	lnqSelect(theWorkspace, {theCaption})
end lnqSelectCaption

-- QLab has put the new cues below the selected one or into it. Saves that one if the designer has selected it since
-- the selection was last read.
on lnqFindSelected(theWorkspace, theNewIds)
	if (count of theNewIds) is 0 then return
	set theNewId to last item of theNewIds
	set theIds to lnqReadSelection(theWorkspace)
	if (count of theIds) is 1 and item 1 of theIds is in theNewIds then set theNewId to item 1 of theIds
	set theAboveId to lnqCueAbove(theWorkspace, theNewId, theNewIds)
	${TELL_QLAB}
		set theListId to uniqueID of parent list of cue id theNewId of theWorkspace
	end tell
	if theAboveId is in lnqSelectedIds or theAboveId is lnqDraftAnchorId then return
	-- Without a selection, new cues go to the end of the list, where the draft Group is.
	if theAboveId is in {theListId, lnqDraftId} then
		set lnqSelectedIds to {}
	else
		if lnqParentId(theWorkspace, theAboveId) is lnqDraftId then return
		set lnqSelectedIds to {theAboveId}
	end if
	set lnqOpenListId to theListId
end lnqFindSelected

-- Returns the id of the next cue above that isn't new, or of the Group or cue list if there is none.
on lnqCueAbove(theWorkspace, theId, theNewIds)
	set theAboveId to lnqParentId(theWorkspace, theId)
	${TELL_QLAB}
		set theIds to uniqueID of cues of parent of cue id theId of theWorkspace
	end tell
	repeat with theItem in theIds
		if contents of theItem is theId then exit repeat
		if contents of theItem is not in theNewIds then set theAboveId to contents of theItem
	end repeat
	if theAboveId is in theNewIds then return lnqCueAbove(theWorkspace, theAboveId, theNewIds)
	return theAboveId
end lnqCueAbove

on lnqWithout(theIds, theOtherIds)
	set theRest to {}
	repeat with theItem in theIds
		set theId to contents of theItem
		if theId is not in theOtherIds then set end of theRest to theId
	end repeat
	return theRest
end lnqWithout
`;
