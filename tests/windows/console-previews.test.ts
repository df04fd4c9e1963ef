/*
 * Compares the caption previews on the operator's console with what the outputs and phones show.
 * The tests share one program and run in order: the show goes live in the third, and the last one
 * expects the cue to which the one before it jumped. Most comparisons poll one side, because a cue
 * reaches the windows at different moments.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { about, captionsOn, captionsOnOutputs } from "./captions-on";
import type { RunningProgram } from "./running-program";
import { openConsole, openOutputs, startSampleShow } from "./running-sample-show";

const patience = { timeout: 10_000 };
const ACTIVE_CUE = ".lnq-operator-cue-panel__text";

let program: RunningProgram;
/**
 * Replaced together with `program` after the crash in the last test. The helpers read it when they
 * are called, so they then use the new page.
 */
let controller: Page;
beforeAll(async () => {
  const show = sampleShow();
  // Letters so wide that captions only fit once their page has measured them.
  const look = { outputProfile: "4:3", fontFamily: "DejaVu Sans" } as const;
  // `look` is spread last, so it overrides the profile and font of each preset.
  const profiles = show.profiles.map(({ preset, setup }) => ({ preset: { ...preset, ...look }, setup }));
  program = await startSampleShow(undefined, { ...show, profiles });
  controller = await program.page("controller");
  await openConsole(controller);
  await openOutputs(controller);
});
afterAll(() => program.remove());

test("before the show is live, choosing a cue changes the previews but no output", async () => {
  await expect.poll(outputCaptions, patience).toEqual({ en: noCaption, ja: noCaption, ar: noCaption });
  await controller.getByText("Mr. Worthing! Rise, sir").click();
  await expect
    .poll(async () => (await captionsOn(controller)).ja?.text, patience)
    .toContain("ワージングさん");
  // Read once, after the preview has changed, so that a cue which leaked to an output would be
  // seen.
  expect(await outputCaptions()).toEqual({ en: noCaption, ja: noCaption, ar: noCaption });
});

test("the previews fit when the console is reopened in a window of another size", async () => {
  /** Returns the unused space beside each preview, in the direction in which it fits more tightly. */
  const gaps = () =>
    controller.locator("#operator-console-root .lnq-operator-output-preview__frame").evaluateAll((frames) =>
      frames.map(({ clientWidth, clientHeight, parentElement: place }) => {
        // Hidden elements measure 0 by 0, and a gap of 0 - 0 would pass for a perfect fit.
        if (!place?.clientWidth) throw new Error("The console is hidden.");
        // A frame of 400 by 225 in a place of 400 by 300 gives min(0, 75) = 0: it fits. A negative
        // result means that it sticks out.
        return Math.min(place.clientWidth - clientWidth, place.clientHeight - clientHeight);
      }),
    );
  await controller.locator("#nav-setup").click();
  // The size changes while the setup covers the console, so the previews can't keep their earlier
  // measurements.
  await controller.setViewportSize({ width: 1600, height: 700 });
  await controller.getByRole("button", { name: "Save & Back to Console" }).click();
  await expect.poll(gaps, patience).toEqual([0, 0, 0]);
});

test("a live caption has the same line breaks on the console and on every output", async () => {
  await controller.getByRole("button", { name: "Go Live" }).click();
  await controller.locator("#start-local-performance").click();
  // Matches exactly two lines with any content, because toMatchObject also compares the lengths of
  // arrays.
  const twoLines = { lines: [{}, {}] };
  await expect.poll(outputCaptions, patience).toMatchObject({ en: twoLines, ja: twoLines, ar: twoLines });
  await expect.poll(() => captionsOn(controller), patience).toEqual(about(await outputCaptions()));
});

test.each([
  ["Projector Settings", "Save & Back to Console"],
  ["Mobile preview", "Projector preview"],
])('a caption that changed behind "%s" reappears in its final size', async (hide, reopen) => {
  const jump = async (sequence: number, text: string) => {
    const action = { type: "jump", sequence } as const;
    // Calls the program directly instead of pressing a button, so that it also works while the
    // previews are hidden.
    await controller.evaluate((sent) => globalThis.lanternquillDodazezev?.applyOperatorAction(sent), action);
    await expect.poll(async () => (await outputCaptions()).en?.text, patience).toContain(text);
    // The console receives the new cue a moment later than the outputs.
    await expect.poll(() => controller.locator(ACTIVE_CUE).textContent(), patience).toContain(text);
  };
  await jump(7, "I am engaged to Mr. Worthing");
  await controller.getByRole("button", { name: hide }).click();
  await jump(11, "An engagement should come");
  const sizes = await controller.getByRole("button", { name: reopen }).evaluate(pressAndWatchSize);
  // Every frame must already have the last size. A first frame with 40px followed by nine with
  // 52px would fail, because the operator would see the caption jump.
  expect(sizes).toEqual(sizes.map(() => sizes.at(-1)));
  await expect.poll(outputCaptions, patience).toEqual(about(await captionsOn(controller)));
});

test("previews of Arabic and Japanese phones are side by side, even after a crash", async () => {
  await controller.getByRole("button", { name: "Mobile preview" }).click();
  await controller.getByLabel("Rotate").check();
  await controller.getByLabel("Screens").selectOption("2");
  await controller.getByLabel("Preview 1").selectOption("ar");
  await controller.getByLabel("Preview 2").selectOption("ja");
  const phones = [expect.stringContaining("الخطوبة"), expect.stringContaining("婚約とは")];
  await expect.poll(textsOnPhones, patience).toEqual(phones);

  await program.kill();
  // The same data folder lets the new process find the show and the preview settings that the
  // killed one had saved.
  program = await startSampleShow(program.userDataFolder);
  controller = await program.page("controller");
  await expect.poll(textsOnPhones, patience).toEqual(phones);
  expect(await controller.getByLabel("Rotate").isChecked()).toBe(true);
});

/** Runs in the console's page. Returns the size of the English caption in the first frames that show it. */
async function pressAndWatchSize(button: HTMLElement | SVGElement): Promise<readonly string[]> {
  // Pressed from inside the page, so that watching starts at once. A click sent from the test
  // could return after the first frames had passed.
  button.dispatchEvent(new MouseEvent("click", { bubbles: true }));
  const sizes: string[] = [];
  // Frames without a visible caption aren't counted, so the ten sizes begin with the first frame
  // that shows it.
  while (sizes.length < 10) {
    await new Promise(requestAnimationFrame);
    const text = document.querySelector(
      "#operator-console-root .projectionV1Content:lang(en) > p.projectionV1Text",
    );
    // Asked before the frame is painted, whereas the size is read afterwards. A caption that is
    // still resized within this frame therefore counts with the size that was painted.
    const isInFrame = text?.checkVisibility();
    // The frame has been painted by then.
    await new Promise((resolve) => setTimeout(resolve));
    if (text && isInFrame) sizes.push(getComputedStyle(text).fontSize);
  }
  return sizes;
}

function textsOnPhones(): Promise<string[]> {
  return controller.locator("[data-slot=phone-content]").allInnerTexts();
}

const noCaption = { text: "", lines: [] };

const outputCaptions = () => captionsOnOutputs(controller);
