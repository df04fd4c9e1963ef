import { syncBuiltinESMExports } from "node:module";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { DodazezevOperatorAction } from "../src/common/contract/operator-action";
import { diceOf } from "./builders/dice";
import { Evening } from "./builders/evening";
import { makeDiskInstant } from "./builders/instant-disk";
import { replaceClocks, until, VIRTUAL_TIME } from "./builders/virtual-time";

// Shows how the phones behave in a theatre. Each evening is random, and takes a moment: the clock jumps from one event to
// the next. A failed one prints what has happened, with the time.

type Event = (evening: Evening) => Promise<unknown>;

const act =
  (action: DodazezevOperatorAction): Event =>
  (evening) =>
    evening.act(action);

const step = act({ type: "next" });
const stepBack = act({ type: "previous" });

async function takeQuickSteps(evening: Evening): Promise<void> {
  for (let count = 0; count < 5; count += 1) {
    await step(evening);
    await evening.pause(50, 100, 200);
  }
}

async function startIntermission(evening: Evening): Promise<void> {
  evening.note("intermission");
  const { run, session, packages } = evening.station;
  // The phones refuse a computer with an older script until it has theirs.
  const isRefused = () =>
    session.snapshot().status !== "connected" ||
    packages.snapshot().contentUpdate?.reasonKey === "required_by_phones";
  let result = await until(run.act({ type: "start_intermission" }));
  while (!result.ok && isRefused()) {
    await evening.pause(1000);
    await evening.phonesConnected();
    result = await until(run.act({ type: "start_intermission" }));
  }
  expect(result, evening.story).toMatchObject({ ok: true });
}

/**
 * Authors correct lines now, and the operator applies a correction. Something else may happen before that is finished.
 */
async function haveIntermission(evening: Evening): Promise<void> {
  const { dice } = evening;
  if (dice([true, false])) evening.correct({ needsApproval: false });
  if (dice([true, false])) evening.correct({ needsApproval: true });
  await startIntermission(evening);
  await evening.pause(300, 15_000, 30_000);
  if (dice([true, false])) evening.breakDownload();
  evening.applyCorrection();
  await evening.pause(30, 100, 300, 1000, 30_000);
  if (dice([true, false, false])) evening.breakRegion();
  await evening.pause(0, 100, 1000);
  await dice([step, step, crash, switchComputer])(evening);
}

/** The operator ends the show by mistake, or it is played again. */
async function playAgain(evening: Evening): Promise<void> {
  evening.note("end and go live");
  void evening.station.run.act({ type: "end_show" });
  await evening.pause(0, 100, 1000, 5000, 60_000);
  await goLive(evening);
}

/** Like the console, waits a few seconds for phones that are being connected. */
async function goLive(evening: Evening): Promise<void> {
  evening.note("go live");
  const { act } = evening.station.run;
  let result = await until(act({ type: "go_live" }));
  for (let waits = 0; waits < 150 && result.diagnosticCode === "DODAZEZEV_GO_LIVE_CONNECTING"; waits += 1) {
    await evening.pause(100);
    result = await until(act({ type: "go_live" }));
  }
  if (result.diagnosticCode === "DODAZEZEV_GO_LIVE_PASSWORD" && evening.isPasswordNeeded) {
    await evening.unlock();
    result = await until(act({ type: "go_live" }));
  }
  expect(result, evening.story).toEqual({ ok: true, code: "ok" });
}

/** The operator goes live on this computer alone, and continues there. */
async function goLiveAlone(evening: Evening): Promise<void> {
  evening.note("go live alone");
  const { act } = evening.station.run;
  expect(await until(act({ type: "go_live", audience: "local" })), evening.story).toMatchObject({ ok: true });
  await evening.pause(0, 1000);
  await evening.dice([step, stepBack])(evening);
}

async function crash(evening: Evening): Promise<void> {
  await evening.crash();
  await evening.pause(1000, 10_000, 200_000);
  const isAlone = evening.dice([true, false]);
  if (isAlone) await goLiveAlone(evening);
  await evening.unlock();
  if (!isAlone) await goLive(evening);
}

