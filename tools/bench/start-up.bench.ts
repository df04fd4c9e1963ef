import { setTimeout as pause } from "node:timers/promises";
import type { Page } from "playwright-core";
import { startVirtualDesktop } from "../../tests/desktop/virtual-desktop";
import type { RunningProgram } from "../../tests/windows/running-program";
import { startSampleShow } from "../../tests/windows/running-sample-show";
import { buildProgram } from "../build-program";
import type { ShowDescription } from "../sample-show/make-show-package";
import { sampleShow } from "../sample-show/sample-show";
import { type BenchRow, compared, median } from "./bench-row";
import { memoryOf } from "./resident-memory";

const CUES = 10_000;
const STARTS = 5;
const AIM_MS = 2000;
const REQUESTS = 500;
/** Time for the work that the program postpones until its window is open. */
const SETTLING_MS = 12_000;

/** Time until the first window is painted, and the memory it takes. */
export const startUpBench = { name: "Start, until the console is painted", run };

async function run(): Promise<readonly BenchRow[]> {
  await buildProgram();
  const desktop = await startVirtualDesktop();
  Object.assign(process.env, desktop.environment);
  const show = sampleShow({ cueCount: CUES });
  const withoutQlab = { ...show, hasQlabDocuments: false };
  let program: RunningProgram | null = null;
  const startsMs = async (cached: ShowDescription): Promise<number> => {
    await program?.remove();
    program = await startSampleShow(undefined, cached);
    await paintedAt(await program.page("controller"));
    const tookMs: number[] = [];
    for (let start = 0; start < STARTS; start += 1) {
      await program.kill("SIGTERM");
      const startedAt = Date.now();
      program = await startSampleShow(program.userDataFolder);
      tookMs.push((await paintedAt(await program.page("controller"))) - startedAt);
    }
    return median(tookMs);
  };
  try {
    const withQlabMs = await startsMs(show);
    const startMs = await startsMs(withoutQlab);
    const running = program as RunningProgram | null;
    if (!running) throw new Error("The program does not run.");
    const controller = await running.page("controller");
    const requestsMs = await controller.evaluate(askAgainAndAgain, REQUESTS);
    await pause(SETTLING_MS);
    return [
      {
        figure: `Start to painted console, cached show of ${CUES.toLocaleString("en")} cues`,
        measured: `${Math.round(startMs)} ms`,
        aim: `median below ${AIM_MS} ms`,
        met: startMs < AIM_MS,
      },
      compared("The same with prepared QLab cues, which are proven anew", `${Math.round(withQlabMs)} ms`),
      compared("A request of the console and its answer", `${median(requestsMs).toFixed(2)} ms`),
      compared("Memory with one window, and program files", memoryOf(running.processId)),
    ];
  } finally {
    await (program as RunningProgram | null)?.remove();
    await desktop.close();
  }
}

/** Time at which the console had painted the open show, in ms since 1970. */
async function paintedAt(controller: Page): Promise<number> {
  await controller.waitForFunction(() => document.getElementById("show-summary")?.textContent);
  return controller.evaluate(
    () =>
      new Promise<number>((resolve) => {
        // The largest text of the page only appears with the first snapshot.
        new PerformanceObserver((list) => {
          resolve(performance.timeOrigin + (list.getEntries().at(-1)?.startTime ?? Infinity));
        }).observe({ type: "largest-contentful-paint", buffered: true });
      }),
  );
}

/** Runs in the console's page, and measures how long a request takes that does nothing. */
async function askAgainAndAgain(times: number): Promise<readonly number[]> {
  const bridge = globalThis.lanternquillDodazezev;
  const tookMs: number[] = [];
  for (let request = 0; request < times; request += 1) {
    const startedAt = performance.now();
    await bridge?.endProjectionSettingsPreview();
    tookMs.push(performance.now() - startedAt);
  }
  return tookMs;
}
