import { randomUUID } from "node:crypto";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { performance } from "node:perf_hooks";
import { createOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import { MAX_LOCAL_EVIDENCE_EVENTS } from "../../src/main/packages/offline-event-record";
import { type PublishedShow, StationWithCache } from "../../tests/builders/package-cache";
import type { BenchRow } from "./bench-row";

const MANY_SHOWS = 30;
const WRITES = 100;
/** A frame at 60 Hz. */
const BUSY_AIM_MS = 16;

export const recoveryWriteBench = { name: "Recovery state, written after each operator action", run };

type Cost = { readonly medianMs: number; readonly busyMs: number };

async function run(): Promise<BenchRow[]> {
  const compared = { aim: "for comparison", met: null };
  const rows: BenchRow[] = [];
  for (const shows of [1, MANY_SHOWS]) {
    const cost = await measure(shows, 0, WRITES);
    const isMet = cost.busyMs < BUSY_AIM_MS;
    rows.push({ ...costRow(`${shows} cached`, cost), aim: `busy below ${BUSY_AIM_MS} ms`, met: isMet });
  }
  // One sealed file holds all shows with all their offline events, and can only be written whole.
  for (const shows of [1, MANY_SHOWS]) {
    const cost = await measure(shows, MAX_LOCAL_EVIDENCE_EVENTS, WRITES / 10);
    rows.push({
      ...costRow(`${shows} cached, each with all the offline events it may have`, cost),
      ...compared,
    });
  }
  return rows;
}

function costRow(shows: string, { medianMs, busyMs }: Cost): Pick<BenchRow, "figure" | "measured"> {
  return {
    figure: `One write, ${shows}`,
    measured: `${medianMs.toFixed(1)} ms, main thread busy ${busyMs.toFixed(1)} ms`,
  };
}

/** Steps through one of several cached shows, each of which already holds a number of offline events. */
async function measure(showCount: number, eventCount: number, writes: number): Promise<Cost> {
  const rootDir = await mkdtemp(path.join(tmpdir(), "recovery-write-"));
  const station = new StationWithCache({ rootDir });
  const show = await fillCache(station, rootDir, showCount, eventCount);
  const store = station.openStore();
  const { packageId, source, cueCount } = show.verified.manifest;
  const step = async (index: number) => {
    const startedAt = performance.now();
    const { updated } = await store.updateRecoveryState({
      packageId,
      revisionId: source.revisionId,
      activeCue: index % cueCount,
      blackoutActive: false,
      offlineEvents: [offlineEvent(show)],
    });
    if (!updated) throw new Error("The state was not written.");
    return performance.now() - startedAt;
  };
  await step(0);
  const before = performance.eventLoopUtilization();
  const timesMs: number[] = [];
  for (let index = 1; index <= writes; index += 1) timesMs.push(await step(index));
  const busyMs = performance.eventLoopUtilization(before).active / writes;
  await rm(rootDir, { recursive: true });
  timesMs.sort((a, b) => a - b);
  return { medianMs: timesMs[writes / 2] ?? Number.NaN, busyMs };
}

/** Gives the active show. */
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
  for (const { archive, verified } of [...others, active]) await store.persist(archive, verified);

  // All events at once: writing them one by one would take minutes.
  const file = path.join(rootDir, "active.meta");
  const library = JSON.parse((await station.secrets.decrypt(await readFile(file))).plaintext);
  const showOf = new Map([active, ...others].map((show) => [show.verified.manifest.packageId, show]));
  for (const entry of library.packages) {
    const show = showOf.get(entry.package.packageId) ?? active;
    entry.offlineLedgerEvents = Array.from({ length: eventCount }, () => offlineEvent(show));
  }
  await writeFile(file, await station.secrets.encrypt(JSON.stringify(library)));
  return active;
}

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
