/*
 * Checks the three parts of a cloud resync: the automatic status for a connected cloud, the
 * decision whether to ask the operator, and the snapshot published after a manual confirmation.
 * States are built from the initial state plus a few changes, and one shared ledger supplies a
 * pending event. The expected messages are compared in full, so both their wording and their order
 * are fixed here.
 */
import { expect, test } from "vitest";
import {
  buildProjectionCloudResyncSnapshotIntent,
  deriveProjectionConnectedResyncStatus,
  evaluateProjectionCloudResync,
} from "./cloud-resync";
import { appendLedgerEvent, createOfflineEvent, createOfflineLedger } from "./offline-ledger";
import type { ProjectionScope } from "./scope";
import { createInitialProjectionV1State, type ProjectionV1State } from "./state";

const show = { tenantId: "t", showId: "s", jobId: "j" };
/**
 * "main" is the only output a resync accepts. Cases that expect another result replace single
 * fields of this scope.
 */
const scope: ProjectionScope = { ...show, outputId: "main" };
/**
 * Later spreads win, so `changes` override the initial values. Fields a case doesn't mention keep
 * their initial values, and some expectations below rely on these.
 */
const stateWith = (changes: Partial<ProjectionV1State>): ProjectionV1State => ({
  ...createInitialProjectionV1State(),
  ...changes,
});
/**
 * The failed publish keeps the event pending, which is why "e-1" turns up in the messages and the
 * snapshot below.
 */
const ledger = appendLedgerEvent(
  createOfflineLedger(show),
  createOfflineEvent({ ...show, id: "e-1", commandType: "blackout", cloudPublishStatus: "failed" }),
);

// `cloud` holds the cue index, live flag and blackout flag. The local show is live in every case.
// A cloud at 6 against a local 4 blocks only while the cloud is live; an idle one may be
// overwritten. The first case also shows that a missing local cue is decided before the unknown
// cloud values, which alone would give "needed".
test.each([
  {
    name: "no local cue, and an unknown cloud state",
    local: null,
    cloud: [null, null, null],
    status: "blocked",
  },
  { name: "an unreported blackout", local: 3, cloud: [3, true, null], status: "needed" },
  { name: "a live cloud ahead", local: 4, cloud: [6, true, false], status: "blocked" },
  { name: "an idle cloud ahead", local: 4, cloud: [6, false, false], status: "needed" },
  { name: "a different blackout", local: 4, cloud: [4, true, true], status: "needed" },
  { name: "an idle cloud on the same cue", local: 4, cloud: [4, false, false], status: "needed" },
  { name: "identical states", local: 4, cloud: [4, true, false], status: "none" },
] as const)("$name: $status", ({ local, cloud, status }) => {
  const state = stateWith({ localProjectionIndex: local, showLive: true });
  expect(deriveProjectionConnectedResyncStatus(state, cloud[0], cloud[1], cloud[2])).toBe(status);
});

// These are the outcomes without a prompt. Cases that leave out the scope skip the scope check,
// even if they pass a ledger. Several cases fix the order of the checks: with local 5 and cloud 7
// the result is "blocked" although the operator has already skipped, and equal cues give "none"
// although the status still says "needed".
test.each([
  {
    name: "is blocked by a ledger of another show",
    state: { localProjectionIndex: 3 },
    scope: { ...scope, showId: "x" },
    offlineLedger: ledger,
    status: "blocked",
    messages: ["Offline ledger showId does not match the resync scope."],
  },
  {
    name: "only works for the main output",
    state: { localProjectionIndex: 3 },
    scope: { ...scope, outputId: "screen-b" },
    offlineLedger: ledger,
    status: "blocked",
    messages: ['Projection V1 only supports outputId "main".'],
  },
  {
    name: "never moves back a cloud that is ahead",
    state: { localProjectionIndex: 5, cloudAckIndex: 7, cloudResyncStatus: "skipped" },
    status: "blocked",
    messages: [
      "Local projection index (5) differs from cloud acknowledged index (7).",
      "Cloud acknowledgement is ahead of local projection; manual resync snapshot is blocked.",
    ],
  },
  {
    name: "asks only once",
    state: { localProjectionIndex: 7, cloudAckIndex: 5, cloudResyncStatus: "skipped" },
    status: "already_resolved",
    messages: [
      "Local projection index (7) differs from cloud acknowledged index (5).",
      "Manual cloud resync was skipped by the operator.",
    ],
  },
  {
    name: "is not needed for equal cues",
    state: { localProjectionIndex: 7, cloudAckIndex: 7, cloudResyncStatus: "needed" },
    status: "none",
    messages: ["Local projection and cloud acknowledgement are aligned with no pending ledger events."],
  },
  {
    name: "waits while the cloud is offline",
    state: { localProjectionIndex: 7, cloudAckIndex: 7, cloudStatus: "offline" },
    offlineLedger: ledger,
    status: "waiting_for_cloud",
    messages: [
      "Offline ledger has 1 pending event(s): e-1.",
      "Cloud is offline; waiting before showing a manual cloud resync prompt.",
    ],
  },
  {
    name: "waits for a pending acknowledgement",
    state: { localProjectionIndex: 7, cloudAckIndex: 5 },
    status: "waiting_for_cloud",
    messages: [
      "Local projection index (7) differs from cloud acknowledged index (5).",
      "Local projection is awaiting normal cloud acknowledgement; manual cloud resync is not yet required.",
    ],
  },
] as const)("$name", ({ state, status, messages, ...input }) => {
  const decision = evaluateProjectionCloudResync({ ...input, state: stateWith(state) });
  // Extra fields of the decision are ignored, but the `messages` array has to match completely,
  // including its length.
  expect(decision).toMatchObject({ status, messages, prompt: null });
});

