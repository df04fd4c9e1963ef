import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { outputPages } from "./captions-on";
import type { RunningProgram } from "./running-program";
import { openConsole, openProjectorSettings, startSampleShow } from "./running-sample-show";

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

const press = (name: string) => controller.getByRole("button", { name, exact: true }).click();

/** Returns the first line on each display, in the order of the displays. */
async function pictures(): Promise<readonly string[]> {
  const texts = await Promise.all(
    outputPages(controller).map(async (page) => {
      const text = await page.locator("#canvas").innerText();
      // An output only counts as tested after its picture was painted, two frames after its text has changed.
      await page.evaluate(async () => {
        for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
      });
      return text;
    }),
  );
  return texts.map((text) => text.split("\n")[0] ?? "").sort();
}
