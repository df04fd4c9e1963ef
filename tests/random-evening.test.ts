/*
 * Plays random evenings on one theatre computer and checks after each event that the windows show
 * the current state and the audience sees no wrong line. A seeded dice picks operator actions,
 * window failures and changes of displays. The pages' last pushed snapshots are compared with the
 * state held by the program, so a missed broadcast is noticed. After 60 events the run is
 * abandoned and another one starts from the same folder, three times per seed.
 */
import { setImmediate } from "node:timers/promises";
import { PROJECTION_OUTPUT_IDS } from "@lanternquill/projection-core/session/scope";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ProjectionOutputSnapshot } from "../src/common/contract/projection-snapshot";
import {
  PROJECTION_SNAPSHOT_PUSH,
  PROJECTION_WINDOW_REQUESTS,
} from "../src/common/contract/requests/projection-window-requests";
import { CONTROLLER_SNAPSHOT_PUSH } from "../src/common/contract/requests/show-requests";
import { closeProjection, openProjection } from "../src/main/requests/projection-requests";
import { currentSnapshot } from "../src/main/show/controller-snapshot";
import { type Dice, diceOf } from "./builders/dice";
import { temporaryFolder } from "./builders/temporary-folder";
import { PASSWORD, type ProgramRun, TheatreComputer } from "./builders/theatre-computer";
import { displayDouble } from "./shell-double/displays-double";
import type { PageDouble } from "./shell-double/windows-double";

let folder: string;

beforeEach(() => {
  folder = temporaryFolder();
  vi.spyOn(console, "warn").mockReturnValue();
});
afterEach(() => void vi.restoreAllMocks());

/**
 * Gives undefined if there is no page or if nothing was pushed under this name.
 */
const lastPush = (page: PageDouble | undefined, name: string) =>
  page?.pushes.findLast((push) => push.name === name)?.payload;

/**
 * Destroyed windows are left out, since their pages get no more pushes and would look out of date.
 */
function openPages({ shell }: ProgramRun, isForAudience: boolean): readonly PageDouble[] {
  return shell.windows.opened
    .filter((window) => !window.isDestroyed && window.options.isForAudience === isForAudience)
    .map(({ page }) => page);
}

const picturesOf = (run: ProgramRun) =>
  openPages(run, true).map((page) => ({
    page,
    picture: lastPush(page, PROJECTION_SNAPSHOT_PUSH.name) as ProjectionOutputSnapshot,
  }));

/** Events that can happen at any time. One of them is chosen at random in each step. */
const EVENTS: readonly ((run: ProgramRun, dice: Dice) => unknown)[] = [
  ...[
    { type: "next" },
    { type: "next" },
    { type: "previous" },
    { type: "jump", sequence: 25 },
    { type: "blackout" },
    { type: "toggle_blackout" },
    { type: "standby" },
    { type: "test_card" },
    { type: "reactivate" },
    { type: "set_safe_area_guide", active: true },
    { type: "set_safe_area_guide", active: false },
    { type: "set_skip_stage_directions", active: false },
    { type: "go_live", audience: "local" },
    { type: "go_live", audience: "local" },
    { type: "end_show" },
  ].map(
    (action) =>
      ({ act }: ProgramRun) =>
        act(action),
  ),
  ({ access }) => access.unlock(PASSWORD),
  ({ show }, dice) =>
    openProjection(show, {
      outputId: dice(PROJECTION_OUTPUT_IDS),
      displayId: dice(["1", "2", "3"]),
    }),
  ({ show }, dice) => closeProjection(show, { outputId: dice(PROJECTION_OUTPUT_IDS) }),
  (run, dice) => dice(openPages(run, true))?.die(),
  ({ shell }) => shell.displays.displays.length === 3 && shell.displays.unplug(3),
  ({ shell }) => shell.displays.displays.length === 2 && shell.displays.plugIn(displayDouble(3)),
];

