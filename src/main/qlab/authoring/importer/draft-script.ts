import {
  QLAB_BRIDGE_CHILD_LABEL,
  QLAB_EARLIER_CHILD_LABEL,
  QLAB_JOB_LABEL,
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
-- A Memo in the draft Group. New cues are made beside it.
property lnqDraftAnchorId : ""
-- Ids of all cues that existed before the latest one was made.
property lnqKnownIds : {}
-- Selected when the run ends, so that the next captions can follow it.
property lnqSelectedId : ""
property hasLostSelection : false
-- Ids and notes from the last reading of the workspace or of the destination.
property lnqIds : {}
property lnqNotes : {}
-- Each cue of the workspace and, at the same position, the cue list or Group that contains it.
property lnqPlacedIds : {}
property lnqHolderIds : {}

on lnqMakeBeside(theWorkspace, theList, theOtherId, theType)
	set hasLostSelection to true
	${TELL_QLAB}
		set current cue list of theWorkspace to theList
		if theOtherId is not "" then set selected of theWorkspace to {cue id theOtherId of theWorkspace}
	end tell
	lnqMakeHere(theWorkspace, theType)
end lnqMakeBeside

-- Makes a cue beside the one that was made last, which QLab has selected.
on lnqMakeHere(theWorkspace, theType)
	${TELL_QLAB}
		try
			tell theWorkspace
				make type theType
			end tell
		on error theMessage number theNumber
			-- After a time-out (-1712) QLab may still have made the cue. The caller looks for it.
			if theNumber is not -1712 then error theMessage number theNumber
		end try
	end tell
end lnqMakeHere

-- Returns the id of a new cue in the draft Group. It is marked as unfinished and has no number.
on lnqMake(theWorkspace, theList, theType)
	set theId to item 1 of lnqMakeDrafts(theWorkspace, theList, theType, 1)
	lnqMarkDraft(theWorkspace, theId)
	return theId
end lnqMake

on lnqMarkDraft(theWorkspace, theId)
	${TELL_QLAB}
		set notes of cue id theId of theWorkspace to my lnqUnfinished
		set q number of cue id theId of theWorkspace to ""
	end tell
end lnqMarkDraft

-- Returns the ids of new cues in the draft Group. They have no mark yet, unlike all other cues there.
on lnqMakeDrafts(theWorkspace, theList, theType, theCount)
	lnqOpenDraft(theWorkspace, theList)
	repeat with theStep from 1 to theCount
		lnqCheckCancelled()
		-- Only a new Group takes in the selected cues, so the selection is set before each one. Other cues that
		-- land elsewhere are moved afterwards.
		if theStep is 1 or theType is "Group" then
			lnqMakeBeside(theWorkspace, theList, lnqDraftAnchorId, theType)
		else
			lnqMakeHere(theWorkspace, theType)
		end if
	end repeat
	set theIds to lnqFreshIds(theWorkspace)
	if (count of theIds) < theCount then
		-- The operator has selected other cues meanwhile, and the new ones are beside those.
		set theStrayIds to lnqFindNewCues(theWorkspace, theType, theCount - (count of theIds), theIds)
		repeat with theItem in theStrayIds
			set theId to contents of theItem
			if theType is "Group" then
				lnqMarkDraft(theWorkspace, theId)
				lnqReturnTakenCues(theWorkspace, theList, theId)
			end if
			lnqMoveInto(theWorkspace, theId, lnqDraftId)
			${TELL_QLAB}
				-- New cues of a kind are recognised by their missing mark.
				set notes of cue id theId of theWorkspace to ""
			end tell
		end repeat
		set theIds to theIds & theStrayIds
	end if
	if (count of theIds) is not theCount then error "QLab did not make the cues."
	set lnqKnownIds to lnqKnownIds & theIds
	if theType is "Group" then
		repeat with theItem in theIds
			lnqReturnTakenCues(theWorkspace, theList, contents of theItem)
		end repeat
	end if
	return theIds
end lnqMakeDrafts

on lnqFreshIds(theWorkspace)
	${TELL_QLAB}
		set theIds to uniqueID of cues of cue id (my lnqDraftId) of theWorkspace
		set theNotesOfAll to notes of cues of cue id (my lnqDraftId) of theWorkspace
	end tell
	set theFreshIds to {}
	repeat with thePosition from 1 to count of theIds
		if not lnqIsSame(item thePosition of theNotesOfAll, lnqUnfinished) then set end of theFreshIds to item thePosition of theIds
	end repeat
	return theFreshIds
end lnqFreshIds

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
		set q name of cue id (my lnqDraftId) of theWorkspace to "Orrivane Cue: captions being sent"
		-- If the draft Group is left behind, a GO starts only its first cue, the Memo below, and then moves on
		-- past the Group.
		set mode of cue id (my lnqDraftId) of theWorkspace to start_first
	end tell
	lnqReturnTakenCues(theWorkspace, theList, lnqDraftId)
	-- QLab may have put the new Group inside the last one.
	lnqMoveTo(theWorkspace, theList, lnqDraftId, "end", "")
	lnqMakeBeside(theWorkspace, theList, lnqDraftId, "Memo")
	set lnqDraftAnchorId to lnqMarkNewCue(theWorkspace, "Memo")
	lnqMoveInto(theWorkspace, lnqDraftAnchorId, lnqDraftId)
end lnqOpenDraft

on lnqMarkNewCue(theWorkspace, theType)
	set theNewId to item 1 of lnqFindNewCues(theWorkspace, theType, 1, {})
	set lnqKnownIds to lnqKnownIds & {theNewId}
	lnqMarkDraft(theWorkspace, theNewId)
	return theNewId
end lnqMarkNewCue

-- Finds cues that were just made, wherever QLab has put them.
on lnqFindNewCues(theWorkspace, theType, theCount, theFoundIds)
	${TELL_QLAB}
		set lnqIds to uniqueID of cues of theWorkspace
	end tell
	set theNewIds to {}
	set theNext to 1
	repeat with theItem in my lnqIds
		set theId to contents of theItem
		-- Both lists are mostly in the same order, which saves most of the slow searches.
		if theNext ≤ (count of lnqKnownIds) and theId is item theNext of my lnqKnownIds then
			set theNext to theNext + 1
		else if theId is not in my lnqKnownIds and theId is not in theFoundIds then
			${TELL_QLAB}
				set isBlank to (q type of cue id theId of theWorkspace) is theType and (q name of cue id theId of theWorkspace) is ""
			end tell
			if isBlank then set end of theNewIds to theId
		end if
	end repeat
	-- The operator may have made cues at the same time, and they can't be told apart.
	if (count of theNewIds) is not theCount then error "QLab did not make the cues."
	return theNewIds
end lnqFindNewCues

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
	if (count of lnqHolderIds) > 0 and (count of lnqHolderIds) is (count of lnqPlacedIds) then return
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

-- If the operator selected cues just before the Group was made, QLab has moved them into it. Puts them back
-- and stops the importer.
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

-- Deletes the unfinished cues of this run and of interrupted earlier ones.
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

-- Moves the operator's cues out of an unfinished Group before it is deleted. QLab may have quit just after
-- the Group took them in.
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
		-- A new cue that has no mark yet has no name either.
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
