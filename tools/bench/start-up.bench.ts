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
const STARTS = 12;
const AIM_MS = 1200;
const REQUESTS = 500;
/** Time for the work that the program postpones until its window is open. */
const SETTLING_MS = 12_000;

/** Times of one start, in ms since the program was started. */
interface StartTimes {
  readonly pageRequested: number;
  readonly firstPicture: number;
  readonly showPainted: number;
}

/** Time until the first window is painted, and the memory it takes. */
export const startUpBench = { name: "Start, until the console is painted", run };

async function run(): Promise<readonly BenchRow[]> {
  await buildProgram();
  const desktop = await startVirtualDesktop();
  Object.assign(process.env, desktop.environment);
  const show = sampleShow({ cueCount: CUES });
  const withoutQlab = { ...show, hasQlabDocuments: false };
  let program: RunningProgram | null = null;
  const startAgainAndAgain = async (cached: ShowDescription): Promise<readonly StartTimes[]> => {
    await program?.remove();
    program = await startSampleShow(undefined, cached);
    await startTimes(await program.page("controller"), 0);
    const starts: StartTimes[] = [];
    for (let start = 0; start < STARTS; start += 1) {
      await program.kill("SIGTERM");
      const startedAt = Date.now();
      program = await startSampleShow(program.userDataFolder);
      starts.push(await startTimes(await program.page("controller"), startedAt));
    }
    return starts;
  };
  try {
    const withQlabMs = median((await startAgainAndAgain(show)).map(({ showPainted }) => showPainted));
    const starts = await startAgainAndAgain(withoutQlab);
    const startMs = median(starts.map(({ showPainted }) => showPainted));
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
      // A median would hide that some starts take a slower way than others.
      ...starts.map(({ pageRequested, firstPicture, showPainted }, index) =>
        compared(
          `Start ${index + 1}: page requested, its first picture, show painted`,
          `${[pageRequested, firstPicture, showPainted].map(Math.round).join(", ")} ms`,
        ),
      ),
      compared("The same with prepared QLab cues, which are proven anew", `${Math.round(withQlabMs)} ms`),
      compared("A request of the console and its answer", `${median(requestsMs).toFixed(2)} ms`),
      compared("Memory with one window, and program files", memoryOf(running.processId)),
    ];
  } finally {
    await (program as RunningProgram | null)?.remove();
    await desktop.close();
  }
}

/** Waits until the console has painted the open show. */
async function startTimes(controller: Page, startedAt: number): Promise<StartTimes> {
  await controller.waitForFunction(() => document.getElementById("show-summary")?.textContent);
  return controller.evaluate(async (startedAt) => {
    // The page contains the show now, but may not have painted it yet.
    await new Promise((painted) => requestAnimationFrame(() => requestAnimationFrame(painted)));
    const paints = (type: string) =>
      new Promise<readonly number[]>((resolve) => {
        new PerformanceObserver((list) =>
          resolve(list.getEntries().map(({ startTime }) => startTime)),
        ).observe({ type, buffered: true });
      });
    const pageRequested = performance.timeOrigin - startedAt;
    const [firstPicture = Number.NaN] = await paints("paint");
    // The largest text belongs to the list of shows. Earlier pictures only contain the program's name.
    const showPainted = (await paints("largest-contentful-paint")).at(-1) ?? Number.NaN;
    return {
      pageRequested,
      firstPicture: pageRequested + firstPicture,
      showPainted: pageRequested + showPainted,
    };
  }, startedAt);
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
