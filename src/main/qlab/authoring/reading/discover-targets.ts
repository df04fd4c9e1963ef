/*
 * Asks QLab in a single AppleScript run for the cue lists of its open workspaces and returns them
 * as a validated record. Problems are reported in two places. An error inside the script's try
 * block still produces a JSON answer, with an emptied target list and a diagnostic code made of
 * the step last stored in theStep and the error number. If the run itself fails or the answer
 * doesn't fit the schema, the catch block in discoverQlabTargets builds a record of the same
 * shape. The selection is read once for each workspace, and its anchor goes only to the list whose
 * id equals that of the anchor's parent.
 */
import {
  type QlabAuthoringDiscovery,
  QlabAuthoringDiscoverySchema,
} from "../../../../common/qlab/authoring-records";
import { QlabAutomationError } from "../scripts/automation-error";
import { TELL_QLAB } from "../scripts/json-helpers";
import { parseJson } from "../scripts/parse-script-json";
import { PLACE_HANDLERS, UNFINISHED_CAPTION } from "./place-script";
import type { QlabAccess, QlabReadOptions } from "./qlab-access";

/**
 * The script contains this text between double quotes, so a double quote or backslash in it would
 * break the AppleScript. The catch block uses it as well, so both ways of reporting a refusal give
 * the same message.
 */
export const AUTOMATION_DENIED_MESSAGE =
  "Allow Orrivane Cue Vezevod to control QLab in macOS Privacy & Security settings.";

/** Lists every cue list of every open workspace. Only a cue directly in its list can be an anchor. */
export const DISCOVERY_SCRIPT = `${PLACE_HANDLERS}
on run argv
	set theResult to lnqNewDictionary()
	lnqPut(theResult, "checkedAt", lnqNow())
	lnqPut(theResult, "targets", lnqNewList())
	lnqPutNull(theResult, "message")
	if not lnqIsQlabRunning() then
		lnqPut(theResult, "status", "qlab_not_running")
		return lnqJsonEncode(theResult)
	end if
	set theTargets to lnqNewList()
	set theStep to "WORKSPACES"
	try
		${TELL_QLAB}
			set theWorkspaces to workspaces
			repeat with theWorkspaceItem in theWorkspaces
				set theStep to "WORKSPACE"
				set theWorkspace to contents of theWorkspaceItem
				set theWorkspaceId to unique id of theWorkspace
				set theWorkspaceName to name of theWorkspace
				set isRunning to (count of (active cues of theWorkspace)) > 0
				set isEditing to edit mode of theWorkspace
				set isShowing to show mode of theWorkspace
				set theAnchorListId to ""
				set theAnchorId to ""
				set theAnchorName to ""
				try
					set theSelection to (selected of theWorkspace) as list
					if (count of theSelection) is 1 then set theAnchor to item 1 of theSelection
					if (count of theSelection) is 1 and notes of theAnchor is not "${UNFINISHED_CAPTION}" then
						set theAnchorListId to uniqueID of parent of theAnchor
						set theAnchorId to uniqueID of theAnchor
						set theAnchorName to q name of theAnchor
					end if
				end try
				set theStep to "CUE_LISTS"
				set theLists to cue lists of theWorkspace
				repeat with theListItem in theLists
					set theStep to "CUES"
					set theList to contents of theListItem
					set theListId to uniqueID of theList
					set theTarget to my lnqNewDictionary()
					my lnqPutText(theTarget, "workspaceUniqueId", theWorkspaceId)
					my lnqPutText(theTarget, "workspaceName", theWorkspaceName)
					my lnqPutText(theTarget, "cueListUniqueId", theListId)
					my lnqPutText(theTarget, "cueListName", q name of theList)
					my lnqPutNull(theTarget, "parentCueUniqueId")
					my lnqPutNull(theTarget, "parentCueName")
					if theAnchorListId is theListId then
						my lnqPutMaybeText(theTarget, "selectedAnchorUniqueId", theAnchorId)
						my lnqPutMaybeText(theTarget, "selectedAnchorName", theAnchorName)
					else
						my lnqPutNull(theTarget, "selectedAnchorUniqueId")
						my lnqPutNull(theTarget, "selectedAnchorName")
					end if
					my lnqPut(theTarget, "cueCount", my lnqCountCues(theList))
					my lnqPutBool(theTarget, "workspaceRunning", isRunning)
					my lnqPutBool(theTarget, "isEditMode", isEditing)
					my lnqPutBool(theTarget, "isShowMode", isShowing)
					my lnqPutNull(theTarget, "isDemoMode")
					my lnqAdd(theTargets, theTarget)
				end repeat
			end repeat
		end tell
		set theStep to "ENCODE"
		lnqPut(theResult, "status", "available")
		lnqPut(theResult, "targets", theTargets)
		return lnqJsonEncode(theResult)
	on error theMessage number theNumber
		lnqPut(theResult, "targets", lnqNewList())
		lnqPut(theResult, "diagnosticCode", "DODAZEZEV_QLAB_DISCOVER_SCRIPT_" & theStep & lnqNumberEnding(theNumber))
		if theNumber is in {-1743, -1744} then
			lnqPut(theResult, "status", "automation_denied")
			lnqPut(theResult, "message", "${AUTOMATION_DENIED_MESSAGE}")
		else
			lnqPut(theResult, "status", "failed")
			lnqPut(theResult, "message", "QLab target discovery failed. Check that a QLab 5 workspace is open.")
		end if
		return lnqJsonEncode(theResult)
	end try
end run

on lnqNumberEnding(theNumber)
	set theMagnitude to theNumber
	if theMagnitude < 0 then set theMagnitude to -theMagnitude
	if theMagnitude < 100000 then return "_N" & (theMagnitude as text)
	return ""
end lnqNumberEnding
`;

