/*
 * Checks which console controls are disabled, and with which reason, by changing a few fields of a
 * prepared show and passing it to presentControlStates. Each table row looks at a single control,
 * so the other states of that snapshot stay unchecked. The separate test at the end combines
 * several problems in a live show, where some controls must keep working.
 */
import { expect, test } from "vitest";
import { liveAt, preparedShow, type SnapshotChange } from "../prepared-show.test-data";
import { type ConsoleControlStates, presentControlStates } from "./control-states";

/**
 * Keeps the other checks as prepared, so the failed validation alone selects the refusal message.
 * Of the two rows that use it, the one with a past notAfter expects the text about expiry, the
 * other the text about the clock.
 */
const refusedPackage = {
  status: "blocked",
  checks: { ...preparedShow().showReadiness.checks, packageValidated: false },
} as const;

// The prepared show has 250 cues, so index 249 is the last one and disables Next, while index 0
// disables Previous. Stepping carries the "cue_boundary" key and the position even when it is
// enabled.
test.each<{
  readonly name: string;
  readonly change?: SnapshotChange;
  /**
   * Null has to be written out to mean that there is no current cue, because a row that omits the
   * index gets 0.
   */
  readonly currentIndex?: number | null;
  readonly isQlabArmed?: boolean;
  readonly control: keyof ConsoleControlStates;
  readonly state: readonly [disabled: boolean, reasonKey: string | null, reason?: string];
}>([
  {
    name: "without a show, stepping is disabled",
    change: { package: null, phase: "no_package", localStatus: "not_ready" },
    currentIndex: null,
    control: "nextState",
    state: [
      true,
      "show_required",
      "Sign in to Orrivane Cue, sync a finalized show, then rehearse or go Live.",
    ],
  },
  {
    name: "Previous is disabled at the first cue",
    control: "previousState",
    state: [true, "cue_boundary", "Line 1 / 250"],
  },
  {
    name: "Next is enabled at the first cue",
    control: "nextState",
    state: [false, "cue_boundary", "Line 1 / 250"],
  },
  {
    name: "Next is disabled at the last cue",
    currentIndex: 249,
    control: "nextState",
    state: [true, "cue_boundary", "Line 250 / 250"],
  },
  {
    name: "QLab disables stepping",
    isQlabArmed: true,
    control: "nextState",
    state: [true, "qlab_control", "QLab is running the show. Switch to manual to cue from here."],
  },
  {
    name: "QLab doesn't disable the blackout",
    isQlabArmed: true,
    control: "blackoutState",
    state: [false, null],
  },
  {
    name: "an unreadable copy disables the blackout",
    change: { localStatus: "blocked" },
    control: "blackoutState",
    state: [true, "projection_not_ready"],
  },
  {
    name: "a live show that isn't ready can't be stepped",
    change: { phase: "live", localStatus: "blocked" },
    control: "nextState",
    state: [true, "projection_not_ready", "Controls are paused."],
  },
  {
    name: "a rehearsal warning doesn't prevent the start",
    change: { showReadiness: { status: "warning" } },
    control: "liveDisabled",
    state: [false, null],
  },
  {
    name: "an expired copy prevents the start",
    change: { showReadiness: refusedPackage, package: { notAfter: "2026-01-01T00:00:00.000Z" } },
    control: "liveDisabled",
    state: [
      true,
      "show_not_ready",
      "This PC's show copy has expired. Refresh projects, then sync the show again before entering DOZ.",
    ],
  },
  {
    name: "a clock that was set back prevents the start",
    change: { showReadiness: refusedPackage },
    control: "liveDisabled",
    state: [
      true,
      "show_not_ready",
      "Saved shows stay closed because this computer's date has gone back. If today's date is right, go online and sign in: they open again.",
    ],
  },
  {
    name: "a full disk prevents the start",
    change: {
      showReadiness: {
        status: "blocked",
        checks: { ...preparedShow().showReadiness.checks, recoveryLedgerWritable: false },
      },
    },
    control: "liveDisabled",
    state: [true, "show_not_ready", "This computer cannot save the show. The disk may be full or read-only."],
  },
  {
    name: "the next show can start before the phones know that the last one has ended",
    change: { cloudEnd: { retryAvailable: true, unconfirmed: true } },
    control: "liveDisabled",
    state: [false, null],
  },
  {
    name: "the end of the last show must be saved before the next one can start",
    change: { cloudEnd: { retryAvailable: true, localRecoveryFailed: true } },
    control: "liveDisabled",
    state: [true, "show_not_ready", "Finish the pending End Show cleanup first."],
  },
  {
    name: "an intermission requires the phones",
    change: { phoneControl: { status: "replaced" } },
    control: "intermission",
    state: [true, "phone_control_unavailable", "Another controller took over"],
  },
])("$name", ({ change = {}, currentIndex = 0, isQlabArmed = false, control, state }) => {
  const states = presentControlStates({ snapshot: preparedShow(change), currentIndex, isQlabArmed });
  const [disabled, reasonKey, reason] = state;
  // The reason is added only if the row gives one. Passing it as undefined would demand that the
  // state has none, and the blackout row with QLab would fail, since an enabled state can carry a
  // hint too.
  expect(states[control]).toMatchObject({ disabled, reasonKey, ...(reason && { reason }) });
});

// Ending and blackout look at the live phase before the blocked copy or the pending end. Stepping
// has no such exception, so Next is disabled although index 3 is not at a boundary.
test("a live show can always be blacked out and ended", () => {
  const snapshot = liveAt(3, preparedShow({ localStatus: "blocked", cloudEnd: { retryAvailable: true } }));
  const states = presentControlStates({ snapshot, currentIndex: 3, isQlabArmed: false });
  // Despite its name, liveDisabled is a whole control state, so its own flag is read here.
  expect([states.liveDisabled.disabled, states.blackoutState.disabled]).toEqual([false, false]);
  expect(states.nextState.disabled).toBe(true);
});
