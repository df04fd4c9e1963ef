import { QLAB_BRIDGE_CHILD_LABEL, QLAB_JOB_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";
import { REMOVED_CAPTION_NOTICE } from "../placement/caption-text";
import { PLACE_HANDLERS } from "../reading/place-script";
import { TELL_QLAB } from "../scripts/json-helpers";
import { targetChanged } from "../scripts/script-failure";

// How QLab takes changes, and what follows from it: a new cue is the one that is selected then, so its id is
// taken at once and every statement names the cue by it; a reference by place would be another cue's after a
// move. What QLab does not accept it leaves out without a word, so what matters is read back.

/** The one script that writes cues into QLab. Its argument is the file of the operation. */
export const SELECTION_IMPORTER_SCRIPT = `${PLACE_HANDLERS}
-- Stands in the notes of a cue until it is complete. What was left by a run that broke off is deleted by the next.
property lnqUnfinished : "Lanternquill unfinished caption"
property lnqOrderFile : ""
property lnqKnownIds : {}
property lnqIds : {}
property lnqNotes : {}

-- The text under a key; empty when there is none.
on lnqValue(theRecord, theKey)
	return lnqText(theRecord's objectForKey:theKey)
end lnqValue

on lnqNumber(theRecord, theKey)
	return (theRecord's objectForKey:theKey) as real
end lnqNumber

-- Whoever cancels takes the file away. Then the script ends between two captions, never within one.
on lnqCheckBetween(theWorkspace)
	lnqRequireEditable(theWorkspace)
	if (current application's NSData's dataWithContentsOfFile:lnqOrderFile) is missing value then ${targetChanged("cancelled")}
end lnqCheckBetween

-- Whether notes hold an entry as a whole: "output-1" is not in "output-10".
on lnqHasEntry(theNotes, theEntry)
	considering case
		set theWords to theNotes & "\\n"
		repeat with theItem in {"\\n", "\\r", " ", ";", "|"}
			set theEnd to contents of theItem
			if theWords contains (theEntry & theEnd) then return true
		end repeat
	end considering
	return false
end lnqHasEntry

on lnqIsSame(theOne, theOther)
	considering case
		return theOne is theOther
	end considering
end lnqIsSame

on lnqParentId(theWorkspace, theId)
	${TELL_QLAB}
		return uniqueID of parent of cue id theId of theWorkspace
	end tell
end lnqParentId

on lnqDelete(theWorkspace, theId)
	${TELL_QLAB}
		try
			delete cue id theId of theWorkspace
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
	end tell
end lnqDelete

-- Gives the id of a new cue, which stands somewhere in the cue list.
on lnqMake(theWorkspace, theList, theType)
	${TELL_QLAB}
		set current cue list of theWorkspace to theList
		tell theWorkspace
			make type theType
		end tell
		set theSelection to (selected of theWorkspace) as list
		if (count of theSelection) is not 1 then error "QLab did not make a cue."
		set theCue to item 1 of theSelection
		set theId to uniqueID of theCue
		if theId is in my lnqKnownIds or q type of theCue is not theType then error "QLab did not make a cue."
		set q number of cue id theId of theWorkspace to ""
		set notes of cue id theId of theWorkspace to my lnqUnfinished
	end tell
	set lnqKnownIds to lnqKnownIds & {theId}
	return theId
end lnqMake

on lnqMoveInto(theWorkspace, theId, theGroupId)
	${TELL_QLAB}
		move cue id theId of parent of cue id theId of theWorkspace to end of cue id theGroupId of theWorkspace
	end tell
	if lnqParentId(theWorkspace, theId) is not theGroupId then error "QLab did not move a cue."
end lnqMoveInto

on lnqWriteTiming(theWorkspace, theId, theOrder)
	set theTiming to theOrder's objectForKey:"timing"
	set theLength to lnqNumber(theTiming, "duration")
	set theFade to (theTiming's objectForKey:"fadeAndStopOthers") as integer
	${TELL_QLAB}
		set pre wait of cue id theId of theWorkspace to 0
		set post wait of cue id theId of theWorkspace to 0
		set continue mode of cue id theId of theWorkspace to do_not_continue
		set fade and stop others of cue id theId of theWorkspace to theFade
		set fade and stop others time of cue id theId of theWorkspace to 0
		try
			-- A Group lasts as long as its children.
			set duration of cue id theId of theWorkspace to theLength
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
	end tell
end lnqWriteTiming

-- The text comes first: new text takes the look of the old one's beginning.
on lnqWriteCaption(theWorkspace, theId, theCaption, keepsSettings)
	set theWords to lnqValue(theCaption, "text")
	${TELL_QLAB}
		set text of cue id theId of theWorkspace to theWords
	end tell
	if keepsSettings then return
	set theFont to theCaption's objectForKey:"font"
	if theFont is not missing value then lnqWriteFont(theWorkspace, theId, theFont)
	set theAlignment to lnqValue(theCaption, "alignment")
	set theLayer to (theCaption's objectForKey:"layer") as integer
	set theLeft to lnqNumber(theCaption, "left")
	set theHeight to lnqNumber(theCaption, "height")
	set theWidth to lnqNumber(theCaption, "width")
	set theStageName to lnqValue(theCaption, "stageName")
	set theDefault to theCaption's objectForKey:"useDefaultStage"
	if theDefault is not missing value then set theDefault to theDefault as boolean
	${TELL_QLAB}
		set text alignment of cue id theId of theWorkspace to theAlignment
		set fill stage of cue id theId of theWorkspace to false
		set layer of cue id theId of theWorkspace to theLayer
		set translation x of cue id theId of theWorkspace to theLeft
		set translation y of cue id theId of theWorkspace to theHeight
		set fixed width of cue id theId of theWorkspace to theWidth
		if theStageName is not "" then
			set stage name of cue id theId of theWorkspace to theStageName
		else if theDefault is false then
			set stage number of cue id theId of theWorkspace to 0
		else if theDefault is true then
			set theStageId to stage id of cue id theId of theWorkspace
			if my lnqText(theStageId) is in {"", "none"} then set stage number of cue id theId of theWorkspace to 1
		end if
	end tell
end lnqWriteCaption

on lnqWriteFont(theWorkspace, theId, theFont)
	set theFontName to lnqValue(theFont, "name")
	set theFamily to lnqValue(theFont, "family")
	set theStyle to lnqValue(theFont, "style")
	set theSize to lnqNumber(theFont, "size")
	set theRed to lnqNumber(theFont, "red")
	set theGreen to lnqNumber(theFont, "green")
	set theBlue to lnqNumber(theFont, "blue")
	${TELL_QLAB}
		set theColor to {red:theRed, green:theGreen, blue:theBlue, alpha:1}
		set text format of cue id theId of theWorkspace to {fontName:theFontName, fontFamily:theFamily, fontStyle:theStyle, fontSize:theSize, rgbaColor:theColor}
	end tell
end lnqWriteFont

-- One Text cue for each output. What is there is used again, and what no output shows any more is emptied.
on lnqWriteCaptions(theWorkspace, theList, theGroupId, theCaptions, keepsSettings)
	${TELL_QLAB}
		set theChildIds to uniqueID of cues of cue id theGroupId of theWorkspace
		set theChildNotes to notes of cues of cue id theGroupId of theWorkspace
	end tell
	set theUsedIds to {}
	repeat with thePosition from 1 to (theCaptions's |count|()) as integer
		set theCaption to theCaptions's objectAtIndex:(thePosition - 1)
		set theFoundIds to lnqChildrenWith(theChildIds, theChildNotes, lnqValue(theCaption, "label"))
		if (count of theFoundIds) is 0 then
			set theId to lnqMake(theWorkspace, theList, "Text")
			lnqWriteCaption(theWorkspace, theId, theCaption, false)
			lnqWriteTiming(theWorkspace, theId, theCaption)
			lnqMoveInto(theWorkspace, theId, theGroupId)
			lnqWriteNames(theWorkspace, theId, theCaption)
		else
			set theId to item 1 of theFoundIds
			lnqWriteCaption(theWorkspace, theId, theCaption, keepsSettings)
			if not keepsSettings then
				lnqWriteTiming(theWorkspace, theId, theCaption)
				lnqDeleteOthers(theWorkspace, theFoundIds, theId)
				set theUsedIds to theUsedIds & theFoundIds
			end if
		end if
		set theUsedIds to theUsedIds & {theId}
	end repeat
	set theCaptionIds to lnqCaptionChildren(theChildIds, theChildNotes)
	repeat with theItem in theCaptionIds
		set theId to contents of theItem
		if theId is not in theUsedIds then
			${TELL_QLAB}
				set text of cue id theId of theWorkspace to ""
			end tell
		end if
	end repeat
end lnqWriteCaptions

on lnqChildrenWith(theChildIds, theChildNotes, theLabel)
	set theFoundIds to {}
	repeat with thePosition from 1 to count of theChildIds
		if lnqHasEntry(item thePosition of theChildNotes, theLabel) then set theFoundIds to theFoundIds & {item thePosition of theChildIds}
	end repeat
	return theFoundIds
end lnqChildrenWith

on lnqCaptionChildren(theChildIds, theChildNotes)
	return lnqChildrenWith(theChildIds, theChildNotes, "Lanternquill projection child cue:") & lnqChildrenWith(theChildIds, theChildNotes, "Lanternquill caption child cue")
end lnqCaptionChildren

on lnqWriteNames(theWorkspace, theId, theOrder)
	set theName to lnqValue(theOrder, "name")
	set theNotes to lnqValue(theOrder, "notes")
	${TELL_QLAB}
		set q name of cue id theId of theWorkspace to theName
		set notes of cue id theId of theWorkspace to theNotes
	end tell
end lnqWriteNames

-- The Script cue that tells the station of a GO: exactly one.
on lnqWriteBridge(theWorkspace, theList, theGroupId, theBridge, keepsSettings)
	${TELL_QLAB}
		set theChildIds to uniqueID of cues of cue id theGroupId of theWorkspace
		set theChildNotes to notes of cues of cue id theGroupId of theWorkspace
	end tell
	set theFoundIds to lnqChildrenWith(theChildIds, theChildNotes, "${QLAB_BRIDGE_CHILD_LABEL}")
	set theSource to lnqValue(theBridge, "source")
	set isNew to (count of theFoundIds) is 0
	if isNew then
		set theId to lnqMake(theWorkspace, theList, "Script")
	else
		set theId to item 1 of theFoundIds
	end if
	${TELL_QLAB}
		set script source of cue id theId of theWorkspace to theSource
	end tell
	if isNew or not keepsSettings then lnqWriteTiming(theWorkspace, theId, theBridge)
	if isNew then
		lnqMoveInto(theWorkspace, theId, theGroupId)
		lnqWriteNames(theWorkspace, theId, theBridge)
	end if
	lnqDeleteOthers(theWorkspace, theFoundIds, theId)
end lnqWriteBridge

-- Of cues that are there twice.
on lnqDeleteOthers(theWorkspace, theIds, theKeptId)
	repeat with theItem in theIds
		set theId to contents of theItem
		if theId is not theKeptId then lnqDelete(theWorkspace, theId)
	end repeat
end lnqDeleteOthers

-- What a cue says and shows; its name, number, notes and place are left.
on lnqFill(theWorkspace, theList, theId, theOrder, keepsSettings)
	set theType to lnqValue(theOrder, "type")
	set theCaptions to theOrder's objectForKey:"captions"
	if theType is "Text" then lnqWriteCaption(theWorkspace, theId, (theCaptions's objectAtIndex:0), keepsSettings)
	if theType is "Group" then
		lnqWriteCaptions(theWorkspace, theList, theId, theCaptions, keepsSettings)
		set theBridge to theOrder's objectForKey:"bridge"
		if theBridge is not missing value then lnqWriteBridge(theWorkspace, theList, theId, theBridge, keepsSettings)
		if not keepsSettings then
			${TELL_QLAB}
				set mode of cue id theId of theWorkspace to timeline
			end tell
		end if
	end if
	if not keepsSettings then lnqWriteTiming(theWorkspace, theId, theOrder)
end lnqFill

on lnqWriteNumber(theWorkspace, theId, theNumber)
	${TELL_QLAB}
		try
			set q number of cue id theId of theWorkspace to theNumber
		on error theMessage number theErrorNumber
			my lnqPassOn(theMessage, theErrorNumber)
		end try
		set theResult to q number of cue id theId of theWorkspace
	end tell
	if not lnqIsSame(theResult, theNumber) then ${targetChanged("cue number is taken")}
end lnqWriteNumber

-- "before" and "after" take the id of a cue beside it, "end" that of the Group, or nothing for the cue list.
on lnqMoveTo(theWorkspace, theList, theId, thePlacement, theOtherId)
	${TELL_QLAB}
		if thePlacement is "before" then
			move cue id theId of parent of cue id theId of theWorkspace to before cue id theOtherId of theWorkspace
		else if thePlacement is "after" then
			move cue id theId of parent of cue id theId of theWorkspace to after cue id theOtherId of theWorkspace
		else if theOtherId is not "" then
			move cue id theId of parent of cue id theId of theWorkspace to end of cue id theOtherId of theWorkspace
		else
			move cue id theId of parent of cue id theId of theWorkspace to end of theList
		end if
	end tell
end lnqMoveTo

-- The notes come last: a cue counts as a caption when it is complete, or not at all.
on lnqCreate(theWorkspace, theList, theOrder, thePlacement, theOtherId, theDestinationId)
	set theId to lnqMake(theWorkspace, theList, lnqValue(theOrder, "type"))
	lnqFill(theWorkspace, theList, theId, theOrder, false)
	lnqMoveTo(theWorkspace, theList, theId, thePlacement, theOtherId)
	if lnqParentId(theWorkspace, theId) is not theDestinationId then error "QLab did not move a cue."
	lnqWriteNumber(theWorkspace, theId, lnqValue(theOrder, "number"))
	lnqWriteNames(theWorkspace, theId, theOrder)
	return theId
end lnqCreate

-- A cue cannot change its type. The new one takes the place, the number, the name and the notes of the old.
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
	-- The name of a Memo is its caption.
	if theOldType is not "Memo" and lnqValue(theOrder, "type") is not "Memo" then
		${TELL_QLAB}
			set q name of cue id theId of theWorkspace to theOldName
		end tell
	end if
	lnqDelete(theWorkspace, theOldId)
	return theId
end lnqReplace

-- The operator's own words stay. A caption that is back in the show no longer says that it was removed.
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

-- The cue of a caption among those of the destination; empty when it is not there yet.
on lnqFindPlaced(theJobMarker, theKey)
	set theFoundId to ""
	set thePosition to 0
	repeat with theItem in my lnqNotes
		set thePosition to thePosition + 1
		set theNotes to contents of theItem
		if theNotes contains theJobMarker and lnqHasKey(theNotes, theKey) then
			if theFoundId is not "" then ${targetChanged("a caption is placed twice")}
			set theFoundId to item thePosition of my lnqIds
		end if
	end repeat
	return theFoundId
end lnqFindPlaced

-- A key may hold blanks, so it ends with its line or its part.
on lnqHasKey(theNotes, theKey)
	set theEntry to "Lanternquill cue key: " & theKey
	considering case
		set theWords to theNotes & "\\n"
		return theWords contains (theEntry & "\\n") or theWords contains (theEntry & "\\r") or theWords contains (theEntry & " | ")
	end considering
end lnqHasKey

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
	repeat with theItem in theLeftIds
		lnqDelete(theWorkspace, contents of theItem)
	end repeat
end lnqDeleteUnfinished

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
	${TELL_QLAB}
		set lnqIds to uniqueID of cues of theDestination
		set lnqNotes to notes of cues of theDestination
	end tell
	if (count of lnqIds) is not (count of lnqNotes) then ${targetChanged("cues changed while they were read")}
	if theOtherId is not "" and theOtherId is not in lnqIds then ${targetChanged("insertion anchor is no longer a direct child")}
	if thePlacement is "end" then set theOtherId to theParentId

	-- Everything is found before anything is written.
	set theRows to (theOperation's objectForKey:"manifest")'s objectForKey:"rows"
	set thePlacedIds to {}
	repeat with thePosition from 1 to (theRows's |count|()) as integer
		set theOrder to (theRows's objectAtIndex:(thePosition - 1))'s objectForKey:"cueOrder"
		set thePlacedIds to thePlacedIds & {lnqFindPlaced(theJobMarker, lnqValue(theOrder, "key"))}
	end repeat

	set theMadeIds to {}
	repeat with thePosition from 1 to count of thePlacedIds
		lnqCheckBetween(theWorkspace)
		set theOrder to (theRows's objectAtIndex:(thePosition - 1))'s objectForKey:"cueOrder"
		set thePlacedId to item thePosition of thePlacedIds
		if thePlacedId is "" then
			set theId to lnqCreate(theWorkspace, theList, theOrder, thePlacement, theOtherId, theDestinationId)
			set theMadeIds to theMadeIds & {theId}
			if thePlacement is "after" then set theOtherId to theId
			lnqAdd(theReceipts, lnqReceipt(lnqValue(theOrder, "key"), "create", theId))
		else
			set theId to lnqUpdate(theWorkspace, theList, thePlacedId, theOrder, theDestinationId, keepsSettings)
			lnqAdd(theReceipts, lnqReceipt(lnqValue(theOrder, "key"), "update", theId))
		end if
	end repeat
	if (count of theMadeIds) > 0 then lnqCheckOrder(theWorkspace, theDestinationId, theMadeIds)
end lnqWriteRows

-- Captions in a wrong order would be shown in it. New ones stand one behind the other.
on lnqCheckOrder(theWorkspace, theDestinationId, theMadeIds)
	set theFirstId to item 1 of theMadeIds
	set theLastId to last item of theMadeIds
	${TELL_QLAB}
		set lnqIds to uniqueID of cues of parent of cue id theFirstId of theWorkspace
		set selected of theWorkspace to {cue id theLastId of theWorkspace}
	end tell
	set theNext to 0
	repeat with theItem in my lnqIds
		set theId to contents of theItem
		if theNext is 0 and theId is theFirstId then set theNext to 1
		if theNext > 0 and theNext ≤ (count of theMadeIds) then
			if theId is not item theNext of theMadeIds then error "QLab did not keep the order of the captions."
			set theNext to theNext + 1
		end if
	end repeat
	if theNext ≤ (count of theMadeIds) then error "QLab did not keep the order of the captions."
end lnqCheckOrder

-- Gives Groups that were dragged in their Script cues. They stay where and what they are.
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

on lnqMarkRemoved(theWorkspace, theRemovedIds, theJobMarker)
	repeat with theItem in theRemovedIds
		set theId to contents of theItem
		set theCue to lnqFindCue(theWorkspace, theId)
		if theCue is missing value then ${targetChanged("a removed caption is gone")}
		${TELL_QLAB}
			set theNotes to notes of theCue
		end tell
		if theNotes does not contain theJobMarker then ${targetChanged("a removed caption is another cue")}
	end repeat
	repeat with theItem in theRemovedIds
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
				set text of cue id theTextId of theWorkspace to "${REMOVED_CAPTION_NOTICE}"
			end repeat
			if theNotes does not contain "${REMOVED_CAPTION_NOTICE}" then set notes of cue id theId of theWorkspace to theNotes & "\\n${REMOVED_CAPTION_NOTICE}"
		end tell
	end repeat
end lnqMarkRemoved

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
	set theRemoved to theOperation's objectForKey:"reconcileRemoved"
	if theRemoved is not missing value then
		lnqMarkRemoved(theWorkspace, (theRemoved's objectForKey:"removedCueIds") as list, theJobMarker)
	else
		lnqDeleteUnfinished(theWorkspace)
		if lnqValue(theOperation, "mode") is "native_finalize" then
			lnqCompleteGroups(theOperation, theWorkspace, theReceipts)
		else
			lnqWriteRows(theOperation, theWorkspace, theJobMarker, theReceipts)
		end if
	end if
	set theResult to lnqNewDictionary()
	lnqPut(theResult, "schemaVersion", 1)
	lnqPut(theResult, "rows", theReceipts)
	return lnqJsonEncode(theResult)
end run
`;
