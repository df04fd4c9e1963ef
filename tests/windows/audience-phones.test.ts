/*
 * Runs one evening against a practice cloud and compares the text in the projection page, the
 * pixels on the display and the latest text on two phones. The tests share the running program,
 * its position in the show and the state of the phones, so their order matters: the expected line
 * goes from 0 to 50, 48, 49, 50 and 51. Faults in the cloud separate the phones from the stage,
 * and are mended in the test that sets them.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Phone } from "../../tools/practice-cloud/phone";
import type { ShowChannel } from "../../tools/practice-cloud/show-channel";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { openScreen } from "../desktop/screen";
import { ProgramWithCloud, patience } from "./program-with-cloud";
import { openOutput } from "./running-sample-show";
import { windowBounds } from "./window-bounds";

// An evening on which the audience also follows on phones. Each test continues where the previous one ended.

const show = sampleShow({ cueCount: 80 });
/** Only these lines are shown to the audience. */
const spoken = show.lines.filter(({ kind }) => kind !== "stage_direction").map(({ texts }) => texts.en);
const BLACK = "";

let running: ProgramWithCloud;
let channel: ShowChannel;
let phones: readonly Phone[];
let stage: Page;
const screen = await openScreen();

beforeAll(async () => {
  running = await ProgramWithCloud.start({ shows: [show], targetCount: 1 });
  channel = running.cloud.targets[0]?.[0] as ShowChannel;
  // Both phones follow in English, the language that `spoken` is taken from, so one text can be
  // expected of the two.
  phones = [channel.openPhone("en"), channel.openPhone("en")];
  await running.signIn();
  await click(`Sync to this PC ${show.title}`);
  await click(`Open Live Console ${show.title}`);
});
afterAll(async () => {
  screen.close();
  await running.remove();
});

const button = (name: string) => running.controller.getByRole("button", { name, exact: true });
const click = (name: string) => button(name).click();
const press = (key: string) => running.controller.keyboard.press(key);

async function askForPhones(): Promise<void> {
  await running.controller.locator("#phone-control-status").click();
  await running.controller.locator("#connect-phones").click();
}

/**
 * Compares just the latest text of each phone, so texts passed on the way don't matter. An
 * expectation that already holds passes at the first poll, so it has to come after a wait for
 * something else, such as the stage.
 */
const expectOnPhones = (text: string | undefined) =>
  expect.poll(() => phones.map(({ shown }) => shown.at(-1)), patience).toEqual([text, text]);

/** Checks the text in the page and the light on the display. */
async function expectOnStage(text: string | undefined): Promise<void> {
  await expect.poll(textOnStage, patience).toBe(text);
  await expect.poll(isStageLit, patience).toBe(text !== BLACK);
}

async function expectEverywhere(text: string | undefined): Promise<void> {
  await expectOnStage(text);
  await expectOnPhones(text);
}

/** Returns the last paragraph of the caption. */
async function textOnStage(): Promise<string> {
  const paragraphs = (await stage.locator("#canvas").innerText()).trim().split("\n");
  return paragraphs.at(-1) ?? "";
}

/** Whether any pixel in the area of the captions is lit. */
async function isStageLit(): Promise<boolean> {
  const { x, y, width, height } = await windowBounds(stage);
  // Spreads 40 columns and 10 rows over 20 to 78.5 % of the width and 50 to 90.5 % of the height.
  // Index 87 is column 7, row 2: in a window of 1920 × 1080 at the origin, that is the pixel at
  // 586, 637.
  const spots = Array.from({ length: 400 }, (_, index) => [index % 40, Math.floor(index / 40)] as const);
  const colors = await Promise.all(
    spots.map(([column, row]) =>
      screen.colorAt(
        Math.round(x + width * (0.2 + 0.015 * column)),
        Math.round(y + height * (0.5 + 0.045 * row)),
      ),
    ),
  );
  return colors.some((color) => color !== "#000000");
}

