/*
 * Builds AppleScript source that writes a row's captions into QLab. lnqFill writes one caption
 * straight into a Text cue; for a Group it calls lnqWriteCaptions, then lnqWriteBridge if the
 * order has a bridge. Children are found by entries in their notes, and one that is not found is
 * made, filled and only then moved into the Group. keepsSettings is handed down and decides how
 * much of an existing cue is rewritten. The handlers share lnqAwaitsStages, which lnqWriteCaptions
 * may clear after reading the Script cue's notes, so captions must come before the bridge, which
 * can replace those notes.
 */
import {
  QLAB_BRIDGE_CHILD_LABEL,
  QLAB_EARLIER_CHILD_LABEL,
  QLAB_OUTPUT_CHILD_LABEL,
  QLAB_TRANSFER_LABEL,
} from "@lanternquill/runtime-client/qlab/owned-notes";
import { TELL_QLAB } from "../scripts/json-helpers";
import { importerStopped } from "../scripts/script-failure";
import { DRAFT_HANDLERS } from "./draft-script";

/** AppleScript that reads the look of `theCaption` into the variables that `lookStatements` uses. */
export const LOOK_VARIABLES = `set theAlignment to lnqValue(theCaption, "alignment")
	set theLayer to (theCaption's objectForKey:"layer") as integer
	set theLeft to lnqNumber(theCaption, "left")
	set theHeight to lnqNumber(theCaption, "height")
	set theWidth to lnqNumber(theCaption, "width")
	set theFont to theCaption's objectForKey:"font"
	set hasFont to theFont is not missing value
	if hasFont then
		set theFontName to lnqValue(theFont, "name")
		set theFamily to lnqValue(theFont, "family")
		set theStyle to lnqValue(theFont, "style")
		set theSize to lnqNumber(theFont, "size")
		set theRed to lnqNumber(theFont, "red")
		set theGreen to lnqNumber(theFont, "green")
		set theBlue to lnqNumber(theFont, "blue")
	end if`;

/**
 * Serves two users in this script: lookStatements for the full look, and lnqWriteFont, which
 * lnqWriteCaption calls when a placed text was empty and the designer's settings are kept, so that
 * the font comes back while alignment, layer and position stay as they are. The result is bare
 * source text. It must stand inside a QLab tell block, after LOOK_VARIABLES has run in the same
 * handler, because the variables are local there. The cues argument is pasted in as code, so it
 * has to be a complete AppleScript reference and not an id alone.
 */
function fontStatements(cues: string): string {
  // hasFont has to be tested first, because LOOK_VARIABLES leaves theFontName, theSize and the
  // colours unset when the caption has no font, and AppleScript stops with an error on an
  // undefined variable. Without a font, the cue keeps the one it has. The colour parts are
  // fractions from 0 to 1, as fontOf computes them: the text colour #ff8000 arrives as red 1,
  // green about 0.502 and blue 0. Alpha is fixed at 1, so the text is opaque. The font and its
  // colour go into one record, and thus into one statement for the given cues.
  return `if hasFont then
			set theColor to {red:theRed, green:theGreen, blue:theBlue, alpha:1}
			set text format of ${cues} to {fontName:theFontName, fontFamily:theFamily, fontStyle:theStyle, fontSize:theSize, rgbaColor:theColor}
		end if`;
}

/** AppleScript statements that set the look of one Text cue, or of several at once. */
export function lookStatements(cues: string): string {
  // theHeight is a vertical shift and goes to translation y, while theWidth goes to fixed width.
  // An order with left 0, height -300 and width 1600 thus gives translation x 0, translation y
  // -300 and fixed width 1600. Fill stage is turned off because a cue that fills its Stage is not
  // placed by its translation. The Stage itself is not chosen here: lnqWriteStage does that
  // separately, since the choice depends on the stage rule and is read back. When keepsSettings is
  // true, lnqWriteCaption skips this whole block, so the designer's alignment, layer and position
  // survive an update.
  return `${fontStatements(cues)}
		set text alignment of ${cues} to theAlignment
		set fill stage of ${cues} to false
		set layer of ${cues} to theLayer
		set translation x of ${cues} to theLeft
		set translation y of ${cues} to theHeight
		set fixed width of ${cues} to theWidth`;
}

/**
 * AppleScript handlers of the importer that write the text and the look of captions. `lnqFill` is the entry
 * point.
 */
