/*
 * Follows one workspace from unsaved to saved to closed and reads its file identity at each step.
 */
import { expect, test } from "vitest";
import { qlabDouble } from "../../../../../tests/qlab-double/qlab-double";
import { readQlabWorkspaceFileIdentity } from "./workspace-file";

test("reads where a workspace is saved, and whether it has changed since", async () => {
  const { model, access } = qlabDouble();
  const workspace = model.openWorkspace();
  // A function, because the same question is asked again after each change.
  const read = () => readQlabWorkspaceFileIdentity(access, workspace.id);
  expect(await read()).toMatchObject({ workspacePath: null, documentModified: true });
  Object.assign(workspace, { path: "/Shows/Hamlet.qlab5", isModified: false });
  expect(await read()).toMatchObject({ workspacePath: "/Shows/Hamlet.qlab5", documentModified: false });
  // Without its only workspace the double can't find the id any more.
  model.workspaces.pop();
  await expect(read()).rejects.toMatchObject({ code: "target_changed" });
});
