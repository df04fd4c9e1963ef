import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { Page } from "playwright-core";
import { startVirtualDesktop } from "../../tests/desktop/virtual-desktop";
import type { RunningProgram } from "../../tests/windows/running-program";
import { startSampleShow } from "../../tests/windows/running-sample-show";
import { buildProgram } from "../build-program";
import { SAMPLE_SHOW_PASSWORD } from "../sample-show/offline-verifier";
import { sampleShow } from "../sample-show/sample-show";
import { type BenchRow, compared, median } from "./bench-row";

const CUES = 100_000;
const STEPS = 1000;
const SMALL_CANVAS_STEPS = 150;
const OUTPUTS = ["main", "screen-b", "screen-c"] as const;

/** Duration of a step in a live show, from the key press to the painted windows. */
export const liveShowBench = { name: "Live show on three outputs, in real windows", run };

async function run(): Promise<readonly BenchRow[]> {
  await buildProgram();
  const desktop = await startVirtualDesktop();
  Object.assign(process.env, desktop.environment);
  let program: RunningProgram | null = null;
  try {
    program = await startSampleShow(undefined, sampleShow({ cueCount: CUES }));
    const controller = await program.page("controller");
    await goLive(controller);
    const outputs = await projectionPages(program);
    await Promise.all(outputs.map((page) => page.evaluate(notePaints)));
    const { painted, shown } = await measureSteps(controller, outputs, STEPS);
    await controller.evaluate(useSmallCanvases);
    const small = await measureSteps(controller, outputs, SMALL_CANVAS_STEPS);
    const show = `show of ${CUES.toLocaleString("en")} cues`;
    return [
      row(`"Next" until the last output has painted it, ${show}`, median(painted), 33, "median"),
      row(`The slowest of ${STEPS} steps`, painted.at(-1) ?? Infinity, 100, "worst"),
      row("The median with small canvases, 320 × 180 px, on blue", median(small.painted), 33, "median"),
      compared('"Next" until the console shows it', `${median(shown).toFixed(1)} ms`),
    ];
  } finally {
    await program?.remove();
    await desktop.close();
  }
}

async function measureSteps(controller: Page, outputs: readonly Page[], count: number) {
  const steps = await controller.evaluate(stepThrough, count);
  const paints = await Promise.all(outputs.map((page) => page.evaluate(() => globalThis.paintedAt)));
  return {
    /** Time until the last output has painted the cue, in ascending order. */
    painted: steps
      .map(({ cueIndex, startedAt }) => Math.max(...paints.map((at) => at[cueIndex] ?? Infinity)) - startedAt)
      .sort((a, b) => a - b),
    shown: steps.map(({ shownMs }) => shownMs),
  };
}

/**
 * Runs in the console's page. The outputs enlarge these canvases, and with them the shadows of the captions, which are
 * only drawn on a colour.
 */
async function useSmallCanvases(): Promise<void> {
  const bridge = globalThis.lanternquillDodazezev;
  for (const { outputId, settings } of (await bridge?.getSnapshot())?.projection.outputs ?? []) {
    const result = await bridge?.updateProjectionSettings({
      outputId,
      preset: { ...settings.preset, outputProfile: "custom", backgroundColor: "#3060a0" },
      setup: { ...settings.setup, customScreenWidth: "320", customScreenHeight: "180" },
    });
    if (!result?.ok) throw new Error(`The canvas can't be changed: ${result?.code}`);
  }
}

export async function projectionPages(program: RunningProgram): Promise<readonly Page[]> {
  const found: Page[] = [];
  for (const _ of OUTPUTS) found.push(await program.page("projection", found));
  return found;
}

declare global {
  /** In a projection page: the time at which each cue was painted, in ms since 1970. */
  var paintedAt: Record<number, number>;
}

/**
 * Runs in a projection page and records when cues are painted. A picture is visible when the frame after its drawing
 * begins.
 */
export function notePaints(): void {
  globalThis.paintedAt = {};
  globalThis.lanternquillProjection?.onSnapshot(({ model }) => {
    const { cueIndex } = model.debug;
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        if (cueIndex !== null) globalThis.paintedAt[cueIndex] ??= Date.now();
      }),
    );
  });
}

/** Opens the outputs and starts the show through the console's bridge. */
export async function goLive(
  controller: Page,
  outputs: readonly ProjectionOutputId[] = OUTPUTS,
): Promise<void> {
  const failure = await controller.evaluate(
    async ({ outputs, password }) => {
      const bridge = globalThis.lanternquillDodazezev;
      if (!bridge) return "no bridge";
      const steps = [
        () => bridge.unlockShow(password),
        ...outputs.map((outputId) => async () => {
          const { displays } = await bridge.getSnapshot();
          return bridge.openProjection(outputId, displays[outputs.indexOf(outputId)]?.id ?? "");
        }),
      ];
      for (const step of steps) {
        const result = await step();
        if (!result.ok) return result.code;
      }
      // The show can't go live until every output has reported that its picture fits.
      for (let attempt = 0; attempt < 200; attempt += 1) {
        const result = await bridge.applyOperatorAction({ type: "go_live", audience: "local" });
        if (result.ok) return null;
        await new Promise((resolve) => setTimeout(resolve, 50));
      }
      return "never ready to go live";
    },
    { outputs, password: SAMPLE_SHOW_PASSWORD },
  );
  if (failure !== null) throw new Error(`The show did not start: ${failure}`);
}

interface Step {
  readonly cueIndex: number;
  /** In ms since 1970, because it is compared with times of other processes. */
  readonly startedAt: number;
  readonly shownMs: number;
}

/** Runs in the console's page, and sends the same requests as the operator's key. */
export async function stepThrough(count: number): Promise<readonly Step[]> {
  const bridge = globalThis.lanternquillDodazezev;
  if (!bridge) return [];
  const steps: Step[] = [];
  for (let step = 0; step < count; step += 1) {
    const startedAt = Date.now();
    const start = performance.now();
    await bridge.applyOperatorAction({ type: "next" });
    await new Promise(requestAnimationFrame);
    const shownMs = performance.now() - start;
    // Random, because the operator's key presses aren't synchronised with the display's frames.
    await new Promise((resolve) => setTimeout(resolve, 60 + Math.random() * 30));
    const { currentIndex } = (await bridge.getSnapshot()).projection.cueContext;
    steps.push({ cueIndex: currentIndex ?? 0, startedAt, shownMs });
  }
  return steps;
}

export function row(figure: string, ms: number, limitMs: number, kind: string): BenchRow {
  return { figure, measured: `${ms.toFixed(1)} ms`, aim: `${kind} below ${limitMs} ms`, met: ms < limitMs };
}