/** The operator continues on the other computer, where the show may still be at an earlier cue. */
async function switchComputer(evening: Evening): Promise<void> {
  const { cue } = evening;
  evening.switchComputer();
  await evening.pause(3000, 20_000);
  const { show, access } = evening.station.run;
  if (!show.showLive && access.allowsLocal()) await goLiveAlone(evening);
  const { phones } = evening;
  const { index } = phones.state;
  await evening.unlock();
  if (show.showLive) {
    await evening.pause(0, 1000, 10_000);
    expect(phones.state.index, evening.story).toBeGreaterThanOrEqual(index);
  } else {
    await goLive(evening);
  }
  await evening.act({ type: "jump", sequence: cue });
}

/** One of these happens at a time. The frequent ones are listed more than once. */
const EVENTS: readonly Event[] = [
  step,
  step,
  step,
  step,
  step,
  step,
  takeQuickSteps,
  takeQuickSteps,
  stepBack,
  act({ type: "jump", sequence: 7 }),
  act({ type: "toggle_blackout" }),
  act({ type: "toggle_blackout" }),
  act({ type: "set_hide_character_names", active: true }),
  act({ type: "set_hide_character_names", active: false }),
  haveIntermission,
  haveIntermission,
  async (evening) => evening.correct({ needsApproval: false }),
  async (evening) => evening.correct({ needsApproval: true }),
  async (evening) => evening.breakRegion(),
  async (evening) => evening.mendRegions(),
  playAgain,
  crash,
  switchComputer,
];

/** For more evenings: `EVENINGS=400 npx vitest run evenings`. To play one again: `EVENING=17 npx vitest run evenings`. */
const { EVENING, EVENINGS = "30" } = process.env;
const seeds = EVENING ? [Number(EVENING)] : Array.from({ length: Number(EVENINGS) }, (_, index) => index + 1);

beforeEach(() => {
  vi.useFakeTimers(VIRTUAL_TIME);
  replaceClocks();
  makeDiskInstant();
  vi.spyOn(console, "warn").mockReturnValue();
  vi.spyOn(console, "info").mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  syncBuiltinESMExports();
});

test.each(seeds)("on evening %i, the phones end up at the line on the stage", async (seed) => {
  const evening = await Evening.begin(diceOf(seed));
  await evening.unlock();
  await goLive(evening);
  if (evening.dice([true, false])) await takeQuickSteps(evening);
  for (let count = 0; count < 15; count += 1) {
    await evening.dice(EVENTS)(evening);
    expect(evening.station.session.requiresUnlock(), evening.story).toBe(false);
    await evening.pause(0, 50, 200, 1000, 3000, 20_000);
  }
  // Later events could hide what goes wrong with a correction.
  await haveIntermission(evening);
  evening.mendRegions();
  await evening.pause(60_000);
  expect(evening.phones.state, evening.story).toMatchObject(evening.stage);

  // If it were approved now, it would also bring what an earlier approval has lost.
  if (evening.dice([true, false])) evening.withdrawCorrection();

  // Corrections reach the stage in an intermission.
  await startIntermission(evening);
  for (let count = 0; count < 3; count += 1) {
    evening.applyCorrection();
    await evening.pause(30_000);
  }
  await evening.act({ type: "reactivate" });
  await step(evening);
  await evening.pause(10_000);
  expect(evening.phoneText, evening.story).toContain(evening.station.textAt(evening.cue));
  expect(evening.stageScript, evening.story).toEqual(evening.phoneScript);
  expect(evening.station.corrections.snapshot(), evening.story).toMatchObject({
    applying: false,
    error: null,
  });
  await evening.end();
});

test("an intermission right after a step stays on the phones, also while they are being brought in step", async () => {
  // With the delays of this seed, one of the steps comes just before the phones are in step.
  const evening = await Evening.begin(diceOf(6));
  await evening.unlock();
  for (let waitMs = 0; waitMs < 1000; waitMs += 20) {
    await goLive(evening);
    await evening.pause(waitMs);
    await step(evening);
    await startIntermission(evening);
    await evening.pause(10_000);
    expect(evening.phones.state.intermissionUntil, evening.story).not.toBeNull();
    await until(evening.station.run.act({ type: "end_show" }));
    await evening.pause(10_000);
  }
  await evening.end();
});
