/*
 * Sends operator actions through the dispatcher to a running test show and checks both the answer
 * and its effects: the projection state, the pushes to windows, the states written to disk and the
 * commands published to the phones. Each test gets a new running show and changes its parts, such
 * as the access, QLab or the displays, to create a situation. Refusals and ordinary effects are
 * tables, where a row describes one case. The later tests cover what depends on time or order,
 * such as a show that changes while an answer is awaited.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import {
  importedShow,
  openShow,
  type RunningShow,
  runningShow,
} from "../../../../tests/builders/running-show";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { PROJECTION_SNAPSHOT_PUSH } from "../../../common/contract/requests/projection-window-requests";
import { openProjection } from "../../requests/projection-requests";
import { idleSoftwareUpdates } from "../services/software-updates";
import { dispatchOperatorAction, type OperatorActionSource } from "./dispatcher";
import { reactivateProjection } from "./show-change";

/**
 * Replaced before each test. The helpers below read it when they are called, so they must not keep
 * a copy of it or of its show.
 */
let running: RunningShow;

beforeEach(() => {
  running = runningShow();
});

/**
 * The action is unknown on purpose of the type, so that a test can also send a malformed one, such
 * as "next" with an extra field.
 */
function act(action: unknown, source?: OperatorActionSource) {
  return dispatchOperatorAction(running.show, action, source);
}

async function goLive(sequence = 0) {
  expect(await act({ type: "go_live", sequence })).toEqual({ ok: true, code: "ok" });
  // Forgets what Go Live itself wrote and sent, so tests count only what comes later. The arrays
  // are emptied in place, because a new array would not be the one that is still being filled.
  running.written.length = 0;
  running.control.published.length = 0;
}

const shownCue = () => running.show.projectionState.localProjectionIndex;

/**
 * Prepares the running show for a case. The result is awaited but not used, so a situation may be
 * synchronous or not.
 */
type Situation = (running: RunningShow) => unknown;
const live: Situation = () => goLive();
const locked: Situation = ({ access }) => {
  access.status = "locked";
};
/**
 * QLab is armed after Go Live, so the show is live and followed at the same time. Being armed
 * before the show is live is a separate row below.
 */
const following: Situation = async ({ qlab }) => {
  await goLive();
  qlab.input.armed = true;
};

/**
 * Each row names an obstacle and the answer it must give. Where a row combines two obstacles, it
 * also fixes which of them decides the answer.
 */
