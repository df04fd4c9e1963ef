/*
 * Covers the life of an offline event: creation with defaults, appending to the ledger of its own
 * show, and the change from pending to accepted. Events get explicit ids where a test has to
 * address them. Ledger functions return new ledgers, so each step's result is kept in its own
 * variable and can be checked separately.
 */
import { expect, test } from "vitest";
import {
  appendLedgerEvent,
  createOfflineEvent,
  createOfflineLedger,
  createOfflineLedgerForShow,
  ledgerHasPendingEvents,
  markEventAcceptedLater,
  markEventFailed,
  type OfflineEventInput,
  pendingLedgerEvents,
} from "./offline-ledger";

const show = { tenantId: "t", showId: "s", jobId: "j" };
const input: OfflineEventInput = { ...show, commandType: "blackout" };

test("adds missing values and reads the clock only once", () => {
  // The clock advances by 1 ms per reading. A second reading would give 19:30:00.001Z in one of
  // the timestamps and fail the comparison.
  let reading = Date.UTC(2025, 0, 31, 19, 30);
  // Sequence 0 has to survive, while the null output has to become "main".
  const event = createOfflineEvent({ ...input, sequence: 0, outputId: null }, { now: () => reading++ });
  expect(event).toStrictEqual({
    ...show,
    id: expect.stringMatching(/^offline-event-\d+$/),
    broadcastId: null,
    outputId: "main",
    commandId: "cmd-2025-01-31T19:30:00.000Z",
    commandType: "blackout",
    sequence: 0,
    lineId: null,
    issuedAt: "2025-01-31T19:30:00.000Z",
    localAppliedAt: "2025-01-31T19:30:00.000Z",
    cloudPublishStatus: "not_attempted",
  });
});

test("only increments its counter for ids that it creates itself", () => {
  const numbers = [
    createOfflineEvent(input),
    createOfflineEvent({ ...input, id: "own" }),
    createOfflineEvent(input),
  ]
    .filter((event) => event.id !== "own")
    .map((event) => Number(event.id.replace("offline-event-", "")));
  // Earlier tests have already advanced the shared counter, so only the distance of 1 is checked,
  // not the numbers themselves.
  expect(numbers).toEqual([numbers[0], Number(numbers[0]) + 1]);
});

test("keeps an event pending until the cloud has accepted it, and ignores later failures", () => {
  const empty = createOfflineLedger(show);
  const recorded = ["a", "b"].reduce(
    (ledger, id) => appendLedgerEvent(ledger, createOfflineEvent({ ...input, id })),
    empty,
  );
  const failed = markEventFailed(recorded, "a");
  // Acceptance still works after a failure. The second failure then meets an accepted event and
  // must leave it alone.
  const accepted = markEventFailed(markEventAcceptedLater(failed, "a"), "a");
  expect(pendingLedgerEvents(failed).map((event) => event.cloudPublishStatus)).toEqual([
    "failed",
    "not_attempted",
  ]);
  expect(pendingLedgerEvents(accepted).map((event) => event.id)).toEqual(["b"]);
  expect(ledgerHasPendingEvents(markEventAcceptedLater(accepted, "b"))).toBe(false);
  // The first ledger is still empty, which shows that appending copies the list and doesn't extend
  // it in place.
  expect(empty.events).toEqual([]);
});

// In the first case both ids differ, and the message names showId because it is compared first.
test.each([
  { name: "show before tenant", event: { tenantId: "x", showId: "x" }, field: "showId" },
  { name: "job", event: { jobId: "x" }, field: "jobId" },
  { name: "output", event: { outputId: "screen-b" }, field: "outputId" },
] as const)("refuses an event of another $name", ({ event, field }) => {
  expect(() =>
    appendLedgerEvent(createOfflineLedger(show), createOfflineEvent({ ...input, ...event })),
  ).toThrow(`Cannot append a local projection event for a different ${field}.`);
});

test("refuses a ledger without a show", () => {
  // showId and jobId are both blank here. The message names showId because it is checked before
  // jobId.
  expect(() => createOfflineLedger({ ...show, showId: " ", jobId: "" })).toThrow(
    "Offline ledger requires a showId.",
  );
  expect(() => createOfflineLedgerForShow("")).toThrow("Offline ledger requires a showId.");
});