/** Lets each projection window acknowledge its picture. */
async function acknowledgePictures(run: ProgramRun): Promise<void> {
  // The list is built once, before the first acknowledgement, so each window confirms the revision
  // it had at that moment.
  for (const { page, picture } of picturesOf(run)) {
    const { revision, model } = picture;
    const drawn = { revision, mode: model.mode, cueIndex: model.debug.cueIndex, viewportFit: "fit" };
    await page.invoke(PROJECTION_WINDOW_REQUESTS.acknowledgeRender.name, drawn);
  }
}

/** Checks that all windows show the current state and that the audience sees the operator's line. */
function expectCurrentState(run: ProgramRun): void {
  const { show, windows } = run;
  const { showLive, projectionState } = show;
  // The operator's window must have received a snapshot equal to one computed now. A change of
  // state that wasn't broadcast fails here.
  expect(lastPush(openPages(run, false)[0], CONTROLLER_SNAPSHOT_PUSH.name)).toEqual(currentSnapshot(show));
  // The display must also be allowed to sleep again once the show has ended and the projection is
  // closed.
  expect(run.shell.power.isDisplayKeptAwake).toBe(showLive || windows.getProjectionState().open);
  for (const { picture } of picturesOf(run)) {
    const { outputId, displayId, model } = picture;
    expect(picture).toEqual(windows.projectionSnapshot(outputId, displayId));
    if (!showLive) {
      // Before the show is live, the audience only sees a line as part of the safe-area guide.
      expect(model.mode !== "cue" || model.safeAreaGuideActive).toBe(true);
      continue;
    }
    const output = windows.getProjectionState().outputs.find((entry) => entry.outputId === outputId);
    // A window that was reopened after a failure stays black until the operator confirms it.
    const isBlack = projectionState.blackoutActive || output?.recovery !== "none";
    // The comparison works both ways: a window must be black if there is a reason, and must not be
    // black without one. With no blackout and a recovery of "none", "blackout" is an error. An
    // output that isn't found counts as black, because undefined differs from "none".
    expect(model.mode === "blackout").toBe(isBlack);
    // This holds during a blackout, too, so the right line appears when the blackout ends.
    expect(model.debug.cueIndex).toBe(projectionState.localProjectionIndex);
  }
}

test.each([8, 12, 13, 20])(
  "in an evening of random events (seed %i), nobody sees a wrong line",
  async (seed) => {
    // The same seed gives the same sequence of choices, so a failure can be repeated.
    const dice = diceOf(seed);
    const computer = new TheatreComputer(folder);
    let run = await computer.start();
    // The 40 cues leave room for the jump to 25. The show is activated only once; later runs must
    // find it on the computer. They aren't unlocked here either, but by the random unlock event.
    run.synced.activatePackage(await run.download(computer.station.publish("hamlet", { cueCount: 40 })));
    await run.access.unlock(PASSWORD);
    for (let performance = 0; performance < 3; performance += 1) {
      for (let event = 0; event < 60; event += 1) {
        // The answer of an event isn't checked, as only the resulting state matters.
        await dice(EVENTS)(run, dice);
        await setImmediate();
        // About one step in three leaves the pictures unacknowledged, so events also meet windows
        // that haven't confirmed their latest picture.
        if (dice([true, true, false])) await acknowledgePictures(run);
        // Acknowledgements reach the console one frame later.
        await vi.waitFor(() => expectCurrentState(run), { interval: 4 });
      }
      // Without the flush, the last cue might not be saved yet, and the next run could open at an
      // earlier one.
      await run.show.recoveryWriter.flush();
      const { localProjectionIndex } = run.show.projectionState;
      // The previous run isn't closed, as if it had been killed.
      run = await computer.start();
      // Sends the snapshot that the page requests when it starts.
      run.windows.broadcastSnapshot();
      // The new run keeps the cue but starts in blackout, whatever the blackout was before.
      expect(run.show.projectionState).toMatchObject({ localProjectionIndex, blackoutActive: true });
    }
  },
);
