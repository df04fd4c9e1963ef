/*
 * Tests that stages are read from a saved workspace file, and that reading is refused when the
 * file can't be relied on. Each test starts with a fresh QLab double and a workspace saved in a
 * temporary folder. The refusal cases spoil the workspace or its file and then expect part of the
 * error message. The last test calls the file reader directly, because the file has to change in
 * the middle of reading.
 */
import { appendFileSync, renameSync, symlinkSync } from "node:fs";
import path from "node:path";
import { setImmediate } from "node:timers/promises";
import { beforeEach, expect, test } from "vitest";
import { temporaryFolder } from "../../../../../tests/builders/temporary-folder";
import { qlabDouble } from "../../../../../tests/qlab-double/qlab-double";
import { saveWorkspace } from "../../../../../tests/qlab-double/save-workspace";
import type { ModelWorkspace } from "../../../../../tests/qlab-double/workspace-model";
import { readQlabWorkspaceFileIdentity } from "../../authoring/reading/workspace-file";
import { resolveQlabNativeDragStageBindings } from "./resolve-stages";
import { readUnchangedFile } from "./unchanged-file";

let { model, access } = qlabDouble();
let workspace: ModelWorkspace;
let file: string;

beforeEach(() => {
  ({ model, access } = qlabDouble());
  workspace = model.openWorkspace();
  // The extension in upper case also covers the resolver's comparison, which ignores case.
  file = path.join(temporaryFolder(), "Hamlet.QLAB5");
  saveWorkspace(workspace, file);
});

const resolve = (workspacePath = file) =>
  resolveQlabNativeDragStageBindings({
    workspacePath,
    workspaceUniqueId: workspace.id,
    // Asks the double anew at each call, so the checks before and after reading see its current
    // state.
    readWorkspaceIdentity: () => readQlabWorkspaceFileIdentity(access, workspace.id),
  });

test("finds each stage of a saved workspace, and where it is shown", async () => {
  const [surtitles, balcony] = workspace.stages;
  expect(await resolve()).toMatchObject([
    { stageName: "Surtitles", stageId: surtitles?.id, viewportId: expect.stringMatching(/F00$/) },
    { stageName: "Balcony", stageId: balcony?.id, viewportId: expect.stringMatching(/F01$/) },
  ]);
});

test.each<{ name: string; spoil: () => unknown; refusal: string }>([
  {
    name: "has unsaved changes",
    // The file on disk stays as it was, so only the reported state can cause the refusal.
    spoil: () => {
      workspace.isModified = true;
    },
    refusal: "saved and unmodified",
  },
  {
    name: "is saved elsewhere",
    spoil: () => {
      workspace.path = `${file}.qlab5`;
    },
    refusal: "saved and unmodified",
  },
  {
    name: "is only a link",
    // The link keeps the path and leads to the same contents, so the kind of file is refused and
    // not what it holds.
    spoil: () => {
      renameSync(file, `${file}.old`);
      symlinkSync(`${file}.old`, file);
    },
    refusal: "bounded regular",
  },
  {
    name: "has the file of another one",
    spoil: () => {
      saveWorkspace(model.openWorkspace("Othello"), file);
    },
    refusal: "does not match",
  },
  {
    name: "has two stages of one name",
    spoil: () => {
      const [stage] = workspace.stages;
      if (!stage) return;
      // The copy gets an id of its own, so that the name is what makes the stages ambiguous.
      workspace.stages = [stage, { ...stage, id: stage.id.replace("8B7F", "8B70") }];
      saveWorkspace(workspace, file);
    },
    refusal: "ambiguous",
  },
])("the stages of a workspace that $name cannot be read", async ({ spoil, refusal }) => {
  spoil();
  await expect(resolve()).rejects.toThrow(refusal);
});

test("a file that grows while it is read is refused", async () => {
  let isDone = false;
  const reading = readUnchangedFile(file).finally(() => {
    isDone = true;
  });
  // Attached before the loop, so that the rejection already has a handler when it happens.
  const refused = expect(reading).rejects.toThrow("changed during");
  // Appends once per turn of the event loop until reading ends. Waiting for setImmediate lets the
  // reading go on between two appends.
  while (!isDone) {
    appendFileSync(file, "more");
    await setImmediate();
  }
  await refused;
});
