/*
 * Runs sessions against real bridges on the local computer, with only the show faked. A session
 * reads the show from `context` and hands each step to `move`, and the tests replace both
 * variables while it runs. `go` takes the whole path of a GO: it renders the message, fires the
 * script that would stand in QLab, and waits until the session reports a stage. The results are
 * then read from `stages`, `dispatched` and the snapshot. The input has to be connected and armed
 * before a GO can reach `dispatched`.
 */
import { readdirSync, readFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import path from "node:path";
import { renderQlabDozLocalBridgeMessage } from "@lanternquill/runtime-client/qlab/bridge-event";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { fireBridgeScript } from "../../../../tests/builders/fire-bridge-script";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import { bridgeScriptSource } from "./bridge-script";
import { mapKey, type QlabInputContext } from "./input-context";
import { type QlabCueDispatch, QlabInputSession, type QlabInputStage } from "./input-session";
import { qlabBridgeLaunchTokenFilePath } from "./launch-token-file";
import { type OwnedQlabBridge, startEphemeralQlabLocalBridge } from "./owned-bridge";
import { ownerReceiptPath } from "./owner-receipt";

/**
 * A show that passes every check. Both checksums need 64 hex digits, or the show has no identity
 * and `connect` refuses it. Without a V2 key, the identity uses the key of the control map.
 */
const show: QlabInputContext = {
  packageReady: true,
  cueSources: [0, 1, 2].map((index) => ({ targetIndex: index, lineId: `line-${index}` })),
  showId: "hamlet",
  jobId: "tonight",
  sourceRevisionId: "a".repeat(64),
  sourcePayloadChecksum: "b".repeat(64),
  sourceIdentityKeyV2: null,
  revisionLabel: null,
  qlabEnabled: true,
  confirmedCueSet: true,
  showLive: true,
  blackout: false,
  dozAdmission: "admitted",
};

let tokenDir: string;
let context: QlabInputContext;
let dispatched: QlabCueDispatch[];
let stages: QlabInputStage[];
/** The live show's answer to a step. */
let move: () => Promise<boolean>;
let session: QlabInputSession;
/**
 * Includes the sessions that a test makes itself, so that their connections are closed too.
 */
const sessions: QlabInputSession[] = [];

beforeEach(() => {
  tokenDir = temporaryFolder();
  context = show;
  dispatched = [];
  stages = [];
  move = async () => true;
  session = newSession();
});
afterEach(async () => {
  // `splice(0)` also empties the list, so the next test doesn't dispose of these sessions again.
  for (const each of sessions.splice(0)) await each.dispose();
});

/**
 * Port 0 lets the system choose a free port. A test passes a number when the port must already be
 * in use.
 */
function newSession(port = 0): QlabInputSession {
  const made = new QlabInputSession({
    getContext: () => context,
    dispatchCue: (dispatch) => {
      dispatched.push(dispatch);
      return move();
    },
    onChanged: () => undefined,
    onDiagnostic: (stage) => stages.push(stage),
    tokenDir: () => tokenDir,
    port,
  });
  sessions.push(made);
  return made;
}

/**
 * Arms without a test GO, because `armFollowing` itself marks the current show as tested.
 */
async function following(): Promise<void> {
  expect(await session.connect()).toEqual({ ok: true });
  expect(session.armFollowing()).toEqual({ ok: true });
}

/** Runs the Script cue of a caption, as it was written for the state of the show in `source`. */
async function go(lineIndex: number, event: object = {}, source = show): Promise<void> {
  const message = renderQlabDozLocalBridgeMessage({
    ...source,
    sourceIdentityKey: mapKey(source),
    targetIndex: lineIndex,
    lineId: `line-${lineIndex}`,
    stableCueKey: `line:line-${lineIndex}`,
    ...event,
  });
  // The session asked for port 0, so the real port is known only from the receipt. It is read for
  // each GO because a new connection may have another port.
  const receipt = ownerReceiptPath(qlabBridgeLaunchTokenFilePath({ tokenDir }));
  const { port } = JSON.parse(readFileSync(receipt, "utf8"));
  // Counted before the script runs, since the GO may arrive before the script has ended. One new
  // stage is enough to wait for: the session goes on from "received" to a refusal or to
  // "dispatching" without a pause.
  const before = stages.length;
  await fireBridgeScript(bridgeScriptSource(message), { temporaryFolder: `${tokenDir}/`, port });
  await expect.poll(() => stages.length).toBeGreaterThan(before);
}

const lastInput = () => session.snapshot().lastInput;

test("GOs move nothing until a test GO has arrived", async () => {
  expect(session.arm()).toEqual({ ok: false, code: "receiver_unavailable" });
  expect(await session.connect()).toEqual({ ok: true });
  expect(session.snapshot()).toMatchObject({ receiver: "connected", receiverOwner: "dodazezev" });
  expect(session.arm()).toEqual({ ok: false, code: "test_required" });
  // A GO that is neither tested nor armed is only reported as a stage. It doesn't replace the last
  // input.
  await go(1);
  expect({ stages, lastInput: lastInput() }).toEqual({ stages: ["received", "unarmed"], lastInput: null });

  expect(session.testInput()).toEqual({ ok: true });
  await go(1, { cueNumber: "12" });
  expect(lastInput()).toMatchObject({ label: "Cue 12", result: "tested", targetIndex: 1 });
  expect(session.arm()).toEqual({ ok: true });
  expect(dispatched).toEqual([]);

  await go(2);
  expect(dispatched).toMatchObject([{ targetIndex: 2, lineId: "line-2", jobId: "tonight" }]);
  expect(lastInput()).toMatchObject({ label: "Cue 3", result: "applied", reason: null });
});

test("a test without a GO times out and has to be repeated", async () => {
  await session.connect();
  // Faked only after connecting, which needs real time, and only for the timer of the test.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  session.testInput();
  vi.advanceTimersByTime(15_000);
  vi.useRealTimers();
  expect(session.snapshot()).toMatchObject({ testing: false, code: "test_required" });
});

// The first three changes alter the show's identity, which is compared before anything else. That
// is why a show without cues gives "source_changed" here and not "not_ready".
test.each<{ change: Partial<QlabInputContext>; code: string }>([
  { change: { cueSources: [] }, code: "source_changed" },
  { change: { packageReady: false }, code: "source_changed" },
  { change: { sourceRevisionId: "c".repeat(64) }, code: "source_changed" },
  { change: { qlabEnabled: false }, code: "qlab_disabled" },
  { change: { confirmedCueSet: false }, code: "cue_set_unconfirmed" },
  { change: { dozAdmission: "locked" }, code: "doz_not_admitted" },
  { change: { showLive: false }, code: "show_not_live" },
  { change: { blackout: true }, code: "blackout_active" },
])("$change ends the control by QLab: $code", async ({ change, code }) => {
  await following();
  context = { ...show, ...change };
  expect(session.canFollow()).toEqual({ ok: false, code });
  await go(1);
  // Polled because a changed source closes the connection, which takes a moment. The other changes
  // only disarm.
  await expect.poll(() => session.snapshot()).toMatchObject({ armed: false, code });
  expect(dispatched).toEqual([]);
  context = show;
  // `reconcile` never arms, so the input stays off even when the show is as before.
  await session.reconcile();
  expect(session.armed).toBe(false);
});

// The Script cue in QLab was written for the first revision of the show.
test.each([
  { name: "from an earlier revision finds its caption", go: () => go(2, {}, show), moved: [1] },
  {
    name: "of a caption that was cut is refused",
    // Index 0 now belongs to `line-1`. Going by the index alone would show the wrong caption.
    go: () => go(0, {}, show),
    reason: "stable_cue_missing",
  },
])("a GO $name", async ({ go: fire, moved = [], reason = null }) => {
  // The first caption was cut since then.
  context = {
    ...show,
    sourceRevisionId: "d".repeat(64),
    cueSources: [1, 2].map((line) => ({ targetIndex: line - 1, lineId: `line-${line}` })),
  };
  // Connects after the cut, so the session knows only the new revision. `line-2` has moved from
  // index 2 to 1, and the GO must follow the line.
  await following();
  await fire();
  expect(dispatched.map(({ targetIndex }) => targetIndex)).toEqual(moved);
  expect(lastInput()).toMatchObject({ reason });
});

test("the same GO twice moves once, and one during a step is dropped", async () => {
  await following();
  await go(1, { eventId: "go-1" });
  await go(1, { eventId: "go-1" });
  expect(stages.at(-1)).toBe("duplicate");
  let finish: (isApplied: boolean) => void = () => undefined;
  move = () =>
    new Promise((resolve) => {
      finish = resolve;
    });
  // Returns while the step is still open, since "dispatching" has been reported by then.
  await go(2);
  await go(0);
  expect(lastInput()).toMatchObject({ targetIndex: 0, reason: "pending_action_dropped" });
  finish(false);
  await expect.poll(lastInput).toMatchObject({ targetIndex: 2, reason: "dispatch_rejected" });
  expect(dispatched).toHaveLength(2);
  // A step that the show rejects doesn't disarm the input.
  expect(session.armed).toBe(true);
});

test("a step that outlives its connection does not affect the next one", async () => {
  await following();
  const finish: ((isApplied: boolean) => void)[] = [];
  move = () => new Promise((resolve) => finish.push(resolve));
  await go(1);
  const [old] = dispatched;
  expect(old && session.isCurrentDispatch(old)).toBe(true);
  await session.disconnect();
  expect(old && session.isCurrentDispatch(old)).toBe(false);

  await following();
  // The input is armed for the same show again, so only the generation tells the steps apart: 1
  // for the old one, 2 now.
  expect(old && session.isCurrentDispatch(old)).toBe(false);
  await go(2);
  // Ends the old step after the new one has begun. Its late success counts as rejected and disarms
  // the input.
  finish[0]?.(true);
  await expect.poll(lastInput).toMatchObject({ targetIndex: 1, reason: "source_changed" });
  expect(session.snapshot()).toMatchObject({ armed: false, code: "control_disconnected" });
  // The newer step is still in progress.
  expect(session.testInput()).toEqual({ ok: false, code: "action_pending" });
  finish[1]?.(true);
});

test("the last of several connection attempts wins, and the others leave nothing open", async () => {
  const cancelled = { ok: false, code: "cancelled" };
  expect(await Promise.all([session.connect(), session.connect()])).toEqual([cancelled, { ok: true }]);
  expect(session.snapshot().receiver).toBe("connected");
  const connecting = session.connect();
  await session.disconnect();
  expect(await connecting).toEqual(cancelled);
  expect(session.snapshot()).toMatchObject({ receiver: "disconnected", code: null });
  // Stopping the session's own bridge removes its files from the folder.
  expect(readdirSync(tokenDir)).toEqual([]);
});

test("another show ends the connection with its bridge", async () => {
  await following();
  context = { ...show, showId: "macbeth" };
  await session.reconcile();
  expect(session.snapshot()).toMatchObject({
    receiver: "disconnected",
    armed: false,
    code: "source_changed",
  });
  expect(readdirSync(tokenDir)).toEqual([]);
});

test("uses the bridge of another process as its only subscriber, as long as that runs", async () => {
  const other: OwnedQlabBridge = await startEphemeralQlabLocalBridge({ tokenDir, port: 0, logger: {} });
  session = newSession(other.address.port);
  await following();
  expect(session.snapshot()).toMatchObject({ receiverOwner: "borrowed" });
  const second = newSession(other.address.port);
  expect(await second.connect()).toEqual({ ok: false, code: "receiver_busy" });

  await other.stop();
  await expect.poll(() => session.snapshot()).toMatchObject({ receiver: "unavailable", armed: false });
  // The port is free again, so the session now starts a bridge of its own there.
  expect(await session.connect()).toEqual({ ok: true });
  expect(session.snapshot()).toMatchObject({ receiverOwner: "dodazezev" });
});

test("reports another service on the port, and a missing folder", async () => {
  const stranger = createServer((_, response) => response.end('{"ok":true}')).listen(0, "127.0.0.1");
  await expect.poll(() => stranger.listening).toBe(true);
  session = newSession((stranger.address() as AddressInfo).port);
  expect(await session.connect()).toEqual({ ok: false, code: "receiver_unsupported" });
  // Frees the port, so that the next refusal is due to the folder. With the stranger still
  // answering, it would be "receiver_unsupported" again.
  stranger.close();

  const folder = tokenDir;
  tokenDir = path.join(folder, "missing");
  expect(await session.connect()).toEqual({ ok: false, code: "receiver_unavailable" });
  expect(session.snapshot()).toMatchObject({ receiver: "unavailable" });
  tokenDir = folder;
});
