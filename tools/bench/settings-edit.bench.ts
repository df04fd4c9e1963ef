import { startVirtualDesktop } from "../../tests/desktop/virtual-desktop";
import type { RunningProgram } from "../../tests/windows/running-program";
import { startSampleShow } from "../../tests/windows/running-sample-show";
import { buildProgram } from "../build-program";
import { type BenchRow, median } from "./bench-row";
import { goLive, projectionPages, row } from "./live-show.bench";

const EDITS = 200;
/** In px. Each edit sets a different size, so that it can be recognised on the output. */
const SMALLEST_SIZE = 20;
const TWO_FRAMES_MS = 33.4;

/** Measures how soon an edit in the projection settings appears on the output. */
export const settingsEditBench = { name: "Projection settings, in real windows", run };

declare global {
  /** In a projection page: the time at which each text size was painted, in ms since 1970. */
  var sizePaintedAt: Record<number, number>;
}

async function run(): Promise<readonly BenchRow[]> {
  await buildProgram();
  const desktop = await startVirtualDesktop();
  Object.assign(process.env, desktop.environment);
  let program: RunningProgram | null = null;
  try {
    program = await startSampleShow();
    const controller = await program.page("controller");
    await goLive(controller);
    const outputs = await projectionPages(program);
    await Promise.all(outputs.map((page) => page.evaluate(notePaintedSizes)));
    const editedAt = await controller.evaluate(editSizes, { count: EDITS, smallest: SMALLEST_SIZE });
    const paints = await Promise.all(outputs.map((page) => page.evaluate(() => globalThis.sizePaintedAt)));
    const times = editedAt.map(({ size, at }) => {
      // Only the edited output paints the size.
      const painted = paints.flatMap((sizes) => sizes[size] ?? []);
      return painted.length > 0 ? Math.min(...painted) - at : Number.POSITIVE_INFINITY;
    });
    return [row("An edit until its output has painted it", median(times), TWO_FRAMES_MS, "median")];
  } finally {
    await program?.remove();
    await desktop.close();
  }
}

/** Runs in a projection page, and records when text sizes are painted. */
function notePaintedSizes(): void {
  globalThis.sizePaintedAt = {};
  globalThis.lanternquillProjection?.onSnapshot(({ model }) => {
    const { fontSizePx } = model.visual;
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        globalThis.sizePaintedAt[fontSizePx] ??= Date.now();
      }),
    );
  });
}

/** Runs in the console's page, and sends the same requests as a field of the editor. */
async function editSizes({ count, smallest }: { readonly count: number; readonly smallest: number }) {
  const bridge = globalThis.lanternquillDodazezev;
  const output = (await bridge?.getSnapshot())?.projection.outputs[0];
  if (!bridge || !output) return [];
  const { outputId, settings } = output;
  const edits: { readonly size: number; readonly at: number }[] = [];
  for (let edit = 0; edit < count; edit += 1) {
    const size = smallest + edit / 2;
    const at = Date.now();
    const result = await bridge.updateProjectionSettings({
      outputId,
      preset: { ...settings.preset, fontSizePx: size },
      setup: { ...settings.setup, fontSizeMode: "manual" },
    });
    if (!result.ok) throw new Error(`The edit was refused: ${result.code}`);
    edits.push({ size, at });
    await new Promise((resolve) => setTimeout(resolve, 60 + Math.random() * 30));
  }
  return edits;
}
