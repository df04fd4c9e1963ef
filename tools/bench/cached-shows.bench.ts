/*
 * Fills a cache in a temporary folder with generated shows, then opens it several times as a
 * restarted program would, listing the cached shows and loading the active one. Verification runs
 * through a worker script that has to be built first. The median start is held against the aim,
 * while the slowest is only reported.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { VerificationThreads } from "../../src/main/packages/verification/verification-threads";
import { KeyringDouble } from "../../tests/builders/keyring-double";
import { StationWithCache } from "../../tests/builders/package-cache";
import { buildVerificationWorker } from "../build-program";
import { createSigningKey } from "../sample-show/signing-key";
import { type BenchRow, compared, median } from "./bench-row";

const SHOWS = 30;
const CUES = 2_000;
const STARTS = 5;
const AIM_MS = 600;

/** Measures the start: the program verifies all cached shows and opens the last one before its window appears. */
export const cachedShowsBench = { name: "Cached shows proven at the start", run };

async function run(): Promise<readonly BenchRow[]> {
  const script = await buildVerificationWorker("build/tools");
  const rootDir = await mkdtemp(path.join(tmpdir(), "cached-shows-"));
  const signingKey = createSigningKey();
  const { trustSet } = signingKey;
  const station = new StationWithCache({ rootDir, signingKey, keyring: new KeyringDouble() });
  const store = station.openStore();
  for (let show = 0; show < SHOWS; show += 1) {
    const { archive, verified } = station.publish(`show-${show}`, { cueCount: CUES });
    await store.persist(archive, verified);
  }

  const startsMs: number[] = [];
  for (let start = 0; start < STARTS; start += 1) {
    // Each start gets new threads and a new store, so that nothing these objects hold carries over
    // from the start before. Both are created before the clock starts.
    const verifier = new VerificationThreads(script);
    const restarted = station.openStore({
      verify: (archive, trustedWallClock) =>
        verifier.verifyShowPackage(archive, { dodazezevVersion: "1.2.3", trustSet, trustedWallClock }),
      verifyManifest: (archive, trustedWallClock) =>
        verifier.verifyManifest(archive, { dodazezevVersion: "1.2.3", trustSet, trustedWallClock }),
    });
    const startedAt = performance.now();
    const cached = await restarted.listCached();
    await restarted.loadActive();
    startsMs.push(performance.now() - startedAt);
    // Checked after the time is taken, so it costs the figure nothing. A show that failed its
    // verification could make a start look faster than it is, so a single one stops the benchmark.
    if (cached.some(({ status }) => status !== "ready")) throw new Error("A show is not ready.");
  }
  await rm(rootDir, { recursive: true });
  // Of five starts, the third fastest counts: Math.floor(5 * 0.5) is index 2 of the sorted times.
  const startMs = median(startsMs);
  return [
    {
      figure: `${SHOWS} shows of ${CUES.toLocaleString("en")} cues`,
      measured: `${Math.round(startMs)} ms`,
      aim: `median below ${AIM_MS} ms`,
      met: startMs < AIM_MS,
    },
    compared("The slowest of the starts", `${Math.round(Math.max(...startsMs))} ms`),
  ];
}
