import { execFile } from "node:child_process";
import { promisify } from "node:util";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { desktop } from "../desktop/own-desktop";
import { isDark, openScreen, watchColors } from "../desktop/screen";
import { RunningProgram } from "./running-program";
import { openProjectorSettings, startSampleShow } from "./running-sample-show";
import { toggleFullScreen } from "./toggle-full-screen";

// An evening in the theatre, from the locked show to the final blackout. The operator uses the mouse and the keyboard,
// while the test checks every line and every flash of light that the audience sees. Each test continues where the
// previous one ended.

const run = promisify(execFile);
const patience = { timeout: 15_000 };

const BLACK = "#000000";
const DESKTOP = "#ff00ff";

const show = sampleShow();
/** Numbers of the lines for the audience, from 1. */
const spoken = show.lines.flatMap(({ kind }, index) => (kind === "stage_direction" ? [] : [index + 1]));
const BLACKOUT = 0;

interface Output {
  readonly outputId: "main" | "screen-b";
  readonly display: number;
  readonly language: "en" | "ja";
  page: Page | null;
}
const stage: Output = { outputId: "main", display: 1, language: "en", page: null };
const balcony: Output = { outputId: "screen-b", display: 2, language: "ja", page: null };
const outputs = [stage, balcony];

let program: RunningProgram;
let controller: Page;
const screen = await openScreen();
/** Two corners of the output's display, which captions never cover. */
const cornersOf = ({ display }: Output) =>
  [
    [display * 1920 + 10, 10],
    [display * 1920 + 1910, 1070],
  ] as const;
const seenColors = watchColors(screen, outputs.flatMap(cornersOf));

beforeAll(async () => {
  await run("xsetroot", ["-solid", DESKTOP]);
  program = await startSampleShow(undefined, show);
  controller = await program.page("controller");
});
afterAll(async () => {
  await seenColors.stop();
  screen.close();
  await program.remove();
});

test("the operator unlocks the show and opens two outputs, which fill their displays with black", async () => {
  await controller.getByRole("button", { name: "Open Live Console" }).click();
  await controller.locator("#doz-unlock-password:focus").waitFor();
  await run("xdotool", ["type", SAMPLE_SHOW_PASSWORD]);
  await press("Return");
  await openProjectorSettings(controller);
  for (const output of outputs) {
    await settingsOf(output).getByRole("combobox").selectOption({ index: output.display });
    await open(output);
    await fillDisplay(output);
  }
  seenColors.take();
});

test("after the test card, a blackout and a test cue, the show is ready", async () => {
  await click("Show Test Card");
  for (const { page } of outputs) await page?.getByText(/^TEST CARD [AB]$/).waitFor();
  await controller.getByText("✓Test card confirmed on every output").waitFor();
  await click("Test Blackout");
  await expectCue(BLACKOUT);
  await controller.locator("[data-output-id]").getByText("Open — safely black").nth(1).waitFor();
  await click("Test Current Cue");
  await expectCue(spoken[0]);
  await controller.getByRole("heading", { name: "Ready", exact: true }).waitFor();
  await click("Save & Back to Console");
  await expectCue(BLACKOUT);
  expect(seenColors.take()).not.toContain(DESKTOP);
});

test("the show goes live, and each press of a key brings the next line to both displays", async () => {
  await cuesSeen();
  await goLive();
  await expectCue(spoken[0]);
  const steps = spoken.slice(1, 20);
  for (const cue of steps) {
    await press("Right");
    await expectCue(cue);
  }
  const expected = [spoken[0], ...steps];
  expect(await cuesSeen()).toEqual([expected, expected]);
  expect(seenColors.take()).toEqual([BLACK]);
});

test("no key press is lost or doubled, however fast they come", async () => {
  await press(...Array(10).fill("Right"));
  await expectCue(spoken[29]);
  // When the operator steps very fast, lines may be skipped, but none may appear late.
  for (const seen of await cuesSeen()) {
    expect(seen).toEqual(spoken.slice(20, 30).filter((cue) => seen.includes(cue)));
  }
  await press("Left", "Left", "space", "Right", "space");
  await expectCue(spoken[28]);
  expect(seenColors.take()).toEqual([BLACK]);
});

