/*
 * Calls the controller bridge through a scripted channel that gives every request the same reply
 * and records what was sent. The tests cover both directions: arguments must become complete,
 * valid records before anything is sent, and replies and pushed snapshots must match their schemas
 * before the caller sees them.
 */
import { expect, test, vi } from "vitest";
import { scriptedPageChannel } from "../../tests/builders/page-channel";
import { controllerSnapshot, uuid } from "../../tests/builders/snapshots";
import type { ControllerBridge } from "../common/contract/controller-bridge";
import { DODAZEZEV_IPC } from "../common/contract/requests/controller-requests";
import { CONTROLLER_SNAPSHOT_PUSH } from "../common/contract/requests/show-requests";
import { createControllerBridge } from "./create-controller-bridge";

const ipc = DODAZEZEV_IPC;
const candidateId = "0".repeat(64);
/**
 * The values that the bridge fills in when a caller passes only an output and a target.
 */
const previewDefaults = {
  contentLane: "projector",
  presentation: "cue",
  safeAreaGuideActive: false,
  presentOnOutput: false,
};

function openBridge(reply: unknown = { ok: true, code: "ok" }) {
  const { channel, sent, push } = scriptedPageChannel(() => reply);
  return { bridge: createControllerBridge(channel), sent, push };
}

type Call = (bridge: ControllerBridge) => Promise<unknown>;

// `name` is the key of the request, which can differ from the method called: `openCloudDeployment`
// and `openCloudDashboard` both go out as `openCloudWorkspace`.
test.each<{ name: keyof typeof ipc; call: Call; record?: object }>([
  { name: "signIn", call: (bridge) => bridge.signIn() },
  {
    name: "downloadCloudPackage",
    // The caller passes only the job id; `requireFullSync: false` has to be added on the way.
    call: (bridge) => bridge.downloadCloudPackage(uuid(1)),
    record: { jobId: uuid(1), requireFullSync: false },
  },
  {
    name: "activatePendingCloudPackage",
    call: (bridge) => bridge.activatePendingCloudPackage(uuid(1)),
    record: { jobId: uuid(1), requireFullSync: false },
  },
  {
    name: "installUpdate",
    call: (bridge) => bridge.installUpdate(candidateId),
    record: { candidateId, kind: "current" },
  },
  {
    name: "openCloudWorkspace",
    call: (bridge) => bridge.openCloudDeployment(uuid(1)),
    record: { projectId: uuid(1), destination: "deployment" },
  },
  {
    name: "openCloudWorkspace",
    call: (bridge) => bridge.openCloudDashboard(),
    record: { destination: "dashboard" },
  },
  {
    name: "rememberProjectionPreferences",
    call: (bridge) => bridge.rememberProjectionDisplay("screen-b", "2"),
    record: { type: "display", outputId: "screen-b", displayId: "2" },
  },
  {
    name: "rememberProjectionPreferences",
    call: (bridge) => bridge.rememberProjectionSettingsView({ mode: "unified", selectedOutputId: "main" }),
    record: { type: "settings_view", view: { mode: "unified", selectedOutputId: "main" } },
  },
])("$name sends its complete record", async ({ name, call, record }) => {
  const { bridge, sent } = openBridge();
  await expect(call(bridge)).resolves.toEqual({ ok: true, code: "ok" });
  // The strict comparison also fails for a key that is present but undefined, which `toEqual`
  // would let through.
  expect(sent).toStrictEqual([{ name: ipc[name].name, argument: record }]);
});

// Without a window the key must be missing altogether, not undefined. The first call also shows
// that the query is trimmed: "ghost " is sent as "ghost".
test("a search only contains a window if there is one", async () => {
  const { bridge, sent } = openBridge({ ok: true, results: [] });
  await bridge.searchCues("ghost ");
  await bridge.searchCues("", { offset: 0, limit: 100 });
  expect(sent.map(({ argument }) => argument)).toStrictEqual([
    { query: "ghost" },
    { query: "", window: { offset: 0, limit: 100 } },
  ]);
});

test("a preview only contains a language if there is one", async () => {
  const { bridge, sent } = openBridge({ ok: false, code: "not_ready" });
  await bridge.getProjectionSettingsPreview("main", "longest");
  // The arguments after the target are content lane, presentation, safe area guide, output
  // presentation and language. Here only the lane, the guide and the language differ from the
  // defaults.
  await bridge.getProjectionSettingsPreview("main", 3, "mobile", "cue", true, false, "fr");
  expect(sent.map(({ argument }) => argument)).toStrictEqual([
    { outputId: "main", target: "longest", ...previewDefaults },
    {
      ...previewDefaults,
      outputId: "main",
      target: 3,
      contentLane: "mobile",
      safeAreaGuideActive: true,
      language: "fr",
    },
  ]);
});

// The casts get wrong arguments past the type checker, so that the checks at run time are what
// rejects them. Cases without a message accept any error whose text isn't empty.
test.each<{ name: string; call: Call; message?: string | RegExp }>([
  { name: "an unknown action", call: (bridge) => bridge.applyOperatorAction({ type: "fly" } as never) },
  { name: "an update without a kind", call: (bridge) => bridge.downloadUpdate(undefined as never) },
  {
    name: "the dashboard of a single job",
    // A dashboard request carries no job id, as `openCloudDashboard` shows, so this combination is
    // refused.
    call: (bridge) => bridge.openCloudWorkspace(uuid(1), "dashboard" as never),
  },
  {
    name: "a search within a section of the timeline",
    call: (bridge) => bridge.searchCues("ghost", { offset: 0, limit: 100 }),
    message: "Only timeline reads accept a window.",
  },
  { name: "an invalid plan id", call: (bridge) => bridge.qlab.execute(undefined as never) },
])("$name rejects, and nothing is sent", async ({ call, message = /./ }) => {
  const { bridge, sent } = openBridge();
  // The scripted reply is a success, so a rejection can only come from the checks made before
  // sending. They must reject the promise rather than throw from the call itself.
  await expect(call(bridge)).rejects.toThrow(message);
  expect(sent).toEqual([]);
});

// Here the request is sent and the reply fails: `ok: true` contradicts the code "not_ready", so
// the caller gets an error instead of a misleading success.
test("an inconsistent reply rejects", async () => {
  const { bridge } = openBridge({ ok: true, code: "not_ready" });
  await expect(bridge.retryLocalCache()).rejects.toThrow("Action success must match its result code.");
});

test("an invalid snapshot is ignored and the next one is used", () => {
  const { bridge, push } = openBridge();
  const listener = vi.fn();
  const end = bridge.onSnapshot(listener);
  const snapshot = controllerSnapshot();
  // Of the three pushes, the first lacks its phase and the third comes after the subscription
  // ended, so the listener is called once, with the second.
  push(CONTROLLER_SNAPSHOT_PUSH.name, { ...snapshot, phase: undefined });
  push(CONTROLLER_SNAPSHOT_PUSH.name, snapshot);
  end();
  push(CONTROLLER_SNAPSHOT_PUSH.name, snapshot);
  expect(listener.mock.calls).toEqual([[snapshot]]);
});
