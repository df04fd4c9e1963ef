/*
 * Builds the cues of a batch of new captions in AppleScript. lnqPrepareDrafts counts the parts of
 * all orders by kind, has each kind made in one go, configures it after the first part of that
 * kind, and keeps the ids in lnqPreparedIds. Two orders with one caption each, all of equal kinds,
 * give two Groups and two Texts. lnqTakePrepared removes the first id of a kind, for the Groups
 * during preparation and for the contents in lnqFillPrepared. So preparation comes first, and each
 * order is filled once; a second time would take ids that other orders need.
 */
import { TELL_QLAB } from "../scripts/json-helpers";
import { importerStopped } from "../scripts/script-failure";
import { CAPTION_HANDLERS, LOOK_VARIABLES, lookStatements } from "./caption-script";
import { timingStatements } from "./cue-script";

// New captions consist of many cues with equal settings. One Apple event can set a property of several cues,
// so cues of the same kind are created and configured together. Then each gets its own text.

/** AppleScript expression for the new cues in the draft Group. */
const FRESH_CUES = "(cues of cue id theDraftId of theWorkspace whose notes is theFreshMark)";
/**
 * FRESH_CUES refers to theDraftId and theFreshMark, so a handler needs these statements before it
 * uses that expression. The longer mark separates the cues being configured from those in the
 * draft Group that already carry theMark, and it still contains lnqUnfinished, by which
 * lnqSaveForeignCues recognises unfinished cues. lnqWriteFresh sets theMark last, and then
 * lnqFreshIds finds any unnamed cue of the type that has missed it. In that case, or after an
 * error that lnqPassOn lets pass, lnqWriteKind configures every cue singly by its id and marks it
 * again, and later kinds skip the joint attempt because canSetMany stays false.
 */
const FRESH_VARIABLES = `set theDraftId to lnqDraftId
	set theMark to lnqUnfinished
	set theFreshMark to lnqUnfinished & " without settings"`;

/**
 * AppleScript handlers of the importer that build the Groups of new captions. `lnqPrepareDrafts` creates them
 * all, and `lnqFillPrepared` fills one.
 */
