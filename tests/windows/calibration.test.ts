/*
 * Takes a program with three outputs through its rehearsal checks, and then measures a blackout on
 * the pixels of a display. The tests share one program and one controller page and build on each
 * other: the first opens the outputs and passes the checks, the second leaves the settings, and
 * the third changes the mode of a display and starts the show. `pictures` reads the text in the
 * output pages, while `screen.pictureOf` reads the display itself.
 */
import { execFile } from "node:child_process";
import { promisify } from "node:util";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { openScreen } from "../desktop/screen";
import { DISPLAY_SIZE } from "../desktop/virtual-desktop";
import { outputPages } from "./captions-on";
import type { RunningProgram } from "./running-program";
import { openConsole, openProjectorSettings, startSampleShow } from "./running-sample-show";

const run = promisify(execFile);
const patience = { timeout: 10_000 };

let program: RunningProgram;
let controller: Page;
beforeAll(async () => {
  program = await startSampleShow();
  controller = await program.page("controller");
  await openConsole(controller);
  await openProjectorSettings(controller);
});
afterAll(() => program.remove());

test("the outputs are ready when each has shown the test card, black and a cue", async () => {
  const outputs = controller.locator("[data-output-id]");
  for (const [index, output] of (await outputs.all()).entries()) {
    // Output 0 gets option 0, output 1 gets option 1 and so on, so no two outputs choose the same
    // display.
    await output.getByRole("combobox").selectOption({ index });
    await output.getByRole("button", { name: "Open projection window" }).click();
    await output.getByText("Open — cue visible").waitFor();
  }
  await controller.getByRole("heading", { name: "Rehearsal checks required" }).waitFor();

  await press("Show Test Card");
  await expect.poll(pictures, patience).toEqual(["A", "B", "C"].map((screen) => `TEST CARD ${screen}`));
  await controller.getByText("✓Test card confirmed on every output").waitFor();
  await press("Test Blackout");
  await expect.poll(pictures, patience).toEqual(["", "", ""]);
  // A third match exists only when three outputs report black.
  await outputs.getByText("Open — safely black").nth(2).waitFor();
  await press("Next cue");
  await expect.poll(pictures, patience).toEqual(Array(3).fill("Gwendolen"));

  await controller.getByRole("heading", { name: "Ready", exact: true }).waitFor();
  expect(await controller.getByRole("listitem").filter({ hasText: "✓" }).count()).toBe(11);
});

test("returning to the console ends the calibration, and the show can start", async () => {
  await press("Save & Back to Console");
  await expect.poll(pictures, patience).toEqual(["", "", ""]);
  const readiness = () =>
    controller.evaluate(async () => (await globalThis.lanternquillDodazezev?.getSnapshot())?.showReadiness);
  expect(await readiness()).toMatchObject({ status: "ready" });
});

test("a blackout leaves nothing of an Arabic caption, not even the dots below its letters", async () => {
  // On this projector, the lower edge of the dots is between two rows of pixels.
  const projector = { x: 2 * DISPLAY_SIZE.width, y: 0, width: 1400, height: 1050 };
  await run("xrandr", ["--output", "DUMMY2", "--mode", `${projector.width}x${projector.height}`]);
  await openProjectorSettings(controller);
  await controller.getByRole("button", { name: "Screen C" }).last().click();
  await press("Bottom");
  await press("Save & Back to Console");
  const output = outputPages(controller)[2];
  await output?.evaluate(() => globalThis.lanternquillProjection?.toggleFullscreen());
  // The page has to fill the new mode, 1400 pixels wide, before the pixels in that area say
  // anything about its caption.
  await expect.poll(() => output?.evaluate(() => innerWidth), patience).toBe(projector.width);
  await press("Go Live");
  await press("Start on this PC only");

  const screen = await openScreen();
  // Demands 0 for each value in the area of the display, so a single faint row of pixels left over
  // is enough to fail.
  const isBlack = async () => (await screen.pictureOf(projector)).every((value) => value === 0);
  for (const [key, speaker] of [
    ["ArrowLeft", "Jack"],
    ["ArrowRight", "Gwendolen"],
  ] as const) {
    await controller.keyboard.press(key);
    await expect.poll(pictures, patience).toEqual(Array(3).fill(speaker));
  }
  // Proves that the area does show something; without this, looking at a wrong area would pass as
  // black below.
  expect(await isBlack()).toBe(false);
  await press("Blackout");
  await expect.poll(isBlack, patience).toBe(true);
  screen.close();
});

/**
 * The tests can use this constant although it is set below them, because their bodies run after
 * the module has been evaluated.
 */
const press = (name: string) => controller.getByRole("button", { name, exact: true }).click();

/** Returns the first line on each display, in the order of the displays. */
async function pictures(): Promise<readonly string[]> {
  const texts = await Promise.all(
    outputPages(controller).map(async (page) => {
      const text = await page.locator("#canvas").innerText();
      // An output only counts as tested after its picture was painted, two frames after its text has changed.
      await page.evaluate(async () => {
        // `requestAnimationFrame` serves as the promise's executor and gets `resolve` as its
        // callback, so each turn waits for one frame. Three turns cover the two that painting
        // takes.
        for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
      });
      return text;
    }),
  );
  // Sorting by text makes the result independent of the order in which the pages are listed: the
  // test cards come out as A, B, C.
  return texts.map((text) => text.split("\n")[0] ?? "").sort();
}
