import {
  QLAB_EARLIER_CHILD_LABEL,
  QLAB_OUTPUT_CHILD_LABEL,
} from "@lanternquill/runtime-client/qlab/owned-notes";
import { APPLESCRIPT_JSON_HELPERS, TELL_QLAB } from "../scripts/json-helpers";
import { targetChanged } from "../scripts/script-failure";

/**
 * These notes mark a cue that the importer is still writing. After an interruption, its next run deletes the cue.
 */
export const UNFINISHED_CAPTION = "Lanternquill unfinished caption";

/** AppleScript expression for all cues except cue lists and carts, which have no parent. */
export const CUES_WITH_PARENT =
  '(cues of theWorkspace whose q type is not "Cue List" and q type is not "Cart")';

/**
 * AppleScript statements that read properties of the same cues into variables, beginning with their ids. If the designer
 * adds, moves or deletes a cue between two events, the properties are read again. Otherwise, they would be taken for those
 * of other cues.
 */
export function readTogether(columns: Readonly<Record<string, string>>, cues: string): string {
  const statements = Object.entries(columns).map(
    ([name, property]) => `set ${name} to ${property} of ${cues}`,
  );
  return `repeat with theAttempt from 1 to 4
		if theAttempt is 4 then ${targetChanged("cues changed while they were read")}
		${TELL_QLAB}
			${statements.join("\n\t\t\t")}
			set theLatestIds to uniqueID of ${cues}
		end tell
		if theLatestIds is ${Object.keys(columns)[0]} then exit repeat
	end repeat`;
}

/** AppleScript handlers that find the destination of captions and check that it may be changed. */
export const PLACE_HANDLERS = `${APPLESCRIPT_JSON_HELPERS}
-- The Text cues in a caption's Group name the caption, too. The designer may have copied one to reuse its look.
on lnqIsCaptionChild(theNotes)
	return theNotes contains "${QLAB_OUTPUT_CHILD_LABEL}" or theNotes contains "${QLAB_EARLIER_CHILD_LABEL}"
end lnqIsCaptionChild

on lnqFindCue(theWorkspace, theCueId)
	${TELL_QLAB}
		try
			return cue id theCueId of theWorkspace
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
	end tell
	return missing value
end lnqFindCue

-- The number of cues in a cue list or Group. Returns 0 if there are only unfinished ones, which the next run deletes: an
-- interrupted run leaves the draft Group, and at most one cue beside it.
on lnqCountCues(theHolder)
	${TELL_QLAB}
		set theCount to count of (cues of theHolder)
		if theCount > 2 then return theCount
		set theNotesOfAll to notes of cues of theHolder
	end tell
	repeat with theItem in theNotesOfAll
		if contents of theItem is not "${UNFINISHED_CAPTION}" then return theCount
	end repeat
	return 0
end lnqCountCues

on lnqFindList(theWorkspace, theListId)
	${TELL_QLAB}
		set theLists to cue lists of theWorkspace
		repeat with theItem in theLists
			set theList to contents of theItem
			if uniqueID of theList is theListId then return theList
		end repeat
	end tell
	${targetChanged("cue list identity changed")}
end lnqFindList

on lnqFindParent(theWorkspace, theParentId, theListId)
	set theParent to lnqFindCue(theWorkspace, theParentId)
	if theParent is missing value then ${targetChanged("parent cue identity changed")}
	${TELL_QLAB}
		if q type of theParent is not "Group" then ${targetChanged("parent is no longer a Group")}
		if uniqueID of parent list of theParent is not theListId then ${targetChanged("parent moved to another cue list")}
	end tell
	return theParent
end lnqFindParent

on lnqRequireRest(theWorkspace)
	${TELL_QLAB}
		if (count of (active cues of theWorkspace)) > 0 then ${targetChanged("workspace has active cues")}
	end tell
end lnqRequireRest

on lnqRequireEditable(theWorkspace)
	lnqRequireRest(theWorkspace)
	${TELL_QLAB}
		if not (edit mode of theWorkspace) or show mode of theWorkspace then ${targetChanged("workspace is not in Edit mode")}
	end tell
end lnqRequireEditable
`;