export const PREPARED_DRAFT_HANDLERS = `${CAPTION_HANDLERS}
-- Ids of the prepared cues by their kind.
property lnqPreparedIds : missing value
-- False after QLab has refused to set a property of several cues at once.
property canSetMany : true

-- Returns the id of a numbered Group for each order. Cues of the same kind differ only in their text.
on lnqPrepareDrafts(theWorkspace, theList, theOrders)
	set lnqPreparedIds to lnqNewDictionary()
	set theKinds to {}
	set theTypes to {}
	set theSamples to {}
	set theCounts to lnqNewDictionary()
	repeat with theItem in theOrders
		set theOrder to contents of theItem
		set theParts to {theOrder}
		set thePartTypes to {"Group"}
		set theCaptions to theOrder's objectForKey:"captions"
		repeat with thePosition from 1 to (theCaptions's |count|()) as integer
			set end of theParts to theCaptions's objectAtIndex:(thePosition - 1)
			set end of thePartTypes to "Text"
		end repeat
		set theBridge to theOrder's objectForKey:"bridge"
		if theBridge is not missing value then
			set end of theParts to theBridge
			set end of thePartTypes to "Script"
		end if
		repeat with thePosition from 1 to count of theParts
			set thePart to item thePosition of theParts
			set theKind to lnqValue(thePart, "kind")
			set theCount to theCounts's objectForKey:theKind
			if theCount is missing value then
				set theCount to 0
				set end of theKinds to theKind
				set end of theTypes to item thePosition of thePartTypes
				set end of theSamples to thePart
			end if
			lnqPut(theCounts, theKind, (theCount as integer) + 1)
		end repeat
	end repeat
	repeat with thePosition from 1 to count of theKinds
		set theKind to item thePosition of theKinds
		set theType to item thePosition of theTypes
		set theIds to lnqMakeDrafts(theWorkspace, theList, theType, (theCounts's objectForKey:theKind) as integer)
		lnqWriteKind(theWorkspace, theIds, theType, item thePosition of theSamples)
		lnqNameDraft(theWorkspace, "")
		set thePrepared to lnqNewList()
		repeat with theItem in theIds
			lnqAdd(thePrepared, contents of theItem)
		end repeat
		lnqPut(lnqPreparedIds, theKind, thePrepared)
	end repeat
	set theGroupIds to {}
	repeat with theItem in theOrders
		set end of theGroupIds to lnqTakePrepared(contents of theItem)
	end repeat
	lnqWriteNumbers(theWorkspace, theOrders, theGroupIds)
	return theGroupIds
end lnqPrepareDrafts

-- Stops if another cue has taken a number meanwhile. No caption has left the draft Group at this point.
on lnqWriteNumbers(theWorkspace, theOrders, theGroupIds)
	repeat with thePosition from 1 to count of theOrders
		set theId to item thePosition of theGroupIds
		set theNumber to lnqValue(item thePosition of theOrders, "number")
		${TELL_QLAB}
			try
				set q number of cue id theId of theWorkspace to theNumber
			on error theMessage number theErrorNumber
				my lnqPassOn(theMessage, theErrorNumber)
			end try
		end tell
	end repeat
	${TELL_QLAB}
		set theDraftIds to uniqueID of cues of cue id (my lnqDraftId) of theWorkspace
		set theNumbers to q number of cues of cue id (my lnqDraftId) of theWorkspace
	end tell
	repeat with thePosition from 1 to count of theDraftIds
		repeat with theOrderPosition from 1 to count of theGroupIds
			if item theOrderPosition of theGroupIds is item thePosition of theDraftIds then
				if not lnqIsSame(item thePosition of theNumbers, lnqValue(item theOrderPosition of theOrders, "number")) then ${importerStopped("number_taken")}
			end if
		end repeat
	end repeat
end lnqWriteNumbers

on lnqWriteKind(theWorkspace, theIds, theType, theSample)
	if canSetMany and (count of theIds) > 1 then
		set canSetMany to lnqWriteFresh(theWorkspace, theType, theSample)
		if canSetMany then return
	end if
	repeat with theItem in theIds
		set theId to contents of theItem
		lnqWriteTiming(theWorkspace, theId, theSample)
		if theType is "Text" then
			${TELL_QLAB}
				set text of cue id theId of theWorkspace to "-"
			end tell
			lnqWriteLook(theWorkspace, theId, theSample)
			lnqWriteStage(theWorkspace, theId, theSample, false)
		else if theType is "Group" then
			${TELL_QLAB}
				set mode of cue id theId of theWorkspace to timeline
			end tell
		end if
		lnqMarkDraft(theWorkspace, theId)
	end repeat
end lnqWriteKind

-- Configures all new cues at once. Returns false if QLab has not set the properties of every one.
on lnqWriteFresh(theWorkspace, theType, theSample)
	${FRESH_VARIABLES}
	set theTiming to theSample's objectForKey:"timing"
	set theLength to lnqNumber(theTiming, "duration")
	set theFade to (theTiming's objectForKey:"fadeAndStopOthers") as integer
	if theType is "Text" then
		set theCaption to theSample
		${LOOK_VARIABLES}
	end if
	${TELL_QLAB}
		try
			-- They are the only cues there without a mark. The designer may paste others later.
			set notes of (cues of cue id theDraftId of theWorkspace whose notes is not theMark) to theFreshMark
			${timingStatements(FRESH_CUES)}
			if theType is "Text" then
				-- An empty text doesn't keep its style.
				set text of ${FRESH_CUES} to "-"
				${lookStatements(FRESH_CUES)}
			end if
			if theType is "Group" then set mode of ${FRESH_CUES} to timeline
			set q number of ${FRESH_CUES} to ""
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
			return false
		end try
	end tell
	if theType is "Text" then lnqWriteStageOfFresh(theWorkspace, theSample)
	${TELL_QLAB}
		set notes of ${FRESH_CUES} to theMark
	end tell
	return (count of lnqFreshIds(theWorkspace, theType)) is 0
end lnqWriteFresh

on lnqWriteStageOfFresh(theWorkspace, theCaption)
	${FRESH_VARIABLES}
	set theRule to lnqValue(theCaption, "stageRule")
	set theStageName to lnqValue(theCaption, "stageName")
	if theRule is "any" then return
	${TELL_QLAB}
		if theRule is "none" then
			set stage number of ${FRESH_CUES} to 0
			return
		end if
		if theRule is "named" then set stage name of ${FRESH_CUES} to theStageName
		set theStageIds to stage id of ${FRESH_CUES}
		if theRule is "default" and my lnqHasUnassigned(theStageIds) then
			set stage number of ${FRESH_CUES} to 1
			set theStageIds to stage id of ${FRESH_CUES}
		end if
		set theNames to stage name of ${FRESH_CUES}
	end tell
	set isRight to not lnqHasUnassigned(theStageIds)
	repeat with theItem in theNames
		if theRule is "named" and not lnqIsSame(lnqText(contents of theItem), theStageName) then set isRight to false
	end repeat
	if not isRight then ${importerStopped("stage_missing")}
end lnqWriteStageOfFresh

on lnqHasUnassigned(theStageIds)
	repeat with theItem in theStageIds
		if lnqText(contents of theItem) is in {"", "none"} then return true
	end repeat
	return false
end lnqHasUnassigned

on lnqTakePrepared(theOrder)
	set theIds to lnqPreparedIds's objectForKey:(lnqValue(theOrder, "kind"))
	set theId to (theIds's objectAtIndex:0) as text
	theIds's removeObjectAtIndex:0
	return theId
end lnqTakePrepared

-- Fills a Group that is still in the draft Group.
on lnqFillPrepared(theWorkspace, theGroupId, theOrder)
	set theCaptions to theOrder's objectForKey:"captions"
	repeat with thePosition from 1 to (theCaptions's |count|()) as integer
		set theCaption to theCaptions's objectAtIndex:(thePosition - 1)
		set theId to lnqTakePrepared(theCaption)
		set theWords to lnqValue(theCaption, "text")
		${TELL_QLAB}
			set text of cue id theId of theWorkspace to theWords
		end tell
		lnqWriteNames(theWorkspace, theId, theCaption)
		lnqMoveTo(theWorkspace, missing value, theId, "end", theGroupId)
	end repeat
	set theBridge to theOrder's objectForKey:"bridge"
	if theBridge is not missing value then
		set theId to lnqTakePrepared(theBridge)
		set theSource to lnqValue(theBridge, "source")
		${TELL_QLAB}
			set script source of cue id theId of theWorkspace to theSource
		end tell
		lnqWriteNames(theWorkspace, theId, theBridge)
		lnqMoveTo(theWorkspace, missing value, theId, "end", theGroupId)
	end if
end lnqFillPrepared
`;
