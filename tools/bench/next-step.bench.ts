/*
 * Measures how long the main process needs for one "next" in a show of 100,000 cues, with windows
 * from the test builders that list the snapshots pushed to them. `run` opens the long show, goes
 * live, opens the outputs and takes a first step before it starts timing. Each round then empties
 * the lists, steps, broadcasts to the console and checks that each window got one snapshot, so
 * these have to stay in this order.
 */
import { PROJECTION_OUTPUT_IDS } from "@lanternquill/projection-core/session/scope";
import type { ImportedPackage } from "../../src/main/packages/imported-package";
import { buildProjectionPayload } from "../../src/main/packages/verification/package-payload";
import { dispatchOperatorAction } from "../../src/main/show/actions/dispatcher";
import { importedShow, openShow, runningShow } from "../../tests/builders/running-show";
import { type BenchRow, mostlyBelow } from "./bench-row";

/**
 * The 5,001 steps that `run` takes, one unmeasured and 5,000 measured, stay far below this count,
 * so the show doesn't run out of cues.
 */
const CUE_COUNT = 100_000;
const STEPS = 5_000;
const AIM_MS = 5;

export const nextStepBench = { name: 'One "next" in the main process', run };

/** Measures the time from the operator's request until the snapshots for the console and the three outputs are sent. */
async function run(): Promise<BenchRow[]> {
  const { show, windows, shell } = runningShow();
  openShow(show, longShow());
  await accept({ type: "go_live" });
  for (const [index, outputId] of PROJECTION_OUTPUT_IDS.entries()) {
    windows.openNamedProjection(outputId, String(index + 1));
    windows.clearProjectionRecovery(outputId);
  }
  // Otherwise the windows' new positions would be saved and broadcast during the measurement.
  await show.preferences.flushWindowPreferences();
  // Not timed, so that work which only the first step causes stays out of the figures.
  await accept({ type: "next" });

  const timesMs: number[] = [];
  for (let step = 0; step < STEPS; step += 1) {
    // Without this, the check at the end of the round would also count the snapshots of earlier
    // steps.
    for (const { page } of shell.windows.opened) page.pushes.length = 0;
    // In the program, each request is handled in a separate turn of the event loop.
    await new Promise((resolve) => setImmediate(resolve));
    const startedAt = performance.now();
    await accept({ type: "next" });
    // Happens when the outputs have reported that they have painted.
    windows.broadcastControllerSnapshot();
    timesMs.push(performance.now() - startedAt);
    // Checked after the time is taken. No snapshot would mean that work was left out of the
    // figure, and two that it was done twice.
    if (shell.windows.opened.some(({ page }) => page.pushes.length !== 1)) {
      throw new Error("A window did not receive exactly one snapshot.");
    }
  }
  return [mostlyBelow(`With three outputs, show of ${CUE_COUNT.toLocaleString("en")} cues`, timesMs, AIM_MS)];

  // Throws on a refusal, because a refused step would otherwise count as a very fast one.
  async function accept(action: object): Promise<void> {
    const { code } = await dispatchOperatorAction(show, action);
    if (code !== "ok") throw new Error(`The show refused: ${code}`);
  }
}

/**
 * Replaces the manifest's count, the cue list and the payload together, because all three describe
 * the same cues.
 */
function longShow(): ImportedPackage {
  const imported = importedShow();
  const { verified } = imported;
  const cues = Array.from({ length: CUE_COUNT }, (_, sequence) => ({
    lineId: `line-${sequence}`,
    sequence,
    cueNumber: `${sequence + 1}`,
    sourceRevisionId: "revision-7",
    sourceLanguage: "en",
    texts: {
      en: `What's in a name? That which we call a rose by any other name would smell as sweet, ${sequence}.`,
      de: `Was ist ein Name? Was uns Rose heißt, wie es auch hieße, würde lieblich duften, ${sequence}.`,
    },
    roleLabel: "JULIET",
    kind: sequence % 10 === 0 ? ("stage_direction" as const) : ("dialogue" as const),
  }));
  // Each profile asks for three screens, to match the three outputs that `run` opens.
  const profiles = {
    ...verified.profiles,
    profiles: verified.profiles.profiles.map((profile) => ({
      ...profile,
      setup: { ...profile.setup, screenCount: "3" as const },
    })),
  };
  return {
    ...imported,
    verified: {
      ...verified,
      manifest: { ...verified.manifest, cueCount: CUE_COUNT },
      cues: { ...verified.cues, cues },
      payload: buildProjectionPayload(cues),
      profiles,
    },
  };
}
