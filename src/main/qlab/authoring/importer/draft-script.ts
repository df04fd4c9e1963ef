import {
  QLAB_BRIDGE_CHILD_LABEL,
  QLAB_EARLIER_CHILD_LABEL,
  QLAB_OUTPUT_CHILD_LABEL,
} from "@lanternquill/runtime-client/qlab/owned-notes";
import { UNFINISHED_CAPTION } from "../reading/place-script";
import { TELL_QLAB } from "../scripts/json-helpers";
import { importerStopped, targetChanged } from "../scripts/script-failure";
import { CUE_HANDLERS } from "./cue-script";

// New cues are built in a draft Group at the end of the cue list, and leave it when they are complete. Whatever
// interrupts the importer, deleting the draft Group deletes all that is unfinished, and nothing of it is ever inside
// a finished caption.
//
// QLab puts a new cue beside the selected one. When two or more cues are selected, a new Group takes them in. The
// operator may click at any moment, so the selection is set before each cue is made, and each new Group is checked.

/** AppleScript handlers of the importer that make cues and delete unfinished ones. */
export const DRAFT_HANDLERS = `${CUE_HANDLERS}
property lnqUnfinished : "${UNFINISHED_CAPTION}"
property lnqDraftId : ""
-- A cue in the draft Group, beside which others are made.
property lnqDraftAnchorId : ""
-- All cues of the workspace but the one that was made last.
property lnqKnownIds : {}
-- Stays selected at the end, so that the next captions can follow it.
property lnqSelectedId : ""
property hasLostSelection : false
-- What the cues of the workspace or of the destination answered last.
property lnqIds : {}
property lnqNotes : {}
-- For each cue below a cue list, and for the cue list or Group that holds it.
property lnqPlacedIds : {}
property lnqHolderIds : {}

on lnqMakeBeside(theWorkspace, theList, theOtherId, theType)
	set hasLostSelection to true
	${TELL_QLAB}
		set current cue list of theWorkspace to theList
		if theOtherId is not "" then set selected of theWorkspace to {cue id theOtherId of theWorkspace}
		try
			tell theWorkspace
				make type theType
			end tell
		on error theMessage number theNumber
			-- After a time-out QLab may have made the cue all the same, and it is looked for next.
			if theNumber is not -1712 then error theMessage number theNumber
		end try
	end tell
end lnqMakeBeside

-- Gives the id of a new cue in the draft Group, marked as unfinished and without a number.
on lnqMake(theWorkspace, theList, theType)
	lnqOpenDraft(theWorkspace, theList)
	lnqMakeBeside(theWorkspace, theList, lnqDraftAnchorId, theType)
	${TELL_QLAB}
		set theIds to uniqueID of cues of cue id (my lnqDraftId) of theWorkspace
	end tell
	set theNewId to ""
	repeat with theItem in theIds
		set theId to contents of theItem
		if theId is not in my lnqKnownIds then set theNewId to theId
	end repeat
	if theNewId is "" then
		-- The operator selected another cue just before, and the new one stands beside that.
		set theNewId to lnqMarkNewCue(theWorkspace, theType)
		if theType is "Group" then lnqReturnTakenCues(theWorkspace, theList, theNewId)
		lnqMoveInto(theWorkspace, theNewId, lnqDraftId)
		return theNewId
	end if
	set lnqKnownIds to lnqKnownIds & {theNewId}
	${TELL_QLAB}
		set notes of cue id theNewId of theWorkspace to my lnqUnfinished
		set q number of cue id theNewId of theWorkspace to ""
	end tell
	if theType is "Group" then lnqReturnTakenCues(theWorkspace, theList, theNewId)
	return theNewId
end lnqMake

on lnqOpenDraft(theWorkspace, theList)
	if lnqDraftId is not "" then return
	lnqRememberPlaces(theWorkspace, theList)
	${TELL_QLAB}
		set lnqKnownIds to uniqueID of cues of theWorkspace
		set theIds to uniqueID of cues of theList
	end tell
	set theLastId to ""
	if (count of theIds) > 0 then set theLastId to last item of theIds
	lnqMakeBeside(theWorkspace, theList, theLastId, "Group")
	set lnqDraftId to lnqMarkNewCue(theWorkspace, "Group")
	${TELL_QLAB}
		set q name of cue id (my lnqDraftId) of theWorkspace to "Orrivane Cue: captions on their way"
	end tell
	lnqReturnTakenCues(theWorkspace, theList, lnqDraftId)
	-- Beside a Group may mean in it.
	lnqMoveTo(theWorkspace, theList, lnqDraftId, "end", "")
	lnqMakeBeside(theWorkspace, theList, lnqDraftId, "Memo")
	set lnqDraftAnchorId to lnqMarkNewCue(theWorkspace, "Memo")
	lnqMoveInto(theWorkspace, lnqDraftAnchorId, lnqDraftId)
end lnqOpenDraft

-- Finds the cue that was just made, wherever QLab has put it, and marks it as unfinished.
on lnqMarkNewCue(theWorkspace, theType)
	${TELL_QLAB}
		set lnqIds to uniqueID of cues of theWorkspace
	end tell
	set theNewIds to {}
	set theNext to 1
	repeat with theItem in my lnqIds
		set theId to contents of theItem
		-- Both lists are in the same order, so few ids have to be searched for.
		if theNext ≤ (count of lnqKnownIds) and theId is item theNext of my lnqKnownIds then
			set theNext to theNext + 1
		else if theId is not in my lnqKnownIds then
			set theNewIds to theNewIds & {theId}
		end if
	end repeat
	set theNewId to ""
	repeat with theItem in theNewIds
		set theId to contents of theItem
		${TELL_QLAB}
			set isBlank to q type of cue id theId of theWorkspace is theType and q name of cue id theId of theWorkspace is ""
		end tell
		-- The operator may have made a cue at the same time.
		if isBlank and theNewId is not "" then error "QLab made more than one cue."
		if isBlank then set theNewId to theId
	end repeat
	if theNewId is "" then error "QLab did not make a cue."
	set lnqKnownIds to lnqIds
	${TELL_QLAB}
		set notes of cue id theNewId of theWorkspace to my lnqUnfinished
		set q number of cue id theNewId of theWorkspace to ""
	end tell
	return theNewId
end lnqMarkNewCue

on lnqRememberPlaces(theWorkspace, theList)
	${TELL_QLAB}
		try
			set lnqPlacedIds to uniqueID of (cues of theWorkspace whose q type is not "Cue List")
			set lnqHolderIds to uniqueID of parent of (cues of theWorkspace whose q type is not "Cue List")
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
			set lnqHolderIds to {}
		end try
	end tell
	if (count of lnqHolderIds) is (count of lnqPlacedIds) then return
	-- Cues that lie directly in the cue list are known at least.
	${TELL_QLAB}
		set lnqPlacedIds to uniqueID of cues of theList
		set theListId to uniqueID of theList
	end tell
	set lnqHolderIds to {}
	repeat with thePosition from 1 to count of lnqPlacedIds
		set lnqHolderIds to lnqHolderIds & {theListId}
	end repeat
end lnqRememberPlaces

-- Somebody selected cues just before the Group was made. They go back to where they were, and the importer stops.
on lnqReturnTakenCues(theWorkspace, theList, theGroupId)
	${TELL_QLAB}
		set theTakenIds to uniqueID of cues of cue id theGroupId of theWorkspace
	end tell
	if (count of theTakenIds) is 0 then return
	set theReturnedIds to {}
	repeat with thePosition from 1 to count of lnqPlacedIds
		set theId to item thePosition of my lnqPlacedIds
		if theId is in theTakenIds then
			lnqReturnCue(theWorkspace, theId, thePosition, theTakenIds)
			set theReturnedIds to theReturnedIds & {theId}
		end if
	end repeat
	repeat with theItem in theTakenIds
		set theId to contents of theItem
		if theId is not in theReturnedIds then lnqMoveTo(theWorkspace, theList, theId, "end", "")
	end repeat
	${importerStopped("cues_selected")}
end lnqReturnTakenCues

-- Behind the cue that stood before it. Earlier ones are back in their places by then.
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

-- Deletes what an importer has left unfinished, now or in an earlier run.
on lnqDeleteUnfinished(theWorkspace)
	${TELL_QLAB}
		set lnqKnownIds to uniqueID of cues of theWorkspace
		set lnqNotes to notes of cues of theWorkspace
	end tell
	if (count of lnqKnownIds) is not (count of lnqNotes) then ${targetChanged("cues changed while they were read")}
	set theLeftIds to {}
	set thePosition to 0
	repeat with theItem in my lnqNotes
		set thePosition to thePosition + 1
		if lnqIsSame(contents of theItem, lnqUnfinished) then set theLeftIds to theLeftIds & {item thePosition of my lnqKnownIds}
	end repeat
	set lnqDraftId to ""
	if (count of theLeftIds) is 0 then return
	set hasLostSelection to true
	repeat with theItem in theLeftIds
		set theId to contents of theItem
		if lnqFindCue(theWorkspace, theId) is not missing value then
			lnqSaveForeignCues(theWorkspace, theId, theId)
			lnqDelete(theWorkspace, theId)
		end if
	end repeat
	${TELL_QLAB}
		set lnqKnownIds to uniqueID of cues of theWorkspace
	end tell
end lnqDeleteUnfinished

-- QLab may have quit when a new Group had just taken in selected cues. They must not be deleted with it.
on lnqSaveForeignCues(theWorkspace, theGroupId, theDraftId)
	${TELL_QLAB}
		if q type of cue id theGroupId of theWorkspace is not "Group" then return
		set theIds to uniqueID of cues of cue id theGroupId of theWorkspace
		set theTypes to q type of cues of cue id theGroupId of theWorkspace
		set theNames to q name of cues of cue id theGroupId of theWorkspace
		set theNotesOfAll to notes of cues of cue id theGroupId of theWorkspace
	end tell
	repeat with thePosition from 1 to count of theIds
		set theId to item thePosition of theIds
		set theNotes to item thePosition of theNotesOfAll
		set isMarked to lnqIsSame(theNotes, lnqUnfinished) or theNotes contains "${QLAB_OUTPUT_CHILD_LABEL}" or theNotes contains "${QLAB_EARLIER_CHILD_LABEL}" or theNotes contains "${QLAB_BRIDGE_CHILD_LABEL}"
		-- A cue that was made and not marked yet has no name.
		set isBlank to lnqText(item thePosition of theNames) is "" and item thePosition of theTypes is in {"Group", "Text", "Script", "Memo"}
		if isMarked or isBlank then
			lnqSaveForeignCues(theWorkspace, theId, theDraftId)
		else
			lnqMoveTo(theWorkspace, missing value, theId, "before", theDraftId)
		end if
	end repeat
end lnqSaveForeignCues

on lnqCloseDraft(theWorkspace)
	if lnqDraftId is not "" then lnqDelete(theWorkspace, lnqDraftId)
	if hasLostSelection then lnqRestoreSelection(theWorkspace)
end lnqCloseDraft

on lnqRestoreSelection(theWorkspace)
	if lnqSelectedId is "" then return
	if lnqFindCue(theWorkspace, lnqSelectedId) is missing value then return
	${TELL_QLAB}
		set selected of theWorkspace to {cue id (my lnqSelectedId) of theWorkspace}
	end tell
end lnqRestoreSelection
`;
