// Plays two hours of show time in a few minutes, and watches the memory: npm run soak
import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import type { Page } from "playwright-core";
import { startVirtualDesktop } from "../tests/desktop/virtual-desktop";
import { eventually, type RunningProgram } from "../tests/windows/running-program";
import { type ConnectedTheatre, openConnectedTheatre } from "./bench/connected-theatre";
import { ownMemoryMib, processTree } from "./bench/resident-memory";
import { buildProgram } from "./build-program";
import { installSystemPackages, systemPackages } from "./system-packages";

/** Two hours with a cue every two seconds. */
const CUES = 3600;
const CUES_PER_BLACKOUT = 10;
const CUES_PER_REOPENING = 25;
/** Number of cues after which QLab and the operator take turns. */
const CUES_PER_LEADER = 50;
const MOMENTS = ["a quarter", "half of it", "three quarters", "the end"];
/** Growth in MiB that counts as a leak, if the memory also grew in every quarter. */
const TOLERANCE_MIB = 5;

/** Memory in MiB by process or page, and the number of the desktop's windows. */
type Figures = Readonly<Record<string, number>>;

// Collects the garbage of the main process first, which is no leak.
const collectOnSignal = `
  import { setFlagsFromString } from "node:v8";
  import { runInNewContext } from "node:vm";
  setFlagsFromString("--expose-gc");
  const collectGarbage = runInNewContext("gc");
  process.on("SIGUSR2", () => collectGarbage());
`;

