import { QLAB_TRANSFER_LABEL } from "@lanternquill/runtime-client/qlab/owned-notes";
import { TELL_QLAB } from "../scripts/json-helpers";
import { targetChanged } from "../scripts/script-failure";
import { PLACE_HANDLERS } from "./place-script";

/** Reads what a cue may lack: then the variable keeps its value. */
function guarded(variable: string, value: string): string {
  return `try
			set ${variable} to ${value}
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try`;
}

/** The handlers by which scripts read the cues of a show: `lnqReadOwnedCue` gives one with its children. */
export const OWNED_CUE_HANDLERS = `${PLACE_HANDLERS}
-- By the id of a received caption: the stage on which it is to appear. Only a scan fills it.
property lnqNativeStageBindings : missing value
-- What all cues answered. Of a long list in a variable each item would take as long as the list is.
property lnqIds : {}
property lnqTypes : {}
property lnqNumbers : {}
property lnqNotes : {}

-- A cue belongs to the show by its notes; one that was dragged in is known by its transfer, too.
on lnqIsOwned(theNotes, theJobMarker, theTransferMarkers)
	if theNotes contains theJobMarker then return true
	if theNotes does not contain "${QLAB_TRANSFER_LABEL}" then return false
	repeat with theItem in theTransferMarkers
		set theMarker to contents of theItem
		if theNotes contains theMarker then return true
	end repeat
	return false
end lnqIsOwned

-- All values of a cue by one event, or those of all cues in it. Where QLab does not give them so, the cues
-- themselves answer one by one.
on lnqPropertiesOf(theCue)
	${TELL_QLAB}
		try
			return properties of theCue
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
	end tell
	return theCue
end lnqPropertiesOf

on lnqChildPropertiesOf(theCue)
	${TELL_QLAB}
		try
			return properties of cues of theCue
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
		return cues of theCue
	end tell
end lnqChildPropertiesOf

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

-- What owned cues and their children have in common. Gives the type of the cue.
on lnqReadCue(theProperties, theOutput)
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
			set theWords to «class qTxt» of theProperties
			my lnqPutText(theOutput, "text", theWords)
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

-- Puts the captions of a received Group on their stages.
on lnqRouteChildren(theGroup, theGroupId, theGroupNotes)
	${TELL_QLAB}
		set theChildren to cues of theGroup
	end tell
	repeat with theItem in theChildren
		set theChild to contents of theItem
		${TELL_QLAB}
			set theChildId to uniqueID of theChild
			set theChildType to q type of theChild
			set theChildNotes to notes of theChild
		end tell
		set theBinding to lnqNativeStageBindings's objectForKey:theChildId
		if theBinding is not missing value then
			set isSame to theChildType is "Text"
			considering case
				if ((theBinding's objectForKey:"groupUniqueId") as text) is not theGroupId then set isSame to false
				if ((theBinding's objectForKey:"parentNotes") as text) is not theGroupNotes then set isSame to false
				if ((theBinding's objectForKey:"childNotes") as text) is not theChildNotes then set isSame to false
			end considering
			if not isSame then ${targetChanged("received caption changed before routing")}
			lnqRouteChild(theChild, theBinding)
		end if
	end repeat
end lnqRouteChildren

on lnqRouteChild(theChild, theBinding)
	set theStageName to lnqText(theBinding's objectForKey:"stageName")
	set theDefault to theBinding's objectForKey:"useDefaultStage"
	if theDefault is not missing value then set theDefault to theDefault as boolean
	${TELL_QLAB}
		if theStageName is not "" then
			set stage name of theChild to theStageName
		else if theDefault is false then
			set stage number of theChild to 0
		else if theDefault is true then
			set theStageId to stage id of theChild
			if my lnqText(theStageId) is in {"", "none"} then set stage number of theChild to 1
		end if
	end tell
end lnqRouteChild

on lnqReadOwnedCue(theCue)
	set theOutput to lnqNewDictionary()
	set theChildRecords to lnqNewList()
	set theProperties to lnqPropertiesOf(theCue)
	set theType to lnqReadCue(theProperties, theOutput)
	set theCueNumber to ""
	set theChildren to {}
	${TELL_QLAB}
		${guarded("theCueNumber", "q number of theProperties")}
		if theType is "Group" then
			if my lnqNativeStageBindings is not missing value then my lnqRouteChildren(theCue, uniqueID of theProperties, notes of theProperties)
			set theChildren to my lnqChildPropertiesOf(theCue)
		end if
		repeat with theItem in theChildren
			set theChildProperties to contents of theItem
			set theChildRecord to my lnqNewDictionary()
			if my lnqReadCue(theChildProperties, theChildRecord) is "Script" then
				my lnqPutText(theChildRecord, "scriptSource", script source of theChildProperties)
			else
				my lnqPutNull(theChildRecord, "scriptSource")
			end if
			my lnqAdd(theChildRecords, theChildRecord)
		end repeat
	end tell
	lnqPut(theOutput, "cueNumber", lnqText(theCueNumber))
	lnqPut(theOutput, "children", theChildRecords)
	return theOutput
end lnqReadOwnedCue

-- Whoever changes a cue's notes while it is read may have made it another cue.
on lnqHasNotes(theRecord, theNotes)
	considering case
		return ((theRecord's objectForKey:"notes") as text) is theNotes
	end considering
end lnqHasNotes
`;
