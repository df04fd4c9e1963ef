import { readdirSync, rmSync } from "node:fs";
import path from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { openShow } from "../../../../tests/builders/running-show";
import { ShowLedByQlab, shownInQlab } from "../../../../tests/builders/show-led-by-qlab";
import { dispatchOperatorAction } from "../../show/actions/dispatcher";
import { startEphemeralQlabLocalBridge } from "../go-input/owned-bridge";

let led: ShowLedByQlab;

beforeEach(() => {
  // Leaves the other timers real, because the bridge needs them.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  led = new ShowLedByQlab();
});
afterEach(async () => {
  // Ended while the fake timers are still installed, so that timers created during the test are
  // cleared by the same clock.
  await led.end();
  vi.useRealTimers();
});

/**
 * Fails the test at once when the show refuses the action, so that a later timeout isn't mistaken
 * for a fault in following.
 */
async function act(action: object): Promise<void> {
  expect(await dispatchOperatorAction(led.running.show, action)).toMatchObject({ ok: true });
}

/**
 * The projection window and its recorded fit come first, and `act` then demands that going live is
 * accepted.
 */
async function goLive(): Promise<void> {
  led.running.windows.openNamedProjection("main", "2");
  led.running.show.readinessTracker.recordViewportFit("main", "fit");
  await act({ type: "go_live" });
}

const followed = () => expect.poll(() => led.workspace.input.armed).toBe(true);
const shown = (cue: number) => expect.poll(() => led.shownCue).toBe(cue);
/** Waits in real time for work that needs no timer. */
const settle = () => wait(20);

test("a live show follows QLab by itself, and its captions move with the GO", async () => {
  await goLive();
  await followed();
  await led.go(3);
  await shown(3);
  const { page } = led.running.shell.windows.last;
  expect(page.pushes.at(-1)?.payload).toMatchObject({ model: { mode: "cue", debug: { cueIndex: 3 } } });
});

test("the first GO after black moves the caption again, without the cloud", async () => {
  await goLive();
  await followed();
  await act({ type: "blackout" });
  expect(led.workspace.input.armed).toBe(false);
  // Sent during the blackout, so it must have no effect. The 10 s that follow make a scheduled
  // attempt due, and the input must stay unarmed after it too.
  await led.go(3);
  vi.advanceTimersByTime(10_000);
  await settle();
  expect(led.workspace.input.armed).toBe(false);
  expect(led.shownCue).not.toBe(3);

  // The clock isn't advanced from here on. The end of the blackout alone has to bring QLab back,
  // and only the new GO counts.
  await act({ type: "reactivate" });
  await followed();
  await led.go(4);
  await shown(4);
});

test.each([0, 500])("the GO right after a black of %i ms counts", async (blackMs) => {
  await goLive();
  await followed();
  await act({ type: "toggle_blackout" });
  // With 0 ms both toggles follow each other without a pause, so an attempt may still be running.
  // With 500 ms it can finish first, and the 10 s retry is still far from due.
  if (blackMs > 0) await settle();
  vi.advanceTimersByTime(blackMs);
  await act({ type: "toggle_blackout" });
  // Before the next scheduled attempt.
  await expect.poll(() => led.workspace.input.armed, { timeout: 5000 }).toBe(true);
  await led.go(4);
  await shown(4);
});

test("the GO right after a refused command of the operator counts", async () => {
  await goLive();
  await followed();
  // Makes the next command fail. The refusal must not leave the operator with a QLab that has
  // stopped leading.
  led.running.control.status = "offline";
  const { show } = led.running;
  expect(await dispatchOperatorAction(show, { type: "start_intermission" })).toMatchObject({ ok: false });
  // Before the next scheduled attempt.
  await expect.poll(() => led.workspace.input.armed, { timeout: 5000 }).toBe(true);
  await led.go(4);
  await shown(4);
});

