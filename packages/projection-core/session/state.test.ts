/*
 * Runs sequences of commands through the state function and checks the complete resulting state.
 * Most of it is a table: each case gives a starting point, the commands and the fields that should
 * differ afterwards. The cases concentrate on commands that depend on earlier state, such as moves
 * before readiness, a lost window, standby against the test card, and the cloud falling behind. A
 * separate test covers which object is returned.
 */
import { expect, test } from "vitest";
import {
  applyProjectionV1Command,
  createInitialProjectionV1State,
  type ProjectionV1Command,
  type ProjectionV1State,
} from "./state";

/**
 * Shared starting point: a window that has passed its checks and shows cue 3. It doesn't set the
 * acknowledged cue, which stays at the initial 0 unless a case overrides it.
 */
const READY: Partial<ProjectionV1State> = {
  localProjectionIndex: 3,
  localProjectionStatus: "ready",
  readiness: { ready: true, reason: null },
};

type Case = {
  readonly name: string;
  /**
   * Overrides for the initial state. Without it a case starts closed, not ready and on cue 0.
   */
  readonly from?: Partial<ProjectionV1State>;
  /**
   * Applied from left to right, each to the result of the one before.
   */
  readonly commands: readonly ProjectionV1Command[];
  /** Differences from the initial state. */
  readonly changes: Partial<ProjectionV1State>;
};

const moveTo = (sequence: number): ProjectionV1Command => ({ type: "operator/move_to_sequence", sequence });

/**
 * The cloud cases follow from comparing the projected cue with the acknowledged one. Offline with
 * both at 3, a move to 6 gives 6 against 3, so a resync is needed. With a connected cloud the same
 * move leaves the resync status at "none". When cue 3 is acknowledged while cue 3 is projected,
 * the two agree and the status returns to "none", but the pending cue 4 stays because it isn't the
 * one acknowledged.
 */
const CASES: readonly Case[] = [
  {
    name: "a move before readiness only changes the requested cue",
    from: { standbyActive: true },
    commands: [moveTo(7)],
    changes: { operatorIntentIndex: 7 },
  },
  {
    name: "readiness moves the projection to the requested cue",
    commands: [moveTo(7), { type: "projection/readiness_passed" }],
    changes: { ...READY, operatorIntentIndex: 7, localProjectionIndex: 7 },
  },
  {
    name: "readiness with a specific cue doesn't change the operator's cue",
    from: { operatorIntentIndex: 7 },
    commands: [{ type: "projection/readiness_passed", initialSequence: 0 }],
    changes: { ...READY, localProjectionIndex: 0 },
  },
  {
    name: "a move ends the test card but not the blackout",
    from: { ...READY, testCardActive: true, blackoutActive: true },
    commands: [moveTo(4)],
    changes: { operatorIntentIndex: 4, localProjectionIndex: 4, testCardActive: false },
  },
  {
    name: "a move while the window is lost doesn't change the projection",
    from: { ...READY, standbyActive: true },
    commands: [{ type: "projection/window_disconnected" }, moveTo(4)],
    changes: {
      operatorIntentIndex: 4,
      localProjectionStatus: "disconnected",
      lastError: "Projection window disconnected.",
    },
  },
  {
    name: "a window that comes back is ready immediately",
    from: { ...READY, localProjectionStatus: "disconnected", lastError: "gone" },
    commands: [{ type: "projection/window_connected" }],
    changes: { localProjectionStatus: "ready", lastError: null },
  },
  {
    name: "a window that opens before readiness has the status opening",
    commands: [{ type: "projection/window_connected" }],
    changes: { localProjectionStatus: "opening" },
  },
  {
    name: "failed readiness makes a ready projection stale",
    from: READY,
    commands: [{ type: "projection/readiness_failed", reason: "Overflow." }],
    changes: {
      localProjectionStatus: "stale",
      readiness: { ready: false, reason: "Overflow." },
      lastError: "Overflow.",
    },
  },
  {
    name: "failed readiness does not make a closed projection stale",
    commands: [{ type: "projection/readiness_failed", reason: "Overflow." }],
    changes: { readiness: { ready: false, reason: "Overflow." }, lastError: "Overflow." },
  },
  {
    name: "standby replaces the test card",
    from: { testCardActive: true },
    commands: [{ type: "operator/standby", active: true }],
    changes: { standbyActive: true, testCardActive: false },
  },
  {
    name: "switching the test card off keeps standby",
    from: { standbyActive: true },
    commands: [{ type: "operator/test_card", active: false }],
    changes: {},
  },
  {
    name: "a move away from the acknowledged cue requires a resync once the cloud is offline",
    from: { ...READY, cloudStatus: "offline", cloudAckIndex: 3 },
    commands: [moveTo(6)],
    changes: { operatorIntentIndex: 6, localProjectionIndex: 6, cloudResyncStatus: "needed" },
  },
  {
    name: "a further move respects the operator's decision to skip the resync",
    from: { ...READY, cloudStatus: "offline", cloudAckIndex: 2, cloudResyncStatus: "skipped" },
    commands: [moveTo(6)],
    changes: { operatorIntentIndex: 6, localProjectionIndex: 6 },
  },
  {
    name: "a connected cloud follows a move automatically",
    from: { ...READY, cloudAckIndex: 3 },
    commands: [moveTo(6)],
    changes: { operatorIntentIndex: 6, localProjectionIndex: 6 },
  },
  {
    name: "an acknowledgement of the current cue completes the resync, but not a later publish",
    from: {
      ...READY,
      cloudAckIndex: 1,
      cloudPendingIndex: 4,
      cloudStatus: "offline",
      cloudResyncStatus: "accepted",
      lastError: "offline",
    },
    commands: [{ type: "cloud/publish_accepted", sequence: 3 }],
    changes: { cloudAckIndex: 3, cloudStatus: "connected", cloudResyncStatus: "none", lastError: null },
  },
  {
    name: "a failed publish clears the pending cue",
    from: { ...READY, cloudAckIndex: 1, cloudPendingIndex: 3 },
    commands: [{ type: "cloud/publish_failed", sequence: null }],
    changes: {
      cloudPendingIndex: null,
      cloudStatus: "offline",
      cloudResyncStatus: "needed",
      lastError: "Cloud publish failed.",
    },
  },
];

test.each(CASES)("$name", ({ from, commands, changes }) => {
  // Test modules run in strict mode, so assigning to a field of the frozen state throws. The
  // freeze is shallow and doesn't cover the nested `readiness` object.
  const start = Object.freeze({ ...createInitialProjectionV1State(), ...from });
  // The expectation is built from the full starting state, so a field that changes without being
  // listed fails the case too.
  expect(commands.reduce(applyProjectionV1Command, start)).toEqual({ ...start, ...changes });
});

test("returns a new state for each known command, and the same one for any other", () => {
  const state = createInitialProjectionV1State();
  // Blackout is already off, so no value changes, yet a new object is still expected. A different
  // reference therefore doesn't prove that anything changed.
  expect(applyProjectionV1Command(state, { type: "operator/blackout", active: false })).not.toBe(state);
  // The double cast gets a type past the compiler that the union doesn't contain, as data from
  // elsewhere could.
  const unknown = { type: "operator/dance" } as unknown as ProjectionV1Command;
  // `toBe` compares references: an unknown command must hand back the very same object, not an
  // equal copy.
  expect(applyProjectionV1Command(state, unknown)).toBe(state);
});
