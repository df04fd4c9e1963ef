/*
 * Measures the delay from a command to the moment the last output has painted its cue, with the
 * whole theatre connected. First GOs are posted as QLab would, then the input is switched to
 * manual and the console steps on by itself. The pages note their paints meanwhile, and delaysOf
 * matches these with the start times once both halves are over.
 */
import type { Page } from "playwright-core";
import { startVirtualDesktop } from "../../tests/desktop/virtual-desktop";
import { buildProgram } from "../build-program";
import { sampleShow } from "../sample-show/sample-show";
import { type BenchRow, compared, median } from "./bench-row";
import { type ConnectedTheatre, openConnectedTheatre } from "./connected-theatre";
import { notePaints, projectionPages, row, stepThrough } from "./live-show.bench";

const CUES = 400;
const STEPS = 150;
/**
 * At 60 frames a second, a frame takes 16.7 ms, so three take 50 ms and two take 33 ms.
 */
const THREE_FRAMES_MS = 50;
const TWO_FRAMES_MS = 33;

/** QLab controls the first half of the show, and the operator the second. */
export const connectedShowBench = { name: "Live show with cloud, phones and QLab, in real windows", run };

async function run(): Promise<readonly BenchRow[]> {
  await buildProgram();
  const desktop = await startVirtualDesktop();
  // Has to happen before the theatre opens, because child processes inherit these variables when
  // they start.
  Object.assign(process.env, desktop.environment);
  let theatre: ConnectedTheatre | null = null;
  try {
    theatre = await openConnectedTheatre(sampleShow({ cueCount: CUES }));
    const { running, signInMs, spoken, go } = theatre;
    const { controller, program } = running;
    const outputs = await projectionPages(program);
    // Must be in place before the first GO, or the paints of the first cues would be missing from
    // the figures.
    await Promise.all(outputs.map((page) => page.evaluate(notePaints)));

    const postedAt: (readonly [cue: number, at: number])[] = [];
    for (const cue of spoken.slice(1, STEPS)) {
      // Random, because GOs aren't synchronised with the display's frames.
      await new Promise((resolve) => setTimeout(resolve, 60 + Math.random() * 30));
      // Noted before the request is sent, so the delay includes the way through the bridge. The
      // paints happen in other processes, and performance.now() counts from a different origin in
      // each, so the wall clock is used.
      postedAt.push([cue, Date.now()]);
      await go(cue);
    }
    await controller.evaluate(() => globalThis.lanternquillDodazezev?.qlab.input("manual"));
    const steps = await controller.evaluate(stepThrough, STEPS);
    const goDelays = await delaysOf(outputs, postedAt);
    const stepDelays = await delaysOf(
      outputs,
      steps.map(({ cueIndex, startedAt }) => [cueIndex, startedAt]),
    );
    return [
      row("Posted GO until the last output has painted it", median(goDelays), THREE_FRAMES_MS, "median"),
      compared(`The slowest of ${goDelays.length}`, `${Math.max(...goDelays).toFixed(0)} ms`),
      row('"Next" until the last output has painted it', median(stepDelays), TWO_FRAMES_MS, "median"),
      row(`The slowest of ${stepDelays.length}`, Math.max(...stepDelays), 100, "worst"),
      compared('"Sign in" until the account\'s shows are listed', `${signInMs.toFixed(0)} ms`),
    ];
  } finally {
    // Stays null if the theatre failed to open; it has then cleaned up after itself. The program
    // goes before the desktop that shows its windows.
    await theatre?.close();
    await desktop.close();
  }
}

/**
 * Subtracts each step's start from its latest paint on any output: a start at 1,000 with paints at
 * 1,030, 1,041 and 1,036 gives 41 ms. A cue that some output never painted gives Infinity, so it
 * shows up as the slowest instead of being left out.
 */
async function delaysOf(
  outputs: readonly Page[],
  steps: readonly (readonly [cue: number, startedAt: number])[],
): Promise<readonly number[]> {
  const paints = await Promise.all(outputs.map((page) => page.evaluate(() => globalThis.paintedAt)));
  return steps.map(
    ([cue, startedAt]) =>
      Math.max(...paints.map((paintedAt) => paintedAt[cue] ?? Number.POSITIVE_INFINITY)) - startedAt,
  );
}
