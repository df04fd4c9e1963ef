/*
 * Sends 220 captions from the program's page to a simulated QLab, and compares the page's messages
 * and counts with the cues that really arrive. The tests form one story: the first is cancelled
 * halfway, the second completes what it left, and the next ones need the full list. Going live
 * comes last, because it locks the page.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { goLive } from "../../tools/bench/live-show.bench";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { computerWithQlab } from "./running-beside-qlab";
import type { RunningProgram } from "./running-program";

// The sound designer adds a whole show to QLab with the mouse and the keyboard.

/** More than one page of the list. */
const CUES = 220;
const show = sampleShow({ cueCount: CUES });
const patience = { timeout: 40_000 };

let computer: Awaited<ReturnType<typeof computerWithQlab>>;
let program: RunningProgram;
let page: Page;

beforeAll(async () => {
  computer = await computerWithQlab(show);
  await start();
});
afterAll(async () => {
  await program.remove();
  await computer.close();
});

async function start(userDataFolder?: string): Promise<void> {
  program = await computer.start(userDataFolder);
  page = await program.page("controller");
  await page.getByLabel("More actions").click();
  await page.getByRole("button", { name: "Prepare cues for QLab" }).click();
  // The count appears when the program has finished looking into QLab, so the tests start with a
  // known state.
  await page.getByText(/^\d+ in QLab$/).waitFor(patience);
}

const captions = () => page.getByRole("listbox").getByRole("option");
/**
 * Writing a whole show takes long, so this waits up to 150 s. A test that writes everything needs
 * a longer limit of its own, such as the 180 s below.
 */
const says = (text: RegExp) =>
  expect.poll(() => page.locator("#qlab-message").innerText(), { timeout: 150_000 }).toMatch(text);
/** Returns the cue numbers of the captions in QLab, in the order of its cue list. */
const placed = () =>
  computer.workspace
    .allCues()
    .filter(({ type }) => type === "Group")
    .map(({ values }) => values["q number"]);

test("a whole show can be selected across several pages, and nothing is written after Cancel", async () => {
  await captions().first().click();
  // Scrolls down first. Otherwise the check for 0 below couldn't tell whether the next page starts
  // at its top.
  await captions().last().scrollIntoViewIfNeeded();
  await page.getByRole("button", { name: "Next 200" }).click();
  await page.getByText(`201–${CUES}`).waitFor();
  expect(await page.getByRole("listbox").evaluate(({ scrollTop }) => scrollTop)).toBe(0);
  // Extends the selection from the first caption, which is on the previous page, to number 220.
  await captions()
    .last()
    .click({ modifiers: ["Shift"] });
  await page.getByText(`${CUES} selected`).waitFor();

  await page.locator("#qlab-send").click();
  // Waits until at least one caption is counted: the pattern doesn't accept "0 / 220". Cancelling
  // earlier might leave nothing written.
  await page.getByText(new RegExp(`^\\s*[1-9]\\d* / ${CUES}$`)).waitFor(patience);
  await page.locator("#qlab-cancel").click();
  await says(/^Cancelled\. Check QLab for any subtitles already sent\./);
  const written = placed().length;
  expect(written).toBeGreaterThan(0);
  expect(written).toBeLessThan(CUES);
  await page.getByText(`${written} in QLab`).waitFor();
  // Counts again after the page has been updated. A higher number would mean that writing went on
  // after Cancel.
  expect(placed()).toHaveLength(written);
});

