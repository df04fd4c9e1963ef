/*
 * Asks QLab for the path and the modified flag of one workspace and turns the answer into a small
 * record. The script starts from an empty path and a modified state of true, so those remain if a
 * question fails and the script carries on. The answer is then checked by hand, because different
 * faults need different error codes.
 */
import * as z from "zod";
import { QlabAutomationError } from "../scripts/automation-error";
import { jsonObjectScript, TELL_QLAB } from "../scripts/json-helpers";
import { parseJson } from "../scripts/parse-script-json";
import { targetChanged } from "../scripts/script-failure";
import { type QlabAccess, type QlabReadOptions, requireMac } from "./qlab-access";

/**
 * Reads where a workspace is saved and whether it has unsaved changes. If QLab doesn't answer, it counts as
 * changed.
 */
export const WORKSPACE_FILE_IDENTITY_SCRIPT = jsonObjectScript(`on run argv
	if (count of argv) is not 1 then ${targetChanged("missing workspace identity")}
	set theWorkspaceId to item 1 of argv
	lnqRequireQlab()
	set theWorkspace to lnqFindWorkspace(theWorkspaceId)
	set thePath to ""
	set isModified to true
	${TELL_QLAB}
		try
			set thePath to path of theWorkspace
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
		try
			set isModified to modified of theWorkspace
		on error theMessage number theNumber
			my lnqPassOn(theMessage, theNumber)
		end try
	end tell
	set theResult to lnqNewDictionary()
	lnqPut(theResult, "workspaceUniqueId", theWorkspaceId)
	lnqPutMaybeText(theResult, "workspacePath", thePath)
	lnqPutBool(theResult, "documentModified", isModified)
	return lnqJsonEncode(theResult)
end run
`);

/**
 * A null path can also mean that QLab gave no absolute path, so it doesn't prove that no file
 * exists.
 */
export type QlabWorkspaceFileIdentity = {
  readonly workspaceUniqueId: string;
  /** Null for a workspace that was never saved. */
  readonly workspacePath: string | null;
  readonly documentModified: boolean;
};

/**
 * The values stay unknown here, so a wrong type is judged further down, where it leads to
 * target_changed or a null path instead of failed.
 */
const FileIdentitySchema = z.object({
  workspaceUniqueId: z.unknown(),
  workspacePath: z.unknown(),
  documentModified: z.unknown(),
});

export async function readQlabWorkspaceFileIdentity(
  access: QlabAccess,
  workspaceUniqueId: string,
  { signal }: QlabReadOptions = {},
): Promise<QlabWorkspaceFileIdentity> {
  requireMac(access);
  const script = ["-e", WORKSPACE_FILE_IDENTITY_SCRIPT, workspaceUniqueId];
  const parsed = FileIdentitySchema.safeParse(parseJson(await access.runQlabAppleScript(script, { signal })));
  if (!parsed.success) throw new QlabAutomationError("failed");
  const { workspacePath, documentModified } = parsed.data;
  // The script repeats the id it was given. An answer with another id describes another workspace
  // and must not be used for this one.
  if (parsed.data.workspaceUniqueId !== workspaceUniqueId || typeof documentModified !== "boolean") {
    throw new QlabAutomationError("target_changed");
  }
  // "/Shows/Hamlet.qlab5" is kept, while "Hamlet.qlab5", an empty string or null all become null.
  const isAbsolute = typeof workspacePath === "string" && workspacePath.startsWith("/");
  return { workspaceUniqueId, workspacePath: isAbsolute ? workspacePath : null, documentModified };
}
