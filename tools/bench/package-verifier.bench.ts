/*
 * Measures how fast the verification thread checks show packages, and how long it delays cue steps
 * on the calling thread meanwhile. `measure` starts one verification per round and lets
 * `stepUntil` build cues until it has ended. `run` does this for a package with large assets and
 * for one with many cues, then steps beside a plain pause to get a figure for comparison.
 */
import { randomFillSync } from "node:crypto";
import { setTimeout as pause } from "node:timers/promises";
import { buildProjectionRendererModel } from "@lanternquill/projection-core/display/renderer-model";
import { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { DEFAULT_PROJECTION_SETUP_STATE } from "@lanternquill/projection-core/settings/output-setup";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import { VerificationThread } from "../../src/main/packages/verification/verification-thread";
import type { VerifiedShowPackage } from "../../src/main/packages/verification/verified-show-package";
import { buildVerificationWorker } from "../build-program";
import { makeShowPackage, type ShowDescription } from "../sample-show/make-show-package";
import { sampleShow } from "../sample-show/sample-show";
import { createSigningKey } from "../sample-show/signing-key";
import { type BenchRow, compared, median } from "./bench-row";

/**
 * In MiB per second.
 */
const THROUGHPUT_AIM = 300;
/** A frame at 60 Hz. */
const DELAY_AIM_MS = 16;
/**
 * Split evenly between the two pictures, 100 MiB each.
 */
const ASSETS_MIB = 200;
const ROUNDS = 5;
const STEP_MS = 2;

export const packageVerifierBench = { name: "Show packages verified beside a live show", run };

async function run(): Promise<BenchRow[]> {
  const thread = new VerificationThread(await buildVerificationWorker("build/tools"));
  const pictures = await measure(thread, { ...sampleShow(), assets: [picture("a"), picture("b")] });
  const longShow = await measure(thread, sampleShow({ cueCount: 10_000 }));
  // On a busy computer, steps wait for the processor anyway.
  const longestIdleDelayMs = await stepUntil(pause(3_000), pictures.show);
  // Counts only the assets, not the rest of the package. A median of 500 ms gives 200 / 0.5 = 400
  // MiB/s, which meets the aim.
  const throughput = ASSETS_MIB / (pictures.medianMs / 1000);
  return [
    {
      figure: `Stored assets, package of ${ASSETS_MIB} MiB`,
      measured: `${throughput.toFixed(0)} MiB/s`,
      aim: `at least ${THROUGHPUT_AIM} MiB/s`,
      met: throughput >= THROUGHPUT_AIM,
    },
    delayRow(`package of ${ASSETS_MIB} MiB`, pictures.longestDelayMs),
    compared("Show of 10,000 cues with its QLab cues", `${(longShow.medianMs / 1000).toFixed(1)} s`),
    delayRow("show of 10,000 cues", longShow.longestDelayMs),
    compared("Longest wait of a cue step with no verification", `${longestIdleDelayMs.toFixed(1)} ms`),
  ];
}

function delayRow(name: string, longestDelayMs: number): BenchRow {
  return {
    figure: `Longest wait of a cue step meanwhile, ${name}`,
    measured: `${longestDelayMs.toFixed(1)} ms`,
    aim: `below ${DELAY_AIM_MS} ms`,
    met: longestDelayMs < DELAY_AIM_MS,
  };
}

/** Verifies a package again and again while this thread steps through a show. */
async function measure(thread: VerificationThread, description: ShowDescription) {
  // Signs both packages, so one trust set is enough for verifying either.
  const key = createSigningKey();
  // Alternates between two packages, because the thread remembers the last one.
  const archives = [description.title, `${description.title} II`].map((title) =>
    inSharedMemory(makeShowPackage({ ...description, title }, key)),
  );
  // Even rounds take the first package and odd rounds the second.
  const verify = (round: number) => {
    const archive = archives[round % archives.length] as Uint8Array;
    return thread.verifyShowPackage(archive, { dodazezevVersion: "1.0.0", trustSet: key.trustSet });
  };
  // Supplies the show to step through and isn't timed. It has to be round 1: the thread then
  // remembers the second package, so round 0 starts with one that it has to verify in full.
  const show = await verify(1);
  const timesMs: number[] = [];
  let longestDelayMs = 0;
  for (let round = 0; round < ROUNDS; round += 1) {
    const startedAt = performance.now();
    // The end is only noticed between two steps, so a round can seem longer by about one step of a
    // few milliseconds.
    const delayMs = await stepUntil(verify(round), show);
    timesMs.push(performance.now() - startedAt);
    longestDelayMs = Math.max(longestDelayMs, delayMs);
  }
  return { medianMs: median(timesMs), longestDelayMs, show };
}

/** Builds a cue every few milliseconds. Returns the longest delay of one of them in ms. */
async function stepUntil(end: Promise<unknown>, { payload }: VerifiedShowPackage): Promise<number> {
  let isOver = false;
  const over = end.finally(() => {
    isOver = true;
  });
  const state = createInitialProjectionV1State();
  let longestMs = 0;
  // Starts again at the first cue after the last one, because a verification can outlast a short
  // show.
  for (let cue = 0; !isOver; cue = (cue + 1) % payload.lines.length) {
    // The moment at which the timer is due, not the moment of asking. A timer that fires 3 ms late
    // and a build of 1 ms therefore give a delay of 4 ms.
    const askedAt = performance.now() + STEP_MS;
    await pause(STEP_MS);
    buildProjectionRendererModel({
      state: { ...state, localProjectionIndex: cue },
      payload,
      preset: DEFAULT_PROJECTION_PRESET,
      setup: DEFAULT_PROJECTION_SETUP_STATE,
    });
    longestMs = Math.max(longestMs, performance.now() - askedAt);
  }
  await over;
  return longestMs;
}

/**
 * Random bytes don't shrink when compressed, so the package really has the size that the
 * throughput is computed from.
 */
function picture(name: string) {
  return {
    path: `assets/${name}.png`,
    bytes: randomFillSync(new Uint8Array((ASSETS_MIB / 2) * 1024 * 1024)),
  };
}

/**
 * A worker can read a `SharedArrayBuffer` without a copy being made for it. The one copy is made
 * here, before any timing.
 */
function inSharedMemory(bytes: Uint8Array): Uint8Array {
  const shared = new Uint8Array(new SharedArrayBuffer(bytes.byteLength));
  shared.set(bytes);
  return shared;
}
