import path from "node:path";
import type { QlabWorkspaceFileIdentity } from "../../authoring/reading/workspace-file";
import { parseQlabSavedWorkspaceStageBindings, type SavedStage } from "./saved-stages";
import { readUnchangedFile } from "./unchanged-file";

/** Permission to read a file that the operator has chosen. */
export type ReadAccess = { readonly workspacePath: string; readonly release: () => void };

type SavedWorkspace = {
  readonly workspacePath: string;
  readonly workspaceUniqueId: string;
  readonly readWorkspaceIdentity: () => Promise<QlabWorkspaceFileIdentity>;
  /**
   * Only needed in the App Store edition, which may not read other files. Resolves to null when the operator refuses.
   */
  readonly requestReadAccess?: ((workspacePath: string) => Promise<ReadAccess | null>) | undefined;
};

/**
 * Reads the Stages from the workspace's file, because QLab's scripts don't report the viewport of a Stage. Throws
 * when the file may differ from what QLab shows now.
 */
export async function resolveQlabNativeDragStageBindings({
  workspacePath,
  workspaceUniqueId,
  readWorkspaceIdentity,
  requestReadAccess,
}: SavedWorkspace): Promise<readonly SavedStage[]> {
  if (!path.isAbsolute(workspacePath) || path.extname(workspacePath).toLowerCase() !== ".qlab5") {
    throw new Error("Stage routing requires an absolute path to the selected saved QLab 5 workspace.");
  }
  const file = path.resolve(workspacePath);
  const assertWorkspaceIdentity = async () => {
    const identity = await readWorkspaceIdentity();
    const isSaved =
      identity.workspaceUniqueId === workspaceUniqueId &&
      identity.workspacePath !== null &&
      path.resolve(identity.workspacePath) === file &&
      !identity.documentModified;
    if (isSaved) return;
    throw new Error(
      "Stage routing requires the same selected QLab workspace saved and unmodified before and after inspection.",
    );
  };
  await assertWorkspaceIdentity();
  const access = await requestReadAccess?.(file);
  try {
    if (requestReadAccess) {
      if (access?.workspacePath !== file) throw new Error("workspace_read_unavailable");
      await assertWorkspaceIdentity();
    }
    const bytes = await readUnchangedFile(file);
    await assertWorkspaceIdentity();
    return parseQlabSavedWorkspaceStageBindings(bytes, workspaceUniqueId);
  } finally {
    access?.release();
  }
}
