/*
 * Drives ConnectedControlStream through rotations with fake timers and hand-fed streams. The open
 * callback of station records a listener for each stream, so a test can send events to it or close
 * it at will. Index 0 is the first stream opened, and later indexes are its candidates or
 * successors. The expected times are exact because the random value is fixed and the clocks move
 * only when a test advances them.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import type { ConnectedControlEvent } from "../protocol/control-event";
import { ConnectedControlStream, type ControlStreamContext } from "./connected-control-stream";
import type { EventListener } from "./follow-events";

const MINUTE = 60_000;
const LEASE_ID = "7e2f3c1a-90b4-4d5e-8f6a-1b2c3d4e5f60";

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "info").mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

interface OpenStream extends EventListener {
  readonly close: (error?: unknown) => Promise<void>;
}

/** A station in step with its phones, at cue 4 after nine commands. */
function station({ isPromotable = true } = {}) {
  const streams: OpenStream[] = [];
  const events: string[] = [];
  const failures: ConnectedControlClientError[] = [];
  const context: ControlStreamContext = {
    target: "https://api.example.com/control-channel",
    scope: "tenant:job",
    credential: "first",
    leaseId: LEASE_ID,
    leaseGeneration: 2,
    expiresAt: Number.POSITIVE_INFINITY,
    authorityKey: "operator",
    key: "operator, texts",
  };
  // Kept in a holder, because the stream asks for its context anew at each step, and a test may
  // swap it meanwhile.
  const current = { context };
  const stream = new ConnectedControlStream({
    current: () => current.context,
    // Stays pending until the test calls close; an abort by the stream does not settle it.
    open: (_, listener) =>
      new Promise((resolve, reject) => {
        const close = async (error?: unknown) => {
          if (error) reject(error);
          else resolve();
          await vi.advanceTimersByTimeAsync(0);
        };
        streams.push({ ...listener, close });
      }),
    onEvent: ({ type, publishSequence = "" }) => events.push(`${type}${publishSequence}`),
    isPromotable: () => isPromotable,
    onFailure: (failure) => failures.push(failure),
    random: () => 0,
  });
  const at = (index: number): OpenStream => {
    const open = streams[index];
    if (!open) throw new Error(`There are ${streams.length} streams, and none at ${index}.`);
    return open;
  };
  return { stream, streams, at, events, failures, current };
}

const own = (type: string, publishSequence: number, rest: object = {}): ConnectedControlEvent => ({
  type,
  publishSequence,
  operatorLeaseId: LEASE_ID,
  operatorLeaseGeneration: 2,
  publisherId: `projector-${LEASE_ID}`,
  ...rest,
});

/**
 * Both carry sequence 9, so the candidate's proof ends there and a later command 9 counts as a
 * repeat.
 */
const snapshot = own("snapshot", 9, { index: 4, payload: { blackout: false } });
const live = own("show_live", 9, { index: 4, payload: { active: true } });

/**
 * Leaves stream 0 active and stream 1 as its candidate, 55 minutes after the start.
 */
async function startAndRotate(options?: { readonly isPromotable?: boolean }) {
  const started = station(options);
  started.stream.start();
  await vi.advanceTimersByTimeAsync(55 * MINUTE);
  expect(started.streams).toHaveLength(2);
  return started;
}

test("the new stream takes over after snapshot, live and ping, and repeats no event", async () => {
  const { at, events } = await startAndRotate();
  for (const event of [snapshot, live]) at(1).onEvent(event);
  expect(at(0).signal.aborted).toBe(false);
  at(1).onEvent({ type: "ping" });
  expect(at(0).signal.aborted).toBe(true);
  // The old stream has ended, so its command 10 is ignored. Of the new one's commands, 9 is
  // covered by the snapshot and 10 is reported.
  at(0).onEvent(own("move_to_sequence", 10));
  for (const sequence of [9, 10]) at(1).onEvent(own("move_to_sequence", sequence));
  expect(events).toEqual(["move_to_sequence10"]);
});

test.each([
  { name: "a snapshot without a timestamp", sent: [{ type: "snapshot", payload: { blackout: false } }] },
  { name: "a snapshot after another's command", sent: [{ ...snapshot, operatorLeaseGeneration: 1 }] },
  { name: "a live event before the snapshot", sent: [live] },
  {
    name: "a blackout without a publisher",
    sent: [snapshot, live, { type: "ping" }, { type: "viewer_blackout", payload: { active: true } }],
  },
])("a new stream with $name is closed, and another one follows after 30 seconds", async ({ sent }) => {
  // The last row would pass as a full proof. Refusing promotion keeps that stream a candidate
  // until its blackout arrives.
  const { at, streams } = await startAndRotate({ isPromotable: false });
  for (const event of sent) at(1).onEvent(event);
  expect([at(0).signal.aborted, at(1).signal.aborted]).toEqual([false, true]);
  await vi.advanceTimersByTimeAsync(29_999);
  expect(streams).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1);
  expect(streams).toHaveLength(3);
});

