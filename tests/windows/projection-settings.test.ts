import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { about, captionsOn } from "./captions-on";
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
  await controller.getByRole("heading", { name: "Basic Setup" }).waitFor();
});
afterAll(() => program.remove());

const settings = () =>
  controller.evaluate(async () => {
    const snapshot = await globalThis.lanternquillDodazezev?.getSnapshot();
    return snapshot?.projection.outputs.map(({ settings: { preset, setup } }) => ({ preset, setup }));
  });
const saved = () =>
  controller.getByRole("status").getByText("All settings saved automatically on this device").waitFor();

test("the Tab key goes through the whole editor and changes nothing", async () => {
  await controller.getByText("Advanced settings").click();
  const before = await settings();
  const visited = new Set<string>();
  await controller.getByRole("button", { name: "Top", exact: true }).focus();
  for (let press = 0; press < 70; press += 1) {
    await controller.keyboard.press("Tab");
    visited.add(
      await controller.evaluate(
        () => document.activeElement?.id || document.activeElement?.textContent || "",
      ),
    );
  }
  expect(visited.size).toBeGreaterThan(30);
  expect(await settings()).toEqual(before);
});

test("one key press is one step, and three fast edits end stored", async () => {
  const size = controller.getByLabel("Text size px");
  const before = Number(await size.inputValue());
  await controller.getByRole("button", { name: "Text size +" }).press("Enter");
  await expect.poll(() => size.inputValue(), patience).toBe(String(before + 1));

  await size.fill("60");
  await size.fill("61");
  await size.fill("62");
  await saved();
  expect((await settings())?.[0]).toMatchObject({
    preset: { fontSizePx: 62 },
    setup: { fontSizeMode: "manual" },
  });
});

test("every field has a name that a screen reader can say", async () => {
  const nameless = await controller.locator("#projection-settings").evaluate((editor) =>
    [...editor.querySelectorAll<HTMLElement>("button, input, select")]
      .filter((field) => {
        const labels = "labels" in field ? [...((field as HTMLInputElement).labels ?? [])] : [];
        const name =
          field.getAttribute("aria-label") ??
          (labels.map((one) => one.textContent).join("") || field.textContent);
        return !name?.trim();
      })
      .map((field) => field.outerHTML),
  );
  expect(nameless).toEqual([]);
});

test("the longest caption breaks at the same words in the editor and on its output", async () => {
  const stage = controller.locator("[data-output-id='main']");
  await stage.getByRole("button", { name: "Open projection window" }).click();
  const projection = await program.page("projection");
  await controller.getByRole("button", { name: "Longest sentence" }).click();
  const onOutput = async () => (await captionsOn(projection)).en;
  await expect.poll(async () => (await onOutput())?.lines.length, patience).toBeGreaterThan(1);
  const caption = await captionsOn(projection);
  await expect.poll(async () => (await captionsOn(controller)).en, patience).toEqual(about(caption).en);
});