test("one password unlocks the show on the stage and on the phones", async () => {
  await running.enterPassword();
  await running.untilPhonesAre("connected");
  await openOutput(running.controller, 1);
  stage = await running.program.page("projection");
  await click("Go Live");
  await button("End Show").waitFor();
  await expectEverywhere(spoken[0]);
});

test("fifty quick steps and a blackout appear everywhere", async () => {
  // The keys follow each other without a look at the stage, so a lost step would show as a line
  // before 0 + 50.
  for (let step = 0; step < 50; step += 1) await press("ArrowRight");
  await expectEverywhere(spoken[50]);
  await press("Space");
  await expectEverywhere(BLACK);
  await press("Space");
  await expectEverywhere(spoken[50]);
});

test("phones keep their line when the connection fails, and catch up automatically", async () => {
  running.cloud.faults.break("event_stream", { status: 503 });
  running.cloud.faults.break("command", { status: 503 });
  // The faults come first, so that a connection that is opened again meets status 503 instead of
  // recovering at once.
  channel.dropStreams();
  await running.untilPhonesAre("offline");
  await press("ArrowLeft");
  await press("ArrowLeft");
  await expectOnStage(spoken[48]);
  await expectOnPhones(spoken[50]);
  running.cloud.faults.mend("event_stream");
  running.cloud.faults.mend("command");
  await expectEverywhere(spoken[48]);
  await running.untilPhonesAre("connected");
});

test("a show that was ended by mistake can continue immediately, even if the phones don't respond", async () => {
  running.cloud.faults.break("command", { delayMs: 60_000 });
  await click("End Show");
  await expectOnStage(BLACK);
  await click("Go Live");
  await click("Start on this PC only");
  // Two seconds are far less than the 60 by which commands are now delayed, so the start can't
  // have waited for the cloud's answer.
  await button("End Show").waitFor({ timeout: 2000 });
  await expectOnStage(spoken[48]);
  running.cloud.faults.mend("command");
  await askForPhones();
  await running.enterPassword();
  await running.untilPhonesAre("connected");
  await expectEverywhere(spoken[48]);
});

test("End Show makes the stage dark immediately, and the phones as soon as they can be reached", async () => {
  running.cloud.faults.break("command", { status: 503 });
  await click("End Show");
  await expectOnStage(BLACK);
  const retry = running.controller.locator("#retry-end-show");
  await retry.waitFor();
  // The button to retry has appeared by now, so the phones are checked after the attempt to end
  // the show has failed.
  await expectOnPhones(spoken[48]);
  running.cloud.faults.mend("command");
  await retry.click();
  await expectOnPhones("The show has not begun.");
  await retry.waitFor({ state: "hidden" });
});

test("the next performance starts without questions", async () => {
  await click("Go Live");
  await button("End Show").waitFor();
  await expectEverywhere(spoken[48]);
});

test("when another station takes over the phones, the stage and the other station both continue", async () => {
  const [published] = running.cloud.shows;
  if (published) running.cloud.takeOver(published);
  await running.untilPhonesAre("replaced");
  await press("ArrowRight");
  await expectOnStage(spoken[49]);
  await expectOnPhones(BLACK);
});

test("the show's password brings the phones back, and the next key steps the show even if that fails", async () => {
  const dialog = running.controller.locator("#doz-unlock-dialog");
  await askForPhones();
  await running.controller.locator("#doz-unlock-password").fill("not the password");
  await press("Enter");
  await expect.poll(() => dialog.textContent(), patience).toContain("INVALID_CREDENTIAL");
  expect(await dialog.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);
  await press("Escape");
  await press("ArrowRight");
  await expectOnStage(spoken[50]);

  await askForPhones();
  await running.enterPassword();
  // A key pressed while the dialog is open could go to its password field instead of the show.
  await dialog.waitFor({ state: "hidden" });
  await press("ArrowRight");
  await expectEverywhere(spoken[51]);
  await running.untilPhonesAre("connected");
});