test("after three failed attempts it waits longer, unless the old stream would end before", async () => {
  const { stream, streams } = station();
  stream.start();
  await vi.advanceTimersByTimeAsync(30 * MINUTE);
  stream.rotate();
  // Each attempt lasts 30 seconds, and the next one starts 30 seconds later.
  await vi.advanceTimersByTimeAsync(2.5 * MINUTE);
  // Attempts began at 30, 31 and 32 minutes, which makes four streams with the first. The third
  // failed at 32.5, and the next waits until 37.5.
  expect(streams).toHaveLength(4);
  await vi.advanceTimersByTimeAsync(5 * MINUTE - 1);
  expect(streams).toHaveLength(4);
  await vi.advanceTimersByTimeAsync(1);
  expect(streams).toHaveLength(5);
  stream.start();
  // Attempts now begin at the ages of 55, 56, 57, 58 and 59 minutes, which makes streams 7 to 11.
  // A five-minute wait after the third would last until 62.5.
  await vi.advanceTimersByTimeAsync(55 * MINUTE);
  expect(streams).toHaveLength(7);
  await vi.advanceTimersByTimeAsync(4.5 * MINUTE);
  expect(streams).toHaveLength(11);
});

test("the end of a session is reported even before the new stream has taken over", async () => {
  const { at, events } = await startAndRotate();
  // Other events of a candidate only add to its proof; this one goes to the station at once.
  at(1).onEvent({ type: "session_timeout" });
  expect(events).toEqual(["session_timeout"]);
});

// Rotation comes five minutes before the advertised end, but not before five minutes: 2 gives 5,
// and 30 gives 25. With 90 it stays at the default 55.
test.each([
  { advertisedMs: 2 * MINUTE, rotatesAfterMs: 5 * MINUTE },
  { advertisedMs: 30 * MINUTE, rotatesAfterMs: 25 * MINUTE },
  { advertisedMs: 90 * MINUTE, rotatesAfterMs: 55 * MINUTE },
])("a stream said to last $advertisedMs ms is replaced after $rotatesAfterMs", async (row) => {
  const { stream, streams, at } = station();
  stream.start();
  // The stream is opened in a microtask, so at(0) would throw before this.
  await vi.advanceTimersByTimeAsync(0);
  at(0).onEvent({ type: "hello", streamLifetimeMs: row.advertisedMs });
  await vi.advanceTimersByTimeAsync(row.rotatesAfterMs - 1);
  expect(streams).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(streams).toHaveLength(2);
});

// A close after 40 minutes shortens the expected lifetime, so the next stream is replaced at 35.
// One after 9 minutes leaves the default.
test.each([
  { closedAfterMs: 40 * MINUTE, nextRotatesAfterMs: 35 * MINUTE },
  { closedAfterMs: 9 * MINUTE, nextRotatesAfterMs: 55 * MINUTE },
])("after a stream of $closedAfterMs ms the next is replaced after $nextRotatesAfterMs", async (row) => {
  const { stream, streams, at, failures } = station();
  stream.start();
  await vi.advanceTimersByTimeAsync(row.closedAfterMs);
  await at(0).close();
  expect(failures).toEqual([expect.objectContaining({ kind: "transient" })]);
  stream.start();
  await vi.advanceTimersByTimeAsync(row.nextRotatesAfterMs - 1);
  expect(streams).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1);
  expect(streams).toHaveLength(3);
});

test.each([
  { kind: "transient", credential: "first", isOver: false },
  { kind: "invalid_credential", credential: "renewed", isOver: false },
  { kind: "invalid_credential", credential: "first", isOver: true },
  { kind: "lease_replaced", credential: "renewed", isOver: true },
] as const)("a new stream that meets $kind ends all: $isOver", async ({ kind, credential, isOver }) => {
  const { stream, at, failures, current } = await startAndRotate();
  // Both streams were opened with "first", so "renewed" stands for a renewal in between. It
  // excuses a refused credential, but not a replaced lease.
  current.context = { ...current.context, credential };
  await at(1).close(new ConnectedControlClientError(kind));
  expect(failures).toHaveLength(isOver ? 1 : 0);
  expect(stream.isActive()).toBe(!isOver);
});
