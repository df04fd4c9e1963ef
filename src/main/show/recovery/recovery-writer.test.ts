/*
 * Drives the recovery writer through bursts of updates, failures, rests, flushes and a change of
 * show, and checks what each write carries and when it starts. `writerWith` records the calls of
 * the writer's callbacks and either answers a write itself or leaves it open until the test
 * finishes it. Time moves only when a test advances it, so delays can be checked to the
 * millisecond.
 */
import { createOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MAX_LOCAL_EVIDENCE_EVENTS } from "../../packages/cache/offline-event-record";
import type { PackageRecoveryStateUpdate, RecoveryStateResult } from "../show-parts";
import { PackageRecoveryWriter } from "./recovery-writer";

const WRITTEN: RecoveryStateResult = { updated: true };
/**
 * The only refusal that is retried. With another reason, such as the one below, the writer drops
 * the update.
 */
const UNAVAILABLE: RecoveryStateResult = { updated: false, reason: "secure_storage_unavailable" };
const REPLACED: RecoveryStateResult = { updated: false, reason: "package_replaced" };

const event = (id: string) =>
  createOfflineEvent({
    id,
    tenantId: "tenant",
    showId: "hamlet",
    jobId: "job",
    commandId: id,
    commandType: "blackout",
    sequence: null,
  });

const at = (activeCue: number, eventIds: readonly string[] = []): PackageRecoveryStateUpdate => ({
  packageId: "package",
  revisionId: "revision",
  activeCue,
  blackoutActive: false,
  dozAdmitted: true,
  offlineEvents: eventIds.map(event),
});

/** Creates a writer whose store answers each write with `answer`, or when the test decides. */
function writerWith(answer?: RecoveryStateResult | Error) {
  const writes: { cue: number; events: string[]; finish: (result: RecoveryStateResult) => void }[] = [];
  const notes: { cue: number; events: string[] }[] = [];
  const health: boolean[] = [];
  const writer = new PackageRecoveryWriter({
    note: ({ activeCue, offlineEvents }) =>
      notes.push({ cue: activeCue, events: offlineEvents.map(({ id }) => id) }),
    persist: ({ activeCue, offlineEvents }) =>
      new Promise((resolve, reject) => {
        // Listed before it is answered, so failed attempts count as writes too.
        writes.push({ cue: activeCue, events: offlineEvents.map(({ id }) => id), finish: resolve });
        if (answer instanceof Error) reject(answer);
        else if (answer) resolve(answer);
      }),
    onHealth: (isHealthy) => health.push(isHealthy),
  });
  return { writer, writes, notes, health };
}

