/*
 * Checks reduceConnectedControlEvent with one event at a time. Each test starts from a station and
 * a cloud that agree on cue 4, changes a few inputs, and compares the resulting memory and state.
 * The cases cover recovery after a lost stream, blackouts, snapshots, intermissions, takeover, the
 * end of a session and the id of a performance.
 */
import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { expect, test } from "vitest";
import {
  type ConnectedControlEventInput,
  type ControlSessionState,
  reduceConnectedControlEvent,
} from "./reduce-control-event";

const NOW = Date.parse("2026-10-01T20:15:00Z");
const LATER = NOW + 60_000;

/** A live show at cue 4, with the phones in step. */
const inStep: ControlSessionState = {
  status: "connected",
  resyncStatus: "none",
  leaseGeneration: 2,
  viewerCount: 40,
  cloudAckIndex: 4,
  cloudPendingIndex: null,
  cloudLive: true,
  cloudBlackout: false,
  intermissionUntil: null,
  lastCloudEvent: null,
};

type Change = Partial<ConnectedControlEventInput>;

/**
 * Fills in an input in which nothing is wrong, so that a test names only what differs. The change
 * is spread last and therefore wins over the defaults.
 */
function reduce(event: ConnectedControlEventInput["event"], change: Change = {}) {
  const state = change.state ?? inStep;
  const { patches, ...result } = reduceConnectedControlEvent({
    event,
    state,
    projection: { ...createInitialProjectionV1State(), localProjectionIndex: 4, showLive: true },
    leaseGeneration: 2,
    targetSnapshotKnown: true,
    targetResyncRequired: false,
    snapshotLivePending: false,
    localIntentChanged: false,
    streamFailures: 0,
    broadcastId: null,
    currentLeaseEvent: true,
    now: NOW,
    ...change,
  });
  // Applies the patches in order, a later one overriding an earlier one. The empty target keeps
  // the shared inStep object unchanged for the next test.
  return { ...result, state: Object.assign({}, state, ...patches) as ControlSessionState };
}

const live = (index: number, active = true) => ({ type: "show_live", index, payload: { active } });

/** A new stream from the same target has just started. */
const recovered: Change = {
  snapshotLivePending: true,
  targetResyncRequired: true,
  streamFailures: 2,
};

// The station is at cue 4 in all of these cases, and a resync is already required. Only a matching
// cue, from this station's own command and with no option changed, lifts that requirement.
test.each<{
  name: string;
  event: ReturnType<typeof live>;
  change?: Change;
  resync: string;
  isRequired: boolean;
}>([
  { name: "reports the same cue: nothing to do", event: live(4), resync: "none", isRequired: false },
  { name: "is behind", event: live(3), resync: "needed", isRequired: true },
  { name: "is ahead", event: live(5), resync: "blocked", isRequired: true },
  {
    name: "reports the same cue, but an option was changed meanwhile",
    event: live(4),
    change: { localIntentChanged: true },
    resync: "needed",
    isRequired: true,
  },
  {
    name: "reports the same cue, but of another station's command",
    event: live(4),
    change: { currentLeaseEvent: false },
    resync: "needed",
    isRequired: true,
  },
])("after a lost stream the cloud $name", ({ event, change, resync, isRequired }) => {
  const result = reduce(event, { ...recovered, ...change });
  expect(result.state.resyncStatus).toBe(resync);
  // The "show_live" completes the snapshot and resets the failures even when a resync is still
  // required.
  expect(result).toMatchObject({
    targetResyncRequired: isRequired,
    snapshotLivePending: false,
    streamFailures: 0,
  });
});

