import { readFileSync } from "node:fs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { QLAB_IPC } from "../src/common/qlab/qlab-requests";
import type { QlabAuthoringActionResult } from "../src/common/qlab/window-contract";
import { createQlabWorkspace } from "../src/main/qlab/create-qlab-workspace";
import { qlabBridgeLaunchTokenFilePath } from "../src/main/qlab/go-input/launch-token-file";
import { ownerReceiptPath } from "../src/main/qlab/go-input/owner-receipt";
import type { QlabWorkspaceService } from "../src/main/qlab/workspace/workspace-service";
import { createWindowAnswers } from "../src/main/requests/answer";
import { registerQlabIpc } from "../src/main/requests/qlab-requests";
import { dispatchOperatorAction } from "../src/main/show/dispatcher";
import { fireBridgeScript } from "./builders/fire-bridge-script";
import { numberedLines, qlabShow } from "./builders/qlab-show";
import { openShow, type RunningShow, runningShow } from "./builders/running-show";
import { temporaryFolder } from "./builders/temporary-folder";
import { osascriptDouble } from "./qlab-double/osascript-double";
import { qlabDouble } from "./qlab-double/qlab-double";
import { ShellDouble } from "./shell-double/shell-double";

// What the sound designer and the operator do on one evening, with the program's own scripts on a QLab in memory.

let temporary: string;
let running: RunningShow;
let workspace: QlabWorkspaceService;
const { model, access } = qlabDouble();
const hamlet = model.openWorkspace("Hamlet");

beforeEach(() => {
  vi.spyOn(console, "info").mockReturnValue();
  temporary = temporaryFolder();
  const shell = new ShellDouble();
  const facts = { ...shell.facts, folders: { ...shell.facts.folders, ...access.folders, temporary } };
  running = runningShow({}, shell);
  const { show, control } = running;
  openShow(show, qlabShow(numberedLines(5)));
  control.qlabPermission = () => "allowed";
  workspace = createQlabWorkspace(
    { shell: Object.assign(Object.create(shell), { facts }), show },
    { platform: "darwin", osascript: osascriptDouble(model), bridgePort: 0 },
  );
  show.services = { ...show.services, qlabWorkspace: workspace };
  registerQlabIpc({ answer: createWindowAnswers(shell.channel, show.windows).answer, show, workspace });
});
afterEach(async () => {
  await workspace.dispose();
});

async function ask<Answer>(name: keyof typeof QLAB_IPC, argument?: unknown): Promise<Answer> {
  const [controller] = running.shell.windows.opened;
  return (await controller?.page.invoke(QLAB_IPC[name].name, argument)) as Answer;
}

async function act(action: object): Promise<void> {
  expect(await dispatchOperatorAction(running.show, action)).toMatchObject({ ok: true });
}

/** As the sound operator does: the Group of a caption, and with it the Script cue inside. */
async function go(caption: number): Promise<void> {
  const scripts = hamlet.allCues().filter(({ type }) => type === "Script");
  const source = String(scripts[caption]?.values["script source"]);
  const receipt = ownerReceiptPath(qlabBridgeLaunchTokenFilePath({ tokenDir: temporary }));
  const { port } = JSON.parse(readFileSync(receipt, "utf8"));
  await fireBridgeScript(source, { temporaryFolder: `${temporary}/`, port });
}

test("captions that were sent to QLab lead the show by their GO", async () => {
  const { packageId, source } = running.show.activePackage?.verified.manifest ?? {};
  const { preview } = await ask<QlabAuthoringActionResult>("prepare", {
    packageId,
    expectedSourceRevisionId: source?.revisionId,
    normalWorkspaceConfirmed: true,
    selectedStableCueKeys: ["line:1", "line:2", "line:3", "line:4", "line:5"],
    options: {},
    target: {
      workspaceUniqueId: hamlet.id,
      cueListUniqueId: hamlet.currentList.id,
      parentCueUniqueId: null,
      anchorCueUniqueId: null,
      placement: "end",
    },
  });
  expect(await ask("execute", preview?.planId)).toMatchObject({ ok: true, code: "ok" });

  running.windows.openNamedProjection("main", "2");
  running.show.readinessTracker.recordViewportFit("main", "fit");
  await act({ type: "go_live" });
  await expect.poll(() => workspace.snapshot().input).toMatchObject({ armed: true, code: null });
  await go(3);
  await expect.poll(() => running.show.projectionState.localProjectionIndex).toBe(3);
  expect(running.shell.windows.last.page.pushes.at(-1)?.payload).toMatchObject({
    model: { mode: "cue", debug: { cueIndex: 3 } },
  });
});
