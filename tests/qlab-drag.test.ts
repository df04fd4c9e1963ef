/*
 * Follows a caption drag from preparation to its final status: the program makes a transfer id,
 * window rows are mounted for it, and a simulated Mac drops it on a QLab cue list. beforeEach
 * opens a fresh show with three captions, and the helpers work on the variables that openShow
 * fills. A drop is completed in the background, so tests poll the drag status before they look at
 * the cues. Other tests cover interruption, cancelling, going live and the reading of a
 * workspace's stages.
 */
import { randomUUID } from "node:crypto";
import path from "node:path";
import { buildDefaultQlabDisplayStyle } from "@lanternquill/runtime-client/qlab/display-style";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { dispatchOperatorAction } from "../src/main/show/actions/dispatcher";
import { allCaptions } from "./builders/captions-for-qlab";
import { numberedLines, qlabShow } from "./builders/qlab-show";
import { showBesideQlab } from "./builders/show-beside-qlab";
import { temporaryFolder } from "./builders/temporary-folder";
import { DraggingMac } from "./qlab-double/dragging-mac";
import { saveWorkspace } from "./qlab-double/save-workspace";
import type { ModelCue, ModelWorkspace } from "./qlab-double/workspace-model";

// The operator drags captions out of the window and drops them on a simulated QLab.

let mac: DraggingMac;
let beside: ReturnType<typeof showBesideQlab>;
let hamlet: ModelWorkspace;
let list: ModelCue;

/**
 * The Mac comes first, because its computer is passed on to the program's setup. A test can call
 * this again to replace the show from beforeEach, and the helpers then use the new one.
 */
function openShow(captions: number): void {
  mac = new DraggingMac();
  beside = showBesideQlab(qlabShow(numberedLines(captions)), mac.computer);
  hamlet = beside.model.openWorkspace("Hamlet");
  list = hamlet.currentList;
  const [controller] = beside.running.shell.windows.opened;
  if (controller) controller.nativeHandle = new Uint8Array(8);
}

beforeEach(() => {
  vi.spyOn(console, "info").mockReturnValue();
  vi.spyOn(console, "warn").mockReturnValue();
  openShow(3);
});
afterEach(() => beside.workspace.dispose());

/**
 * The changes are spread last, so they replace a whole top-level field such as options. Nothing is
 * merged inside it.
 */
const request = (changes: object = {}) => ({
  ...allCaptions(beside.running.show.activePackage ?? qlabShow([]), hamlet),
  ...changes,
});

const row = { x: 20, y: 300, width: 500, height: 24 };

/**
 * Both steps must succeed before mac.drag: the first makes the transfer id, the second ties the
 * row's area to that id. The checks stop a test here and not at a later timeout.
 */
async function prepare(changes: object = {}): Promise<string> {
  const drag = await beside.qlab.prepareDrag(request(changes));
  expect(drag).toMatchObject({ status: "ready", code: null });
  const transferId = drag.transferId ?? "";
  expect(await beside.qlab.mountDrag({ transferId, rows: [row] })).toBe(true);
  return transferId;
}

/** For 60 captions, which a busy computer verifies in half a minute. */
const PATIENCE_MS = 60_000;

const becomes = (status: string) =>
  expect.poll(() => beside.workspace.snapshot().drag.status, { timeout: PATIENCE_MS }).toBe(status);

/**
 * Joins the child types of each cue and collects the distinct results. Sixty complete captions
 * give the single entry "Text,Script"; one caption without its Script would add "Text".
 */
const kindsOfChildren = () => new Set(list.cues.map(({ cues }) => cues.map(({ type }) => type).join()));

test("60 captions are dropped at once, and each can control the show", {
  timeout: 2 * PATIENCE_MS,
}, async () => {
  openShow(60);
  await prepare();
  mac.drag(list);
  await becomes("confirmed");
  expect(list.cues).toHaveLength(60);
  expect(kindsOfChildren()).toEqual(new Set(["Text,Script"]));
  await beside.qlab.inspectPlacement({ workspaceUniqueId: hamlet.id, options: {} });
  expect(beside.workspace.snapshot().confirmedCueSet).toBe(true);
});

test("captions are dropped with the style and the stage that the operator has chosen", async () => {
  const displayStyle = { ...buildDefaultQlabDisplayStyle(0, 1), fontFamily: "Menlo" as const };
  const options = { projectionOutputs: [{ language: "en", qlabStageName: "Balcony", displayStyle }] };
  await prepare({ options });
  mac.drag(list);
  await becomes("confirmed");
  expect(list.cues[2]?.cues[0]?.values).toMatchObject({
    text: "Line 3.",
    "stage name": "Balcony",
    "text format": [{ fontname: "Menlo-Regular", fontsize: 72 }],
    "fixed width": 1920,
  });
});

/** Drops the captions, but QLab quits while the second one is being completed. */
async function dropHalf(): Promise<void> {
  await prepare();
  let scripts = 0;
  // The second condition is tested on every event, not just on script events. The first script
  // passes; at the second, QLab counts as no longer running.
  beside.model.onEvent = (event) => {
    if (event === "set script source") scripts += 1;
    if (scripts === 2) beside.model.isRunning = false;
  };
  mac.drag(list);
  await becomes("unverified");
  // The handler is replaced before QLab runs again: while scripts is still 2, a further event
  // would stop QLab once more.
  beside.model.onEvent = () => undefined;
  beside.model.isRunning = true;
}

