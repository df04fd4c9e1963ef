/*
 * Tests how shows are opened from the cache: after a restart, in place of another show, and while
 * the computer's date is wrong. A `TheatreComputer` keeps its data in one folder, so a second
 * `start` in a test is a restart that finds what the first run has saved. The tests about dates
 * fake only `Date` and let `reopenWhenClockIsSet` run until it has noticed the corrected date.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { QlabDouble, replaceParts } from "../../../../tests/builders/running-show";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import { PASSWORD, TheatreComputer } from "../../../../tests/builders/theatre-computer";
import { currentSnapshot } from "../controller-snapshot";
import { idleServices } from "../services/show-services";
import type { ShowState } from "../show-state";
import { restoreCachedPackage } from "./cached-show";
import { reopenWhenClockIsSet } from "./wrong-date";

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

let folder: string;
let computer: TheatreComputer;

beforeEach(() => {
  folder = temporaryFolder();
  computer = new TheatreComputer(folder);
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(() => void vi.restoreAllMocks());

/** Starts a program whose cache contains Hamlet and Macbeth. Macbeth is open. */
async function startWithTwoShows() {
  const run = await computer.start();
  const hamlet = await run.download(computer.station.publish("hamlet"));
  const macbeth = await run.download(computer.station.publish("macbeth"));
  run.synced.activatePackage(macbeth);
  return { ...run, hamletId: hamlet.verified.manifest.packageId, macbeth };
}

test("after a crash during a show, the program continues at the same cue, black and without the password", async () => {
  const killed = await computer.start();
  killed.synced.activatePackage(await killed.download(computer.station.publish("hamlet", { cueCount: 100 })));
  await killed.access.unlock(PASSWORD);
  expect(await killed.act({ type: "go_live", audience: "local" })).toMatchObject({ ok: true });
  for (let step = 0; step < 30; step += 1) await killed.act({ type: "next" });
  // Waits until the state is written. The run isn't closed after this, so the next start finds
  // only what was saved while the show was running.
  await killed.show.recoveryWriter.flush();
  const { localProjectionIndex } = killed.show.projectionState;

  const { show, access, act, store } = await computer.start();
  expect(show.projectionState).toMatchObject({ localProjectionIndex, blackoutActive: true, showLive: false });
  expect(access.snapshot()).toBe("offline_resume");
  // Going live ends the black but keeps the cue, so the audience sees the show go on where it
  // stopped.
  expect(await act({ type: "go_live", audience: "local" })).toMatchObject({ ok: true });
  expect(show.projectionState).toMatchObject({ localProjectionIndex, blackoutActive: false });

  const events = (await store.loadActive())?.metadata.offlineLedgerEvents ?? [];
  const steps = events.filter(({ commandType }) => commandType === "move_to_sequence");
  // Each of the 30 steps was recorded, because no phones were connected. Counting the ids and the
  // events separately shows that the restart has neither lost a step nor stored one twice.
  expect(new Set(steps.map(({ id }) => id)).size).toBe(30);
  expect(steps).toHaveLength(30);
  expect(steps.at(-1)?.sequence).toBe(localProjectionIndex);
});

test("a show's options are restored after a restart", async () => {
  const { act, windows, show } = await startWithTwoShows();
  await act({ type: "set_low_glare_mode", active: false });
  await act({ type: "set_skip_stage_directions", active: false });
  await windows.rememberDisplay("screen-b", "3");
  const { operatorOptions, outputs } = currentSnapshot(show).projection;
  // Makes sure that the actions took effect. Otherwise the comparison after the restart would also
  // pass if nothing had been changed or saved.
  expect(operatorOptions).toMatchObject({ lowGlareMode: false, skipStageDirections: false });

  const { show: restartedShow } = await computer.start();
  await restartedShow.preferences.flushWindowPreferences();
  const restarted = currentSnapshot(restartedShow).projection;
  expect(restarted.operatorOptions).toEqual(operatorOptions);
  // Checked on its own, because the two lists of outputs would also be equal if neither contained
  // the display.
  expect(restarted.outputs.map(({ expectedDisplayId }) => expectedDisplayId)).toContain("3");
  expect(restarted.outputs).toEqual(outputs);
});

