/*
 * Measures how long writing the recovery state blocks the main thread, and how much processor time
 * it takes, for libraries of different sizes. `openShow` fills a temporary library with shows and
 * offline events and returns a store for it. `measure` has `repeat` write to that store again and
 * again, while `measureSteps` sends its states through the recovery writer at an operator's pace.
 * Each library belongs to one measurement, which removes it at the end.
 */
import { randomUUID } from "node:crypto";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { performance } from "node:perf_hooks";
import { setTimeout as pause, setImmediate } from "node:timers/promises";
import { createOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import { MAX_LOCAL_EVIDENCE_EVENTS } from "../../src/main/packages/cache/offline-event-record";
import { PackageRecoveryWriter } from "../../src/main/show/recovery/recovery-writer";
import { type PublishedShow, StationWithCache } from "../../tests/builders/package-cache";
import { type BenchRow, compared, median } from "./bench-row";

/**
 * Number of cached shows with offline events: for a theatre that always plays without phones, and after years of that.
 */
const [SOME_SHOWS, MANY_SHOWS] = [5, 30];
/**
 * Rounds per measurement. Each round writes twice, so a library gets 40 writes.
 */
const WRITES = 20;
const AIM_MS = 10;
const STEPS = 20;
const STEP_PAUSE_MS = 1_500;
/** A tenth of what a step cost when each one rewrote the whole library. */
const STEP_AIM_MS = 47;

export const recoveryWriteBench = {
  name: "Recovery state, written after each operator action: how long it holds up the next one",
  run,
};

interface Cost {
  /** Longest blocking of the main thread during one write. */
  readonly holdUpMs: number;
  /** Processor time of all threads. */
  readonly processorMs: number;
}

async function run(): Promise<BenchRow[]> {
  // Shows what the method itself reports when nothing is written, as a base for the other rows.
  const idle = await repeat(() => pause(100));
  const rows: BenchRow[] = [compared("No write", describe(idle))];
  // Six libraries: 1, 5 and 30 shows, first without events and then with the greatest number of
  // them.
  for (const events of [0, MAX_LOCAL_EVIDENCE_EVENTS]) {
    for (const shows of [1, SOME_SHOWS, MANY_SHOWS]) {
      const costs = await measure(shows, events);
      const figure = `${shows} cached, each with ${events.toLocaleString("en")} offline events`;
      rows.push({
        figure,
        measured: describe(costs),
        aim: `median below ${AIM_MS} ms`,
        met: median(costs.map(({ holdUpMs }) => holdUpMs)) < AIM_MS,
      });
      const processorMs = median(costs.map((cost) => cost.processorMs));
      rows.push(compared("  Processor time of the write", `${processorMs.toFixed(0)} ms`));
    }
  }
  const stepMs = await measureSteps();
  rows.push({
    figure: `Processor time of a step, one every ${STEP_PAUSE_MS / 1000} s, ${MANY_SHOWS} such shows`,
    measured: `${stepMs.toFixed(0)} ms`,
    aim: `below ${STEP_AIM_MS} ms`,
    met: stepMs < STEP_AIM_MS,
  });
  return rows;
}

/** Average in ms, including the writes of the library, of which there are fewer than steps. */
async function measureSteps(): Promise<number> {
  const { store, stateAt, remove } = await openShow(MANY_SHOWS, MAX_LOCAL_EVIDENCE_EVENTS);
  const writer = new PackageRecoveryWriter({
    note: (update) => store.noteRecoveryState(update),
    persist: (update) => store.updateRecoveryState(update),
    onHealth: (isHealthy) => {
      if (!isHealthy) throw new Error("The state was not written.");
    },
  });
  // Taken after the library has been filled and opened, so that this costly work isn't counted.
  const before = process.cpuUsage();
  for (let step = 0; step < STEPS; step += 1) {
    writer.enqueue({ ...stateAt(step), dozAdmitted: true });
    // Part of what is measured: how many library writes the steps cause depends on their pace.
    await pause(STEP_PAUSE_MS);
  }
  const { user, system } = process.cpuUsage(before);
  // Has to come before the removal, or a write that is still waiting would find its folder gone.
  await writer.flush();
  await remove();
  // `cpuUsage` counts in microseconds. A total of 600,000 gives 600 ms, and over 20 steps 30 ms
  // each.
  return (user + system) / 1000 / STEPS;
}

function describe(costs: readonly Cost[]): string {
  const holdUps = costs.map(({ holdUpMs }) => holdUpMs);
  return `${median(holdUps).toFixed(1)} ms, worst ${Math.max(...holdUps).toFixed(1)} ms`;
}

/** Steps through one of several cached shows, each of which already holds a number of offline events. */
async function measure(showCount: number, eventCount: number): Promise<readonly Cost[]> {
  const { store, stateAt, remove } = await openShow(showCount, eventCount);
  // The indices start at 1, because `openShow` has already written state 0. Each write thus moves
  // on to the next cue.
  const costs = await repeat(async (index) => {
    const { updated } = await store.updateRecoveryState(stateAt(index));
    if (!updated) throw new Error("The state was not written.");
  });
  await remove();
  return costs;
}

/**
 * The caller has to call `remove` when it is done, because the library lies in a new temporary
 * folder.
 */
async function openShow(showCount: number, eventCount: number) {
  const rootDir = await mkdtemp(path.join(tmpdir(), "recovery-write-"));
  const station = new StationWithCache({ rootDir });
  const show = await fillCache(station, rootDir, showCount, eventCount);
  // Opened only after `fillCache` has rewritten the file, so that this store reads the library
  // with its events.
  const store = station.openStore();
  const { packageId, source, cueCount } = show.verified.manifest;
  // Each call adds a new offline event. The cue wraps at the end of the show: with 12 cues, index
  // 25 gives cue 1.
  const stateAt = (index: number) => ({
    packageId,
    revisionId: source.revisionId,
    activeCue: index % cueCount,
    blackoutActive: false,
    offlineEvents: [offlineEvent(show)],
  });
  // The program reads the library when it starts, long before a show is live.
  await store.updateRecoveryState(stateAt(0));
  return { store, stateAt, remove: () => rm(rootDir, { recursive: true }) };
}

async function repeat(work: (index: number) => Promise<void>): Promise<readonly Cost[]> {
  const costs: Cost[] = [];
  for (let index = 1; index <= WRITES; index += 1) {
    // Round 1 uses the indices 1 and 2, round 2 uses 3 and 4, so no state is written twice.
    const holdUpMs = await longestHoldUp(() => work(2 * index - 1));
    // Measured in a second write, because watching for blocking uses the processor itself.
    const before = process.cpuUsage();
    await work(2 * index);
    const { user, system } = process.cpuUsage(before);
    costs.push({ holdUpMs, processorMs: (user + system) / 1000 });
  }
  return costs;
}

/**
 * Lets the event loop turn as fast as it can and returns the longest gap between two turns. Turns
 * at 0, 0.1 and 8.1 ms mean that something blocked the thread for about 8 ms.
 */
async function longestHoldUp(work: () => Promise<void>): Promise<number> {
  // Set before the work starts, so that its synchronous beginning counts in the first gap.
  let last = performance.now();
  let longestMs = 0;
  let isOver = false;
  const over = work().finally(() => {
    isOver = true;
  });
  while (!isOver) {
    await setImmediate();
    const now = performance.now();
    longestMs = Math.max(longestMs, now - last);
    last = now;
  }
  await over;
  return longestMs;
}

/** Returns the active show. */
async function fillCache(
  station: StationWithCache,
  rootDir: string,
  showCount: number,
  eventCount: number,
): Promise<PublishedShow> {
  const [active, ...others] = Array.from({ length: showCount }, (_, index) =>
    station.publish(`show-${index}`),
  );
  if (!active) throw new Error("There is no show.");
  const store = station.openStore();
  // The active show is stored last, which makes it the latest addition to the library.
  for (const { archive, verified } of [...others, active]) await store.persist(archive, verified);

  // All events at once: writing them one by one would take minutes.
  const file = path.join(rootDir, "active.meta");
  // The file is encrypted, so it is changed as plain JSON and encrypted again with the same
  // secrets, which lets a store opened later read it.
  const library = JSON.parse((await station.secrets.decrypt(await readFile(file))).plaintext);
  // Finds the show of each entry, so that its events carry the ids of their own show.
  const showOf = new Map([active, ...others].map((show) => [show.verified.manifest.packageId, show]));
  for (const entry of library.packages) {
    const show = showOf.get(entry.package.packageId) ?? active;
    entry.offlineLedgerEvents = Array.from({ length: eventCount }, () => offlineEvent(show));
  }
  await writeFile(file, await station.secrets.encrypt(JSON.stringify(library)));
  return active;
}

/**
 * Fresh random ids keep the events distinct, even though they all describe the same move. A show
 * with fewer than eight cues has none at index 7, and the line is then null.
 */
function offlineEvent({ verified }: PublishedShow) {
  const { tenantId, showId, jobId } = verified.manifest.source;
  return createOfflineEvent(
    {
      tenantId,
      showId,
      jobId,
      commandId: randomUUID(),
      commandType: "move_to_sequence",
      sequence: 7,
      lineId: verified.cues.cues[7]?.lineId ?? null,
    },
    { createId: randomUUID },
  );
}