test("new and existing captions are sent together, and both are counted", async () => {
  const written = placed().length;
  const [first] = computer.workspace.allCues().filter(({ type }) => type === "Text");
  // Changes the cue directly in the simulated QLab, as if someone had edited it there. The page
  // learns of it from the refresh below.
  if (first) first.values.text = "Changed by hand";
  await page.locator("#qlab-refresh").click();
  await page.getByText("1 need updating").waitFor(patience);
  // All 220 captions are still selected from the previous test. If 40 were written then, 180 are
  // new now, and only the changed one is updated.
  await page.locator("#qlab-send").click();
  await says(new RegExp(`^Placed ${CUES - written} new subtitles and updated 1 in place\\.$`));
  await page.getByText("Subtitles in QLab are up to date").waitFor();
  // The remaining captions must continue the order of the show, with no duplicates and no gaps.
  expect(placed()).toEqual(show.lines.map(({ cueNumber }) => cueNumber));
}, 180_000);

test("typing the name of a stage only sends one request to QLab and shows no false warning before", async () => {
  await page.getByText("Placed in QLab as:").click();
  await page.locator("#qlab-refresh").evaluate((button) => {
    // Adds one "I" whenever the button's text changes to the checking state. Attributes aren't
    // observed, so writing the counter doesn't call this again.
    new MutationObserver(() => {
      if (button.textContent === "Checking QLab…") button.dataset.checks += "I";
    }).observe(button, { subtree: true, characterData: true, childList: true });
    // Without a first value, the counter would start with the text "undefined".
    button.dataset.checks = "";
  });
  const alarm = page.getByText("Could not check which subtitles are in QLab.");
  // Starts before the typing, so that a short warning isn't missed. Both outcomes become a value,
  // because the timeout is the expected one and mustn't fail the test.
  const isAlarmed = alarm.waitFor({ timeout: 4000 }).then(
    () => true,
    () => false,
  );
  // Nine letters at 60 ms each take about half a second. A request for each letter would leave
  // more than one "I".
  await page.getByLabel("QLab Stage name").pressSequentially("Surtitles", { delay: 60 });
  await page.getByText(`${CUES} in QLab`).waitFor(patience);
  expect(await page.locator("#qlab-refresh").getAttribute("data-checks")).toBe("I");
  expect(await isAlarmed).toBe(false);
});

test("a canvas of 1280 × 720 is entered and kept after a restart", async () => {
  const openDialog = async () => {
    await page.getByRole("button", { name: "QLab display settings" }).click();
    const dialog = page.getByRole("dialog", { name: "QLab display settings" });
    return { dialog, sides: [dialog.getByLabel("Width"), dialog.getByLabel("Height")] as const };
  };
  const { dialog, sides } = await openDialog();
  await dialog.getByLabel("Second language").selectOption("ja");
  for (const [index, digits] of ["1280", "720"].entries()) {
    await sides[index]?.press("ControlOrMeta+a");
    // Types digit by digit, so the field passes through 1, 12 and 128 before 1280. Correcting such
    // a value too early would spoil the result.
    await sides[index]?.pressSequentially(digits);
  }
  await dialog.getByRole("button", { name: "Apply", exact: true }).click();
  await dialog.waitFor({ state: "detached" });

  const { userDataFolder } = program;
  // SIGTERM lets the program end by itself, unlike the default SIGKILL.
  await program.kill("SIGTERM");
  await start(userDataFolder);
  const again = await openDialog();
  expect(await Promise.all(again.sides.map((side) => side.inputValue()))).toEqual(["1280", "720"]);
  await page.keyboard.press("Escape");
  await again.dialog.waitFor({ state: "detached" });
});

test("a live show locks the page and keeps the selection", async () => {
  await page.getByLabel("Search subtitles").fill("marry");
  await captions().first().click();
  await page.getByText("1 selected").waitFor();
  await goLive(page);
  await page.getByText("Changes to QLab subtitles are paused while the show is Live.").waitFor();
  // The same text is awaited again, because going live must not clear the selection.
  await page.getByText("1 selected").waitFor();
  expect(await page.locator("#qlab-send").isDisabled()).toBe(true);
  // The captions are list options, not form fields, so their locked state is read from the
  // attribute.
  expect(await captions().first().getAttribute("aria-disabled")).toBe("true");
});