test("a jump skips everything between", async () => {
  await cuesSeen();
  await jumpTo(spoken[40]);
  await expectCue(spoken[40]);
  expect(await cuesSeen()).toEqual([[spoken[40]], [spoken[40]]]);
});

test("an output whose page has died comes back black, until the operator reactivates it", async () => {
  const session = await controller.context().newCDPSession(stage.page as Page);
  // Simulates a busy program, which removes the crashed page late.
  process.kill(program.processId, "SIGSTOP");
  session.send("Page.crash").catch(() => undefined);
  await new Promise((resolve) => setTimeout(resolve, 600));
  process.kill(program.processId, "SIGCONT");
  stage.page = await program.page(
    "projection",
    outputs.map(({ page }) => page),
  );
  await recordCues(stage);
  await press("Right");
  await expectCue(spoken[41], [balcony]);
  await expectCue(BLACKOUT, [stage]);
  await controller.getByRole("button", { name: /^Reactivate.*Screen A/ }).click();
  await expectCue(spoken[41]);
  expect(await cuesSeen()).toEqual([[BLACKOUT, spoken[41]], [spoken[41]]]);
  expect(seenColors.take().filter((color) => !isDark(color))).toEqual([]);
});

test("an unplugged display closes its output, and the operator reopens it", async () => {
  await desktop.unplug(balcony.display);
  await press("Right");
  await expectCue(spoken[42], [stage]);
  await openProjectorSettings(controller);
  await settingsOf(balcony).getByText("Closed").waitFor();
  await desktop.plugIn(balcony.display);
  // Until the program notices the display, it shows the desktop.
  await expectBlackCorners(balcony);
  seenColors.take();
  await settingsOf(balcony).getByRole("combobox").selectOption({ index: balcony.display });
  await open(balcony);
  await expectCue(spoken[42]);
  await click("Save & Back to Console");
  const lines = (await cuesSeen()).flat().filter((cue) => cue !== BLACKOUT);
  expect(lines).toEqual([spoken[42], spoken[42]]);
  expect(seenColors.take()).toEqual([BLACK]);
});

test("after two kills of the main process, the show continues at the same cue, black, and without the password", async () => {
  const options = { lowGlareMode: false, skipStageDirections: false };
  await set("set_low_glare_mode", options.lowGlareMode);
  await set("set_skip_stage_directions", options.skipStageDirections);
  const displays = await chosenDisplays();
  // Settings are saved in the background, so that no cue waits for the disk.
  await expect.poll(isAnythingUnsaved).toBe(false);
  await program.kill("SIGKILL");
  program = await startSampleShow(program.userDataFolder);
  controller = await program.page("controller");
  const { userDataFolder } = program;
  // Simulates an impatient double click, which starts the program a second time.
  expect(await (await RunningProgram.start({ userDataFolder })).ended()).toBe(0);
  expect(seenColors.take()).toEqual([BLACK]);
  // A loose cable. The black that the killed program has left must not cover the operator's display.
  await desktop.unplug(stage.display);
  await expect.poll(async () => (await snapshot())?.displays.length).toBe(2);
  await desktop.plugIn(stage.display);
  await expectBlackCorners(stage);
  expect(await screen.colorAt(10, 10)).toBe(DESKTOP);
  seenColors.take();
  expect((await projection())?.operatorOptions).toMatchObject(options);
  expect(await chosenDisplays()).toEqual(displays);
  await set("set_skip_stage_directions", true);
  await expectLine(spoken[42]);
  await openProjectorSettings(controller);
  for (const output of outputs) await open(output);
  await click("Save & Back to Console");
  await expectCue(BLACKOUT);
  await cuesSeen();
  await goLive();
  await expectCue(spoken[42]);
  expect(await cuesSeen()).toEqual([[spoken[42]], [spoken[42]]]);
  expect(seenColors.take()).toEqual([BLACK]);
});

test("the show continues to its end, and the program ends in black", async () => {
  await jumpTo(spoken.at(-4));
  await press(...Array(6).fill("Right"));
  await expectCue(spoken.at(-1));
  await click("End Show");
  await expectCue(BLACKOUT);
  await press("ctrl+q");
  await click("Blackout and quit");
  expect(await program.ended()).toBe(0);
  await expect.poll(seenColors.take, patience).toEqual([DESKTOP]);
});

