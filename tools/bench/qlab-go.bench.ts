/*
 * Measures the time from posting a GO to the bridge until the last of three outputs has painted
 * its caption. `run` starts the program beside QLab, sends the captions, goes live and waits until
 * the input is armed before it posts anything. The pages note their paints while `run` notes its
 * posts, both by cue index and with `Date.now()`, so that the two can be subtracted at the end.
 */
import { randomUUID } from "node:crypto";
import { readFileSync } from "node:fs";
import { COMMAND_ID_HEADER, LAUNCH_TOKEN_HEADER } from "../../src/main/qlab/go-input/bridge-protocol";
import { readQlabBridgeScriptPayload } from "../../src/main/qlab/go-input/bridge-script";
import { qlabBridgeLaunchTokenFilePath } from "../../src/main/qlab/go-input/launch-token-file";
import { startVirtualDesktop } from "../../tests/desktop/virtual-desktop";
import { computerWithQlab, sendAllCaptions } from "../../tests/windows/running-beside-qlab";
import { eventually, type RunningProgram } from "../../tests/windows/running-program";
import { buildProgram } from "../build-program";
import { sampleShow } from "../sample-show/sample-show";
import { type BenchRow, compared, median } from "./bench-row";
import { goLive, notePaints, projectionPages, row } from "./live-show.bench";

const CUES = 200;
/**
 * At 60 Hz, a frame lasts 16.7 ms.
 */
const THREE_FRAMES_MS = 50;

/** From the moment in which a Script cue posts its GO to the caption on the last of three outputs. */
export const qlabGoBench = { name: "GO to painted caption, in real windows", run };

async function run(): Promise<readonly BenchRow[]> {
  await buildProgram();
  const desktop = await startVirtualDesktop();
  Object.assign(process.env, desktop.environment);
  const show = sampleShow({ cueCount: CUES });
  let computer: Awaited<ReturnType<typeof computerWithQlab>> | null = null;
  let program: RunningProgram | null = null;
  try {
    computer = await computerWithQlab(show);
    program = await computer.start();
    const controller = await program.page("controller");
    await sendAllCaptions(controller);
    await goLive(controller);
    // Going live isn't enough: until the input is armed, a GO may not move the show, and its cue
    // would count as never painted.
    await eventually("a GO that may move the show", () =>
      controller.evaluate(async () => {
        const snapshot = await globalThis.lanternquillDodazezev?.qlab.getSnapshot();
        return snapshot?.input.armed ? true : null;
      }),
    );
    // The pages have to be listening before the first GO, because `notePaints` only records
    // snapshots that come after it.
    const outputs = await projectionPages(program);
    await Promise.all(outputs.map((page) => page.evaluate(notePaints)));

    // Keeps the indices of the lines, not the lines: a stage direction followed by two dialogue
    // lines gives [1, 2]. The same index later finds the message, the post time and the paint
    // time.
    const spoken = show.lines.flatMap(({ kind }, index) => (kind === "dialogue" ? [index] : []));
    const tokenFile = qlabBridgeLaunchTokenFilePath({ tokenDir: computer.temporaryFolder });
    const token = readFileSync(tokenFile, "utf8");
    const messages = computer.scripts().map((source) => readQlabBridgeScriptPayload(source, tokenFile));
    const postedAt = new Map<number, number>();
    for (const cue of spoken.slice(1)) {
      // A GO does not come in time with the display.
      await new Promise((resolve) => setTimeout(resolve, 60 + Math.random() * 30));
      // Taken before the request is sent, so the figure includes the way to the bridge.
      postedAt.set(cue, Date.now());
      await post(messages[cue], { token, port: computer.bridgePort });
    }
    // Leaves the last caption time to be painted before the times are collected.
    await new Promise((resolve) => setTimeout(resolve, 200));

    const paints = await Promise.all(outputs.map((page) => page.evaluate(() => globalThis.paintedAt)));
    // The slowest output counts. Posted at 1,000 and painted at 1,020, 1,031 and 1,024 gives 31
    // ms. A caption that an output never painted gives Infinity, so it shows up as the slowest.
    const delays = [...postedAt].map(
      ([cue, at]) => Math.max(...paints.map((painted) => painted[cue] ?? Number.POSITIVE_INFINITY)) - at,
    );
    return [
      row("Posted GO until the last output has painted it", median(delays), THREE_FRAMES_MS, "median"),
      compared(`The slowest of ${delays.length}`, `${Math.max(...delays).toFixed(0)} ms`),
    ];
  } finally {
    // Ends things in the reverse order of their start. Whatever hadn't started when an error came
    // is still null and is skipped.
    await program?.remove();
    await computer?.close();
    await desktop.close();
  }
}

/** What the Script cue's shell line does, without the time that a shell takes to start. */
async function post(
  message: object | null | undefined,
  { token, port }: { readonly token: string; readonly port: number },
): Promise<void> {
  const { ok } = await fetch(`http://127.0.0.1:${port}/commands`, {
    method: "POST",
    headers: { [LAUNCH_TOKEN_HEADER]: token, [COMMAND_ID_HEADER]: randomUUID() },
    body: JSON.stringify(message),
  });
  if (!ok) throw new Error("The bridge refused a GO.");
}