export const CAPTION_HANDLERS = `${DRAFT_HANDLERS}
-- Whether the caption that is being updated is from an interrupted drag, and still needs its Stages.
property lnqAwaitsStages : false

-- Whether the notes contain the whole entry: "output-1" must not match "output-10".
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

on lnqTextOfCue(theWorkspace, theId)
	${TELL_QLAB}
		set theWords to «class qTxt» of cue id theId of theWorkspace
	end tell
	return lnqWithLineFeeds(lnqText(theWords))
end lnqTextOfCue

-- Writes the text first, because new text takes over the style of the old text's first character. Text that
-- is already right is not rewritten, so that coloured words keep their colour.
on lnqWriteCaption(theWorkspace, theId, theCaption, keepsSettings)
	set theWords to lnqValue(theCaption, "text")
	set thePlacedWords to missing value
	if keepsSettings then set thePlacedWords to lnqTextOfCue(theWorkspace, theId)
	if thePlacedWords is missing value or not lnqIsSame(thePlacedWords, theWords) then
		${TELL_QLAB}
			set text of cue id theId of theWorkspace to theWords
		end tell
		-- An emptied text has lost its style.
		if thePlacedWords is "" then lnqWriteFont(theWorkspace, theId, theCaption)
	end if
	if not keepsSettings then lnqWriteLook(theWorkspace, theId, theCaption)
	if not keepsSettings or lnqAwaitsStages then lnqWriteStage(theWorkspace, theId, theCaption, keepsSettings)
end lnqWriteCaption

on lnqWriteFont(theWorkspace, theId, theCaption)
	${LOOK_VARIABLES}
	${TELL_QLAB}
		${fontStatements("cue id theId of theWorkspace")}
	end tell
end lnqWriteFont

on lnqWriteLook(theWorkspace, theId, theCaption)
	${LOOK_VARIABLES}
	${TELL_QLAB}
		${lookStatements("cue id theId of theWorkspace")}
	end tell
end lnqWriteLook

-- An update keeps a Stage, but puts captions on one that an interrupted drag has left without.
on lnqWriteStage(theWorkspace, theId, theCaption, keepsSettings)
	set theRule to lnqValue(theCaption, "stageRule")
	set theStageName to lnqValue(theCaption, "stageName")
	if theRule is "any" or (theRule is "none" and keepsSettings) then return
	if theRule is "default" or (theRule is "named" and keepsSettings) then
		if lnqHasStage(theWorkspace, theId) then return
	end if
	${TELL_QLAB}
		if theRule is "none" then set stage number of cue id theId of theWorkspace to 0
		if theRule is "default" then set stage number of cue id theId of theWorkspace to 1
		if theRule is "named" then set stage name of cue id theId of theWorkspace to theStageName
		if theRule is "none" then return
		set theResult to stage name of cue id theId of theWorkspace
	end tell
	-- QLab ignores a Stage that it does not have, and the audience would not see the caption.
	set isRight to lnqIsSame(lnqText(theResult), theStageName)
	if theRule is "default" then set isRight to lnqHasStage(theWorkspace, theId)
	if not isRight then ${importerStopped("stage_missing")}
end lnqWriteStage

on lnqHasStage(theWorkspace, theId)
	${TELL_QLAB}
		set theStageId to stage id of cue id theId of theWorkspace
	end tell
	return lnqText(theStageId) is not in {"", "none"}
end lnqHasStage

-- Writes one Text cue for each output. What happens to existing Text cues:
--   the first of an output is updated;
--   further ones of the same output are deleted, or emptied when the designer's settings are kept;
--   those of outputs that the caption no longer has are emptied.
on lnqWriteCaptions(theWorkspace, theList, theGroupId, theCaptions, keepsSettings)
	${TELL_QLAB}
		set theChildIds to uniqueID of cues of cue id theGroupId of theWorkspace
		set theChildNotes to notes of cues of cue id theGroupId of theWorkspace
	end tell
	-- The last step of a drag has removed its marker from the Script cue.
	repeat with theItem in theChildNotes
		set theNotes to contents of theItem
		if theNotes contains "${QLAB_BRIDGE_CHILD_LABEL}" and theNotes does not contain "${QLAB_TRANSFER_LABEL}" then set lnqAwaitsStages to false
	end repeat
	set theUsedIds to {}
	repeat with thePosition from 1 to (theCaptions's |count|()) as integer
		set theCaption to theCaptions's objectAtIndex:(thePosition - 1)
		set theFoundIds to lnqChildrenWith(theChildIds, theChildNotes, lnqValue(theCaption, "label"))
		if (count of theFoundIds) is 0 then
			set theId to lnqMake(theWorkspace, theList, "Text")
			lnqWriteCaption(theWorkspace, theId, theCaption, false)
			lnqWriteTiming(theWorkspace, theId, theCaption)
			lnqWriteNames(theWorkspace, theId, theCaption)
			lnqMoveInto(theWorkspace, theId, theGroupId)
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
	return lnqChildrenWith(theChildIds, theChildNotes, "${QLAB_OUTPUT_CHILD_LABEL}") & lnqChildrenWith(theChildIds, theChildNotes, "${QLAB_EARLIER_CHILD_LABEL}")
end lnqCaptionChildren

-- Writes the Script cue that reports a GO to the program, and deletes surplus copies of it.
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
		lnqWriteNames(theWorkspace, theId, theBridge)
		lnqMoveInto(theWorkspace, theId, theGroupId)
	else if lnqAwaitsStages then
		set theNotes to lnqValue(theBridge, "notes")
		${TELL_QLAB}
			set notes of cue id theId of theWorkspace to theNotes
		end tell
	end if
	lnqDeleteOthers(theWorkspace, theFoundIds, theId)
end lnqWriteBridge

-- Writes the content of a cue, but not its name, number, notes or position.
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
`;
