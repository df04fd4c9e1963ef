import {
  QLAB_BRIDGE_CHILD_LABEL,
  QLAB_EARLIER_CHILD_LABEL,
  QLAB_OUTPUT_CHILD_LABEL,
} from "@lanternquill/runtime-client/qlab/owned-notes";
import { readTogether, UNFINISHED_CAPTION } from "../reading/place-script";
import { TELL_QLAB } from "../scripts/json-helpers";
import { DESIGNER_CUES_HANDLERS } from "./designer-cues-script";

// New cues are built in a draft Group at the end of the cue list, and leave it when they are complete. Whatever
// interrupts the importer, deleting the draft Group deletes all that is unfinished, and nothing of it is ever inside
// a finished caption.

/** The importer saves which cue it is about to make beside its operation file, under the same name with this ending. */
export const AWAITED_CUE_ENDING = ".awaited";

/** AppleScript handlers of the importer that make cues and delete unfinished ones. */
export const DRAFT_HANDLERS = `${DESIGNER_CUES_HANDLERS}
property lnqUnfinished : "${UNFINISHED_CAPTION}"
-- Ids of all cues that existed before the latest one was made.
property lnqKnownIds : {}
-- Ids of the cues that this run has made, and the type and number of those that it hasn't found yet.
property lnqMadeIds : {}
property lnqAwaitedType : ""
property lnqAwaitedCount : 0
-- QLab may not have made a cue, and one that the designer pastes could be taken for it.
property hasTimedOut : false
-- Words and scripts that QLab puts into new cues, by the cue's type.
property lnqNewContents : missing value
-- Ids of the designer's new cues, from the last search for new ones.
property lnqOtherNewIds : {}
-- Ids and notes from the last reading of the workspace or of the destination.
property lnqIds : {}
property lnqNotes : {}

-- Makes a cue beside the selected one.
on lnqMakeHere(theWorkspace, theType)
	set lnqAwaitedType to theType
	set lnqAwaitedCount to lnqAwaitedCount + 1
	${TELL_QLAB}
		try
			tell theWorkspace
				make type theType
			end tell
		on error theMessage number theNumber
			-- After a time-out (-1712) QLab may still have made the cue. The caller looks for it.
			if theNumber is not -1712 then error theMessage number theNumber
			set hasTimedOut to true
		end try
	end tell
end lnqMakeHere

-- Makes a cue, and reads from the first Text or Script cue what QLab puts into new ones.
on lnqMakeInDraft(theWorkspace, theType)
	set isKnown to theType is not in {"Text", "Script"} or (lnqNewContents's objectForKey:theType) is not missing value
	if not isKnown then set theEarlierIds to lnqBlankNewIds(theWorkspace, theType, {})
	lnqMakeHere(theWorkspace, theType)
	if isKnown then return
	set theIds to lnqBlankNewIds(theWorkspace, theType, theEarlierIds)
	-- If the designer has made one at the same time, the importer's next one is read.
	if (count of theIds) is 1 and not hasTimedOut then lnqPut(lnqNewContents, theType, lnqContentOf(theWorkspace, item 1 of theIds, theType))
	lnqSaveAwaited("")
end lnqMakeInDraft

-- Returns the id of a new cue in the draft Group. It is marked as unfinished and has no number.
on lnqMake(theWorkspace, theList, theType)
	set theId to item 1 of lnqMakeDrafts(theWorkspace, theList, theType, 1)
	lnqMarkDraft(theWorkspace, theId)
	lnqNameDraft(theWorkspace, "")
	return theId
end lnqMake

-- As long as new cues in the draft Group have no mark, its name ends with their type. After an interruption, all other
-- cues without a mark are the designer's.
on lnqNameDraft(theWorkspace, theEnding)
	${TELL_QLAB}
		set q name of cue id (my lnqDraftId) of theWorkspace to "Orrivane Cue: captions being sent" & theEnding
	end tell
end lnqNameDraft

on lnqMarkDraft(theWorkspace, theId)
	${TELL_QLAB}
		set notes of cue id theId of theWorkspace to my lnqUnfinished
	end tell
	lnqClearNumber(theWorkspace, theId)
end lnqMarkDraft

-- Returns the ids of new cues in the draft Group. They have no mark yet, unlike all other cues there.
on lnqMakeDrafts(theWorkspace, theList, theType, theCount)
	lnqOpenDraft(theWorkspace, theList)
	lnqNameDraft(theWorkspace, " (" & theType & ")")
	lnqSaveSelection(theWorkspace)
	repeat with theStep from 1 to theCount
		lnqCheckCancelled()
		-- Only a new Group takes in the selected cues, so the selection is set before each one. Other cues that
		-- land elsewhere are moved afterwards.
		if theStep > 1 and theType is "Group" then lnqSelect(theWorkspace, {lnqFindCue(theWorkspace, lnqDraftAnchorId)})
		lnqMakeInDraft(theWorkspace, theType)
	end repeat
	set theIds to lnqEmptyCues(theWorkspace, lnqFreshIds(theWorkspace, theType), theType, theCount)
	if (count of theIds) < theCount then set theIds to theIds & lnqFetchStrays(theWorkspace, theType, theCount - (count of theIds), theIds)
	if (count of theIds) is not theCount then error "QLab did not make the cues."
	lnqKeepMade(theIds)
	lnqReturnForeignCues(theWorkspace)
	lnqRestoreSelection(theWorkspace)
	if theType is "Group" then
		repeat with theItem in theIds
			lnqReturnTakenCues(theWorkspace, contents of theItem)
		end repeat
	end if
	-- The designer may have pasted another one meanwhile. The settings for the new cues would overwrite its own.
	lnqReturnForeignCues(theWorkspace)
	return theIds
end lnqMakeDrafts

-- Moves new cues into the draft Group that are elsewhere, because the designer has selected another cue meanwhile.
on lnqFetchStrays(theWorkspace, theType, theCount, theFoundIds)
	set theStrayIds to lnqFindNewCues(theWorkspace, theType, theCount, theFoundIds)
	lnqFindSelected(theWorkspace, theStrayIds)
	set lnqNewestIds to theStrayIds
	lnqRestoreSelection(theWorkspace)
	repeat with theItem in theStrayIds
		lnqMarkDraft(theWorkspace, contents of theItem)
	end repeat
	repeat with theStep from 1 to count of theStrayIds
		-- QLab may have put each Group into the one before it, so the last is moved first.
		set theId to item ((count of theStrayIds) + 1 - theStep) of theStrayIds
		if theType is "Group" then lnqReturnTakenCues(theWorkspace, theId)
		lnqMoveInto(theWorkspace, theId, lnqDraftId)
		${TELL_QLAB}
			-- New cues of a kind are recognised by their missing mark.
			set notes of cue id theId of theWorkspace to ""
		end tell
	end repeat
	return theStrayIds
end lnqFetchStrays

-- Returns the unnamed cues of a type in the draft Group that have no mark yet.
on lnqFreshIds(theWorkspace, theType)
	${readTogether(
    { theIds: "uniqueID", theTypes: "q type", theNames: "q name", theNotesOfAll: "notes" },
    "cues of cue id (my lnqDraftId) of theWorkspace",
  )}
	set theFreshIds to {}
	repeat with thePosition from 1 to count of theIds
		if item thePosition of theTypes is theType and item thePosition of theNames is "" and not lnqIsSame(item thePosition of theNotesOfAll, lnqUnfinished) then set end of theFreshIds to item thePosition of theIds
	end repeat
	return theFreshIds
end lnqFreshIds

on lnqOpenDraft(theWorkspace, theList)
	if lnqDraftId is not "" then return
	lnqRememberPlaces(theWorkspace, theList)
	${TELL_QLAB}
		set lnqKnownIds to uniqueID of cues of theWorkspace
		set lnqListId to uniqueID of theList
		set theListType to q type of current cue list of theWorkspace
	end tell
	lnqSaveSelection(theWorkspace)
	-- A cart may not take a Group.
	if theListType is not "Cue List" then lnqShowList(theWorkspace, lnqListId)
	-- QLab puts both below the designer's selected cue. What the designer pastes meanwhile is then in its place. The
	-- Memo is first, because a Group would take in the selected cues.
	set lnqDraftAnchorId to lnqMakeOutside(theWorkspace, "Memo")
	set theDraftId to lnqMakeOutside(theWorkspace, "Group")
	lnqRestoreSelection(theWorkspace)
	lnqReturnTakenCues(theWorkspace, theDraftId)
	${TELL_QLAB}
		-- If the draft Group is left behind, a GO starts only its first cue, the Memo, and then moves on past the Group.
		set mode of cue id theDraftId of theWorkspace to start_first
	end tell
	lnqMoveInto(theWorkspace, lnqDraftAnchorId, theDraftId)
	set lnqDraftId to theDraftId
	lnqBringDraft(theWorkspace)
end lnqOpenDraft

on lnqMakeOutside(theWorkspace, theType)
	lnqSaveAwaited(theType)
	lnqMakeHere(theWorkspace, theType)
	set theNewIds to lnqFindNewCues(theWorkspace, theType, 1, {})
	if (count of theNewIds) is 0 then error "QLab did not make the cues."
	lnqMarkDraft(theWorkspace, item 1 of theNewIds)
	lnqFindSelected(theWorkspace, theNewIds)
	lnqKeepMade(theNewIds)
	lnqSaveAwaited("")
	return item 1 of theNewIds
end lnqMakeOutside

on lnqKeepMade(theIds)
	set lnqKnownIds to lnqKnownIds & theIds & lnqOtherNewIds
	set lnqOtherNewIds to {}
	set lnqMadeIds to lnqMadeIds & theIds
	set lnqNewestIds to theIds
	set lnqAwaitedCount to 0
end lnqKeepMade

-- Finds up to theCount cues that were just made, wherever QLab has put them.
on lnqFindNewCues(theWorkspace, theType, theCount, theFoundIds)
	set theChosenIds to lnqEmptyCues(theWorkspace, lnqBlankNewIds(theWorkspace, theType, theFoundIds), theType, theCount)
	set lnqOtherNewIds to lnqWithout(lnqOtherNewIds, theChosenIds)
	return theChosenIds
end lnqFindNewCues

-- Returns the ids of the unnamed new cues of a type.
on lnqBlankNewIds(theWorkspace, theType, theFoundIds)
	${TELL_QLAB}
		set lnqIds to uniqueID of cues of theWorkspace
	end tell
	set lnqOtherNewIds to {}
	set theNext to 1
	repeat with theItem in my lnqIds
		set theId to contents of theItem
		-- Both lists are mostly in the same order, which saves most of the slow searches.
		if theNext ≤ (count of lnqKnownIds) and theId is item theNext of my lnqKnownIds then
			set theNext to theNext + 1
		else if theId is not in my lnqKnownIds and theId is not in theFoundIds then
			set end of lnqOtherNewIds to theId
		end if
	end repeat
	set theBlankIds to {}
	repeat with theItem in lnqOtherNewIds
		set theId to contents of theItem
		${TELL_QLAB}
			set isBlank to (q type of cue id theId of theWorkspace) is theType and (q name of cue id theId of theWorkspace) is ""
		end tell
		if isBlank then set end of theBlankIds to theId
	end repeat
	return theBlankIds
end lnqBlankNewIds

-- If the designer has made an equal cue at the same time, it doesn't matter which one is used, as long as it has no
-- content yet. A caption may need the automatic number of the other.
on lnqEmptyCues(theWorkspace, theIds, theType, theCount)
	set isTooMany to (count of theIds) > theCount
	set mayHavePasted to hasTimedOut or (lnqNewContents's objectForKey:theType) is not missing value
	if not isTooMany and not mayHavePasted then return theIds
	set theEmptyIds to {}
	repeat with theItem in theIds
		set theId to contents of theItem
		if not lnqHasContent(theWorkspace, theId, theType) then
			if isTooMany then lnqClearNumber(theWorkspace, theId)
			if (count of theEmptyIds) < theCount then set end of theEmptyIds to theId
		end if
	end repeat
	return theEmptyIds
end lnqEmptyCues

on lnqClearNumber(theWorkspace, theId)
	${TELL_QLAB}
		set q number of cue id theId of theWorkspace to ""
	end tell
end lnqClearNumber

on lnqHasContent(theWorkspace, theId, theType)
	${TELL_QLAB}
		if theType is "Group" then return (count of (cues of cue id theId of theWorkspace)) > 0
	end tell
	-- The importer begins the text with a hyphen.
	return lnqContentOf(theWorkspace, theId, theType) is not in {"", "-", lnqValue(lnqNewContents, theType)}
end lnqHasContent

on lnqContentOf(theWorkspace, theId, theType)
	if theType is "Text" then return lnqTextOfCue(theWorkspace, theId)
	if theType is not "Script" then return ""
	${TELL_QLAB}
		set theSource to script source of cue id theId of theWorkspace
	end tell
	return lnqText(theSource)
end lnqContentOf

-- Deletes the unfinished cues of this run and of interrupted earlier ones.
on lnqDeleteUnfinished(theWorkspace)
	${readTogether({ lnqIds: "uniqueID", lnqNotes: "notes" }, "cues of theWorkspace")}
	set lnqKnownIds to lnqIds
	set theLeftIds to {}
	set thePosition to 0
	repeat with theItem in my lnqNotes
		set thePosition to thePosition + 1
		if lnqIsSame(contents of theItem, lnqUnfinished) then set theLeftIds to theLeftIds & {item thePosition of my lnqKnownIds}
	end repeat
	set lnqDraftId to ""
	if (count of theLeftIds) is 0 then return
	set theSelectedIds to lnqReadSelection(theWorkspace)
	repeat with theItem in theLeftIds
		set theId to contents of theItem
		if lnqFindCue(theWorkspace, theId) is not missing value then
			lnqSaveForeignCues(theWorkspace, theId, theId)
			lnqDelete(theWorkspace, theId)
		end if
	end repeat
	if (count of theSelectedIds) > 0 and lnqFindCue(theWorkspace, item 1 of theSelectedIds) is missing value then
		set hasLostSelection to true
		-- QLab may have selected a neighbour, which nobody has chosen.
		lnqSelect(theWorkspace, {})
	end if
	${TELL_QLAB}
		set lnqKnownIds to uniqueID of cues of theWorkspace
	end tell
end lnqDeleteUnfinished

-- Moves the designer's cues out of an unfinished Group before it is deleted. QLab may have quit just after
-- the Group took them in.
on lnqSaveForeignCues(theWorkspace, theGroupId, theDraftId)
	${TELL_QLAB}
		if q type of cue id theGroupId of theWorkspace is not "Group" then return
		set theIds to uniqueID of cues of cue id theGroupId of theWorkspace
		set theTypes to q type of cues of cue id theGroupId of theWorkspace
		set theNames to q name of cues of cue id theGroupId of theWorkspace
		set theNotesOfAll to notes of cues of cue id theGroupId of theWorkspace
		set theGroupName to q name of cue id theGroupId of theWorkspace
	end tell
	repeat with thePosition from 1 to count of theIds
		set theId to item thePosition of theIds
		set theType to item thePosition of theTypes
		set theNotes to item thePosition of theNotesOfAll
		set isMarked to theNotes contains lnqUnfinished or theNotes contains "${QLAB_OUTPUT_CHILD_LABEL}" or theNotes contains "${QLAB_EARLIER_CHILD_LABEL}" or theNotes contains "${QLAB_BRIDGE_CHILD_LABEL}"
		-- A new cue that has no mark yet has no name either.
		set isBlank to lnqText(item thePosition of theNames) is "" and lnqText(theGroupName) contains ("(" & theType & ")")
		-- QLab may have put the designer's next cue into a new Group.
		if isBlank and theType is not "Group" then set isBlank to not lnqHasContent(theWorkspace, theId, theType)
		-- The ids of this run's own cues are known.
		if lnqOpenListId is not "" then set isBlank to theId is in lnqMadeIds
		if isMarked or isBlank then
			lnqSaveForeignCues(theWorkspace, theId, theDraftId)
		else if lnqOpenListId is not "" then
			lnqReturnNewCue(theWorkspace, theId)
		else
			lnqMoveTo(theWorkspace, missing value, theId, "before", theDraftId)
		end if
	end repeat
	${TELL_QLAB}
		set theLatestIds to uniqueID of cues of cue id theGroupId of theWorkspace
	end tell
	-- The designer may have pasted another one meanwhile.
	if theLatestIds is not theIds then lnqSaveForeignCues(theWorkspace, theGroupId, theDraftId)
end lnqSaveForeignCues

-- Moves out what the designer has put into the draft Group.
on lnqReturnForeignCues(theWorkspace)
	${TELL_QLAB}
		set theIds to uniqueID of cues of cue id (my lnqDraftId) of theWorkspace
	end tell
	set theForeignIds to lnqWithout(theIds, lnqMadeIds)
	if (count of theForeignIds) is 0 then return
	lnqReturnNewCues(theWorkspace, theForeignIds)
	-- The designer may have pasted another one meanwhile.
	lnqReturnForeignCues(theWorkspace)
end lnqReturnForeignCues

on lnqCloseDraft(theWorkspace)
	if lnqDraftId is "" then return
	lnqReturnForeignCues(theWorkspace)
	lnqDelete(theWorkspace, lnqDraftId)
end lnqCloseDraft

-- Saves the type of the cue that QLab is about to make, or an empty text, and what is in new cues. They have no mark at
-- first, so if the script is killed or QLab quits then, only this file helps the next run to find them.
on lnqSaveAwaited(theType)
	set theAwaited to lnqNewDictionary()
	lnqPut(theAwaited, "type", theType)
	lnqPut(theAwaited, "knownIds", lnqKnownIds)
	lnqPut(theAwaited, "newContents", lnqNewContents)
	set theData to current application's NSJSONSerialization's dataWithJSONObject:theAwaited options:0 |error|:(missing value)
	theData's writeToFile:(lnqOrderFile & "${AWAITED_CUE_ENDING}") atomically:true
end lnqSaveAwaited

-- Deletes the cue that an interrupted run had made, but not marked yet. If QLab has crashed, that one may be lost, and the
-- designer may have made another. In doubt, an empty cue stays.
on lnqDeleteSavedAwaited(theWorkspace, theAwaited)
	set lnqKnownIds to (theAwaited's objectForKey:"knownIds") as list
	set lnqNewContents to theAwaited's objectForKey:"newContents"
	set theType to lnqValue(theAwaited, "type")
	if theType is "" then return
	set theIds to lnqBlankNewIds(theWorkspace, theType, {})
	if (count of theIds) is not 1 then return
	set theId to item 1 of theIds
	${TELL_QLAB}
		set isUntouched to (notes of cue id theId of theWorkspace) is "" and (pre wait of cue id theId of theWorkspace) is 0
	end tell
	if isUntouched and not lnqHasContent(theWorkspace, theId, theType) then lnqDelete(theWorkspace, theId)
end lnqDeleteSavedAwaited

-- Deletes new cues that have no mark yet, because the run has failed right after they were made.
on lnqDeleteAwaited(theWorkspace)
	if lnqAwaitedCount is 0 then return
	set lnqNewestIds to lnqFindNewCues(theWorkspace, lnqAwaitedType, lnqAwaitedCount, {})
	lnqFindSelected(theWorkspace, lnqNewestIds)
	set theNewIds to lnqNewestIds
	lnqRestoreSelection(theWorkspace)
	repeat with theStep from 1 to count of theNewIds
		-- QLab may have put each Group into the one before it, so the last is deleted first.
		set theId to item ((count of theNewIds) + 1 - theStep) of theNewIds
		try
			if lnqAwaitedType is "Group" then lnqReturnTakenCues(theWorkspace, theId)
		on error theMessage number theNumber
			lnqPassOn(theMessage, theNumber)
		end try
		if not lnqHasContent(theWorkspace, theId, lnqAwaitedType) then lnqDelete(theWorkspace, theId)
	end repeat
	lnqSaveAwaited("")
end lnqDeleteAwaited
`;