// Either reason is enough for a prompt: a resync status of "needed" in the first case, a pending
// event in the second. With an unknown acknowledgement no difference can be given, so the text
// says that instead. "recovering" doesn't hold the prompt back as "offline" does.
test.each([
  {
    state: { localProjectionIndex: 7, cloudAckIndex: 5, cloudResyncStatus: "needed" },
    offlineLedger: undefined,
    facts: "Local projection index 7 and cloud acknowledged index 5 differ by 2.",
  },
  {
    state: { localProjectionIndex: 2, cloudAckIndex: null, cloudStatus: "recovering" },
    offlineLedger: ledger,
    facts: "Cloud acknowledged index is unknown. 1 offline ledger event(s) are still pending cloud publish.",
  },
] as const)("asks the operator and shows $facts", ({ state, offlineLedger, facts }) => {
  const decision = evaluateProjectionCloudResync({ state: stateWith(state), offlineLedger, scope });
  expect(decision.status).toBe("prompt_required");
  expect(decision.prompt?.body).toBe(
    `${facts} Confirm to publish a manual snapshot of the current projection state to cloud.`,
  );
});

// Strict equality also fails on additional keys, so a field added to the snapshot has to be added
// here. Values not set in `state`, such as the preset and the acknowledged index 0, come from the
// initial state.
test("publishes the state of the projection with the events that the cloud has missed", () => {
  const state = stateWith({ localProjectionIndex: 2, blackoutActive: true, language: "fr" });
  const issuedAt = "2025-01-31T19:30:00.000Z";
  expect(
    buildProjectionCloudResyncSnapshotIntent({ scope, issuedAt, state, offlineLedger: ledger }),
  ).toStrictEqual({
    kind: "cloud-resync/snapshot_intent",
    scope,
    issuedAt,
    localProjectionIndex: 2,
    cloudAckIndex: 0,
    showLive: false,
    blackoutActive: true,
    standbyActive: false,
    testCardActive: false,
    hideCharacterNames: false,
    showPreviousLine: true,
    language: "fr",
    presetId: "projection-default",
    pendingLedgerEventIds: ["e-1"],
  });
});

// Each message is only a part of the full error text. The blank tenant would not match the ledger
// either, but the scope itself is checked first. The last case needs a cue index, since a null
// index would throw before the ledger is compared.
test.each([
  { name: "a blank tenant", scope: { ...scope, tenantId: " " }, index: 2, message: "requires tenantId." },
  { name: "no cue shown", scope, index: null, message: "snapshot requires a localProjectionIndex." },
  {
    name: "a ledger of another show",
    scope: { ...scope, jobId: "x" },
    index: 2,
    message: "ledger jobId does not match",
  },
])("publishes nothing with $name", ({ scope, index, message }) => {
  const state = stateWith({ localProjectionIndex: index });
  expect(() =>
    buildProjectionCloudResyncSnapshotIntent({ scope, issuedAt: "", state, offlineLedger: ledger }),
  ).toThrow(message);
});