test("a restart opens the show that was opened last from the cache", async () => {
  const { show, hamletId } = await startWithTwoShows();
  expect(await restoreCachedPackage(show, { packageId: hamletId })).toEqual({ ok: true, code: "ok" });
  expect(show.activePackage?.verified.manifest.packageId).toBe(hamletId);
  const restarted = await computer.start();
  // Macbeth was activated first, but opening Hamlet by its id has made Hamlet the show that the
  // cache opens at the next start.
  expect(restarted.show.activePackage?.verified.manifest.packageId).toBe(hamletId);
  // Unlike in the test of the crash, nobody has entered the password in the earlier run, so the
  // restarted program doesn't allow local use.
  expect(restarted.access.allowsLocal()).toBe(false);
});

test.each([
  { name: "at once", hasOtherBetween: false },
  { name: "after another one", hasOtherBetween: true },
])(
  "a show that is opened again $name keeps a look that was edited just before",
  async ({ hasOtherBetween }) => {
    const { show, macbeth, hamletId } = await startWithTwoShows();
    const { projectionSettings } = show;
    const settings = projectionSettings.resolve("main");
    if (!settings) throw new Error("The show has no main output.");
    // The test doesn't wait for this edit to be saved. `openNamedPackage` has to flush the
    // automatic save before it loads the saved settings; otherwise the earlier font size would
    // come back.
    projectionSettings.update("main", { ...settings, preset: { ...settings.preset, fontSizePx: 77 } });
    if (hasOtherBetween) await restoreCachedPackage(show, { packageId: hamletId });
    await restoreCachedPackage(show, { packageId: macbeth.verified.manifest.packageId });
    expect(projectionSettings.resolve("main")?.preset.fontSizePx).toBe(77);
  },
);

/**
 * The result for each error that these tests cause while a show is being opened, whether the
 * activation is refused or the open show's state can't be saved.
 */
const NOT_OPENED = {
  ok: false,
  code: "local_storage_failed",
  diagnosticCode: "DODAZEZEV_CACHE_RESTORE_UNAVAILABLE",
};

test.each([
  {
    name: "cues are being sent to QLab",
    change: {
      services: { ...idleServices, qlabWorkspace: Object.assign(new QlabDouble(), { isBusy: true }) },
    },
  },
  { name: "the program begins to quit", change: { quitDraining: true } },
])("another show isn't opened, here or in the cache, if meanwhile $name", async ({ change }) => {
  const { show, store, hamletId, macbeth } = await startWithTwoShows();
  // Not awaited yet. The first check of the locks has already passed when the call returns, so the
  // change below comes in between. Only the second check, just before the cache switches to the
  // new show, can notice it.
  const opened = restoreCachedPackage(show, { packageId: hamletId });
  replaceParts(show, change);
  expect(await opened).toEqual(NOT_OPENED);
  expect(show).toMatchObject({ cacheRestoreStatus: "unavailable", packageActivationRunning: false });
  expect(show.activePackage).toBe(macbeth);
  // The cache must still name Macbeth as the open show. Otherwise the next start would open the
  // show that was refused here.
  expect((await store.loadActive())?.verified.manifest).toEqual(macbeth.verified.manifest);
});

test("another show isn't opened if the current cue can't be saved", async () => {
  const { show, hamletId, macbeth } = await startWithTwoShows();
  replaceParts(show, {
    recoveryWriter: { enqueue: () => undefined, reset: () => undefined, flush: async () => false },
  });
  // `flushRecoveryState` throws when the writer reports `false`. That happens before the cache is
  // asked for the other show, so Macbeth stays open.
  expect(await restoreCachedPackage(show, { packageId: hamletId })).toEqual(NOT_OPENED);
  expect(show.activePackage).toBe(macbeth);
});

test("opening a show that isn't in the cache changes nothing", async () => {
  const { show, macbeth } = await startWithTwoShows();
  const packageId = "00000000-0000-4000-8000-000000000000";
  // An unknown id is no error: the importer finds nothing, the result is "not_ready", and the
  // restore status returns to "idle" instead of "unavailable".
  expect(await restoreCachedPackage(show, { packageId })).toEqual({ ok: false, code: "not_ready" });
  expect(show).toMatchObject({ activePackage: macbeth, cacheRestoreStatus: "idle" });
});

/** Runs the watch until it has noticed the given date. */
async function setDate(
  show: ShowState,
  date: number,
  askServiceTime: () => Promise<boolean> | null = async () => true,
): Promise<void> {
  let checks = 0;
  await reopenWhenClockIsSet(show, {
    askServiceTime,
    // Replaces the real waiting, so the watch runs through at once. Waits of a minute or more
    // aren't counted. The third shorter one changes the date, after the watch has seen the old
    // one, and the fourth lets the program begin to quit, which ends the watch.
    wait: async (ms) => {
      if (ms >= MINUTE_MS) return;
      checks += 1;
      if (checks === 3) vi.setSystemTime(date);
      if (checks === 4) replaceParts(show, { quitDraining: true });
    },
  });
}

