import { TELL_QLAB } from "../scripts/json-helpers";
import { CUES_WITH_PARENT, PLACE_HANDLERS } from "./place-script";

// One Apple event can read a property of all cues, which takes hardly longer than reading it from one.
// Properties that only some types have are read from the cues of that type.

const OF_ALL = `of ${CUES_WITH_PARENT}`;
const ofType = (type: string) => `of (cues of theWorkspace whose q type is "${type}")`;

/** AppleScript variables, each with the QLab property whose values it holds. */
const COMMON_COLUMNS = {
  lnqIds: "uniqueID",
  lnqTypes: "q type",
  lnqNotes: "notes",
  lnqNames: "q name",
  lnqNumbers: "q number",
  lnqPreWaits: "pre wait",
  lnqPostWaits: "post wait",
  lnqLengths: "duration",
  lnqFades: "fade and stop others",
  lnqFadeTimes: "fade and stop others time",
} as const;
const TEXT_COLUMNS = {
  lnqTexts: "«class qTxt»",
  lnqFormats: "text format",
  lnqAlignments: "text alignment",
  lnqStageNames: "stage name",
  lnqStageIds: "stage id",
  lnqLayers: "layer",
  lnqLefts: "translation x",
  lnqHeights: "translation y",
  lnqWidths: "fixed width",
} as const;
const GROUP_COLUMNS = { lnqModes: "mode" } as const;
const SCRIPT_COLUMNS = { lnqSources: "script source" } as const;

const ALL_COLUMNS = [COMMON_COLUMNS, TEXT_COLUMNS, GROUP_COLUMNS, SCRIPT_COLUMNS].flatMap(Object.keys);

function readColumns(columns: Readonly<Record<string, string>>, source: string): string {
  const lines = Object.entries(columns).map(([name, property]) => `set ${name} to ${property} ${source}`);
  return lines.join("\n\t\t\t");
}

/** Up to this number, cues are read one by one. Reading all at once takes some 30 events. */
export const FEW_CUES = 5;
/**
 * In a workspace with at least this many cues, a batch of 25 is read one by one, because the events that read
 * all cues would be too large.
 */
export const MANY_CUES = 1500;

/** AppleScript for a record like the one that QLab returns for `properties of` a cue. */
function recordOf(columns: Readonly<Record<string, string>>, position: string): string {
  const fields = Object.entries(columns).map(
    ([name, property]) => `${property}:item ${position} of my ${name}`,
  );
  return fields.join(", ");
}

/**
 * AppleScript handlers that read all cues of a workspace at once and cache them. `lnqReadAllCues` leaves the
 * cache empty if QLab can't answer for several cues at once, or if the operator changes the workspace
 * meanwhile. Then each cue is read by itself.
 */
export const KNOWN_CUE_HANDLERS = `${PLACE_HANDLERS}
-- AppleScript finds items of a long list at once in a script property, but slowly in a variable.
${ALL_COLUMNS.map((name) => `property ${name} : {}`).join("\n")}
property lnqHolderIds : {}
property lnqListIds : {}
-- The index of each cue among the cues of its type.
property lnqPlacesInType : {}
-- The position of each cue by its id, and the positions of its children. Missing value while nothing is
-- cached.
property lnqPositions : missing value
property lnqChildPositions : missing value

on lnqReadAllCues(theWorkspace)
	set lnqPositions to missing value
	${TELL_QLAB}
		try
			${readColumns(COMMON_COLUMNS, OF_ALL)}
			set lnqHolderIds to uniqueID of parent ${OF_ALL}
			set lnqListIds to uniqueID of parent list ${OF_ALL}
			${readColumns(TEXT_COLUMNS, ofType("Text"))}
			${readColumns(GROUP_COLUMNS, ofType("Group"))}
			${readColumns(SCRIPT_COLUMNS, ofType("Script"))}
			set theLatestIds to uniqueID ${OF_ALL}
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
			return
		end try
	end tell
	-- The designer has moved a cue meanwhile.
	if theLatestIds is not lnqIds then return
	set theCount to count of lnqIds
	repeat with theItem in {${[...Object.keys(COMMON_COLUMNS), "lnqHolderIds", "lnqListIds"].map((name) => `count of ${name}`).join(", ")}}
		if contents of theItem is not theCount then return
	end repeat
	set theTextCount to 0
	set theGroupCount to 0
	set theScriptCount to 0
	set lnqPlacesInType to {}
	set theKnownPositions to lnqNewDictionary()
	set lnqChildPositions to lnqNewDictionary()
	repeat with thePosition from 1 to theCount
		set theType to item thePosition of my lnqTypes
		set thePlace to 0
		if theType is "Text" then
			set theTextCount to theTextCount + 1
			set thePlace to theTextCount
		else if theType is "Group" then
			set theGroupCount to theGroupCount + 1
			set thePlace to theGroupCount
		else if theType is "Script" then
			set theScriptCount to theScriptCount + 1
			set thePlace to theScriptCount
		end if
		set end of lnqPlacesInType to thePlace
		lnqPut(theKnownPositions, item thePosition of my lnqIds, thePosition)
		set theSiblings to lnqChildPositions's objectForKey:(item thePosition of my lnqHolderIds)
		if theSiblings is missing value then
			set theSiblings to lnqNewList()
			lnqPut(lnqChildPositions, item thePosition of my lnqHolderIds, theSiblings)
		end if
		lnqAdd(theSiblings, thePosition)
	end repeat
	repeat with theItem in {${Object.keys(TEXT_COLUMNS)
    .map((name) => `count of ${name}`)
    .join(", ")}}
		if contents of theItem is not theTextCount then return
	end repeat
	if (count of lnqModes) is not theGroupCount or (count of lnqSources) is not theScriptCount then return
	set lnqPositions to theKnownPositions
end lnqReadAllCues

-- Asks QLab only for a cue that isn't cached.
on lnqFindCueNow(theWorkspace, theId)
	if lnqKnownPosition(theId) > 0 then return theId
	return lnqFindCue(theWorkspace, theId)
end lnqFindCueNow

-- Returns 0 for a cue that isn't cached.
on lnqKnownPosition(theId)
	if lnqPositions is missing value then return 0
	set thePosition to lnqPositions's objectForKey:theId
	if thePosition is missing value then return 0
	return thePosition as integer
end lnqKnownPosition

on lnqKnownProperties(thePosition)
	set theType to item thePosition of my lnqTypes
	set thePlace to item thePosition of my lnqPlacesInType
	${TELL_QLAB}
		set theProperties to {${recordOf(COMMON_COLUMNS, "thePosition")}}
		if theType is "Text" then return theProperties & {${recordOf(TEXT_COLUMNS, "thePlace")}}
		if theType is "Group" then return theProperties & {${recordOf(GROUP_COLUMNS, "thePlace")}}
		if theType is "Script" then return theProperties & {${recordOf(SCRIPT_COLUMNS, "thePlace")}}
		return theProperties
	end tell
end lnqKnownProperties

on lnqKnownChildren(theId)
	set theChildren to {}
	set thePlaces to lnqChildPositions's objectForKey:theId
	if thePlaces is missing value then return theChildren
	repeat with thePlace from 1 to (thePlaces's |count|()) as integer
		set thePosition to (thePlaces's objectAtIndex:(thePlace - 1)) as integer
		set end of theChildren to lnqKnownProperties(thePosition)
	end repeat
	return theChildren
end lnqKnownChildren
`;