test("QLab leads while the script is being corrected, and again as soon as the show is ready", async () => {
  await goLive();
  await followed();
  const { show } = led.running;
  // Stands for a correction in progress. The show stays ready for GOs, so caption 4 must appear
  // without following anew.
  show.packageActivationRunning = true;
  led.workspace.reconcile();
  await led.go(4);
  await shown(4);

  const { activePackage } = show;
  // Now the show itself isn't ready, which must disconnect the receiver. Putting the same package
  // back below is the change that starts the next attempt.
  show.activePackage = activePackage && { ...activePackage, cacheReady: false };
  led.workspace.reconcile();
  await expect.poll(() => led.workspace.input.snapshot().receiver).toBe("disconnected");
  await settle();
  show.activePackage = activePackage;
  led.workspace.reconcile();
  // Before the next scheduled attempt.
  await expect.poll(() => led.workspace.input.armed, { timeout: 5000 }).toBe(true);
});

test("the console learns when work in QLab begins and ends, because Go Live has to wait for it", async () => {
  const { workspace, running } = led;
  const broadcast = vi.spyOn(running.windows, "broadcastControllerSnapshot");
  const seen: boolean[] = [];
  // Records whether work is in progress at the moment of each broadcast. Exactly two are expected,
  // busy and then free.
  broadcast.mockImplementation(() => void seen.push(workspace.isAuthoringBusy()));
  await workspace.exclusive(async () => workspace.emit());
  expect(seen).toEqual([true, false]);
});

test("every GO counts, even if QLab is still being asked for its Stages when the show goes live", async () => {
  let endFirstRead: () => void = () => undefined;
  // Holds the first read open until the test ends it, so the show goes live in the middle of the
  // request for Stages.
  led.authoring.onWork = () =>
    new Promise((resolve) => {
      endFirstRead = resolve;
    });
  const stages = led.ask("listStages", "workspace-1");
  led.authoring.onWork = async () => undefined;
  await goLive();
  await followed();
  // Any later work in QLab would now hang forever. The GO below counts only if the request stops
  // after its first read, which it does by checking again whether it may begin.
  led.authoring.onWork = () => new Promise(() => undefined);
  endFirstRead();
  await settle();
  await led.go(3);
  await shown(3);
  expect(await stages).toEqual({ status: "unavailable" });
});

test("follows again after another process's bridge has ended", async () => {
  const { tokenDir } = led;
  // Port 0 lets the system choose a free port. The new show gets that port and the same token
  // directory, so it borrows this bridge instead of starting its own.
  const other = await startEphemeralQlabLocalBridge({ tokenDir, port: 0, logger: {} });
  led = new ShowLedByQlab({ port: other.address.port, tokenDir });
  await goLive();
  await followed();
  expect(led.workspace.input.snapshot().receiverOwner).toBe("borrowed");
  await other.stop();
  await expect.poll(() => led.workspace.input.snapshot().receiver).toBe("unavailable");
  // Losing the receiver is followed by a wait that changes of the show don't shorten, so the clock
  // has to reach the retry.
  vi.advanceTimersByTime(10_000);
  await followed();
  await led.go(4);
  await shown(4);
});

test("follows the GO right after the console's page has crashed", async () => {
  await led.ask("getSnapshot");
  await goLive();
  await followed();
  led.running.shell.windows.opened[0]?.page.die();
  // Checked without polling: the crash must not disarm the input even for a moment.
  expect(led.workspace.input.armed).toBe(true);
  await led.go(3);
  await shown(3);
});

test("a GO counts after the system has deleted the files of the bridge between two performances", async () => {
  await goLive();
  await followed();
  await act({ type: "end_show" });
  // The directory itself stays. The second Go Live has to write both files again before the input
  // can be armed.
  for (const file of readdirSync(led.tokenDir)) rmSync(path.join(led.tokenDir, file));
  await goLive();
  await expect.poll(() => readdirSync(led.tokenDir)).toHaveLength(2);
  await followed();
  await led.go(4);
  await shown(4);
});

