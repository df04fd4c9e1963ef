/*
 * Tests the requests of the QLab window against a show that QLab leads. The table asks each listed
 * question on macOS and elsewhere, and checks the reply against its schema as well as the expected
 * values. The later tests cover what a single question can't show: when the window is told of
 * changes, overlapping operations, a show replaced in the middle of a request, and requests that
 * must be refused.
 */
import { mkdirSync } from "node:fs";
import path from "node:path";
import { afterEach, expect, test } from "vitest";
import { planId, QLAB_ARGUMENTS } from "../../../tests/builders/qlab-arguments";
import { openShow } from "../../../tests/builders/running-show";
import { ShowLedByQlab, shownInQlab } from "../../../tests/builders/show-led-by-qlab";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { QLAB_IPC } from "../../common/qlab/qlab-requests";
import { QlabWorkspaceSnapshotSchema } from "../../common/qlab/window-contract";
import { QlabLinkStorage } from "../qlab/link-folder/link-storage";

/**
 * Each test assigns its own, and the hook below ends it.
 */
let led: ShowLedByQlab;
afterEach(() => led.end());

/**
 * Expected replies with and without macOS support. An object lists only the fields that matter;
 * any other value must match exactly.
 */
const questions: readonly {
  name: keyof typeof QLAB_IPC;
  onMac: unknown;
  elsewhere: unknown;
}[] = [
  { name: "getSnapshot", onMac: { platformSupported: true }, elsewhere: { preparationAllowed: false } },
  { name: "queryLibrary", onMac: { total: 5 }, elsewhere: { total: 5 } },
  {
    name: "selectRange",
    onMac: { keys: ["line:line-3", "line:line-4"] },
    elsewhere: { code: "ok" },
  },
  {
    name: "discoverTargets",
    onMac: { status: "available" },
    elsewhere: { status: "failed", message: "QLab authoring is available on macOS only." },
  },
  {
    name: "inspectPlacement",
    onMac: { editable: true },
    elsewhere: { ok: false, code: "not_ready", diagnosticCode: "DODAZEZEV_QLAB_ACTION_NOT_READY" },
  },
  {
    name: "listStages",
    onMac: { status: "ok", stages: ["Wall", "Balcony"] },
    elsewhere: { status: "unavailable" },
  },
  {
    name: "updatePlaced",
    onMac: { ok: true, updated: 1 },
    elsewhere: { ok: false, code: "not_ready", updated: 0, message: null },
  },
  { name: "cancel", onMac: { code: "cancelled" }, elsewhere: { code: "cancelled" } },
  {
    name: "prepareDrag",
    onMac: { status: "unavailable", code: "drag_unsupported" },
    elsewhere: { status: "unavailable", code: "not_ready" },
  },
  { name: "mountDrag", onMac: false, elsewhere: false },
  { name: "clearDrag", onMac: undefined, elsewhere: undefined },
  { name: "input", onMac: { ok: false }, elsewhere: { code: "receiver_unsupported" } },
];

// Doubles the table: each of the 12 questions becomes one case per platform, 24 in all.
test.each(
  questions.flatMap(({ onMac, elsewhere, ...question }) => [
    { ...question, platformSupported: true, expected: onMac },
    { ...question, platformSupported: false, expected: elsewhere },
  ]),
)("$name is answered, on macOS $platformSupported", async (question) => {
  const { name, platformSupported, expected } = question;
  led = new ShowLedByQlab({ platformSupported });
  const answer = await led.ask(name, QLAB_ARGUMENTS[name]);
  // The reply must match the schema, or the page couldn't read it.
  expect(QLAB_IPC[name].reply.safeParse(answer).error).toBeUndefined();
  // mountDrag (false) and clearDrag (undefined) aren't objects, so they are compared by value.
  if (typeof expected === "object") expect(answer).toMatchObject(expected as object);
  else expect(answer).toBe(expected);
});

test("the window is only updated after its first request, and then once for each change", async () => {
  led = new ShowLedByQlab();
  // Nobody has asked for a snapshot yet, so this must not send anything to the window.
  led.workspace.reconcile();
  expect(led.told).toBeUndefined();
  await led.ask("getSnapshot");
  // Choosing manual input is a change, so the window is told. Its new snapshot no longer follows.
  await led.ask("input", "manual");
  const { told } = led;
  expect(QlabWorkspaceSnapshotSchema.parse(told).input.follow).toBe(false);
  led.workspace.reconcile();
  // Compares identity: sending an equal snapshot again would also fail, because nothing has
  // changed since the last one.
  expect(led.told).toBe(told);
});