const click = (name: string) => controller.getByRole("button", { name, exact: true }).click();

const snapshot = () => controller.evaluate(() => globalThis.lanternquillDodazezev?.getSnapshot());

const projection = async () => (await snapshot())?.projection;

const isAnythingUnsaved = async () =>
  (await projection())?.outputs.some(({ settings }) => settings.saveState === "pending");

const chosenDisplays = async () =>
  (await projection())?.outputs.map(({ expectedDisplayId }) => expectedDisplayId);

const set = (type: "set_low_glare_mode" | "set_skip_stage_directions", active: boolean) =>
  controller.evaluate((action) => globalThis.lanternquillDodazezev?.applyOperatorAction(action), {
    type,
    active,
  });

async function goLive(): Promise<void> {
  await click("Go Live");
  await click("Start on this PC only");
  await controller.getByRole("button", { name: "End Show" }).waitFor();
}

async function jumpTo(cue: number | undefined): Promise<void> {
  await controller.locator("#jump-cue").fill(String(cue));
  await press("Return");
  await expectLine(cue);
  // Waits until the text field has lost the focus, so that the keys control the show again.
  await controller.locator("#jump-cue:not(:focus)").waitFor();
}

/** Presses real keys, which go to the window with the keyboard focus. */
const press = (...keys: string[]) => run("xdotool", ["key", "--delay", "20", ...keys]);

const settingsOf = ({ outputId }: Output) => controller.locator(`[data-output-id=${outputId}]`);

async function open(output: Output): Promise<void> {
  const known = outputs.map(({ page }) => page);
  await settingsOf(output).getByRole("button", { name: "Open projection window" }).click();
  output.page = await program.page("projection", known);
  await recordCues(output);
}

async function fillDisplay(output: Output): Promise<void> {
  const { page, display } = output;
  if (!page) throw new Error("The output is closed.");
  await expect.poll(() => screen.colorAt(display * 1920 + 960, 300), patience).toBe(BLACK);
  await toggleFullScreen(page);
  await expectBlackCorners(output);
}

/** Waits for both corners, because the desktop may move a window before it enlarges it. */
async function expectBlackCorners(output: Output): Promise<void> {
  const colors = () => Promise.all(cornersOf(output).map(([x, y]) => screen.colorAt(x, y)));
  await expect.poll(colors, patience).toEqual([BLACK, BLACK]);
}

/** Checks the number of the current cue on the console, from 1. */
async function expectLine(cue: number | undefined): Promise<void> {
  const line = controller.locator(".lnq-operator-transport__line strong");
  await expect.poll(() => line.innerText(), patience).toBe(String(cue));
}

declare global {
  /** In a projection page: the cues that were painted since this was last read, in order. */
  var cuesPainted: number[];
  /** In a projection page: the cue that is currently visible. */
  var cuePainted: number;
}

/** Records the cue in each frame of an output. A text that is not in the show is recorded as -1. */
async function recordCues({ page, language }: Output): Promise<void> {
  await page?.evaluate(
    (texts) => {
      globalThis.cuesPainted = [];
      const read = () => {
        // biome-ignore lint/performance/useDomNodeTextContent: what is hidden cannot be read
        const paragraphs = document.querySelector<HTMLElement>("#canvas")?.innerText.split("\n") ?? [];
        const line = paragraphs.at(-1)?.replace(/^\[ (.*) \]$/, "$1") ?? "";
        const cue = line === "" ? 0 : texts.indexOf(line) + 1 || -1;
        if (cue !== globalThis.cuePainted) globalThis.cuesPainted.push(cue);
        globalThis.cuePainted = cue;
        requestAnimationFrame(read);
      };
      read();
    },
    show.lines.map(({ texts }) => texts[language] ?? ""),
  );
}

async function expectCue(cue: number | undefined, expected = outputs): Promise<void> {
  const shown = () => Promise.all(expected.map(({ page }) => page?.evaluate(() => globalThis.cuePainted)));
  await expect.poll(shown, patience).toEqual(expected.map(() => cue));
}

/** Returns the cues that each output has painted since the last call. */
function cuesSeen(): Promise<readonly (readonly number[])[]> {
  return Promise.all(
    outputs.map(async ({ page }) => (await page?.evaluate(() => globalThis.cuesPainted.splice(0))) ?? []),
  );
}