const refusals: readonly {
  readonly name: string;
  readonly when?: Situation;
  readonly action: object;
  readonly source?: OperatorActionSource;
  readonly code: string;
  readonly diagnosticCode?: string;
}[] = [
  {
    name: "while the program quits",
    // A missing show alone is answered with "not_ready" in a row below. Here the quitting program
    // must win, with "invalid_request".
    when: ({ show }) => {
      show.quitDraining = true;
      show.activePackage = null;
    },
    action: { type: "blackout" },
    code: "invalid_request",
  },
  { name: "an unknown field", action: { type: "next", by: 2 }, code: "invalid_request" },
  {
    name: "an action that QLab's preparation isn't allowed",
    action: { type: "set_show_previous_line", active: true },
    source: "qlab_prepare",
    code: "invalid_request",
  },
  {
    name: "without a show",
    when: ({ show }) => {
      show.activePackage = null;
    },
    action: { type: "leave_show" },
    code: "not_ready",
  },
  {
    name: "a show that isn't in the cache",
    when: ({ show }) => openShow(show, { ...importedShow(), cacheReady: false }),
    action: { type: "blackout" },
    code: "not_ready",
  },
  {
    name: "while another show is being opened, even without the password",
    // The missing password alone would give "doz_unlock_failed". While a package is being opened,
    // "not_ready" comes first.
    when: (current) => {
      locked(current);
      current.show.packageActivationRunning = true;
    },
    action: { type: "blackout" },
    code: "not_ready",
  },
  {
    name: "while an update is being installed",
    when: ({ show }) => {
      // A copy is changed, because idleSoftwareUpdates is shared by the whole module and a change
      // to it would reach later tests.
      const updates = { ...idleSoftwareUpdates, installationBusy: () => true };
      show.services = { ...show.services, updates };
    },
    action: { type: "blackout" },
    code: "not_ready",
  },
  { name: "without the password", when: locked, action: { type: "blackout" }, code: "doz_unlock_failed" },
  {
    name: "an option without the password during a show",
    // The access is locked after Go Live, since the show couldn't start without it. Before a show,
    // the same kind of option is accepted without the password, as a later test checks.
    when: async (current) => {
      await goLive();
      locked(current);
    },
    action: { type: "set_hide_character_names", active: true },
    code: "doz_unlock_failed",
  },
  { name: "a step before the show is live", action: { type: "next" }, code: "not_ready" },
  {
    name: "a manual step while QLab controls the show",
    when: following,
    action: { type: "next" },
    code: "control_unavailable",
    diagnosticCode: "DODAZEZEV_QLAB_FOLLOWING",
  },
  {
    name: "a GO in QLab before the show is live",
    when: ({ qlab }) => {
      qlab.input.armed = true;
    },
    action: { type: "jump", sequence: 1 },
    source: "qlab",
    code: "control_unavailable",
  },
  {
    name: "a GO in QLab that isn't followed",
    when: live,
    action: { type: "jump", sequence: 1 },
    source: "qlab",
    code: "control_unavailable",
  },
  {
    name: "a GO in QLab during a blackout",
    // The blackout has to come before arming. A blackout by the operator takes the control from
    // QLab, so the other order would test a GO that isn't followed.
    when: async ({ qlab }) => {
      await goLive();
      await act({ type: "blackout" });
      qlab.input.armed = true;
    },
    action: { type: "jump", sequence: 1 },
    source: "qlab",
    code: "control_unavailable",
  },
  {
    name: "an intermission before the show",
    action: { type: "start_intermission" },
    code: "control_unavailable",
  },
  { name: "Go Live during a live show", when: live, action: { type: "go_live" }, code: "not_ready" },
  {
    name: "Go Live with a package that isn't open",
    action: { type: "go_live", packageId: "another" },
    code: "not_ready",
  },
  {
    name: "Go Live while the show can't be saved",
    when: ({ show }) => {
      show.recoveryPersistenceHealthy = false;
    },
    action: { type: "go_live" },
    code: "not_ready",
  },
  {
    name: "Go Live without the phones' password",
    // Unlike phones that are offline, which a local show can do without, a missing password stops
    // Go Live and gives its own support code.
    when: ({ access }) => {
      access.phones = "password";
    },
    action: { type: "go_live" },
    code: "cloud_not_connected",
    diagnosticCode: "DODAZEZEV_GO_LIVE_PASSWORD",
  },
  { name: "End Show when no show is live", action: { type: "end_show" }, code: "not_ready" },
  {
    name: "leaving the show while it is live",
    when: live,
    action: { type: "leave_show" },
    code: "live_locked",
  },
  {
    name: "leaving the show by QLab",
    action: { type: "leave_show" },
    source: "qlab",
    code: "invalid_request",
  },
  {
    name: "leaving the show while the phones haven't confirmed its end",
    when: ({ control }) => {
      control.isEndRetryAvailable = true;
    },
    action: { type: "leave_show" },
    code: "control_unavailable",
  },
];

// The rest of the row also holds its name, so the code and the support code are picked out again
// below.
test.each(refusals)("refuses $name, and changes nothing", async ({ when, action, source, ...result }) => {
  await when?.(running);
  const { show, written, control } = running;
  // Copies the fields of the show before the action. A refused action must not replace any of
  // them, including the projection state and its revision.
  const before = { ...show };
  const writtenBefore = written.length;
  const publishedBefore = control.published.length;
  const { code, diagnosticCode } = result;
  // In a row without a support code, an answer that contains one fails, because toEqual rejects
  // the additional key.
  expect(await act(action, source)).toEqual({
    ok: false,
    code,
    ...(diagnosticCode ? { diagnosticCode } : {}),
  });
  expect({ ...show }).toEqual(before);
  expect(written).toHaveLength(writtenBefore);
  expect(control.published).toHaveLength(publishedBefore);
});

