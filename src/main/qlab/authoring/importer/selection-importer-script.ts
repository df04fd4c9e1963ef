import {
  QLAB_CUE_KEY_LABEL,
  QLAB_JOB_LABEL,
  QLAB_TRANSFER_LABEL,
} from "@lanternquill/runtime-client/qlab/owned-notes";
import { REMOVED_CAPTION_NOTICE } from "../placement/caption-text";
import { readTogether } from "../reading/place-script";
import { TELL_QLAB } from "../scripts/json-helpers";
import { targetChanged } from "../scripts/script-failure";
import { PREPARED_DRAFT_HANDLERS } from "./prepared-draft-script";

/** The only script that creates and deletes cues in QLab. Its argument is the path of the operation file. */
export const SELECTION_IMPORTER_SCRIPT = `${PREPARED_DRAFT_HANDLERS}
on lnqCreate(theWorkspace, theList, theOrder, thePlacement, theOtherId, theDestinationId)
	set theId to lnqMake(theWorkspace, theList, lnqValue(theOrder, "type"))
	lnqFill(theWorkspace, theList, theId, theOrder, false)
	lnqWriteNumber(theWorkspace, theId, lnqValue(theOrder, "number"))
	lnqPlace(theWorkspace, theList, theId, theOrder, thePlacement, theOtherId, theDestinationId)
	return theId
end lnqCreate

-- Writes the notes last, because they mark the cue as a finished caption.
on lnqPlace(theWorkspace, theList, theId, theOrder, thePlacement, theOtherId, theDestinationId)
	lnqMoveTo(theWorkspace, theList, theId, thePlacement, theOtherId)
	-- The designer may have dragged the other cue into a Group.
	if lnqParentId(theWorkspace, theId) is not theDestinationId then ${targetChanged("insertion anchor is no longer a direct child")}
	lnqWriteNames(theWorkspace, theId, theOrder)
end lnqPlace

-- QLab can't change the type of a cue, so a new one takes over the position, number, name and notes.
on lnqReplace(theWorkspace, theList, theOldId, theOrder, theDestinationId)
	${TELL_QLAB}
		set theOldNumber to q number of cue id theOldId of theWorkspace
		set theOldType to q type of cue id theOldId of theWorkspace
		set theOldName to q name of cue id theOldId of theWorkspace
		set theOldNotes to notes of cue id theOldId of theWorkspace
		set q number of cue id theOldId of theWorkspace to ""
	end tell
	try
		set theId to lnqCreate(theWorkspace, theList, theOrder, "before", theOldId, theDestinationId)
	on error theMessage number theNumber
		lnqDeleteUnfinished(theWorkspace)
		lnqWriteNumber(theWorkspace, theOldId, theOldNumber)
		error theMessage number theNumber
	end try
	set theNewNotes to lnqUpdatedNotes(theOldNotes, theOrder)
	${TELL_QLAB}
		set notes of cue id theId of theWorkspace to theNewNotes
	end tell
	-- The name of a Memo is its caption text, so it is neither kept nor overwritten.
	if theOldType is not "Memo" and lnqValue(theOrder, "type") is not "Memo" then
		${TELL_QLAB}
			set q name of cue id theId of theWorkspace to theOldName
		end tell
	end if
	set isSelected to lnqReadSelection(theWorkspace) is {theOldId}
	lnqDelete(theWorkspace, theOldId)
	if isSelected then lnqSelect(theWorkspace, {lnqFindCue(theWorkspace, theId)})
	return theId
end lnqReplace

-- Keeps the operator's own notes. Deletes the notice that the caption was removed, because it is back in the
-- show.
on lnqUpdatedNotes(theNotes, theOrder)
	set theString to current application's NSString's stringWithString:theNotes
	set theString to theString's stringByReplacingOccurrencesOfString:"\\r${REMOVED_CAPTION_NOTICE}" withString:""
	set theString to theString's stringByReplacingOccurrencesOfString:"\\n${REMOVED_CAPTION_NOTICE}" withString:""
	set theNewNotes to theString as text
	set theRequired to lnqValue(theOrder, "requiredNotes")
	if theRequired is "" or theNewNotes contains theRequired then return theNewNotes
	return theNewNotes & "\\n" & theRequired
end lnqUpdatedNotes

on lnqUpdate(theWorkspace, theList, theId, theOrder, theDestinationId, keepsSettings)
	${TELL_QLAB}
		set theOldType to q type of cue id theId of theWorkspace
		set theNotes to notes of cue id theId of theWorkspace
	end tell
	set theType to lnqValue(theOrder, "type")
	if theOldType is not theType then return lnqReplace(theWorkspace, theList, theId, theOrder, theDestinationId)
	set lnqAwaitsStages to theNotes contains "${QLAB_TRANSFER_LABEL}"
	lnqFill(theWorkspace, theList, theId, theOrder, keepsSettings)
	if theType is "Memo" then
		set theName to lnqValue(theOrder, "name")
		${TELL_QLAB}
			set q name of cue id theId of theWorkspace to theName
		end tell
	end if
	set theNewNotes to lnqUpdatedNotes(theNotes, theOrder)
	if not lnqIsSame(theNewNotes, theNotes) then
		${TELL_QLAB}
			set notes of cue id theId of theWorkspace to theNewNotes
		end tell
	end if
	return theId
end lnqUpdate

-- Returns the id of the caption's cue in the destination, or an empty text if there is none yet.
on lnqFindPlaced(theJobMarker, theKey)
	set theFoundId to ""
	set thePosition to 0
	repeat with theItem in my lnqNotes
		set thePosition to thePosition + 1
		set theNotes to contents of theItem
		if theNotes contains theJobMarker and lnqHasKey(theNotes, theKey) and not lnqIsCaptionChild(theNotes) then
			if theFoundId is not "" then ${targetChanged("a caption is placed twice")}
			set theFoundId to item thePosition of my lnqIds
		end if
	end repeat
	return theFoundId
end lnqFindPlaced

-- A key may contain spaces, so only a line end or a separator ends it.
on lnqHasKey(theNotes, theKey)
	set theEntry to "${QLAB_CUE_KEY_LABEL}" & theKey
	considering case
		set theWords to theNotes & "\\n"
		return theWords contains (theEntry & "\\n") or theWords contains (theEntry & "\\r") or theWords contains (theEntry & " | ")
	end considering
end lnqHasKey

on lnqReceipt(theKey, theAction, theId)
	set theReceipt to lnqNewDictionary()
	lnqPut(theReceipt, "stableCueKey", theKey)
	lnqPut(theReceipt, "action", theAction)
	lnqPut(theReceipt, "uniqueId", theId)
	return theReceipt
end lnqReceipt

on lnqWriteRows(theOperation, theWorkspace, theJobMarker, theReceipts)
	set theTarget to theOperation's objectForKey:"target"
	set theListId to lnqValue(theTarget, "cueListUniqueId")
	set theParentId to lnqValue(theTarget, "parentCueUniqueId")
	set theOtherId to lnqValue(theTarget, "anchorCueUniqueId")
	set thePlacement to lnqValue(theTarget, "placement")
	set theKeep to theOperation's objectForKey:"preserveExistingSettings"
	set keepsSettings to theKeep is not missing value and (theKeep as boolean)
	set theList to lnqFindList(theWorkspace, theListId)
	set theDestination to theList
	set theDestinationId to theListId
	if theParentId is not "" then
		set theDestination to lnqFindParent(theWorkspace, theParentId, theListId)
		set theDestinationId to theParentId
	end if
	${readTogether({ lnqIds: "uniqueID", lnqNotes: "notes" }, "cues of theDestination")}

	-- Find all existing captions before anything is written.
	set theRows to (theOperation's objectForKey:"manifest")'s objectForKey:"rows"
	set thePlacedIds to {}
	repeat with thePosition from 1 to (theRows's |count|()) as integer
		set theOrder to (theRows's objectAtIndex:(thePosition - 1))'s objectForKey:"cueOrder"
		set thePlacedIds to thePlacedIds & {lnqFindPlaced(theJobMarker, lnqValue(theOrder, "key"))}
	end repeat

	set theCleanUp to theOperation's objectForKey:"onlyCleanUp"
	if theCleanUp is not missing value then
		-- Captions that were finished before the run was killed stay.
		repeat with theItem in thePlacedIds
			if contents of theItem is not "" then set lnqFinishedIds to {contents of theItem}
		end repeat
		return
	end if
	if theOtherId is not "" and theOtherId is not in lnqIds then ${targetChanged("insertion anchor is no longer a direct child")}
	if thePlacement is "end" then set theOtherId to theParentId
	set theNewGroups to {}
	repeat with thePosition from 1 to count of thePlacedIds
		set theOrder to (theRows's objectAtIndex:(thePosition - 1))'s objectForKey:"cueOrder"
		if item thePosition of thePlacedIds is "" and lnqValue(theOrder, "type") is "Group" then set end of theNewGroups to theOrder
	end repeat
	set theNewGroupIds to {}
	if (count of theNewGroups) > 0 then set theNewGroupIds to lnqPrepareDrafts(theWorkspace, theList, theNewGroups)
	set theNextGroup to 1

	set theMadeIds to {}
	repeat with thePosition from 1 to count of thePlacedIds
		lnqCheckBetween(theWorkspace)
		set theOrder to (theRows's objectAtIndex:(thePosition - 1))'s objectForKey:"cueOrder"
		set thePlacedId to item thePosition of thePlacedIds
		if thePlacedId is "" then
			if lnqValue(theOrder, "type") is "Group" then
				set theId to item theNextGroup of theNewGroupIds
				set theNextGroup to theNextGroup + 1
				lnqFillPrepared(theWorkspace, theId, theOrder)
				lnqPlace(theWorkspace, theList, theId, theOrder, thePlacement, theOtherId, theDestinationId)
			else
				set theId to lnqCreate(theWorkspace, theList, theOrder, thePlacement, theOtherId, theDestinationId)
			end if
			set theMadeIds to theMadeIds & {theId}
			set end of lnqFinishedIds to theId
			if thePlacement is "after" then set theOtherId to theId
			lnqAdd(theReceipts, lnqReceipt(lnqValue(theOrder, "key"), "create", theId))
		else
			set theId to lnqUpdate(theWorkspace, theList, thePlacedId, theOrder, theDestinationId, keepsSettings)
			lnqAdd(theReceipts, lnqReceipt(lnqValue(theOrder, "key"), "update", theId))
		end if
	end repeat
	if (count of theMadeIds) > 0 then lnqCheckOrder(theWorkspace, theMadeIds)
end lnqWriteRows

-- The audience would see captions in the wrong order. The designer's cues may be between them.
on lnqCheckOrder(theWorkspace, theMadeIds)
	${TELL_QLAB}
		set lnqIds to uniqueID of cues of parent of cue id (item 1 of theMadeIds) of theWorkspace
	end tell
	set theNext to 1
	repeat with theItem in my lnqIds
		if theNext ≤ (count of theMadeIds) and contents of theItem is item theNext of theMadeIds then set theNext to theNext + 1
	end repeat
	if theNext ≤ (count of theMadeIds) then error "QLab did not keep the order of the captions."
end lnqCheckOrder

-- Adds Script cues to Groups that were dragged into QLab. Nothing else about them changes.
on lnqCompleteGroups(theOperation, theWorkspace, theReceipts)
	set theList to lnqFindList(theWorkspace, lnqValue((theOperation's objectForKey:"target"), "cueListUniqueId"))
	set theBindings to theOperation's objectForKey:"nativeBindings"
	set theRows to (theOperation's objectForKey:"manifest")'s objectForKey:"rows"
	set theCount to (theRows's |count|()) as integer
	repeat with thePosition from 1 to theCount
		set theBinding to theBindings's objectAtIndex:(thePosition - 1)
		lnqCheckNotes(theWorkspace, lnqValue(theBinding, "groupUniqueId"), lnqValue(theBinding, "parentNotes"))
		set theChildren to theBinding's objectForKey:"children"
		repeat with theChildPosition from 1 to (theChildren's |count|()) as integer
			set theChild to theChildren's objectAtIndex:(theChildPosition - 1)
			lnqCheckNotes(theWorkspace, lnqValue(theChild, "uniqueId"), lnqValue(theChild, "notes"))
		end repeat
	end repeat
	repeat with thePosition from 1 to theCount
		lnqCheckBetween(theWorkspace)
		set theGroupId to lnqValue((theBindings's objectAtIndex:(thePosition - 1)), "groupUniqueId")
		set theOrder to (theRows's objectAtIndex:(thePosition - 1))'s objectForKey:"cueOrder"
		lnqWriteBridge(theWorkspace, theList, theGroupId, (theOrder's objectForKey:"bridge"), false)
		lnqAdd(theReceipts, lnqReceipt(lnqValue(theOrder, "key"), "update", theGroupId))
	end repeat
end lnqCompleteGroups

on lnqCheckNotes(theWorkspace, theId, theExpectedNotes)
	set theCue to lnqFindCue(theWorkspace, theId)
	if theCue is missing value then ${targetChanged("a received caption is gone")}
	${TELL_QLAB}
		set theNotes to notes of theCue
	end tell
	if not lnqIsSame(theNotes, theExpectedNotes) then ${targetChanged("a received caption was changed")}
end lnqCheckNotes

-- Replaces the text of captions that the show no longer needs, and adds the notice to their notes.
on lnqRetireCaptions(theWorkspace, theIds, theJobMarker, theText, theNotice)
	repeat with theItem in theIds
		set theId to contents of theItem
		set theCue to lnqFindCue(theWorkspace, theId)
		if theCue is missing value then ${targetChanged("a removed caption is gone")}
		${TELL_QLAB}
			set theNotes to notes of theCue
		end tell
		if theNotes does not contain theJobMarker then ${targetChanged("a removed caption is another cue")}
	end repeat
	repeat with theItem in theIds
		lnqCheckBetween(theWorkspace)
		set theId to contents of theItem
		set theTextIds to {}
		${TELL_QLAB}
			set theType to q type of cue id theId of theWorkspace
			set theNotes to notes of cue id theId of theWorkspace
			if theType is "Text" then set theTextIds to {theId}
			if theType is "Group" then
				set theChildIds to uniqueID of cues of cue id theId of theWorkspace
				set theChildNotes to notes of cues of cue id theId of theWorkspace
				set theTextIds to my lnqCaptionChildren(theChildIds, theChildNotes)
			end if
			repeat with theTextItem in theTextIds
				set theTextId to contents of theTextItem
				set text of cue id theTextId of theWorkspace to theText
			end repeat
			if theNotes does not contain theNotice then set notes of cue id theId of theWorkspace to theNotes & "\\n" & theNotice
		end tell
	end repeat
end lnqRetireCaptions

-- Without our labels in its notes, a copy that the designer uses for something else is an ordinary cue.
on lnqReleaseCopies(theWorkspace, theIds)
	repeat with theItem in theIds
		set theId to contents of theItem
		if lnqFindCue(theWorkspace, theId) is not missing value then
			${TELL_QLAB}
				set theNotes to notes of cue id theId of theWorkspace
			end tell
			set theString to current application's NSString's stringWithString:theNotes
			set theNotes to (theString's stringByReplacingOccurrencesOfString:"Lanternquill" withString:"Copied from") as text
			${TELL_QLAB}
				set notes of cue id theId of theWorkspace to theNotes
			end tell
		end if
	end repeat
end lnqReleaseCopies

on lnqPerform(theOperation, theWorkspace, theJobMarker, theReceipts)
	set theReused to theOperation's objectForKey:"reusedCueIds"
	if theReused is not missing value then lnqReleaseCopies(theWorkspace, theReused as list)
	set theRemoved to theOperation's objectForKey:"reconcileRemoved"
	set theEmptied to theOperation's objectForKey:"emptiedCueIds"
	if theRemoved is not missing value then lnqRetireCaptions(theWorkspace, (theRemoved's objectForKey:"removedCueIds") as list, theJobMarker, "${REMOVED_CAPTION_NOTICE}", "${REMOVED_CAPTION_NOTICE}")
	if theEmptied is not missing value then lnqRetireCaptions(theWorkspace, theEmptied as list, theJobMarker, "", "")
	if theRemoved is not missing value or theEmptied is not missing value then return
	set theAwaited to theOperation's objectForKey:"awaitedCue"
	if theAwaited is not missing value then lnqDeleteSavedAwaited(theWorkspace, theAwaited)
	lnqDeleteUnfinished(theWorkspace)
	if lnqValue(theOperation, "mode") is "native_finalize" then
		lnqCompleteGroups(theOperation, theWorkspace, theReceipts)
	else
		lnqWriteRows(theOperation, theWorkspace, theJobMarker, theReceipts)
	end if
end lnqPerform

on run argv
	set lnqOrderFile to item 1 of argv
	set theOperation to lnqReadJsonFile(lnqOrderFile)
	if theOperation is missing value then ${targetChanged("cancelled")}
	lnqRequireQlab()
	set theTarget to theOperation's objectForKey:"target"
	set theWorkspace to lnqFindWorkspace(lnqValue(theTarget, "workspaceUniqueId"))
	lnqRequireEditable(theWorkspace)
	set theJobMarker to "${QLAB_JOB_LABEL}" & lnqValue((theOperation's objectForKey:"source"), "jobId")
	set theReceipts to lnqNewList()
	set lnqNewContents to lnqNewDictionary()
	try
		lnqPerform(theOperation, theWorkspace, theJobMarker, theReceipts)
		lnqSelectCaption(theWorkspace, theTarget)
		lnqCloseDraft(theWorkspace)
	on error theMessage number theNumber
		lnqPassOn(theMessage, theNumber)
		try
			lnqRequireEditable(theWorkspace)
			lnqDeleteAwaited(theWorkspace)
			lnqRestoreSelection(theWorkspace)
			lnqSelectCaption(theWorkspace, theTarget)
			lnqDeleteUnfinished(theWorkspace)
		end try
		error theMessage number theNumber
	end try
	set theResult to lnqNewDictionary()
	lnqPut(theResult, "schemaVersion", 1)
	lnqPut(theResult, "rows", theReceipts)
	return lnqJsonEncode(theResult)
end run
`;
