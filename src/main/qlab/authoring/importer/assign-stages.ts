/*
 * Matches Text cues in QLab to a prepared list of Stages and routes each one that still is the cue
 * the list describes. The TypeScript function checks the list and hands it over as a JSON file
 * keyed by cue id. The AppleScript then walks the Groups whose notes contain the job's marker and
 * looks up each child in that file. One child left without a Stage keeps its whole Group marked as
 * a transfer, whatever happens to the children after it, and a Group with no listed child is left
 * as it was.
 */
import {
  QLAB_BRIDGE_CHILD_LABEL,
  QLAB_JOB_LABEL,
  QLAB_TRANSFER_LABEL,
} from "@lanternquill/runtime-client/qlab/owned-notes";
import { PLACE_HANDLERS, readTogether } from "../reading/place-script";
import { type QlabAccess, type QlabReadOptions, requireMac } from "../reading/qlab-access";
import { TELL_QLAB } from "../scripts/json-helpers";
import { withPrivateFiles } from "../scripts/private-files";
import { targetChanged } from "../scripts/script-failure";
import { AUTHORING_TIMEOUT_MS } from "../scripts/script-runner";

/**
 * The limit is inclusive: 30,000 bindings pass and 30,001 are refused.
 */
const MAX_STAGE_BINDINGS = 30_000;

/** Puts captions that were dragged into QLab on their Stages. */
const ASSIGN_STAGES_SCRIPT = `${PLACE_HANDLERS}
-- The Stage for each caption, by the id of its Text cue.
property lnqNativeStageBindings : missing value
property lnqIds : {}
property lnqTypes : {}
property lnqNotes : {}

-- Puts the captions of a Group that was dragged into QLab on their Stages. If that succeeds, the caption is complete,
-- and its Script cue loses the marker of the drag.
on lnqAssignStages(theWorkspace, theGroupId, theGroupNotes)
	${TELL_QLAB}
		set theChildIds to uniqueID of cues of cue id theGroupId of theWorkspace
		set theChildTypes to q type of cues of cue id theGroupId of theWorkspace
		set theChildNotesOfAll to notes of cues of cue id theGroupId of theWorkspace
	end tell
	set isAssigned to missing value
	repeat with thePosition from 1 to count of theChildIds
		set theChildId to item thePosition of theChildIds
		set theChildNotes to item thePosition of theChildNotesOfAll
		set theBinding to lnqNativeStageBindings's objectForKey:theChildId
		if theBinding is not missing value then
			set isSame to item thePosition of theChildTypes is "Text"
			considering case
				if ((theBinding's objectForKey:"groupUniqueId") as text) is not theGroupId then set isSame to false
				if ((theBinding's objectForKey:"parentNotes") as text) is not theGroupNotes then set isSame to false
				if ((theBinding's objectForKey:"childNotes") as text) is not theChildNotes then set isSame to false
			end considering
			if not isSame then ${targetChanged("received caption changed before routing")}
			set isOnStage to lnqAssignStage(lnqFindCue(theWorkspace, theChildId), theBinding)
			set isAssigned to isOnStage and isAssigned is not false
		end if
	end repeat
	if isAssigned is not true then return
	repeat with thePosition from 1 to count of theChildIds
		set theChildId to item thePosition of theChildIds
		if item thePosition of theChildTypes is "Script" and item thePosition of theChildNotesOfAll contains "${QLAB_TRANSFER_LABEL}" then
			${TELL_QLAB}
				set notes of cue id theChildId of theWorkspace to "${QLAB_BRIDGE_CHILD_LABEL}"
			end tell
		end if
	end repeat
end lnqAssignStages

-- Returns false if the caption still needs a Stage. QLab ignores Stages that it doesn't have.
on lnqAssignStage(theChild, theBinding)
	set theStageName to lnqText(theBinding's objectForKey:"stageName")
	set theDefault to theBinding's objectForKey:"useDefaultStage"
	if theDefault is not missing value then set theDefault to theDefault as boolean
	${TELL_QLAB}
		if theStageName is not "" then
			set stage name of theChild to theStageName
		else if theDefault is false then
			set stage number of theChild to 0
			return true
		else if theDefault is true then
			set theStageId to stage id of theChild
			if my lnqText(theStageId) is in {"", "none"} then set stage number of theChild to 1
		end if
		set theStageId to stage id of theChild
	end tell
	return lnqText(theStageId) is not in {"", "none"}
end lnqAssignStage

on run argv
	set theJobMarker to "${QLAB_JOB_LABEL}" & (item 2 of argv)
	lnqRequireQlab()
	set lnqNativeStageBindings to lnqReadJsonFile(item 3 of argv)
	if lnqNativeStageBindings is missing value then ${targetChanged("received caption routing missing")}
	set theWorkspace to lnqFindWorkspace(item 1 of argv)
	lnqRequireEditable(theWorkspace)
	${readTogether({ lnqIds: "uniqueID", lnqTypes: "q type", lnqNotes: "notes" }, "cues of theWorkspace")}
	set thePosition to 0
	repeat with theItem in my lnqNotes
		set thePosition to thePosition + 1
		set theNotes to contents of theItem
		if theNotes contains theJobMarker and item thePosition of my lnqTypes is "Group" then lnqAssignStages(theWorkspace, item thePosition of my lnqIds, theNotes)
	end repeat
end run
`;

