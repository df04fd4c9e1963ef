/*
 * Builds AppleScript handlers that read a cue, and for a Group also its children, into
 * dictionaries for JSON. lnqReadOwnedCue gets a source of properties and hands it to lnqReadCue,
 * which adds the timing and, for a Text cue, its style and words. That source may be a cached
 * record, a record from QLab or the cue itself; the readers use the same expressions for all
 * three. hasProperties is shared by all reads: once it is false, it stays so, and cues missing
 * from the cache are read property by property. Callers can use lnqHasNotes afterwards to detect
 * changed notes.
 */
import { QLAB_TRANSFER_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";
import { TELL_QLAB } from "../scripts/json-helpers";
import { KNOWN_CUE_HANDLERS } from "./known-cue-script";

/** AppleScript that reads a property which some cues lack. In that case the variable keeps its value. */
function guarded(variable: string, value: string): string {
  // The variable must have a value before this block, because a failed read leaves it untouched
  // and later lines use it. For example, theLeft is first set to -999999; if translation x can't
  // be read or converted to a real, -999999 is what lnqPutMeasurement receives. Each error goes to
  // lnqPassOn first, and the script continues only if that handler returns. The word my is needed
  // because the block is placed inside a tell block, where a plain call would be sent to QLab.
  // Both arguments become script source as they are, without any quoting.
  return `try
			set ${variable} to ${value}
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try`;
}

/** AppleScript handlers that read the show's cues. `lnqReadOwnedCue` returns one with its children. */
export const OWNED_CUE_HANDLERS = `${KNOWN_CUE_HANDLERS}
-- False after QLab has refused to return all properties of a cue in one event.
property hasProperties : true

-- The notes of a cue name the show that it belongs to, or the drag that brought it to QLab.
on lnqIsOwned(theNotes, theJobMarker, theTransferMarkers)
	if theNotes contains theJobMarker then return true
	if theNotes does not contain "${QLAB_TRANSFER_LABEL}" then return false
	repeat with theItem in theTransferMarkers
		set theMarker to contents of theItem
		if theNotes contains theMarker then return true
	end repeat
	return false
end lnqIsOwned

-- Returns all properties of a cue in one event. If QLab doesn't support that, all cues are read at once. If
-- that fails, too, returns the cue itself, and each property takes an event.
on lnqPropertiesOf(theWorkspace, theId)
	set thePosition to lnqKnownPosition(theId)
	if thePosition > 0 then return lnqKnownProperties(thePosition)
	if hasProperties then
		${TELL_QLAB}
			try
				return properties of cue id theId of theWorkspace
			on error theMessage number theNumber
				my lnqPassOn(theMessage, theNumber)
			end try
		end tell
		set hasProperties to false
		lnqReadAllCues(theWorkspace)
		return lnqPropertiesOf(theWorkspace, theId)
	end if
	${TELL_QLAB}
		return cue id theId of theWorkspace
	end tell
end lnqPropertiesOf

on lnqChildPropertiesOf(theWorkspace, theId)
	if lnqKnownPosition(theId) > 0 then return lnqKnownChildren(theId)
	${TELL_QLAB}
		try
			return properties of cues of cue id theId of theWorkspace
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
		return cues of cue id theId of theWorkspace
	end tell
end lnqChildPropertiesOf

-- The properties of a Text cue may lack its text.
on lnqWordsOf(theWorkspace, theProperties)
	${TELL_QLAB}
		try
			return «class qTxt» of theProperties
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
		set theId to uniqueID of theProperties
		return «class qTxt» of cue id theId of theWorkspace
	end tell
end lnqWordsOf

on lnqColorHex(theColor)
	${TELL_QLAB}
		set theAlpha to alpha of theColor
		set theParts to {red of theColor, green of theColor, blue of theColor}
	end tell
	if theAlpha < 0.999999 then error "Nonopaque caption color"
	set theHex to "#"
	repeat with theItem in theParts
		set theLevel to ((contents of theItem) * 255 + 0.5) div 1
		if theLevel < 0 or theLevel > 255 then error "Invalid caption color"
		set theHex to theHex & lnqHexDigit(theLevel div 16) & lnqHexDigit(theLevel mod 16)
	end repeat
	return theHex
end lnqColorHex

on lnqHexDigit(theDigit)
	return character (theDigit + 1) of "0123456789abcdef"
end lnqHexDigit

on lnqReadCueDisplayStyle(theProperties, theOutput)
	set theLeft to -999999
	set theWidth to -999999
	set theFamily to ""
	set theFont to ""
	set theSize to -999999
	set theColor to ""
	set theFontRuns to lnqNewList()
	${TELL_QLAB}
		${guarded("theLeft", "(translation x of theProperties) as real")}
		${guarded("theWidth", "(fixed width of theProperties) as real")}
		try
			set theFormat to text format of theProperties
			if (count of theFormat) < 1 or (count of theFormat) > 128 then error "Unsupported caption format runs"
			set theFirst to item 1 of theFormat
			set theSize to (fontSize of theFirst) as real
			set theColor to my lnqColorHex(rgbaColor of theFirst)
			repeat with theItem in theFormat
				set theRun to contents of theItem
				if (fontSize of theRun) is not (fontSize of theFirst) or my lnqColorHex(rgbaColor of theRun) is not theColor then error "Mixed caption size or color"
				set theFontRun to my lnqNewDictionary()
				my lnqPutText(theFontRun, "fontFamily", fontFamily of theRun)
				my lnqPutText(theFontRun, "fontName", fontName of theRun)
				my lnqAdd(theFontRuns, theFontRun)
			end repeat
			set theFamily to fontFamily of theFirst
			set theFont to fontName of theFirst
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
			set theSize to -999999
			set theColor to ""
			set theFontRuns to my lnqNewList()
		end try
	end tell
	lnqPutMeasurement(theOutput, "translationX", theLeft)
	lnqPutMeasurement(theOutput, "fixedWidth", theWidth)
	lnqPutMaybeText(theOutput, "fontFamily", theFamily)
	lnqPutMaybeText(theOutput, "fontName", theFont)
	lnqPut(theOutput, "fontRuns", theFontRuns)
	lnqPutMeasurement(theOutput, "fontSize", theSize)
	lnqPutMaybeText(theOutput, "textColor", theColor)
end lnqReadCueDisplayStyle

on lnqReadCueTiming(theProperties, theOutput)
	set thePreWait to -999999
	set thePostWait to -999999
	set theLength to -999999
	set theFade to -999999
	set theFadeTime to -999999
	set theMode to ""
	${TELL_QLAB}
		${guarded("thePreWait", "(pre wait of theProperties) as real")}
		${guarded("thePostWait", "(post wait of theProperties) as real")}
		${guarded("theLength", "(duration of theProperties) as real")}
		${guarded("theFade", "(fade and stop others of theProperties) as integer")}
		${guarded("theFadeTime", "(fade and stop others time of theProperties) as real")}
		${guarded("theMode", "(mode of theProperties) as string")}
	end tell
	lnqPutMeasurement(theOutput, "preWait", thePreWait)
	lnqPutMeasurement(theOutput, "postWait", thePostWait)
	lnqPutMeasurement(theOutput, "duration", theLength)
	lnqPutMeasurement(theOutput, "fadeAndStopOthers", theFade)
	lnqPutMeasurement(theOutput, "fadeAndStopOthersTime", theFadeTime)
	lnqPutMaybeText(theOutput, "groupMode", theMode)
end lnqReadCueTiming

-- Reads the properties that captions and their children have in common. Returns the type of the cue.
on lnqReadCue(theWorkspace, theProperties, theOutput)
	set theStageName to ""
	set theStageId to ""
	set theLayer to -1
	set theAlignment to ""
	set theHeight to -999999
	${TELL_QLAB}
		set theType to q type of theProperties
		my lnqPutText(theOutput, "uniqueId", uniqueID of theProperties)
		my lnqPutText(theOutput, "qlabCueType", theType)
		my lnqPutText(theOutput, "qName", q name of theProperties)
		my lnqPutText(theOutput, "notes", notes of theProperties)
		my lnqReadCueTiming(theProperties, theOutput)
		if theType is "Text" then
			my lnqReadCueDisplayStyle(theProperties, theOutput)
			my lnqPutText(theOutput, "text", my lnqWordsOf(theWorkspace, theProperties))
			${guarded("theStageName", "stage name of theProperties")}
			${guarded("theStageId", "stage id of theProperties")}
			${guarded("theLayer", "(layer of theProperties) as integer")}
			${guarded("theAlignment", "text alignment of theProperties")}
			${guarded("theHeight", "(translation y of theProperties) as real")}
		else
			my lnqPutNull(theOutput, "text")
		end if
	end tell
	lnqPutStageName(theOutput, theStageName, theStageId)
	lnqPutMaybeText(theOutput, "stageId", theStageId)
	if theLayer < 1 then
		lnqPutNull(theOutput, "layer")
	else
		lnqPut(theOutput, "layer", theLayer)
	end if
	lnqPutMaybeText(theOutput, "textAlignment", theAlignment)
	lnqPutMeasurement(theOutput, "translationY", theHeight)
	return theType
end lnqReadCue

on lnqReadOwnedCue(theWorkspace, theId)
	set theOutput to lnqNewDictionary()
	set theChildRecords to lnqNewList()
	set theProperties to lnqPropertiesOf(theWorkspace, theId)
	set theType to lnqReadCue(theWorkspace, theProperties, theOutput)
	set theCueNumber to ""
	${TELL_QLAB}
		${guarded("theCueNumber", "q number of theProperties")}
	end tell
	set theChildren to {}
	if theType is "Group" then set theChildren to lnqChildPropertiesOf(theWorkspace, theId)
	repeat with theItem in theChildren
		set theChildProperties to contents of theItem
		set theChildRecord to lnqNewDictionary()
		if lnqReadCue(theWorkspace, theChildProperties, theChildRecord) is "Script" then
			${TELL_QLAB}
				my lnqPutText(theChildRecord, "scriptSource", script source of theChildProperties)
			end tell
		else
			lnqPutNull(theChildRecord, "scriptSource")
		end if
		lnqAdd(theChildRecords, theChildRecord)
	end repeat
	lnqPut(theOutput, "cueNumber", lnqText(theCueNumber))
	lnqPut(theOutput, "children", theChildRecords)
	return theOutput
end lnqReadOwnedCue

-- If the notes have changed during the reading, it may be another cue by now.
on lnqHasNotes(theRecord, theNotes)
	considering case
		return ((theRecord's objectForKey:"notes") as text) is theNotes
	end considering
end lnqHasNotes
`;
