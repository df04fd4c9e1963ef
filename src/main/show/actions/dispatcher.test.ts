import { beforeEach, describe, expect, test } from "vitest";
import {
  importedShow,
  openShow,
  type RunningShow,
  runningShow,
} from "../../../../tests/builders/running-show";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { PROJECTION_SNAPSHOT_PUSH } from "../../../common/contract/requests/projection-window-requests";
import { idleSoftwareUpdates } from "../services/software-updates";
import { idleSubtitleUpdates } from "../services/subtitle-updates";
import { dispatchOperatorAction, type OperatorActionSource } from "./dispatcher";

let running: RunningShow;

beforeEach(() => {
  running = runningShow();
});

function act(action: unknown, source?: OperatorActionSource) {
  return dispatchOperatorAction(running.show, action, source);
}

async function goLive() {
  expect(await act({ type: "go_live" })).toEqual({ ok: true, code: "ok" });
  running.written.length = 0;
  running.control.published.length = 0;
}

const shownCue = () => running.show.projectionState.localProjectionIndex;

type Situation = (running: RunningShow) => unknown;
const live: Situation = () => goLive();
const locked: Situation = ({ access }) => {
  access.status = "locked";
};
const following: Situation = async ({ qlab }) => {
  await goLive();
  qlab.input.armed = true;
};

