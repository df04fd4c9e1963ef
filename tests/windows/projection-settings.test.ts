/*
 * Operates the projector settings editor with keyboard and mouse, and compares its fields with the
 * program's snapshot, the outputs and the editor's own preview. The tests before the `describe`
 * block share one program with the editor open, so each starts with the values and windows that
 * the previous ones left. The block at the end has a program of its own, because its cases end and
 * restart it.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { about, captionsOn, captionsOnOutputs } from "./captions-on";
import type { RunningProgram } from "./running-program";
import { openConsole, openOutputs, openProjectorSettings, startSampleShow } from "./running-sample-show";

const patience = { timeout: 10_000 };

let program: RunningProgram;
let controller: Page;
beforeAll(async () => {
  program = await startSampleShow(undefined, withThai(sampleShow()));
  controller = await program.page("controller");
  await openConsole(controller);
  await openProjectorSettings(controller);
  await controller.getByRole("heading", { name: "Basic Setup" }).waitFor();
});
afterAll(() => program.remove());

/** Adds Thai texts, which have no spaces between words. */
function withThai(show: ReturnType<typeof sampleShow>): ReturnType<typeof sampleShow> {
  const th = "เมื่อเจ้าหมั้นหมายกับใครสักคนข้าหรือพ่อของเจ้าถ้าสุขภาพของท่านเอื้ออำนวยจะเป็นผู้แจ้งให้เจ้าทราบเอง";
  // Copies the lines instead of changing them. All get the same long sentence, so the longest Thai
  // caption needs more than one line whichever cue is chosen.
  const lines = show.lines.map((line) => ({ ...line, texts: { ...line.texts, th } }));
  return { ...show, languages: [...show.languages, "th"], lines };
}

/**
 * Asks the program itself through the bridge in the page, so the result doesn't depend on what the
 * fields show. It has one entry per output, reduced to the two parts that the tests compare.
 */
const settings = () =>
  controller.evaluate(async () => {
    const snapshot = await globalThis.lanternquillDodazezev?.getSnapshot();
    return snapshot?.projection.outputs.map(({ settings: { preset, setup } }) => ({ preset, setup }));
  });
const saved = () =>
  controller
    .locator(".settings-scales")
    .getByText("All settings saved automatically on this device")
    .waitFor();

test("the Tab key reaches every control of the editor and changes nothing", async () => {
  // Opens the section first, so that its controls can be reached as well.
  await controller.getByText("Advanced settings").click();
  const before = await settings();
  const visited = new Set<string>();
  await controller.getByLabel("Preset name").focus();
  for (let press = 0; press < 90; press += 1) {
    await controller.keyboard.press("Tab");
    // A control counts by its id, or by its text if it has no id. Controls that share a text count
    // once, and repeated visits add nothing, so the size of the set is a lower limit.
    visited.add(
      await controller.evaluate(
        () => document.activeElement?.id || document.activeElement?.textContent || "",
      ),
    );
  }
  expect(visited.size).toBeGreaterThan(40);
  expect(await settings()).toEqual(before);
});

test("one key press is one step, and three fast edits are all saved", async () => {
  const size = controller.getByLabel("Text size px");
  const before = Number(await size.inputValue());
  await controller.getByRole("button", { name: "Text size +" }).press("Enter");
  // A button that reacted to both the key and the click that follows from it would arrive at
  // `before + 2`.
  await expect.poll(() => size.inputValue(), patience).toBe(String(before + 1));

  // There is no wait between the edits, so a later one can arrive while an earlier one is still
  // being saved. The last one must win.
  await size.fill("60");
  await size.fill("61");
  await size.fill("62");
  await saved();
  expect((await settings())?.[0]).toMatchObject({
    preset: { fontSizePx: 62 },
    setup: { fontSizeMode: "manual" },
  });

  // 5 is too small to be a valid size, so the button changes the size that is currently shown.
  await size.fill("5");
  await controller.getByRole("button", { name: "Text size +" }).click();
  // 62 + 1 = 63. Counting from the invalid entry would give 6.
  await expect.poll(() => size.inputValue(), patience).toBe("63");
  await saved();
  expect((await settings())?.[0]?.preset.fontSizePx).toBe(63);
});

test("the warning of safe mode doesn't move the page under the second click", async () => {
  const size = controller.getByLabel("Text size px");
  // Adding the scroll offset gives the position in the page, which stays the same if the browser
  // scrolls to the field.
  const position = () => size.evaluate((field) => field.getBoundingClientRect().top + scrollY);
  const warning = controller.getByText("text below 50px may be hard to read");
  // 50 is the smallest size without the warning, and 49 is the largest with it, so the two
  // measurements differ only in the warning.
  await size.fill("50");
  await warning.waitFor({ state: "hidden" });
  const before = await position();
  await size.fill("49");
  await warning.waitFor();
  expect(await position()).toBe(before);
  await size.fill("63");
  await saved();
});