test.each([
  { name: "an hour back", errorMs: -HOUR_MS, status: "wrong_date" },
  { name: "before the show was created", errorMs: -400 * DAY_MS, status: "wrong_date" },
  { name: "a year ahead", errorMs: 400 * DAY_MS, status: "expired" },
])(
  "a show that is refused because the clock is $name opens once it is set right",
  async ({ errorMs, status }) => {
    // With a show created a day ago, a clock that is an hour back is still 23 hours after the
    // creation. Only the case of 400 days back lies before it, so the two cases differ.
    const createdAt = Date.now() - DAY_MS;
    const run = await computer.start();
    run.synced.activatePackage(await run.download(computer.station.publish("hamlet", { createdAt })));
    const rightNow = Date.now();
    // Fakes only the date. Timers stay real, so waiting in the program goes on as usual.
    vi.useFakeTimers({ toFake: ["Date"], now: rightNow + errorMs });
    onTestFinished(() => void vi.useRealTimers());

    const { show } = await computer.start();
    expect(show).toMatchObject({ activePackage: null, cacheRestoreStatus: status });
    await setDate(show, rightNow);
    // The empty object matches any open package, but not null.
    expect(show).toMatchObject({ activePackage: {}, cacheRestoreStatus: "idle" });
  },
);

test.each([
  { name: "once if it answers", ask: async () => true, times: 1 },
  { name: "again if the network has only set the clock so far", ask: () => null, times: 2 },
  { name: "again a minute after a failure", ask: async () => false, times: 2 },
])("after a change of the date, the service is asked for its time $name", async ({ ask, times }) => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const { show } = await computer.start();
  const askServiceTime = vi.fn(ask);
  // The date changes once in each case. An answer of `true` settles it, whereas `null` and `false`
  // lead to a second question before the watch ends.
  await setDate(show, Date.now() - HOUR_MS, askServiceTime);
  expect(askServiceTime).toHaveBeenCalledTimes(times);
});

test("on the right date, a show that seemed to have expired can be opened beside the one that is open", async () => {
  const first = await computer.start();
  await first.download(computer.station.publish("hamlet", { validDays: 30 }));
  await first.download(computer.station.publish("macbeth"));
  const rightNow = Date.now();
  // 60 days ahead is beyond Hamlet's 30 days but still within Macbeth's time, so only Hamlet is
  // listed as expired.
  vi.useFakeTimers({ toFake: ["Date"], now: rightNow + 60 * DAY_MS });
  onTestFinished(() => void vi.useRealTimers());

  const { show } = await computer.start();
  // A function, because reading the cache again replaces the list. A stored copy would still show
  // the old statuses.
  const statuses = () => show.cachedPackages.map(({ cacheStatus }) => cacheStatus);
  expect(statuses()).toEqual(["expired", "ready"]);
  await setDate(show, rightNow);
  expect(statuses()).toEqual(["ready", "ready"]);
});

test("a show that is opened and played while the clock is a day ahead still opens after a crash on the right date", async () => {
  const { show, access, act, synced, download } = await computer.start();
  const hamlet = await download(computer.station.publish("hamlet", { cueCount: 100 }));
  synced.activatePackage(await download(computer.station.publish("macbeth")));
  const rightNow = Date.now();
  // Hamlet was downloaded on the right date, but is opened, unlocked and played on the wrong one.
  // Whatever is saved from here on may carry a time that lies a day ahead.
  vi.useFakeTimers({ toFake: ["Date"], now: rightNow + DAY_MS });
  onTestFinished(() => void vi.useRealTimers());
  await restoreCachedPackage(show, { packageId: hamlet.verified.manifest.packageId });
  await access.unlock(PASSWORD);
  await act({ type: "go_live", audience: "local" });
  await act({ type: "next" });
  await show.recoveryWriter.flush();
  // Nobody sets a clock to the exact time.
  vi.setSystemTime(rightNow - 60_000);

  // The restart has to find the cue that was saved under the wrong date. The status "idle" shows
  // that the corrected clock wasn't taken for one that was set back.
  const { localProjectionIndex } = show.projectionState;
  expect((await computer.start()).show).toMatchObject({
    cacheRestoreStatus: "idle",
    projectionState: { localProjectionIndex },
  });
});
