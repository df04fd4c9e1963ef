import { PLACE_HANDLERS, UNFINISHED_CAPTION } from "../reading/place-script";
import { TELL_QLAB } from "../scripts/json-helpers";
import { targetChanged } from "../scripts/script-failure";

// How QLab takes changes, and what follows from it: a new cue is the one that is selected then, so its id is
// taken at once and every statement names the cue by it; a reference by place would be another cue's after a
// move. What QLab does not accept it leaves out without a word, so what matters is read back.

/** The handlers by which the importer makes, moves and deletes cues. */
export const CUE_HANDLERS = `${PLACE_HANDLERS}
property lnqUnfinished : "${UNFINISHED_CAPTION}"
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

on lnqIsSame(theOne, theOther)
	considering case
		return theOne is theOther
	end considering
end lnqIsSame

-- Whoever cancels takes the file away. Then the script ends between two captions, never within one.
on lnqCheckBetween(theWorkspace)
	lnqRequireEditable(theWorkspace)
	if (current application's NSData's dataWithContentsOfFile:lnqOrderFile) is missing value then ${targetChanged("cancelled")}
end lnqCheckBetween

on lnqParentId(theWorkspace, theId)
	${TELL_QLAB}
		return uniqueID of parent of cue id theId of theWorkspace
	end tell
end lnqParentId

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
		set notes of cue id theId of theWorkspace to my lnqUnfinished
		set q number of cue id theId of theWorkspace to ""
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

on lnqDelete(theWorkspace, theId)
	${TELL_QLAB}
		try
			delete cue id theId of theWorkspace
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
	end tell
end lnqDelete

-- Of cues that are there twice.
on lnqDeleteOthers(theWorkspace, theIds, theKeptId)
	repeat with theItem in theIds
		set theId to contents of theItem
		if theId is not theKeptId then lnqDelete(theWorkspace, theId)
	end repeat
end lnqDeleteOthers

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

on lnqWriteNames(theWorkspace, theId, theOrder)
	set theName to lnqValue(theOrder, "name")
	set theNotes to lnqValue(theOrder, "notes")
	${TELL_QLAB}
		set q name of cue id theId of theWorkspace to theName
		set notes of cue id theId of theWorkspace to theNotes
	end tell
end lnqWriteNames
`;