test("an interrupted drop is reported, and the next update completes it without duplicates", async () => {
  await dropHalf();
  expect(beside.workspace.snapshot()).toMatchObject({
    drag: { code: "destination_readback_failed", diagnosticCode: expect.any(String) },
    authoringProgress: { completed: 0, total: 3 },
  });
  // The half-finished cues rule out another drop. The update with keys null takes all three
  // captions instead, and the list must still hold three cues afterwards.
  expect(await beside.qlab.prepareDrag(request())).toMatchObject({ status: "unavailable", code: "partial" });
  const update = { workspaceUniqueId: hamlet.id, options: {}, keys: null, normalWorkspaceConfirmed: true };
  expect(await beside.qlab.updatePlaced(update)).toMatchObject({ ok: true, updated: 3 });
  expect(list.cues).toHaveLength(3);
  expect(kindsOfChildren()).toEqual(new Set(["Text,Script"]));
});

test.each([
  {
    name: "completed",
    drop: async () => {
      await prepare();
      mac.drag(list);
      await becomes("confirmed");
    },
  },
  { name: "interrupted", drop: dropHalf },
])("a $name drop can be repeated after it was undone in QLab", async ({ drop }) => {
  await drop();
  // The loop runs over a copy, because deleting takes cues out of list.cues.
  for (const cue of [...list.cues]) hamlet.delete(cue);
  await prepare();
  mac.drag(list);
  await becomes("confirmed");
  expect(list.cues).toHaveLength(3);
});

test("after a drag without a drop nothing can be dragged, and the next drag has a new id", async () => {
  const transferId = await prepare();
  mac.drag(null);
  await becomes("cancelled");
  expect(mac.places).toEqual([]);
  expect(await prepare()).not.toBe(transferId);
});

test("drag areas must be in the window and belong to the current drag", async () => {
  const transferId = await prepare();
  const { width } = beside.running.shell.windows.opened[0]?.contentSize ?? { width: 0 };
  const { mountDrag } = beside.qlab;
  // The row starts at x 0, so one as wide as the content just fits, and one unit more crosses the
  // right edge.
  const mount = (rowWidth: number, id = transferId) =>
    mountDrag({ transferId: id, rows: [{ ...row, x: 0, width: rowWidth }] });
  expect(await mount(width)).toBe(true);
  expect(await mount(width + 1)).toBe(false);
  expect(await mount(width, randomUUID())).toBe(false);
  // Refused calls leave the accepted area as it was: there is exactly one entry, with the first
  // width.
  expect(mac.places).toMatchObject([{ width }]);
});

test("the show can only go live when no drag is prepared", async () => {
  const { running, qlab } = beside;
  await prepare();
  // The projection window and its fit are arranged first, so that the prepared drag is what stops
  // the first attempt. Between the two attempts the test does nothing but clear the drag.
  running.windows.openNamedProjection("main", "2");
  running.show.readinessTracker.recordViewportFit("main", "fit");
  const goLive = () => dispatchOperatorAction(running.show, { type: "go_live" });
  expect(await goLive()).toMatchObject({ ok: false });
  await qlab.clearDrag();
  expect(mac.places).toEqual([]);
  expect(await goLive()).toMatchObject({ ok: true });
});

test("a cancelled drag isn't completed", async () => {
  // This isn't awaited, so that clearDrag arrives during the preparation. The promise must then
  // resolve with the status idle and not reject.
  const preparing = beside.qlab.prepareDrag(request());
  await expect.poll(() => beside.workspace.snapshot().drag.status).toBe("preparing");
  await beside.qlab.clearDrag();
  expect(await preparing).toMatchObject({ status: "idle" });
  expect(beside.workspace.isAuthoringBusy()).toBe(false);
});

test("closing the window ends its drag", async () => {
  await prepare();
  beside.running.shell.windows.opened[0]?.destroy();
  await expect.poll(() => mac.isDisposed).toBe(true);
  expect(beside.workspace.isAuthoringBusy()).toBe(false);
});

test("the stages of a workspace are known once it was saved", async () => {
  saveWorkspace(hamlet, path.join(temporaryFolder(), "Hamlet.qlab5"));
  expect(await beside.qlab.listStages(hamlet.id)).toEqual({ status: "ok", stages: ["Surtitles", "Balcony"] });
  hamlet.isModified = true;
  expect(await beside.qlab.listStages(hamlet.id)).toEqual({ status: "unsaved" });
});

test("the App Store edition asks for permission to read the workspace and the folder shared with QLab", async () => {
  const home = temporaryFolder();
  const file = path.join(home, "Hamlet.qlab5");
  // This show is separate from the one in beforeEach, so the test disposes it itself.
  const store = showBesideQlab(qlabShow(numberedLines(3)), {}, { isAppStoreBuild: true });
  const { dialogs } = store.running.shell;
  const workspace = store.model.openWorkspace("Hamlet");
  saveWorkspace(workspace, file);

  expect(await store.qlab.discoverTargets()).toMatchObject({ message: "qlab_link_folder_required" });
  // Answers for the next dialogs, in order: the folder, a cancelled dialog, the workspace file.
  // With the unanswered dialog of the first discoverTargets that makes four, the number checked
  // below; the last listStages opens none.
  dialogs.files.push(home, null, file);
  expect(await store.qlab.discoverTargets()).toMatchObject({ status: "available" });
  expect(dialogs.shownFileDialogs.at(-1)).toMatchObject({ title: "QLab", foldersOnly: true });

  expect(await store.qlab.listStages(workspace.id)).toEqual({ status: "unavailable" });
  const stages = { status: "ok", stages: ["Surtitles", "Balcony"] };
  expect(await store.qlab.listStages(workspace.id)).toEqual(stages);
  // The permission is saved. Access ends after each use.
  expect(await store.qlab.listStages(workspace.id)).toEqual(stages);
  expect(dialogs.shownFileDialogs).toHaveLength(4);
  // Access to the folder is still open here, while access to the workspace file has ended.
  expect(dialogs.openBookmarks).toEqual([home]);
  await store.workspace.dispose();
});