installSystemPackages([...systemPackages.forTheProgram, ...systemPackages.forTheVirtualDesktop]);
await buildProgram();
const desktop = await startVirtualDesktop();
Object.assign(process.env, desktop.environment, {
  NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(collectOnSignal)}`,
});
let theatre: ConnectedTheatre | null = null;
try {
  theatre = await openConnectedTheatre();
  const { controller, program } = theatre.running;
  await controller.exposeFunction("goInQlab", theatre.go);
  await playOn(theatre, 100);
  const figures = [await measure(program, controller)];
  const names = Object.keys(figures[0] ?? {});
  console.log(`MiB${" ".repeat(13)}${names.map((name) => name.padStart(14)).join("")}`);
  report("the start", figures[0]);
  for (const moment of MOMENTS) {
    await playOn(theatre, CUES / MOMENTS.length);
    figures.push(await measure(program, controller));
    report(moment, figures.at(-1));
  }
  const growing = names.filter((name) => isGrowing(figures.map((moment) => moment[name] ?? 0)));
  console.log(
    growing.length === 0 ? "Nothing grows without end." : `Growing without end: ${growing.join(", ")}`,
  );
  if (growing.length > 0) process.exitCode = 1;
} finally {
  await theatre?.close();
  await desktop.close();
}

function report(moment: string, figures: Figures = {}): void {
  const columns = Object.values(figures).map((figure) => figure.toFixed(figure % 1 && 1).padStart(14));
  console.log(`${moment.padEnd(16)}${columns.join("")}`);
}

/** Ignores the first quarter, in which everything is used for the first time. */
function isGrowing([, ...figures]: readonly number[]): boolean {
  const growsAlways = figures.every((figure, index) => index === 0 || figure > (figures[index - 1] ?? 0));
  return growsAlways && (figures.at(-1) ?? 0) - (figures[0] ?? 0) > TOLERANCE_MIB;
}

async function playOn({ running, spoken, phone }: ConnectedTheatre, cues: number): Promise<void> {
  await running.controller.evaluate(playInConsole, {
    cues,
    cuesPerBlackout: CUES_PER_BLACKOUT,
    cuesPerReopening: CUES_PER_REOPENING,
    cuesPerLeader: CUES_PER_LEADER,
    spoken,
  });
  await eventually("the line on the phone", async () => {
    const line = (await running.snapshot())?.projection.cueContext.current?.text;
    return line !== undefined && line === phone.shown.at(-1) ? true : null;
  });
}

declare global {
  /** In the console's page: posts the GO of a caption in QLab. */
  var goInQlab: (cue: number) => Promise<void>;
}

/** Runs in the console's page. Performs an operator's actions as fast as the outputs can paint them. */
async function playInConsole(plan: {
  readonly cues: number;
  readonly cuesPerBlackout: number;
  readonly cuesPerReopening: number;
  readonly cuesPerLeader: number;
  readonly spoken: readonly number[];
}): Promise<void> {
  const bridge = globalThis.lanternquillDodazezev;
  if (!bridge) throw new Error("The page has no bridge.");
  const { displays } = await bridge.getSnapshot();
  const untilPainted = async (act: () => Promise<{ readonly ok: boolean }>, cue?: number) => {
    const painted = new Promise<void>((resolve) => {
      const stopListening = bridge.onSnapshot(({ projection: { outputs, cueContext } }) => {
        if (outputs.some(({ open, viewportFit }) => !open || viewportFit === "pending")) return;
        if (cue !== undefined && cueContext.currentIndex !== cue) return;
        stopListening();
        resolve();
      });
    });
    if (!(await act()).ok) throw new Error("The program has refused an operator's action.");
    await painted;
  };
  const untilQlabLeads = async () => {
    while (!(await bridge.qlab.getSnapshot())?.input.armed) {
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
  };

  for (let cue = 1; cue <= plan.cues; cue += 1) {
    const isQlabLeading = Math.floor(cue / plan.cuesPerLeader) % 2 === 1;
    if (cue % plan.cuesPerLeader === 0 || cue === 1) {
      await bridge.qlab.input(isQlabLeading ? "follow" : "manual");
    }
    const { currentIndex } = (await bridge.getSnapshot()).projection.cueContext;
    const next = plan.spoken.find((index) => index > (currentIndex ?? 0)) ?? plan.spoken[0] ?? 0;
    if (isQlabLeading) {
      await untilQlabLeads();
      await untilPainted(() => globalThis.goInQlab(next).then(() => ({ ok: true })), next);
    } else {
      const isFirst = next === plan.spoken[0];
      await untilPainted(() =>
        bridge.applyOperatorAction(isFirst ? { type: "jump", sequence: next } : { type: "next" }),
      );
    }
    if (cue % plan.cuesPerBlackout === 0) {
      await untilPainted(() => bridge.applyOperatorAction({ type: "blackout" }));
      await untilPainted(() => bridge.applyOperatorAction({ type: "reactivate" }));
    }
    if (cue % plan.cuesPerReopening === 0) {
      const place = (cue / plan.cuesPerReopening) % 3;
      const outputId = (["main", "screen-b", "screen-c"] as const)[place] ?? "main";
      await bridge.closeProjection(outputId);
      await untilPainted(() => bridge.openProjection(outputId, displays[place]?.id ?? ""));
    }
  }
}

async function measure({ processId }: RunningProgram, controller: Page): Promise<Figures> {
  process.kill(processId, "SIGUSR2");
  const pages = controller.context().pages();
  for (const page of pages) {
    const session = await page.context().newCDPSession(page);
    await session.send("HeapProfiler.collectGarbage");
    await session.detach();
  }
  // Freed memory is returned to the system a little later.
  await new Promise((resolve) => setTimeout(resolve, 2000));

  const processes = processTree(processId);
  const names = new Map([[processId, "main process"]]);
  for (const page of pages) names.set(await processOf(page, processes), await nameOf(page));
  const figures: Record<string, number> = {};
  for (const name of ["main process", "console", "main", "screen-b", "screen-c", "engine"]) figures[name] = 0;
  for (const id of processes) {
    const name = names.get(id) ?? "engine";
    figures[name] = (figures[name] ?? 0) + ownMemoryMib(id);
  }
  const windows = execFileSync("xwininfo", ["-root", "-tree"], { encoding: "utf8" }).match(/^ +0x/gm);
  return { ...figures, windows: windows?.length ?? 0 };
}

function nameOf(page: Page): Promise<string> {
  return page.evaluate(async () => {
    if (globalThis.lanternquillDodazezev) return "console";
    // The engine also has a hidden page of its own.
    return (await globalThis.lanternquillProjection?.getSnapshot())?.outputId ?? "engine";
  });
}

/** Finds the process of a page by letting the page work for a moment, because the engine doesn't name it. */
async function processOf(page: Page, processes: readonly number[]): Promise<number> {
  const before = processes.map(cpuTicks);
  await page.evaluate(() => {
    for (const end = performance.now() + 200; performance.now() < end; );
  });
  const work = processes.map((id, index) => cpuTicks(id) - (before[index] ?? 0));
  return processes[work.indexOf(Math.max(...work))] ?? 0;
}

/** Processor time in hundredths of a second. */
function cpuTicks(processId: number): number {
  const [userTime, systemTime] = readFileSync(`/proc/${processId}/stat`, "utf8").split(" ").slice(13);
  return Number(userTime) + Number(systemTime);
}