test("every field has a name for screen readers", async () => {
  const nameless = await controller.locator("#projection-settings").evaluate((editor) =>
    [...editor.querySelectorAll<HTMLElement>("button, input, select")]
      .filter((field) => {
        const labels = "labels" in field ? [...((field as HTMLInputElement).labels ?? [])] : [];
        // Only a missing `aria-label` leads to the labels, because `??` keeps an empty one, which
        // then counts as nameless. An empty label text leads on to the field's own text.
        const name =
          field.getAttribute("aria-label") ??
          (labels.map((one) => one.textContent).join("") || field.textContent);
        return !name?.trim();
      })
      .map((field) => field.outerHTML),
  );
  expect(nameless).toEqual([]);
});

test("the longest caption has the same line breaks in the editor and on its output, in every script", async () => {
  await openOutputs(controller);
  await controller.getByRole("button", { name: "Longest sentence" }).click();
  for (const language of ["en", "th"]) {
    await controller.getByRole("combobox", { name: "Screen A", exact: true }).selectOption(language);
    // Returns the languages whose caption takes more than one line on its output.
    const broken = async () => {
      const captions = Object.entries(await captionsOnOutputs(controller));
      return captions.flatMap(([of, { lines }]) => (lines.length > 1 ? [of] : [])).sort();
    };
    // Also waits until Screen A shows the chosen language: for "th", the result must be ar, ja and
    // th. Without this, the captions read next could still be those of the previous language.
    await expect.poll(broken, patience).toEqual(["ar", "ja", language].sort());
    const captions = await captionsOnOutputs(controller);
    await expect.poll(() => captionsOn(controller), patience).toEqual(about(captions));
  }
});

test("after stepping quickly through the cues, the last one is visible everywhere", async () => {
  const position = controller.locator("#projection-settings").getByText(/^Preview cue/);
  // Removes the text before the number, and `parseInt` stops after it. The number counts from 1,
  // unlike the indexes of `lines`.
  const first = Number.parseInt((await position.innerText()).replace(/\D+/, ""), 10);
  const { lines } = sampleShow();
  // Chooses a dialogue line more than 20 cues ahead. If the editor shows cue 5, the first
  // candidate is index 26, which is cue 27, so 26 + 1 - 5 = 22 presses are needed.
  const last = lines.findIndex(({ kind }, index) => index > first + 20 && kind === "dialogue");
  await controller.getByRole("button", { name: "Next cue" }).evaluate(
    (button, presses) => {
      // All clicks happen within one call in the page, so there is no round trip to the test
      // between them.
      for (let press = 0; press < presses; press++) (button as HTMLElement).click();
    },
    last + 1 - first,
  );
  // Reads the outputs and the editor. The outputs are still open from the previous test.
  const texts = async () =>
    [await captionsOnOutputs(controller), await captionsOn(controller)].map(({ ja }) => ja?.text);
  await expect.poll(texts, patience).toEqual(Array(2).fill(lines[last]?.texts.ja));
});

describe("a size and a name that are still being typed are restored after", () => {
  let typing: RunningProgram;
  let page: Page;
  const start = async (userDataFolder?: string) => {
    typing = await startSampleShow(userDataFolder);
    page = await typing.page("controller");
    // After a restart, the console opens automatically.
    if (!userDataFolder) await openConsole(page);
    await openProjectorSettings(page);
  };
  beforeAll(async () => {
    await start();
    await page.getByRole("button", { name: "Custom", exact: true }).click();
  });
  afterAll(() => typing.remove());

  test.each([
    { way: "Ctrl+Q", keys: ["Control+q"] },
    { way: "File, Close Window", keys: ["F10", "Enter"] },
  ])("$way", async ({ way, keys }) => {
    const name = () => page.getByLabel("Preset name");
    const width = () => page.getByLabel("Width", { exact: true });
    // Differs from the current width, so an old value can't pass as a restored one. The second
    // case starts from the result of the first: 800 would become 790, then 780.
    const typed = String(Number(await width().inputValue()) - 10);
    await name().fill(way);
    // Nothing confirms the entry or waits for it to be saved. The keys that close the program
    // follow at once.
    await width().fill(typed);
    // The page may have closed before the last key is released.
    for (const key of keys) await page.keyboard.press(key).catch(() => undefined);
    // A program that was ended by a signal would give null instead of 0.
    expect(await typing.ended()).toBe(0);

    await start(typing.userDataFolder);
    expect([await name().inputValue(), await width().inputValue()]).toEqual([way, typed]);
  });
});