test("follows the show's own workspace when it is opened after Go Live", async () => {
  // The value tells whether the workspace contains the captions of the show. This one can be read
  // but doesn't have them, so QLab can't lead yet.
  led.authoring.workspaces = { "pre-show music": false };
  await goLive();
  await expect.poll(() => led.authoring.scans).toBe(1);
  led.authoring.workspaces = { "pre-show music": false, hamlet: true };
  // The first attempt may still be running, so the next one isn't scheduled yet.
  const isFollowedLater = () => {
    vi.advanceTimersByTime(1000);
    return led.workspace.input.armed;
  };
  await expect.poll(isFollowedLater).toBe(true);
  // The workspace with the music was read only once.
  expect(led.authoring.scans).toBe(2);
});

test("a workspace that cannot be read is retried at growing intervals", async () => {
  led.authoring.onWork = async () => {
    throw new Error("QLab is busy.");
  };
  await goLive();
  await expect.poll(() => led.authoring.scans).toBe(1);
  vi.advanceTimersByTime(10_000);
  await expect.poll(() => led.authoring.scans).toBe(2);
  await settle();
  // The number of timers at rest. When it is reached again after a step, the attempt of that step
  // is over and the next one is scheduled.
  const timers = vi.getTimerCount();
  for (let tens = 0; tens < 30; tens += 1) {
    vi.advanceTimersByTime(10_000);
    await expect.poll(() => vi.getTimerCount()).toBe(timers);
  }
  // Attempts after 10, 20, 40, 80 and 160 s, instead of 30 attempts.
  expect(led.authoring.scans).toBeGreaterThan(3);
  // With the 10 s before the loop, 310 s pass in all. Attempts fall due after about 10, 30, 70,
  // 150 and 310 s, which makes six with the first one, and the bounds leave some room on both
  // sides.
  expect(led.authoring.scans).toBeLessThan(8);
  led.authoring.onWork = async () => undefined;
  // The operator's request ends the long pause, so QLab leads again without the clock being
  // advanced.
  expect(await led.ask("input", "follow")).toEqual({ ok: true });
  await followed();
});

test("the operator takes over until he lets QLab follow again", async () => {
  await goLive();
  await followed();
  expect(await led.ask("input", "manual")).toEqual({ ok: true });
  // Six retry periods pass, and none of them may take the show back from the operator.
  vi.advanceTimersByTime(60_000);
  await settle();
  await led.go(3);
  expect(led.told?.input).toMatchObject({ armed: false, follow: false, code: "manual_takeover" });
  await act({ type: "next" });
  expect(await led.ask("input", "follow")).toEqual({ ok: true });
  await followed();
});

test("the cloud's permission survives a lost connection, but not a refusal", async () => {
  const { control } = led.running;
  await goLive();
  await followed();
  // An unknown answer keeps the last known permission, so the input stays armed. Only the refusal
  // below disarms it.
  control.qlabPermission = () => "unknown";
  led.workspace.reconcile();
  await settle();
  expect(led.workspace.snapshot()).toMatchObject({ qlabEnabledKnown: false, qlabConfigured: true });
  expect(led.workspace.input.armed).toBe(true);
  control.qlabPermission = () => "refused";
  led.workspace.reconcile();
  await settle();
  expect(led.workspace.snapshot()).toMatchObject({ qlabEnabledKnown: true, qlabConfigured: false });
  expect(led.workspace.input.snapshot()).toMatchObject({ armed: false, code: "qlab_disabled" });
});

test("another show starts from the beginning", async () => {
  await goLive();
  await followed();
  await act({ type: "end_show" });
  led.workspace.invalidate("source_changed");
  openShow(led.running.show, shownInQlab("6f0c2a44-8a0b-4c39-9d6a-2b9c3a7f1e11"));
  // The same workspace as before, now without the captions of the new show. The second scan proves
  // that it is read again, since workspaces already read are remembered per show.
  led.authoring.workspaces = { "workspace-1": false };
  await goLive();
  await expect.poll(() => led.authoring.scans).toBe(2);
  await settle();
  expect(led.workspace.snapshot()).toMatchObject({ confirmedCueSet: false, input: { armed: false } });
});