const effects: readonly {
  /**
   * The evidence is the command type saved on disk, and the published type is what the phones are
   * sent. Null stands for neither event nor command: a standby, for example, is recorded but not
   * sent to the phones.
   */
  readonly action: DodazezevOperatorAction;
  readonly evidence: string | null;
  readonly published: string | null;
}[] = [
  { action: { type: "next" }, evidence: "move_to_sequence", published: "move_to_sequence" },
  { action: { type: "previous" }, evidence: "move_to_sequence", published: "move_to_sequence" },
  { action: { type: "jump", sequence: 99 }, evidence: "move_to_sequence", published: "move_to_sequence" },
  { action: { type: "blackout" }, evidence: "blackout", published: "viewer_blackout" },
  { action: { type: "toggle_blackout" }, evidence: "blackout", published: "viewer_blackout" },
  { action: { type: "reactivate" }, evidence: "blackout", published: "viewer_blackout" },
  { action: { type: "standby" }, evidence: "standby", published: null },
  { action: { type: "test_card" }, evidence: "test_card", published: null },
  { action: { type: "set_safe_area_guide", active: true }, evidence: null, published: null },
  { action: { type: "set_skip_stage_directions", active: false }, evidence: null, published: null },
  {
    action: { type: "set_hide_character_names", active: true },
    evidence: "hide_character_names",
    published: "viewer_hide_character_names",
  },
  {
    action: { type: "set_show_previous_line", active: true },
    evidence: "show_previous_line",
    published: "viewer_show_previous_line",
  },
];

test.each(effects)(
  "$action.type reaches windows, phones and disk",
  async ({ action, evidence, published }) => {
    // Cue 1 has a cue to go to on both sides, so "previous" and "next" both have an effect. From
    // cue 0, "previous" would do nothing.
    await goLive(1);
    const { show, control, written, shell } = running;
    // Changed before the counts are taken. The lists of writes and commands are compared as a
    // whole further down, so this option must not add an entry to either.
    expect(await act({ type: "set_low_glare_mode", active: false })).toMatchObject({ ok: true });
    // The phones are disconnected from here on, yet the command must still be handed to the
    // control session.
    control.status = "offline";
    const { page } = shell.windows.last;
    const pushesBefore = page.pushes.length;
    const revisionBefore = show.projectionRenderRevision;

    expect(await act(action)).toEqual({ ok: true, code: "ok" });

    expect(show.projectionRenderRevision).toBe(revisionBefore + 1);
    // The push may arrive after the action has been answered, so it is waited for. The revision
    // above must already have gone up by one.
    await vi.waitFor(() => expect(page.pushes.length).toBeGreaterThan(pushesBefore));
    // One write is expected for each action, even without evidence. Its list of events is then
    // empty.
    expect(written.map(({ offlineEvents }) => offlineEvents.map(({ commandType }) => commandType))).toEqual([
      evidence ? [evidence] : [],
    ]);
    expect(control.published.map(({ type }) => type)).toEqual(published ? [published] : []);
    // The recorded events must not stay queued once they have been written, or a later write would
    // contain them again.
    expect(show.pendingOfflineEvidence).toEqual([]);
  },
);

// The first two rows stand at the ends of the five cues. In the last two, the single cue in that
// direction is a stage direction: from 3, "next" finds just the skipped cue 4.
test.each([
  { type: "previous", sequence: 0, skipped: [] },
  { type: "next", sequence: 4, skipped: [] },
  { type: "previous", sequence: 1, skipped: [0] },
  { type: "next", sequence: 3, skipped: [4] },
])("$type at cue $sequence has no cue to step to, and does nothing", async ({ type, sequence, skipped }) => {
  // Opens the show again with exactly these stage directions. An empty list means that there are
  // none.
  openShow(running.show, importedShow(undefined, skipped));
  await goLive(sequence);
  const before = { ...running.show };
  expect(await act({ type })).toEqual({ ok: true, code: "ok" });
  // The step succeeds without a new revision, so the windows have nothing to redraw.
  expect({ ...running.show }).toEqual(before);
  expect(running.control.published).toEqual([]);
});

