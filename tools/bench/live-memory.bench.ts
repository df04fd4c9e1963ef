import { startVirtualDesktop } from "../../tests/desktop/virtual-desktop";
import { startSampleShow } from "../../tests/windows/running-sample-show";
import { buildProgram } from "../build-program";
import { sampleShow } from "../sample-show/sample-show";
import { type BenchRow, compared } from "./bench-row";
import { goLive } from "./live-show.bench";
import { memoryOf } from "./resident-memory";

const CUES = 20;
/**
 * As in a real show. A cue every tenth of a second, as in the other benchmark, leaves garbage of 300 MiB that no show
 * ever has: normally, it is collected between two cues.
 */
const PACE_MS = 2_000;

/** Memory of the program with all its processes, half a minute after the start of a show. */
export const liveMemoryBench = { name: "Live show, its memory and the program files", run };

async function run(): Promise<readonly BenchRow[]> {
  await buildProgram();
  const desktop = await startVirtualDesktop();
  Object.assign(process.env, desktop.environment);
  const longShow = sampleShow({ cueCount: 100_000 });
  try {
    return [
      compared(
        "100,000 cues on three outputs",
        await memoryInShow(longShow, ["main", "screen-b", "screen-c"]),
      ),
      compared("The sample show on two outputs", await memoryInShow(sampleShow(), ["main", "screen-b"])),
    ];
  } finally {
    await desktop.close();
  }
}

async function memoryInShow(
  show: ReturnType<typeof sampleShow>,
  outputs: Parameters<typeof goLive>[1],
): Promise<string> {
  const program = await startSampleShow(undefined, show);
  try {
    const controller = await program.page("controller");
    await goLive(controller, outputs);
    await controller.evaluate(play, { cues: CUES, paceMs: PACE_MS });
    return memoryOf(program.processId);
  } finally {
    await program.remove();
  }
}

/** Runs in the console's page. */
async function play({ cues, paceMs }: { readonly cues: number; readonly paceMs: number }): Promise<void> {
  for (let cue = 0; cue < cues; cue += 1) {
    await globalThis.lanternquillDodazezev?.applyOperatorAction({ type: "next" });
    await new Promise((resolve) => setTimeout(resolve, paceMs));
  }
}