/** Never rejects. The result's `status` reports what went wrong. */
export async function discoverQlabTargets(
  access: QlabAccess,
  allowPermissionPrompt = true,
  { signal }: QlabReadOptions = {},
): Promise<QlabAuthoringDiscovery> {
  // Builds the record for a discovery without targets. The time comes from access, as the script
  // that otherwise supplies checkedAt has given no usable answer. Without a diagnosticCode, the
  // property is left out instead of being set to undefined.
  const failed = (
    status: QlabAuthoringDiscovery["status"],
    message: string | null,
    diagnosticCode?: string,
  ): QlabAuthoringDiscovery => ({
    checkedAt: new Date(access.now()).toISOString(),
    status,
    targets: [],
    message,
    ...(diagnosticCode && { diagnosticCode }),
  });
  // Has to come before the script is run, so that nothing is started on another platform.
  if (access.platform !== "darwin") {
    return failed(
      "failed",
      "QLab authoring is available on macOS only.",
      "DODAZEZEV_QLAB_DISCOVER_UNAVAILABLE",
    );
  }
  try {
    // Permission prompts are allowed by default, so a check in the background has to pass false.
    // The signal is undefined if the caller gives no options.
    const options = { allowPermissionPrompt, signal };
    // Without await inside this try block, a rejection would reach the caller instead of the catch
    // block.
    const answer = await access.runQlabAppleScript(["-e", DISCOVERY_SCRIPT], options);
    // An answer in which the script itself reports automation_denied or failed also returns here,
    // with the script's own message and code. The schema throws if the answer has another shape.
    return QlabAuthoringDiscoverySchema.parse(parseJson(answer));
  } catch (error) {
    // Covers what is thrown by the schema and every other error that isn't a QlabAutomationError.
    // They all get the same code, so the original error can't be told from the result.
    if (!(error instanceof QlabAutomationError)) {
      return failed("failed", UNREADABLE_MESSAGE, "DODAZEZEV_QLAB_DISCOVER_RESPONSE_SCHEMA");
    }
    // The default applies only if the error brings no code of its own.
    const { code, diagnosticCode = "DODAZEZEV_QLAB_DISCOVER_PROCESS_EXIT" } = error;
    // Gives no message and no diagnostic code, just like the script's own answer when it finds
    // that QLab isn't running.
    if (code === "qlab_not_running") return failed("qlab_not_running", null);
    if (code === "automation_denied") return failed(code, AUTOMATION_DENIED_MESSAGE, diagnosticCode);
    // Any other error code becomes the status failed. Only diagnosticCode can still tell such
    // errors apart.
    return failed("failed", UNREADABLE_MESSAGE, diagnosticCode);
  }
}

/**
 * Declared after the function that uses it, which works because the function reads it only when
 * called, after the module has been evaluated.
 */
const UNREADABLE_MESSAGE = "QLab target discovery failed. Check that QLab 5 is open and accessible.";