/**
 * Runs the promise callbacks that follow a finished write, without moving the clock on.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  // The writer measures rests and deadlines with `performance.now`, so that clock has to move
  // together with the timers.
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test("only the latest of several updates during a write is written, with the events of all", async () => {
  const { writer, writes, notes, health } = writerWith();
  writer.enqueue(at(1, ["a"]));
  writer.enqueue(at(2, ["b"]));
  writer.enqueue(at(3, ["c"]));
  // After a crash, the program would find the latest cue, and every event that hasn't been written.
  expect(notes.at(-1)).toEqual({ cue: 3, events: ["a", "b", "c"] });
  // The first update was written at once, while the other two were merged behind it. No time has
  // passed, so the write took 0 ms, no rest follows, and the merged update is written directly.
  writes[0]?.finish(WRITTEN);
  await settle();
  writes[1]?.finish(WRITTEN);
  await settle();
  expect(writes).toMatchObject([
    { cue: 1, events: ["a"] },
    { cue: 3, events: ["b", "c"] },
  ]);
  expect(health).toEqual([true, true]);
});

test("a long write is followed by a rest, which a flush or another show ends", async () => {
  const { writer, writes, notes } = writerWith();
  const finishAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    writes.at(-1)?.finish(WRITTEN);
    await settle();
  };
  writer.enqueue(at(1, ["a"]));
  // A write of 100 ms causes a rest of 100 × 100 = 10,000 ms. The waits of 9,000, 999 and 1 ms
  // below add up to exactly that.
  await finishAfter(100);
  writer.enqueue(at(2, ["b"]));
  await vi.advanceTimersByTimeAsync(9_000);
  writer.enqueue(at(3, ["c"]));
  await vi.advanceTimersByTimeAsync(999);
  expect(writes).toHaveLength(1);
  expect(notes.at(-1)).toEqual({ cue: 3, events: ["b", "c"] });
  await vi.advanceTimersByTimeAsync(1);
  expect(writes[1]).toMatchObject({ cue: 3, events: ["b", "c"] });
  await finishAfter(100);

  writer.enqueue(at(4));
  // The second write has started another rest of 10 s, which would hold back cue 4. No rest
  // applies while a flush runs, so cues 4 and 5 are written back to back.
  const flushed = writer.flush(2000);
  // An update during a flush is written as well.
  writer.enqueue(at(5));
  await finishAfter(100);
  await finishAfter(100);
  await expect(flushed).resolves.toBe(true);
  expect(writes).toHaveLength(4);

  // The write of cue 5 has left a rest as well. The reset ends it, so cue 0 is written
  // immediately.
  writer.reset();
  writer.enqueue(at(0));
  expect(writes).toHaveLength(5);
});

test("the events of a failed write are part of the next one, and come first", async () => {
  const { writer, writes, health } = writerWith();
  writer.enqueue(at(1, ["a"]));
  writer.enqueue(at(2, ["b"]));
  writes[0]?.finish(UNAVAILABLE);
  await vi.advanceTimersByTimeAsync(999);
  expect(writes).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  // The newer update gives the cue, and the events of the failed one are put in front.
  expect(writes[1]).toMatchObject({ cue: 2, events: ["a", "b"] });
  expect(health).toEqual([false]);
});

test("only the latest events are kept while writing fails", async () => {
  const { writer, writes } = writerWith();
  const ids = Array.from({ length: MAX_LOCAL_EVIDENCE_EVENTS + 2 }, (_, index) => `${index}`);
  // This is one event more than the maximum, so event 0 is dropped at once. Event 1 goes when the
  // failed update is merged with the next, which leaves the ids from 2 on.
  writer.enqueue(at(0, ids.slice(0, -1)));
  writer.enqueue(at(1, ids.slice(-1)));
  writes[0]?.finish(UNAVAILABLE);
  await vi.advanceTimersByTimeAsync(1000);
  expect(writes[1]?.events).toEqual(ids.slice(2));
});

test("after three quick retries, the writer tries again every 15 s, or at the next update", async () => {
  const { writer, writes, health } = writerWith();
  const fail = async () => {
    writes.at(-1)?.finish(UNAVAILABLE);
    await settle();
  };
  writer.enqueue(at(1));
  // The delay doubles from 1000 ms for three failures. From the fourth on it stays at 15 s.
  for (const delayMs of [1000, 2000, 4000, 15_000, 15_000]) {
    await fail();
    const tried = writes.length;
    await vi.advanceTimersByTimeAsync(delayMs - 1);
    expect(writes).toHaveLength(tried);
    await vi.advanceTimersByTimeAsync(1);
    expect(writes).toHaveLength(tried + 1);
  }
  await fail();
  // A new update sets the count of failures back to zero, so the seventh write starts without
  // waiting for the slow retry.
  writer.enqueue(at(2));
  expect(writes).toHaveLength(7);
  writes.at(-1)?.finish(WRITTEN);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(writes).toHaveLength(7);
  expect(health.at(-1)).toBe(true);
});

test("updates of a package that was replaced in the cache are dropped", async () => {
  const { writer, writes, health } = writerWith(REPLACED);
  writer.enqueue(at(1));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(writes).toHaveLength(1);
  expect(health).toEqual([false]);
  // True means that nothing is left to write, not that the update was saved.
  await expect(writer.flush()).resolves.toBe(true);
});

test("after another show was opened, the result of an earlier write is ignored", async () => {
  const { writer, writes, health } = writerWith();
  writer.enqueue(at(1, ["old"]));
  writer.reset();
  // The old write is still open, but it belongs to an earlier generation and no longer counts as
  // work.
  await expect(writer.flush(0)).resolves.toBe(true);
  writer.enqueue(at(7, ["new"]));
  // This failure neither reports health nor brings back the event "old". It only lets the waiting
  // update start.
  writes[0]?.finish(UNAVAILABLE);
  await settle();
  writes[1]?.finish(WRITTEN);
  await settle();
  expect(writes[1]).toMatchObject({ cue: 7, events: ["new"] });
  expect(health).toEqual([true]);
});

// Retries wait 1000, 2000 and 4000 ms, cut to the time left. With 5000 ms, writes start at 0, 1000
// and 3000, and the last pause ends at the limit without another write. With 60,000 ms, the flush
// gives up after the third retry, at 7000. NaN counts as 0, so only the write started by `enqueue`
// is made.
test.each([
  { limitMs: 2000, writes: 2, tookMs: 2000 },
  { limitMs: 5000, writes: 3, tookMs: 5000 },
  { limitMs: 60_000, writes: 4, tookMs: 7000 },
  { limitMs: Number.NaN, writes: 1, tookMs: 0 },
])("a flush of $limitMs ms tries $writes times when every write fails", async (expected) => {
  const { writer, writes } = writerWith(UNAVAILABLE);
  const start = performance.now();
  writer.enqueue(at(1));
  // Checked as soon as the flush ends, because the clock runs on to 60 s and the writer's own
  // timer then adds further writes.
  const flushed = writer.flush(expected.limitMs).then((isWritten) => {
    expect(isWritten).toBe(false);
    expect(writes).toHaveLength(expected.writes);
    expect(performance.now() - start).toBe(expected.tookMs);
  });
  await vi.advanceTimersByTimeAsync(60_000);
  await flushed;
});

test("a flush ends at its time limit, even if a write hangs", async () => {
  const { writer, writes } = writerWith();
  writer.enqueue(at(1));
  const flushed = writer.flush(2000);
  await vi.advanceTimersByTimeAsync(2000);
  await expect(flushed).resolves.toBe(false);
  // The time limit ended only the waiting, not the write. The second flush finds the same write
  // finished and has nothing left to do.
  writes[0]?.finish(WRITTEN);
  await expect(writer.flush(2000)).resolves.toBe(true);
});