/**
 * The Stage for a caption that was dragged into QLab. The ids and notes prove that it is still the same cue.
 */
export type QlabStageBinding = {
  /**
   * Must equal the id of the Group in which the script finds the cue, so a caption moved to
   * another Group after the drag no longer matches.
   */
  readonly groupUniqueId: string;
  /**
   * The key by which the script finds a binding. It looks up the children it meets, so a binding
   * whose cue is in no marked Group is passed over without an error.
   */
  readonly cueUniqueId: string;
  /**
   * The Group's complete notes, not just the job marker. The script compares them inside
   * "considering case", because AppleScript otherwise treats "A" and "a" as equal.
   */
  readonly parentNotes: string;
  /**
   * The Text cue's own complete notes, compared in the same way just before its Stage is set.
   * Captions earlier in the run may already have been routed when a later one fails this check.
   */
  readonly childNotes: string;
  /**
   * After setting the name, the script reads the cue's stage id again. An empty id or "none"
   * counts as not assigned, and the Group keeps its transfer marker.
   */
  readonly stageName: string | null;
  /**
   * Only used when `stageName` is null. True puts a caption without a Stage on QLab's first one, false takes
   * it off its Stage, and absent changes nothing.
   */
  readonly useDefaultStage?: boolean | undefined;
};

/**
 * Assigns the Stages of captions that were dragged into QLab. QLab ignores Stages that it doesn't have, so the caller
 * still has to read the cues back.
 */
export async function assignQlabStages(
  access: QlabAccess,
  workspaceUniqueId: string,
  jobId: string,
  stageBindings: readonly QlabStageBinding[],
  { signal }: QlabReadOptions = {},
): Promise<void> {
  requireMac(access);
  // Keying by cue id merges duplicates, which the size comparison below then detects: three
  // bindings of which two share an id give a map of size 2, and 2 < 3 is refused. An empty list
  // passes, since 0 < 0 is false.
  const routing = new Map(stageBindings.map((binding) => [binding.cueUniqueId, binding]));
  if (stageBindings.length > MAX_STAGE_BINDINGS || routing.size < stageBindings.length) {
    // Thrown before the routing file is written or the script starts, so a refused list changes
    // nothing in QLab.
    throw new Error("Invalid native Stage bindings");
  }
  const files = { "routing.json": Object.fromEntries(routing) };
  // The script reads its arguments by position: workspace id, job id, then the path of the routing
  // file, so this order must match its "on run" handler. Passing a path keeps thousands of
  // bindings with their notes out of the command line, whose length the system limits.
  await withPrivateFiles(access.folders.temporary, "lanternquill-qlab-stages-", files, (paths) =>
    access.runQlabAppleScript(["-e", ASSIGN_STAGES_SCRIPT, workspaceUniqueId, jobId, ...paths], {
      timeoutMs: AUTHORING_TIMEOUT_MS,
      signal,
    }),
  );
}