test("only one operation at a time can change cues in QLab", async () => {
  led = new ShowLedByQlab();
  // Replaced once the work begins. Calling it lets the pending operation finish.
  let finish: () => void = () => undefined;
  led.authoring.onWork = () =>
    new Promise((resolve) => {
      finish = resolve;
    });
  // Not awaited, because the operation must still be running during the checks below.
  const sending = led.ask("execute", QLAB_ARGUMENTS.execute);
  expect(led.workspace.isAuthoringBusy()).toBe(true);
  // A second execute rejects, while prepare and inspectPlacement are answered not_ready.
  await expect(led.ask("execute", QLAB_ARGUMENTS.execute)).rejects.toThrow("already running");
  expect(await led.ask("prepare", QLAB_ARGUMENTS.prepare)).toEqual({ ok: false, code: "not_ready" });
  expect(await led.ask("inspectPlacement", QLAB_ARGUMENTS.inspectPlacement)).toMatchObject({
    code: "not_ready",
  });
  finish();
  expect(await sending).toEqual({ ok: true, code: "ok" });
  // After the work has ended, preparation is allowed again and no progress is left over.
  expect(led.told).toMatchObject({ preparationAllowed: true, authoringProgress: null });
});

test("a placement that was read for another show is discarded", async () => {
  led = new ShowLedByQlab();
  expect(await led.ask("inspectPlacement", QLAB_ARGUMENTS.inspectPlacement)).toMatchObject({
    rows: [{ state: "current" }],
  });
  // The first reading belongs to the open show, so it confirms the cue set. The second one has to
  // undo this.
  expect(led.told?.confirmedCueSet).toBe(true);
  // Opens another show while the placement is being read, so the reading is out of date when it
  // arrives.
  led.authoring.onWork = async () => openShow(led.running.show, shownInQlab(planId));
  expect(await led.ask("inspectPlacement", QLAB_ARGUMENTS.inspectPlacement)).toBeNull();
  // The confirmation given for the earlier show must not carry over to the new one.
  expect(led.workspace.snapshot().confirmedCueSet).toBe(false);
});

test("a folder for the launch token is discarded if another show was opened meanwhile", async () => {
  const home = temporaryFolder();
  const parentPath = path.join(home, "Public");
  mkdirSync(parentPath);
  // Runs while the folder is being chosen. At first it opens another show, and later it does
  // nothing.
  let whileChoosing = () => openShow(led.running.show, shownInQlab(planId));
  // Requires a link folder, and none has been chosen yet.
  const link = new QlabLinkStorage({
    required: true,
    stateDir: home,
    startAccess: () => () => undefined,
    selectParent: async () => {
      whileChoosing();
      return { parentPath, bookmark: "bookmark" };
    },
    verifyQlabReadAccess: async () => true,
  });
  led = new ShowLedByQlab({ link });
  // Preparation stays blocked until there is a link folder.
  expect(await led.ask("getSnapshot")).toMatchObject({ preparationAllowed: false });
  // The folder was chosen, but for a show that is no longer open, so it is reported as still
  // required.
  expect(await led.ask("discoverTargets")).toMatchObject({ message: "qlab_link_folder_required" });
  expect(link.ready).toBe(false);
  // The second choice isn't disturbed, so the same folder is now accepted.
  whileChoosing = () => undefined;
  expect(await led.ask("discoverTargets")).toMatchObject({ status: "available" });
  expect(led.told?.preparationAllowed).toBe(true);
});

test("invalid requests and other pages are refused", async () => {
  led = new ShowLedByQlab();
  // Each request refuses in its own way: this one with null, mountDrag with false, and execute by
  // rejecting. The spread keeps the other arguments valid, so only the limit is at fault.
  expect(await led.ask("queryLibrary", { ...Object(QLAB_ARGUMENTS.queryLibrary), limit: 201 })).toBeNull();
  expect(await led.ask("mountDrag", {})).toBe(false);
  await expect(led.ask("execute", "no plan")).rejects.toThrow("invalid");
  const { windows } = led.running.shell;
  // Opens a projection window, whose page then asks a question meant for the QLab window.
  led.running.windows.openNamedProjection("main", "2");
  await expect(windows.last.page.invoke(QLAB_IPC.getSnapshot.name)).rejects.toThrow("untrusted QLab sender");
  // Once the workspace is disposed, the page that was accepted before is refused like any other.
  await led.workspace.dispose();
  await expect(led.ask("getSnapshot")).rejects.toThrow("untrusted QLab sender");
});