describe("a performance", () => {
  test("starts at the chosen cue, visible, and skips stage directions", async () => {
    const { control, shell } = running;
    expect(await act({ type: "go_live", sequence: 1 })).toMatchObject({ ok: true });
    expect(running.show.projectionState).toMatchObject({ showLive: true, blackoutActive: false });
    expect(shell.power.isDisplayKeptAwake).toBe(true);
    // The order counts: the phones learn of the live show and its cue first, and then the blackout
    // ends.
    expect(control.published).toEqual([
      { type: "show_live", input: { index: 1, lineId: "line-1", payload: { active: true } } },
      { type: "viewer_blackout", input: { payload: { active: false } } },
    ]);
    await act({ type: "next" });
    // Cue 2 is a stage direction in this show, so the step goes from 1 to 3.
    expect(shownCue()).toBe(3);
    // A jump beyond the end goes to the last cue, 4.
    await act({ type: "jump", sequence: 99 });
    expect(shownCue()).toBe(4);
  });

  test("the second press of the blackout key ends the blackout", async () => {
    await goLive();
    await act({ type: "toggle_blackout" });
    expect(running.show.projectionState.blackoutActive).toBe(true);
    await act({ type: "toggle_blackout" });
    expect(running.show.projectionState.blackoutActive).toBe(false);
    expect(running.control.published.at(-1)?.input).toEqual({ payload: { active: false } });
  });

  test("can start without the phones", async () => {
    running.access.phones = "offline";
    expect(await act({ type: "go_live", audience: "local" })).toMatchObject({ ok: true });
    expect(running.show.showLive).toBe(true);
    // A show for the local audience is live here without a command to the phones.
    expect(running.control.published).toEqual([]);
  });

  // The change happens while Go Live is waiting. A wait that ends with false cancels the start.
  // The other rows return true, and the start must still be refused, so the conditions have to be
  // checked again after the wait.
  test.each([
    { name: "the account or the access changes", change: () => false, code: "cancelled" },
    {
      name: "another show is opened",
      change: ({ show }: RunningShow) => {
        openShow(show, importedShow());
        return true;
      },
      code: "not_ready",
    },
    {
      name: "the show is locked",
      change: ({ access }: RunningShow) => {
        access.status = "locked";
        return true;
      },
      code: "not_ready",
    },
    {
      name: "the program quits",
      change: ({ show }: RunningShow) => {
        show.quitDraining = true;
        return true;
      },
      code: "not_ready",
    },
  ])("does not start if $name while the phones are disconnected", async ({ change, code }) => {
    running.access.onWait = () => change(running);
    expect(await act({ type: "go_live", audience: "local" })).toEqual({ ok: false, code });
    expect(running.show.showLive).toBe(false);
  });

  test("ends on this computer before the cloud answers", async () => {
    await goLive();
    let answer: (isConfirmed: boolean) => void = () => undefined;
    // Holds the answer of the cloud back until the test gives it, so the time in between can be
    // examined.
    running.access.onWait = () =>
      new Promise((resolve) => {
        answer = resolve;
      });
    const ended = act({ type: "end_show" });
    // Nothing has been awaited since the action was sent. The show must therefore be over, black
    // and written within the same call, before any promise can settle.
    expect(running.show).toMatchObject({
      showLive: false,
      projectionState: { showLive: false, blackoutActive: true },
    });
    expect(running.written).toHaveLength(1);
    expect(running.shell.power.isDisplayKeptAwake).toBe(false);
    // The phones haven't confirmed the end. The answer reports this, although the show has already
    // ended on this computer.
    answer(false);
    expect(await ended).toEqual({ ok: false, code: "control_unavailable" });
  });

  test("a failed End Show can be repeated", async () => {
    // No show is live here, which alone would refuse End Show with "not_ready". The failed end is
    // what allows another try.
    running.access.isEndFailed = true;
    running.access.onWait = () => {
      running.access.isEndFailed = false;
      return true;
    };
    expect(await act({ type: "end_show" })).toEqual({ ok: true, code: "ok" });
  });
});

