import { subscribe } from "node:diagnostics_channel";
import type { IncomingMessage } from "node:http";
import { setTimeout as pause } from "node:timers/promises";
import { startVirtualDesktop } from "../../tests/desktop/virtual-desktop";
import { ProgramWithCloud } from "../../tests/windows/program-with-cloud";
import { eventually } from "../../tests/windows/running-program";
import { openOutputs } from "../../tests/windows/running-sample-show";
import { buildProgram } from "../build-program";
import { SAMPLE_SHOW_PASSWORD } from "../sample-show/offline-verifier";
import { sampleShow } from "../sample-show/sample-show";
import { type BenchRow, median } from "./bench-row";

const STEPS = 200;
const AIM_MS = 5;

export const phonesBench = { name: "The way to the phones, in real windows", run };

/** In ms since 1970, the same clock as in the program's pages. */
const now = () => performance.timeOrigin + performance.now();

declare global {
  /** In the console: time of the last key press, in ms since 1970. */
  var pressedAt: number;
}

/** The service runs on this computer, so the figures don't include the network. */
async function run(): Promise<readonly BenchRow[]> {
  await buildProgram();
  const desktop = await startVirtualDesktop();
  Object.assign(process.env, desktop.environment);
  let onCommand = () => {};
  // The time that the service itself needs doesn't count.
  subscribe("http.server.request.start", (message) => {
    const { request } = message as { readonly request: IncomingMessage };
    if (request.method === "POST" && request.url?.startsWith("/control-channel?")) onCommand();
  });
  let running: ProgramWithCloud | null = null;
  try {
    running = await ProgramWithCloud.start({ shows: [sampleShow()], targetCount: 3 });
    await goLive(running);
    const { controller } = running;
    await controller.evaluate(() =>
      addEventListener("keydown", ({ timeStamp }) => {
        globalThis.pressedAt = performance.timeOrigin + timeStamp;
      }),
    );
    const timesMs: number[] = [];
    // The first steps aren't measured. They only move away from the first cue, so that stepping back is possible.
    for (let step = -4; step < STEPS; step += 1) {
      // No operator steps faster, and the console has drawn the previous step by then.
      await pause(100);
      const arrival = new Promise<number>((resolve, reject) => {
        onCommand = () => resolve(now());
        setTimeout(() => reject(new Error("The service was not told of the step.")), 10_000).unref();
      });
      await controller.keyboard.press(step < 0 || step % 2 === 0 ? "ArrowRight" : "ArrowLeft");
      timesMs.push((await arrival) - (await controller.evaluate(() => globalThis.pressedAt)));
    }
    const medianMs = median(timesMs);
    return [
      {
        figure: "A key press on the console until it is with the service, three targets",
        measured: `${medianMs.toFixed(1)} ms median`,
        aim: `median below ${AIM_MS} ms`,
        met: medianMs < AIM_MS,
      },
    ];
  } finally {
    await running?.remove();
    await desktop.close();
  }
}

async function goLive(running: ProgramWithCloud): Promise<void> {
  const { controller } = running;
  const click = (name: string | RegExp) => controller.getByRole("button", { name }).first().click();
  await running.signIn();
  await click(/^Sync to this/);
  await click(/^Open Live Console/);
  await controller.locator("#doz-unlock-password").fill(SAMPLE_SHOW_PASSWORD);
  await controller.keyboard.press("Enter");
  await controller.locator("#phone-control-status[data-status=connected]").waitFor();
  await openOutputs(controller);
  await click("Go Live");
  await controller.getByRole("button", { name: "End Show" }).waitFor();
  // Wait, because the start of a show sends further commands to the phones.
  await eventually("phones in step", async () => {
    const { cloudLive, resyncStatus } = (await running.snapshot())?.phoneControl ?? {};
    return cloudLive && resyncStatus === "none" ? true : null;
  });
}