const refusals: readonly {
  readonly name: string;
  readonly when?: Situation;
  readonly action: object;
  readonly source?: OperatorActionSource;
  readonly code: string;
  readonly diagnosticCode?: string;
}[] = [
  {
    name: "once the program ends",
    when: ({ show }) => {
      show.quitDraining = true;
      show.activePackage = null;
    },
    action: { type: "blackout" },
    code: "invalid_request",
  },
  { name: "an unknown field", action: { type: "next", by: 2 }, code: "invalid_request" },
  {
    name: "more than QLab's preparation may do",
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
    name: "a show that no restart would bring back",
    when: ({ show }) => openShow(show, { ...importedShow(), cacheReady: false }),
    action: { type: "blackout" },
    code: "not_ready",
  },
  {
    name: "while another show is opened, before the password is asked for",
    when: (current) => {
      locked(current);
      current.show.packageActivationRunning = true;
    },
    action: { type: "blackout" },
    code: "not_ready",
  },
  {
    name: "while the program is updated",
    when: ({ show }) => {
      const updates = { ...idleSoftwareUpdates, installationBusy: () => true };
      show.services = { ...show.services, updates };
    },
    action: { type: "blackout" },
    code: "not_ready",
  },
  { name: "without the password", when: locked, action: { type: "blackout" }, code: "doz_unlock_failed" },
  {
    name: "an option without the password during a show",
    when: async (current) => {
      await goLive();
      locked(current);
    },
    action: { type: "set_hide_character_names", active: true },
    code: "doz_unlock_failed",
  },
  { name: "a step before the show is live", action: { type: "next" }, code: "not_ready" },
  {
    name: "a step by hand while QLab steps",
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
    name: "a GO in QLab that nobody follows",
    when: live,
    action: { type: "jump", sequence: 1 },
    source: "qlab",
    code: "control_unavailable",
  },
  {
    name: "a GO in QLab while the picture is black",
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
  { name: "to go live twice", when: live, action: { type: "go_live" }, code: "not_ready" },
  {
    name: "to go live with a package that is not the open one",
    action: { type: "go_live", packageId: "another" },
    code: "not_ready",
  },
  {
    name: "to go live while the last state cannot be written down",
    when: ({ show }) => {
      show.recoveryPersistenceHealthy = false;
    },
    action: { type: "go_live" },
    code: "not_ready",
  },
  {
    name: "to go live without the phones' password",
    when: ({ access }) => {
      access.phones = "password";
    },
    action: { type: "go_live" },
    code: "cloud_not_connected",
    diagnosticCode: "DODAZEZEV_GO_LIVE_PASSWORD",
  },
  { name: "to end what is not live", action: { type: "end_show" }, code: "not_ready" },
  { name: "to leave during the show", when: live, action: { type: "leave_show" }, code: "live_locked" },
  {
    name: "QLab to leave the show",
    action: { type: "leave_show" },
    source: "qlab",
    code: "invalid_request",
  },
  {
    name: "to leave while an End is to be tried again",
    when: ({ control }) => {
      control.isEndRetryAvailable = true;
    },
    action: { type: "leave_show" },
    code: "control_unavailable",
  },
];

test.each(refusals)("refuses $name, and changes nothing", async ({ when, action, source, ...result }) => {
  await when?.(running);
  const { show, written, control } = running;
  const before = { ...show };
  const writtenBefore = written.length;
  const publishedBefore = control.published.length;
  const { code, diagnosticCode } = result;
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
    await goLive();
    const { show, control, written, shell } = running;
    expect(await act({ type: "set_low_glare_mode", active: false })).toMatchObject({ ok: true });
    control.status = "offline";
    const { page } = shell.windows.last;
    const pushesBefore = page.pushes.length;
    const revisionBefore = show.projectionRenderRevision;

    expect(await act(action)).toEqual({ ok: true, code: "ok" });

    expect(show.projectionRenderRevision).toBe(revisionBefore + 1);
    expect(page.pushes.length).toBeGreaterThan(pushesBefore);
    expect(written.map(({ offlineEvents }) => offlineEvents.map(({ commandType }) => commandType))).toEqual([
      evidence ? [evidence] : [],
    ]);
    expect(control.published.map(({ type }) => type)).toEqual(published ? [published] : []);
    expect(show.pendingOfflineEvidence).toEqual([]);
  },
);

describe("a performance", () => {
  test("goes live at the wanted cue with a picture, and steps over stage directions", async () => {
    const { control, shell } = running;
    expect(await act({ type: "go_live", sequence: 1 })).toMatchObject({ ok: true });
    expect(running.show.projectionState).toMatchObject({ showLive: true, blackoutActive: false });
    expect(shell.power.isDisplayKeptAwake).toBe(true);
    expect(control.published).toEqual([
      { type: "show_live", input: { index: 1, lineId: "line-1", payload: { active: true } } },
      { type: "viewer_blackout", input: { payload: { active: false } } },
    ]);
    await act({ type: "next" });
    expect(shownCue()).toBe(3);
    await act({ type: "jump", sequence: 99 });
    expect(shownCue()).toBe(4);
  });

  test("brings its picture back with the second press of the blackout key", async () => {
    await goLive();
    await act({ type: "toggle_blackout" });
    expect(running.show.projectionState.blackoutActive).toBe(true);
    await act({ type: "toggle_blackout" });
    expect(running.show.projectionState.blackoutActive).toBe(false);
    expect(running.control.published.at(-1)?.input).toEqual({ payload: { active: false } });
  });

  test("starts on this computer alone without telling the phones", async () => {
    running.access.phones = "offline";
    expect(await act({ type: "go_live", audience: "local" })).toMatchObject({ ok: true });
    expect(running.show.showLive).toBe(true);
    expect(running.control.published).toEqual([]);
  });

  test.each([
    { name: "account or access", change: () => false, code: "cancelled" },
    {
      name: "the show",
      change: ({ show }: RunningShow) => {
        openShow(show, importedShow());
        return true;
      },
      code: "not_ready",
    },
    {
      name: "the password's word",
      change: ({ access }: RunningShow) => {
        access.status = "locked";
        return true;
      },
      code: "not_ready",
    },
    {
      name: "the program's end",
      change: ({ show }: RunningShow) => {
        show.quitDraining = true;
        return true;
      },
      code: "not_ready",
    },
  ])("does not start when $name comes in between", async ({ change, code }) => {
    running.access.onWait = () => change(running);
    expect(await act({ type: "go_live", audience: "local" })).toEqual({ ok: false, code });
    expect(running.show.showLive).toBe(false);
  });

  test("has ended here before the cloud answers", async () => {
    await goLive();
    let answer: (isConfirmed: boolean) => void = () => undefined;
    running.access.onWait = () =>
      new Promise((resolve) => {
        answer = resolve;
      });
    const ended = act({ type: "end_show" });
    expect(running.show).toMatchObject({
      showLive: false,
      projectionState: { showLive: false, blackoutActive: true },
    });
    expect(running.written).toHaveLength(1);
    expect(running.shell.power.isDisplayKeptAwake).toBe(false);
    answer(false);
    expect(await ended).toEqual({ ok: false, code: "control_unavailable" });
  });

  test("lets a failed End be tried again", async () => {
    running.access.isEndFailed = true;
    running.access.onWait = () => {
      running.access.isEndFailed = false;
      return true;
    };
    expect(await act({ type: "end_show" })).toEqual({ ok: true, code: "ok" });
  });
});

test("an intermission is the phones' alone", async () => {
  await goLive();
  const { show, control } = running;
  const revision = show.projectionRenderRevision;
  const now = 1_000_000;
  const extend = () => dispatchOperatorAction(show, { type: "extend_intermission" }, "manual", now);
  // The second press comes before the phones have confirmed the first.
  expect(await Promise.all([extend(), extend()])).toMatchObject([{ ok: true }, { ok: true }]);
  expect(control.intermissionUntil).toBe(now + 600_000);
  control.status = "offline";
  expect(await act({ type: "end_intermission" })).toEqual({ ok: false, code: "control_unavailable" });
  expect(show.projectionRenderRevision).toBe(revision);
  expect(running.written).toEqual([]);
});

test("any other word of the operator takes the show back from QLab", async () => {
  await following(running);
  const { qlab } = running;
  expect(await act({ type: "jump", sequence: 3 }, "qlab")).toMatchObject({ ok: true });
  await act({ type: "set_hide_character_names", active: true });
  expect(qlab.input.armed).toBe(true);
  expect(await act({ type: "blackout" })).toMatchObject({ ok: true });
  expect(qlab.input.armed).toBe(false);
});

test("a live show can be blacked out while its script is being corrected, and nothing else", async () => {
  const { show } = running;
  await goLive();
  show.services = { ...show.services, subtitleUpdates: { ...idleSubtitleUpdates, pausesShow: true } };
  expect(await act({ type: "next" })).toMatchObject({ code: "not_ready" });
  expect(await act({ type: "toggle_blackout" })).toMatchObject({ ok: true });
  expect(show.projectionState.blackoutActive).toBe(true);
  expect(await act({ type: "toggle_blackout" })).toMatchObject({ code: "not_ready" });
});

test("options taken before the show need no password and stay on this computer", async () => {
  locked(running);
  const { show, control, windows, shell } = running;
  expect(await act({ type: "set_hide_character_names", active: false })).toMatchObject({ ok: true });
  expect(show.preferences.operatorPreferences().hideCharacterNames).toBe(false);
  expect(control.published).toEqual([]);

  running.access.status = "admitted";
  windows.openNamedProjection("main", "2");
  const { page } = shell.windows.last;
  const pushes = page.pushes.length;
  const revision = show.projectionRenderRevision;
  expect(await act({ type: "set_low_glare_mode", active: false })).toMatchObject({ ok: true });
  expect(show.projectionState.lowGlareMode).toBe(false);
  expect(page.pushes).toHaveLength(pushes);
  expect(show.projectionRenderRevision).toBe(revision);
});

test("leaving a show closes its outputs first", async () => {
  const { windows, access } = running;
  windows.openNamedProjection("main", "2");
  access.onWait = () => !windows.getProjectionState().open;
  expect(await act({ type: "leave_show" })).toEqual({ ok: true, code: "ok" });
  access.onWait = () => false;
  expect(await act({ type: "leave_show" })).toEqual({
    ok: false,
    code: "local_storage_failed",
    diagnosticCode: "DODAZEZEV_LEAVE_LOCAL_RECEIPT_WRITE_FAILED",
  });
});

test("leaving a show gives its displays back, also where an output was lost", async () => {
  const { windows, shell } = running;
  windows.openNamedProjection("main", "2");
  shell.displays.unplug(2);
  expect(windows.getProjectionState().open).toBe(false);
  expect(shell.windows.releasedDisplays).toEqual([]);
  await act({ type: "leave_show" });
  expect(shell.windows.releasedDisplays).toContain(2);
});

test("the audience's window gets the new cue with the same push as the operator's", async () => {
  const { windows, shell } = running;
  windows.openNamedProjection("main", "2");
  const { page } = shell.windows.last;
  running.show.readinessTracker.recordViewportFit("main", "fit");
  await goLive();
  await act({ type: "next" });
  expect(page.pushes.at(-1)).toMatchObject({
    name: PROJECTION_SNAPSHOT_PUSH.name,
    payload: {
      revision: running.show.projectionRenderRevision,
      model: { mode: "cue", debug: { cueIndex: 1 } },
    },
  });
});
