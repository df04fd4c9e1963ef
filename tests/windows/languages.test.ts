/*
 * Runs one program beside QLab for the whole suite and switches its page through the interface
 * languages to find text or controls that don't fit. The common path is expectRoomInEveryLanguage:
 * it sets a locale, runs a measuring function inside the page and gathers the misfits by locale,
 * so that one failure lists them together. The tests share the page, its window size and its
 * language. They have to run in order, because each starts from what the previous one left, such
 * as the open projector settings that the last test closes.
 */
import { textsFor } from "@lanternquill/texts/texts";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { DodazezevOperatorAction } from "../../src/common/contract/operator-action";
import { DODAZEZEV_UI_LOCALES } from "../../src/common/ui-locale";
import { desktop } from "../desktop/own-desktop";
import { computerWithQlab, sendAllCaptions } from "./running-beside-qlab";
import type { RunningProgram } from "./running-program";
import { closeOutputs, openConsole, openOutputs, openProjectorSettings } from "./running-sample-show";

// The texts of every language must fit into the smallest window that the console allows.

const smallest = { width: 920, height: 640 };
const asItOpens = { width: 1180, height: 752 };
let computer: Awaited<ReturnType<typeof computerWithQlab>>;
let program: RunningProgram;
let page: Page;
beforeAll(async () => {
  computer = await computerWithQlab();
  program = await computer.start();
  page = await program.page("controller");
  await page.setViewportSize(smallest);
  await openConsole(page);
});
afterAll(async () => {
  await program.remove();
  await computer.close();
});

/**
 * Sets the language through the page's own bridge, then waits until the root element carries it.
 * Without this wait, the next measurement could still see the previous language.
 */
async function speak(locale: (typeof DODAZEZEV_UI_LOCALES)[number]): Promise<void> {
  await page.evaluate((chosen) => globalThis.lanternquillDodazezev?.setLocale(chosen), locale);
  await page.locator(`html[lang="${locale}"]`).waitFor({ state: "attached" });
}

/**
 * Sends an operator action through the bridge instead of pressing buttons, so that a test reaches
 * a state without depending on the labels of the current language.
 */
const act = (action: DodazezevOperatorAction) =>
  page.evaluate((wanted) => globalThis.lanternquillDodazezev?.applyOperatorAction(wanted), action);

const PLACES_OF_TEXTS = [
  "button",
  "summary",
  "[popover]",
  ".lnq-operator-console-header__actions",
  ".show-identity bdi",
  ".lnq-operator-output-preview__state",
  ".lnq-operator-output-preview__metadata",
  ".lnq-operator-status p",
];

/** Returns texts that are larger than their place or extend beyond the sides of the window. */
const cutTexts = () =>
  page.evaluate(
    (places) =>
      [...document.querySelectorAll(places)]
        .filter((element) => {
          // The callback runs in the page, so it can only use its argument and the page's globals.
          // That is why the selectors are passed in as one joined string.
          const { left, right, width } = element.getBoundingClientRect();
          // Arabic letters extend a little beyond their line. A text that is really cut off lacks a whole line.
          const isTooHigh = element.matches("p") && element.scrollHeight > element.clientHeight + 7;
          // One pixel of overflow is tolerated: with a clientWidth of 100, a scrollWidth of 101
          // passes and 102 is reported.
          const isTooWide = element.scrollWidth > element.clientWidth + 1 || left < 0 || right > innerWidth;
          // Elements that aren't rendered, such as a closed popover, have no meaningful size and
          // are skipped.
          return element.checkVisibility() && width > 0 && (isTooHigh || isTooWide);
        })
        .map(({ textContent }) => textContent),
    PLACES_OF_TEXTS.join(),
  );

/** Returns tooltips of the projector settings that would cover a button or the line that confirms a press. */
const coveringTooltips = () =>
  page.evaluate(() => {
    // Defined inside the callback, because functions of the test file don't exist in the page.
    const visible = (selector: string) =>
      [...document.querySelectorAll(`.projection-settings ${selector}`)].filter((element) =>
        element.checkVisibility(),
      );
    const places = visible(":is(button, .preset-toolbar__status)").map((element) =>
      element.getBoundingClientRect(),
    );
    return visible(".action-button__tooltip")
      .filter((tooltip) => {
        const { left, right, top, bottom } = tooltip.getBoundingClientRect();
        // Two boxes overlap if they do so on both axes. Vertically, one pixel is tolerated: for a
        // tooltip from 100 to 130, a button that ends at 101 is free, and one that ends at 102 is
        // covered.
        return places.some(
          (place) =>
            place.left < right && place.right > left && place.top < bottom - 1 && place.bottom > top + 1,
        );
      })
      .map(({ textContent }) => textContent);
  });