// The station itself shows no blackout, so the status is "needed" in both cases. Only somebody
// else's command also makes the full state compulsory.
test.each([
  { name: "this station's", currentLeaseEvent: true, isRequired: false },
  { name: "somebody else's", currentLeaseEvent: false, isRequired: true },
])("$name blackout asks for a resync: $isRequired", ({ currentLeaseEvent, isRequired }) => {
  const result = reduce({ type: "viewer_blackout", payload: { active: true } }, { currentLeaseEvent });
  expect(result.targetResyncRequired).toBe(isRequired);
  expect(result.state).toMatchObject({ cloudBlackout: true, resyncStatus: "needed" });
});

// A cloudLive of null means that it isn't known whether the show is live, and is treated like a
// live show. Only false lets a different cue pass. A snapshot without an index counts as a
// different cue.
test.each([
  { name: "the same cue", index: 4, cloudLive: null, isRequired: false },
  { name: "another cue", index: 3, cloudLive: null, isRequired: true },
  { name: "no cue", index: undefined, cloudLive: null, isRequired: true },
  { name: "another cue of a show that is not live", index: 3, cloudLive: false, isRequired: false },
])("a snapshot of $name asks for a resync: $isRequired", ({ index, cloudLive, isRequired }) => {
  const payload = { blackout: true, operatorSettings: { qlabControlEnabled: true } };
  // Starts before the first report, so that the test also sees the snapshot turn "connecting" into
  // "connected".
  const state = { ...inStep, status: "connecting", cloudLive } as const;
  const result = reduce({ type: "snapshot", index, payload }, { state, targetSnapshotKnown: false });
  expect(result.targetResyncRequired).toBe(isRequired);
  expect(result).toMatchObject({ targetSnapshotKnown: true, qlabControlEnabled: true });
  expect(result.state).toMatchObject({ status: "connected", cloudBlackout: true });
});

// An end equal to NOW is already over. A "show_live" normally ends the intermission, but not when
// it merely completes a snapshot of a live show. A ping changes nothing.
test.each([
  { event: { type: "show_intermission", payload: { active: true, until: LATER } }, until: LATER },
  { event: { type: "show_intermission", payload: { active: true, until: NOW } }, until: null },
  { event: { type: "show_intermission", payload: { active: false, until: LATER } }, until: null },
  { event: { type: "snapshot", payload: { intermissionUntil: LATER } }, until: LATER },
  { event: { type: "move_to_sequence", index: 5 }, until: null },
  { event: live(4), until: null },
  { event: live(4), change: { snapshotLivePending: true }, until: NOW + 1 },
  { event: { type: "ping" }, until: NOW + 1 },
])("$event leaves an intermission until $until", ({ event, change, until }) => {
  // NOW + 1 differs from both LATER and null, so an untouched value can't be mistaken for one that
  // was set.
  const state = { ...inStep, intermissionUntil: NOW + 1 };
  expect(reduce(event, { ...change, state }).state.intermissionUntil).toBe(until);
});

test("an event of a newer lease reports a takeover, and its content is ignored", () => {
  // Generation 3 is above the station's 2. Cue 9 must not reach cloudAckIndex, which stays at 4.
  const result = reduce({ ...live(9), operatorLeaseGeneration: 3 });
  expect(result).toMatchObject({ takeover: true, state: { cloudAckIndex: 4 } });
});

test("a session that the service has ended is offline", () => {
  // "offline" has to win over the "connected" that the patch for every event sets first.
  const result = reduce({ type: "session_timeout" });
  expect(result).toMatchObject({ sessionTimeout: true, state: { status: "offline", viewerCount: 0 } });
});

test("a performance keeps its first id, and long ids are ignored", () => {
  // The limit is 128 characters, so the id of 129 is dropped without affecting the rest of the
  // event.
  const named = (broadcastId: string) => ({ ...live(4), payload: { active: true, broadcastId } });
  expect(reduce(named("evening")).broadcastId).toBe("evening");
  expect(reduce(named("evening"), { broadcastId: "matinee" }).broadcastId).toBe("matinee");
  expect(reduce(named("x".repeat(129))).broadcastId).toBeNull();
});
