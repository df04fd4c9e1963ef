/*
 * Supplies AppleScript source for work on one cue at a time: moving, deleting, and writing timing,
 * number, name and notes. The writing handlers take their values from an order record through
 * lnqValue and lnqNumber. lnqMoveInto, lnqDelete and lnqWriteNumber check the outcome in QLab and
 * stop on a mismatch, whereas lnqMoveTo does not, so its callers must compare the parent where it
 * matters. lnqIsSame considers case because AppleScript otherwise treats "1a" and "1A" as equal.
 * lnqOrderFile must hold the path of the run's file before lnqCheckCancelled is called.
 */
import { PLACE_HANDLERS } from "../reading/place-script";
import { TELL_QLAB } from "../scripts/json-helpers";
import { importerStopped, targetChanged } from "../scripts/script-failure";

// QLab silently ignores values that it does not accept, so everything that matters is read back. After a
// move, a reference by position points to another cue, so every statement refers to its cue by id.

/**
 * AppleScript statements that set the timing of one cue, or of several at once. They use the variables
 * `theLength` and `theFade`.
 */
export function timingStatements(cues: string): string {
  // Both variables must be set earlier in the same handler, as lnqWriteTiming does from the
  // order's timing. The error branch assigns theMessage and theNumber, so a handler that takes in
  // these statements must not keep values of its own under those names. Duration comes last and in
  // its own try, so a refusal reaches lnqPassOn when the waits, the continue mode and the fade
  // settings are already written. That call needs "my" because the statements run inside a tell
  // block, where a plain call would be sent to QLab. With a fade time of 0, the others stop at
  // once.
  return `set pre wait of ${cues} to 0
		set post wait of ${cues} to 0
		set continue mode of ${cues} to do_not_continue
		set fade and stop others of ${cues} to theFade
		set fade and stop others time of ${cues} to 0
		try
			-- QLab refuses this for a Group, which lasts as long as its children.
			set duration of ${cues} to theLength
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try`;
}

/** AppleScript handlers of the importer that write, move and delete single cues. */
export const CUE_HANDLERS = `${PLACE_HANDLERS}
property lnqOrderFile : ""

-- Returns the text of a key, or an empty text.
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

-- The program cancels a run by deleting this file. The script then stops between two captions, never within
-- one.
on lnqCheckCancelled()
	if (current application's NSData's dataWithContentsOfFile:lnqOrderFile) is missing value then ${targetChanged("cancelled")}
end lnqCheckCancelled

on lnqCheckBetween(theWorkspace)
	lnqCheckCancelled()
	lnqRequireRest(theWorkspace)
end lnqCheckBetween

on lnqParentId(theWorkspace, theId)
	${TELL_QLAB}
		return uniqueID of parent of cue id theId of theWorkspace
	end tell
end lnqParentId

on lnqMoveInto(theWorkspace, theId, theGroupId)
	${TELL_QLAB}
		move cue id theId of parent of cue id theId of theWorkspace to end of cue id theGroupId of theWorkspace
	end tell
	if lnqParentId(theWorkspace, theId) is not theGroupId then error "QLab did not move a cue."
end lnqMoveInto

-- theOtherId is the neighbouring cue for "before" and "after". For "end" it is the Group, or empty for the
-- cue list.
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

-- Does nothing if the cue is already gone. Fails if QLab keeps it.
on lnqDelete(theWorkspace, theId)
	${TELL_QLAB}
		try
			delete cue id theId of parent of cue id theId of theWorkspace
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
	end tell
	if lnqFindCue(theWorkspace, theId) is not missing value then error "QLab did not delete a cue."
end lnqDelete

-- Deletes all of these cues except theKeptId.
on lnqDeleteOthers(theWorkspace, theIds, theKeptId)
	repeat with theItem in theIds
		set theId to contents of theItem
		if theId is not theKeptId then lnqDelete(theWorkspace, theId)
	end repeat
end lnqDeleteOthers

on lnqWriteTiming(theWorkspace, theId, theOrder)
	set theTiming to theOrder's objectForKey:"timing"
	set theLength to lnqNumber(theTiming, "duration")
	set theFade to (theTiming's objectForKey:"fadeAndStopOthers") as integer
	${TELL_QLAB}
		${timingStatements("cue id theId of theWorkspace")}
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
	if not lnqIsSame(theResult, theNumber) then ${importerStopped("number_taken")}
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