test("an intermission only affects the phones", async () => {
  await goLive();
  const { show, control } = running;
  const revision = show.projectionRenderRevision;
  const now = 1_000_000;
  // A fixed time is passed in, so the expected end of the intermission doesn't depend on the real
  // clock.
  const extend = () => dispatchOperatorAction(show, { type: "extend_intermission" }, "manual", now);
  // The second press comes before the phones have confirmed the first one.
  expect(await Promise.all([extend(), extend()])).toMatchObject([{ ok: true }, { ok: true }]);
  // The end is 600,000 ms, or ten minutes, after the given time.
  expect(control.intermissionUntil).toBe(now + 600_000);
  control.status = "offline";
  expect(await act({ type: "end_intermission" })).toEqual({ ok: false, code: "control_unavailable" });
  // An unchanged revision and no writes show that neither the outputs nor the saved state were
  // touched.
  expect(show.projectionRenderRevision).toBe(revision);
  expect(running.written).toEqual([]);
});

test("any other action of the operator takes the control from QLab", async () => {
  await following(running);
  const { qlab } = running;
  // A jump from QLab itself and a display option both leave QLab armed. The blackout by the
  // operator then disarms it.
  expect(await act({ type: "jump", sequence: 3 }, "qlab")).toMatchObject({ ok: true });
  await act({ type: "set_hide_character_names", active: true });
  expect(qlab.input.armed).toBe(true);
  expect(await act({ type: "blackout" })).toMatchObject({ ok: true });
  expect(qlab.input.armed).toBe(false);
});

test("a live show goes on while its script is being replaced", async () => {
  const { show } = running;
  show.packageActivationRunning = true;
  expect(await act({ type: "go_live" })).toMatchObject({ code: "not_ready" });
  // Go Live is refused while a package is being opened, so the flag is cleared for the start and
  // set again once the show is live.
  show.packageActivationRunning = false;
  await goLive();
  show.packageActivationRunning = true;
  for (const type of ["next", "blackout", "reactivate"])
    expect(await act({ type })).toMatchObject({ ok: true });
  // "next" has moved from cue 0 to 1, and "reactivate" has ended the blackout.
  expect(show.projectionState).toMatchObject({ localProjectionIndex: 1, blackoutActive: false });
});

test("a step that comes just before a corrected script waits for it, but not for a slow disk", async () => {
  const { show } = running;
  await goLive();
  const { activePackage } = show;
  if (!activePackage) throw new Error("No show is open.");
  const { verified } = activePackage;
  const [first, ...others] = verified.cues.cues;
  if (!first) throw new Error("The show has no cues.");
  const inserted = { ...first, lineId: "inserted" };
  // The new line goes in after the first cue, so the line that was cue 2 becomes cue 3.
  const corrected = { ...verified, cues: { ...verified.cues, cues: [first, inserted, ...others] } };

  let replace: () => void = () => undefined;
  show.scriptReplacement = new Promise<void>((resolve) => {
    replace = resolve;
  });
  const jumped = act({ type: "jump", sequence: 2 });
  // The blackout is answered while the jump is still waiting: the picture is black, but the cue is
  // still 0.
  expect(await act({ type: "toggle_blackout" })).toMatchObject({ ok: true });
  expect(show.projectionState).toMatchObject({ localProjectionIndex: 0, blackoutActive: true });
  // The corrected package must be in place before the promise resolves, because the waiting jump
  // then looks up its cue in it.
  show.activePackage = { ...activePackage, verified: corrected };
  replace();
  expect(await jumped).toMatchObject({ ok: true });
  // The operator meant the line at cue 2 of the old script. The jump follows that line to its new
  // place.
  expect(show.projectionState.localProjectionIndex).toBe(3);

  // This replacement never finishes. The step must give up waiting and be answered within two
  // seconds of real time, since this file uses no fake timers.
  show.scriptReplacement = new Promise(() => undefined);
  const pressedAt = performance.now();
  expect(await act({ type: "previous" })).toMatchObject({ ok: true });
  expect(performance.now() - pressedAt).toBeLessThan(2000);
});