/** Returns the buttons beside the cue's number that cover it. */
const coveringButtons = () =>
  page.evaluate(() => {
    const number = document.querySelector(".lnq-operator-transport__line")?.getBoundingClientRect();
    const buttons = [...document.querySelectorAll(".lnq-operator-console-footer__utility button")];
    return buttons
      .filter((button) => {
        const { left, right } = button.getBoundingClientRect();
        // Compares the horizontal extent alone. If the number is missing, each button counts as
        // covering it, so a renamed element fails the test.
        return !number || (number.left < right && number.right > left);
      })
      .map(({ textContent }) => textContent);
  });

async function expectRoomInEveryLanguage(findMisplaced = cutTexts): Promise<void> {
  const cut: { [locale: string]: (string | null)[] } = {};
  for (const locale of DODAZEZEV_UI_LOCALES) {
    await speak(locale);
    const texts = await findMisplaced();
    // Locales without misfits get no entry, so success is an empty object.
    if (texts.length > 0) cut[locale] = texts;
  }
  expect(cut).toEqual({});
}

test("no text is cut off on the console and in the panel for the phones", async () => {
  await page.locator("#phone-panel-entry").click();
  // The panel has to be open before its texts are measured, since hidden ones are skipped.
  await page.locator("#phone-panel-close").waitFor();
  await expectRoomInEveryLanguage();
  await page.keyboard.press("Escape");
});

test("no text is cut off while QLab controls a live show", async () => {
  expect(await sendAllCaptions(page)).toMatchObject({ code: "ok" });
  await act({ type: "go_live", audience: "local" });
  // The lock shows that the page has reached the state to be measured.
  await page.locator("#qlab-console-lock").waitFor();
  await expectRoomInEveryLanguage();
  // The same live state is measured again in a larger window, where the layout may differ.
  await page.setViewportSize(asItOpens);
  await expectRoomInEveryLanguage();
  await act({ type: "end_show" });
  await page.setViewportSize(smallest);
});

test("no button covers the cue's number in the narrowest window that has them side by side", async () => {
  await page.setViewportSize({ width: 1121, height: 752 });
  await expectRoomInEveryLanguage(coveringButtons);
  await page.setViewportSize(smallest);
});

test("no text is cut off in the projector settings, and left stays left in Arabic", async () => {
  await openProjectorSettings(page);
  await expectRoomInEveryLanguage();
  await expectRoomInEveryLanguage(coveringTooltips);
  await speak("ar");
  // A button without a box yields NaN. Comparisons with NaN are false, so a missing button fails
  // the test.
  const leftEdge = async (name: string) =>
    (await page.getByRole("button", { name, exact: true }).boundingBox())?.x ?? Number.NaN;
  expect(await leftEdge("يسار")).toBeLessThan(await leftEdge("يمين"));
});

test("an output's page only loads its own language, and another one when the operator changes it", async () => {
  // Has to come before the output opens. The previous test left the page in Arabic, and the output
  // would load that first.
  await speak("de");
  await openOutputs(page);
  const output = await program.page("projection");
  const closesIn = (locale: string) =>
    output
      .getByLabel(textsFor(locale).projectionWindow.toolbar.closeWindow, { exact: true })
      .waitFor({ state: "attached" });
  // The keys are the locales whose translations have been loaded, in the order of loading.
  const loaded = () => output.evaluate(() => Object.keys(globalThis.lanternquillTranslations ?? {}));
  await closesIn("de");
  expect(await loaded()).toEqual(["de"]);
  await speak("fr");
  await closesIn("fr");
  // German stays loaded after the change, so the list grows instead of being replaced.
  expect(await loaded()).toEqual(["de", "fr"]);
  await closeOutputs(page);
});

test("the message about a lost display is completely visible", async () => {
  await speak("en");
  // The projector settings are still open from an earlier test.
  await page.getByRole("button", { name: "Save & Back to Console" }).click();
  await openOutputs(page);
  await desktop.unplug(1);
  const message = page.locator('.lnq-operator-output-preview__state[data-tone="danger"]');
  await message.waitFor();
  const cut: string[] = [];
  for (const locale of DODAZEZEV_UI_LOCALES) {
    await speak(locale);
    const isCut = await message.evaluate((element) => {
      const card = element.closest("section");
      // The message is cut off if it ends below the section that contains it. A message outside
      // any section counts as cut off, too.
      return !card || card.getBoundingClientRect().bottom < element.getBoundingClientRect().bottom;
    });
    if (isCut) cut.push(locale);
  }
  expect(cut).toEqual([]);
});
