import { afterAll, afterEach, beforeAll, expect, test, vi } from "vitest";
import { desktop } from "../desktop/own-desktop";
import { openScreen } from "../desktop/screen";
import { run } from "./open-shell";
import type { RunningProgram } from "./running-program";
import { openConsole, openOutput, startSampleShow } from "./running-sample-show";

// A rehearsal on a laptop: the console and the output share the only display.

const [BLACK, DESKTOP] = ["#000000", "#ff00ff"];
const patience = { timeout: 15_000 };
const screen = await openScreen();
afterAll(screen.close);

/**
 * Returns the colours in the corner, which only a full-screen output covers, and in the header of the console. Its
 * preview would be black, too.
 */
const colors = async () => [await screen.colorAt(1910, 1070), await screen.colorAt(960, 210)];

const activeWindow = async () => (await run("xdotool", ["getactivewindow", "getwindowname"])).stdout;

beforeAll(async () => {
  await desktop.unplug(2);
  await desktop.unplug(1);
  await run("xsetroot", ["-solid", DESKTOP]);
});

let program: RunningProgram;
afterEach(() => program.remove());

test("the output covers the console, Ctrl+1 brings it back, and nothing stays when the program is killed", async () => {
  program = await startSampleShow();
  const controller = await program.page("controller");
  await openConsole(controller);
  await openOutput(controller, 0);
  await expect.poll(activeWindow, patience).toContain("Projection Output");
  // On a slow computer, the new output misses the first presses.
  await vi.waitFor(async () => {
    await run("xdotool", ["key", "F11"]);
    await expect.poll(colors, { timeout: 3000 }).toEqual([BLACK, BLACK]);
  }, patience);

  await run("xdotool", ["key", "ctrl+1"]);
  await expect.poll(async () => (await colors())[1], patience).not.toBe(BLACK);
  // The output is still open behind the console.
  expect((await colors())[0]).toBe(BLACK);

  await program.kill("SIGKILL");
  await expect.poll(colors, patience).toEqual([DESKTOP, DESKTOP]);
});