test("options that are set before the show need no password, and aren't sent to the phones", async () => {
  locked(running);
  const { show, control, windows, shell } = running;
  expect(await act({ type: "set_hide_character_names", active: false })).toMatchObject({ ok: true });
  // The choice is kept in the operator's preferences, even though the show is locked.
  expect(show.preferences.operatorPreferences().hideCharacterNames).toBe(false);
  expect(control.published).toEqual([]);

  running.access.status = "admitted";
  windows.openNamedProjection("main", "2");
  const { page } = shell.windows.last;
  const pushes = page.pushes.length;
  const revision = show.projectionRenderRevision;
  expect(await act({ type: "set_low_glare_mode", active: false })).toMatchObject({ ok: true });
  expect(show.projectionState.lowGlareMode).toBe(false);
  // Low-glare mode changes the state but not the projected picture, so the window gets no push and
  // the revision stays the same.
  expect(page.pushes).toHaveLength(pushes);
  expect(show.projectionRenderRevision).toBe(revision);
});

test("leaving a show closes its outputs first", async () => {
  const { windows, access } = running;
  windows.openNamedProjection("main", "2");
  // The wait succeeds only if the outputs are already closed at that moment. Leaving in the other
  // order would fail here.
  access.onWait = () => !windows.getProjectionState().open;
  expect(await act({ type: "leave_show" })).toEqual({ ok: true, code: "ok" });
  // Now the wait fails, which is reported as a failure to save, with a support code.
  access.onWait = () => false;
  expect(await act({ type: "leave_show" })).toEqual({
    ok: false,
    code: "local_storage_failed",
    diagnosticCode: "DODAZEZEV_LEAVE_LOCAL_RECEIPT_WRITE_FAILED",
  });
});

test("leaving a show ends the black on its displays, even if an output was lost", async () => {
  const { windows, shell } = running;
  windows.openNamedProjection("main", "2");
  shell.displays.unplug(2);
  expect(windows.getProjectionState().open).toBe(false);
  // The output is gone, but its display hasn't been released yet. That must wait until the show is
  // left.
  expect(shell.windows.releasedDisplays).toEqual([]);
  await act({ type: "leave_show" });
  expect(shell.windows.releasedDisplays).toEqual(["all"]);
});

test.each([
  { name: "the second press of the blackout key", reactivate: () => act({ type: "toggle_blackout" }) },
  { name: "the settings", reactivate: async () => reactivateProjection(running.show) },
])("$name doesn't clear the warning of a lost output until it is open again", async ({ reactivate }) => {
  const { show, windows, shell } = running;
  const warnings = () => windows.getProjectionState().outputs.map(({ recovery }) => recovery);
  await goLive();
  openProjection(show, { outputId: "main", displayId: "2" });
  windows.openNamedProjection("screen-b", "3");
  // The last window is "screen-b", so its page dies and is reopened black. Unplugging display 2
  // then removes "main", which gives two different warnings.
  shell.windows.last.page.die();
  shell.displays.unplug(2);
  await act({ type: "blackout" });
  expect(warnings()).toEqual(["display_removed", "output_reopened_black"]);
  await reactivate();
  // Bringing the picture back settles the warning of the reopened output. "main" still has no
  // window, so its warning stays until it is opened on display 1.
  expect(warnings()).toEqual(["display_removed", "none"]);
  openProjection(show, { outputId: "main", displayId: "1" });
  expect(warnings()).toEqual(["none", "none"]);
});

test("a projection window gets the new cue together with its revision", async () => {
  const { windows, shell } = running;
  windows.openNamedProjection("main", "2");
  const { page } = shell.windows.last;
  running.show.readinessTracker.recordViewportFit("main", "fit");
  await goLive();
  await act({ type: "next" });
  // The last push has to carry the current revision and cue 1 together. A window that got them
  // separately could show the old cue under the new revision.
  expect(page.pushes.at(-1)).toMatchObject({
    name: PROJECTION_SNAPSHOT_PUSH.name,
    payload: {
      revision: running.show.projectionRenderRevision,
      model: { mode: "cue", debug: { cueIndex: 1 } },
    },
  });
});
