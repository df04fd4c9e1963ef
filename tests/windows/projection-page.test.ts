/*
 * Tests the projection page in a real browser page: the picture it draws, the toolbar over it, and
 * the messages it sends out. A test builds a complete snapshot from the fixtures plus a few
 * overrides, opens or updates the page with it, and then reads the DOM, a screenshot, or the list
 * from `sent()`. That list starts afresh with each call, so an expectation covers just what
 * happened since the last one. The picture tests share one page, while the toolbar tests open
 * theirs with the snapshot they need. Timeouts are driven by the page's fake clock, so the order
 * of pointer moves and clock steps matters.
 */
import type { Page } from "playwright-core";
import { beforeAll, describe, expect, test } from "vitest";
import type { ProjectionOutputSnapshot } from "../../src/common/contract/projection-snapshot";
import { projectionSnapshot, rendererModel } from "../builders/snapshots";
import { openProjectionPage } from "./open-projection-page";

type Model = ProjectionOutputSnapshot["model"];

/**
 * Builds a full snapshot from three sets of overrides. `look` is separate from `model` because the
 * visual settings are nested: passing `{ maxLines: 20 }` there changes one setting and keeps the
 * others.
 */
function snapshot(
  model: Partial<Model> = {},
  look: Partial<Model["visual"]> = {},
  quickControls: Partial<ProjectionOutputSnapshot["quickControls"]> = {},
): ProjectionOutputSnapshot {
  const whole = projectionSnapshot();
  // Later spreads win, so a test can still pass its own `previousLine`, although it is null by
  // default.
  const own = { ...rendererModel(), previousLine: null, ...model };
  // The overrides of the quick controls come after the fixed values for the same reason: `{
  // fullscreen: true }` beats the default `false`. The locale is fixed, because the toolbar tests
  // find buttons by their English names.
  return {
    ...whole,
    locale: "en",
    quickControls: { ...whole.quickControls, fullscreen: false, liveLocked: false, ...quickControls },
    model: { ...own, visual: { ...own.visual, ...look } },
  };
}

describe("the picture", () => {
  let projection: Awaited<ReturnType<typeof openProjectionPage>>;
  // One page serves this whole group. That works because each test passes a complete snapshot to
  // `show`, so nothing of the previous picture is carried over by the test itself.
  beforeAll(async () => {
    projection = await openProjectionPage(snapshot());
  });

  test.each([
    ["de", "Wer ist da? Nein, antwortet mir: Halt, und gebt euch zu erkennen! Lang lebe der König!"],
    ["ja", "そこにいるのは誰だ？いや、お前こそ答えろ。止まって名を名乗れ。国王陛下万歳！バナードーか？"],
    ["ar", "مَن هُناك؟ كَلّا، أجِبْني أنت: قِفْ واكشِفْ عن نفسِك، أيُّها الرَّجُل. عاشَ المَلِك! أأنتَ برناردو؟"],
  ])("breaks a caption (%s) at the same words in windows of any size", async (language, text) => {
    const { page, show } = projection;
    await show(snapshot({ language, text }));
    const inWideWindow = await linesOnCanvas(page);
    // Two lines are required so that there is a break to compare. A caption on a single line would
    // pass without testing anything.
    expect(inWideWindow).toHaveLength(2);
    // The scale is a string because `dataset` holds strings and the comparison below is strict.
    // 0.25 is 480 / 1920, so here the width of the window decides the scale and not its height.
    const { scale, ...size } = { width: 480, height: 400, scale: "0.25" };
    await page.setViewportSize(size);
    // The page adapts to the new size in its own time. Measuring before the new scale is set could
    // still read the old layout.
    await page.waitForFunction(
      (own) => document.getElementById("canvas")?.dataset.sourceScale === own,
      scale,
    );
    // The positions are shares of the canvas, so they can be equal although the canvas now has a
    // different size in pixels. A word that moved to the other line would change the right edge of
    // both lines.
    expect(await linesOnCanvas(page)).toEqual(inWideWindow);
    // The later tests of this group use the same page, and the screenshots among them depend on
    // its size.
    await page.setViewportSize({ width: 1280, height: 720 });
  });

  const line = "Wer ist da?";
  const tight = { lineHeight: 1, fontFamily: "Noto Sans CJK JP" };
  // The first column is the expected result, the second only names the case. Two lines fit and
  // three don't, which pins the limit from both sides. The long word has 63 letters and no space,
  // so it can only fit if it is broken inside. The case with 20 lines raises `maxLines` to 20 as
  // well, so that the height of the canvas causes the overflow and not the limit.
  test.each<[string, string, Partial<Model>, Partial<Model["visual"]>]>([
    ["fit", "as many lines as allowed", { text: `${line}\n${line}` }, {}],
    ["fit", "tight lines of tall letters", { text: `${line}\n${line}` }, tight],
    ["fit", "a word that is longer than a line", { text: "Donaudampfschifffahrt".repeat(3) }, {}],
    ["overflow", "one line too many", { text: `${line}\n${line}\n${line}` }, {}],
    ["overflow", "one line too many, from the right", { text: "مَن هُناك؟\nكَلّا\nقِفْ", language: "ar" }, tight],
    ["overflow", "lines that leave the canvas", { text: `${line}\n`.repeat(20) }, { maxLines: 20 }],
    [
      "overflow",
      "a caption pushed over the edge",
      { text: line },
      { verticalPosition: "bottom", offsetYPercent: 100 },
    ],
    ["fit", "a blackout, whatever is behind it", { mode: "blackout", text: line.repeat(99) }, {}],
  ])("reports %s for %s", async (viewportFit, _, model, look) => {
    const drawn = snapshot(model, look);
    const { mode, debug } = drawn.model;
    // `show` resolves to what the page reports about the drawn picture. The mode and the cue index
    // tie the report to this snapshot, so that a report about the previous case can't pass for it.
    expect(await projection.show(drawn)).toMatchObject({ mode, cueIndex: debug.cueIndex, viewportFit });
  });

  // The empty object keeps the fixture's source size. The small source of 320 by 180 is enlarged
  // four times in a window of 1280 by 720 (1280 / 320).
  const [large, small] = [{}, { sourceWidth: 320, sourceHeight: 180 }];
  const twoLines = { text: `${line}\n${line}`, roleLabel: null };
  const blue = { backgroundColor: "#3060a0", fontSizePx: 18 };
  const black = { backgroundColor: "#000000", fontSizePx: 18 };
  test.each([
    { name: "on a colour", canvas: large, look: blue, transparent: false, hasShadow: true },
    { name: "on a colour, enlarged", canvas: small, look: blue, transparent: false, hasShadow: true },
    { name: "on another program", canvas: small, look: black, transparent: true, hasShadow: true },
    { name: "but not on black", canvas: small, look: black, transparent: false, hasShadow: false },
  ])("captions have a shadow $name", async ({ canvas, look, transparent, hasShadow }) => {
    // Draws the same caption with the shadow setting on or off. Everything else stays equal, so
    // any difference between two pictures comes from the shadow.
    const picture = async (shadow: boolean) => {
      await projection.show({ ...snapshot(twoLines, { ...look, shadow }, { transparent }), ...canvas });
      return projection.page.screenshot();
    };
    const plain = await picture(false);
    // Identical images mean that the setting had no visible effect. On opaque black, `hasShadow`
    // is false, so the two screenshots must be equal; in the other cases they must differ.
    expect(plain.equals(await picture(true))).toBe(!hasShadow);
  });

  test("keeps its colours on a computer with forced colours", async () => {
    const { page, show } = projection;
    const colors = () =>
      page.evaluate(() =>
        ["html", "body", "#canvas", "#text"].map((part) => {
          // A missing element falls back to the body, which keeps the types simple and the list at
          // four entries.
          const style = getComputedStyle(document.querySelector(part) ?? document.body);
          return [style.backgroundColor, style.color];
        }),
      );
    await show(snapshot({ text: line }));
    const usual = await colors();
    await page.emulateMedia({ forcedColors: "active" });
    // Makes sure that the emulation is active. Without it, the comparison below would succeed even
    // if the page did nothing about forced colours.
    expect(await page.evaluate(() => matchMedia("(forced-colors: active)").matches)).toBe(true);
    expect(await colors()).toEqual(usual);
    // Ends the emulation, because the page is shared with the tests that follow.
    await page.emulateMedia({ forcedColors: null });
  });

  test("shows the elements of each mode from top to bottom", async () => {
    const seen = async (model: Partial<Model>) => {
      await projection.show({
        ...snapshot({ text: "Halt!", roleLabel: "BERNARDO", ...model }),
        outputId: "screen-b",
      });
      // `innerText` leaves out hidden elements and follows the layout, so the array shows what the
      // audience can read, in order. Runs of line breaks count as one separator, and a picture
      // without text gives `[""]` and not an empty array.
      return (await projection.page.locator("#canvas").innerText()).split(/\n+/);
    };
    const before = { text: "Wer da?", roleLabel: "FRANCISCO" };
    expect(await seen({ previousLine: { ...before, sameRole: false } })).toEqual([
      ...["FRANCISCO", "Wer da?", "BERNARDO", "Halt!"],
    ]);
    // When both lines belong to the same role, its name appears once, above the previous line.
    // FRANCISCO is passed here too, but must not be shown.
    expect(await seen({ previousLine: { ...before, sameRole: true } })).toEqual([
      "BERNARDO",
      "Wer da?",
      "Halt!",
    ]);
    expect(await seen({ roleLabel: null })).toEqual(["Halt!"]);
    expect(await seen({ mode: "standby" })).toEqual(["Projection V1 standby"]);
    // The letter on the test card comes from the output ID `screen-b`, which `seen` sets for each
    // picture.
    expect(await seen({ mode: "test_card" })).toEqual(["TEST CARD B", "B", "Projection test card"]);
    expect(await seen({ mode: "blackout" })).toEqual([""]);
    expect(await seen({ mode: "empty" })).toEqual([""]);
    expect(projection.errors).toEqual([]);
  });
});

describe("the toolbar", () => {
  // Tells by `pointer-events` whether the toolbar is shown, because that decides whether it can be
  // clicked. It doesn't depend on how far a fade has got. A page without a toolbar counts as not
  // shown.
  const isShown = (page: Page) =>
    page.evaluate(() => {
      const toolbar = document.querySelector(".projection-window-controls");
      return toolbar !== null && getComputedStyle(toolbar).pointerEvents === "auto";
    });

  test("appears when the pointer is at the upper edge, and doesn't change the picture otherwise", async () => {
    const { page } = await openProjectionPage(snapshot());
    await page.mouse.move(300, 300);
    expect(await isShown(page)).toBe(false);
    await page.mouse.move(300, 20);
    expect(await isShown(page)).toBe(true);
    await page.mouse.move(300, 300);
    expect(await isShown(page)).toBe(false);
  });

  test("disappears automatically, but not while the operator uses it", async () => {
    const { page } = await openProjectionPage(snapshot());
    await page.mouse.move(300, 20);
    await page.getByRole("button", { name: "Fine tune" }).click();
    await page.mouse.move(300, 20);
    // The menu is open, and that counts as use: twice the time that hides the toolbar below has no
    // effect here.
    await page.clock.fastForward(5000);
    expect(await isShown(page)).toBe(true);
    // The button that closed the menu still has the focus, which doesn't count as using the toolbar.
    await page.getByRole("button", { name: "Fine tune" }).click();
    await page.mouse.move(300, 20);
    await page.clock.fastForward(2500);
    expect(await isShown(page)).toBe(false);

    // Focus that arrives with Tab does count as use, unlike the focus left behind by the click
    // above. It also brings the toolbar back.
    await page.keyboard.press("Tab");
    await page.clock.fastForward(5000);
    expect(await isShown(page)).toBe(true);
  });

  test("disappears immediately with its menu when the window loses the focus", async () => {
    const { page, sent } = await openProjectionPage(snapshot());
    await page.mouse.move(300, 20);
    await page.getByRole("button", { name: "Fine tune" }).click();
    // The event is dispatched by hand, so the test doesn't depend on the window manager. No time
    // passes on the clock, which shows that the toolbar doesn't wait for a timer.
    await page.evaluate(() => dispatchEvent(new Event("blur")));
    expect(await isShown(page)).toBe(false);
    expect(await page.locator("#position-panel").isVisible()).toBe(false);
    expect(await sent()).toEqual(["menu open", "menu closed"]);
  });

  test("can be used with the keyboard alone", async () => {
    const { page, sent } = await openProjectionPage(snapshot());
    const focusedName = () => page.evaluate(() => document.activeElement?.ariaLabel);
    await page.keyboard.press("Tab");
    expect(await focusedName()).toBe("Move projection window");
    await page.keyboard.press("ArrowLeft");
    // With Control the arrow key must not move the window: the list below contains a single move.
    await page.keyboard.press("Control+ArrowLeft");
    // Tabs on until the button is reached, so the test doesn't depend on the number of buttons
    // before it.
    while ((await focusedName()) !== "Text color") await page.keyboard.press("Tab");
    await page.keyboard.press("Enter");
    await page.keyboard.press("Tab");
    await page.keyboard.press("Tab");
    await page.keyboard.press("Enter");
    expect(await focusedName()).toBe("Text color");
    // The menu reports that it is closed before the colour is sent. The focus is back on its
    // button by then, so the operator can go on from there.
    expect(await sent()).toEqual([
      { type: "move_window", direction: "left" },
      "menu open",
      "menu closed",
      { type: "set_text_color", color: "#ffd60a" },
    ]);
  });

  test("has at most one open menu, and reports to the main process whether Escape closes one", async () => {
    const { page, sent } = await openProjectionPage(snapshot());
    const [position, color] = [page.locator("#position-panel"), page.locator("#text-color-menu")];
    await page.mouse.move(300, 20);
    await page.getByRole("button", { name: "Fine tune" }).click();
    await page.getByRole("button", { name: "Text color" }).click();
    expect([await position.isVisible(), await color.isVisible()]).toEqual([false, true]);
    // Changing from one menu to the other must end with "menu open". If the closing of the first
    // came last, the main process would take Escape for something else while a menu is open.
    // Reading the list also empties it for the next check.
    expect((await sent()).at(-1)).toBe("menu open");

    await page.evaluate(() => bridgeScript.closeMenus());
    expect(await color.isVisible()).toBe(false);
    // The main process asked for this closing itself, so the page doesn't report it back.
    expect(await sent()).toEqual([]);

    await page.getByRole("button", { name: "Fine tune" }).click();
    await page.mouse.click(300, 600);
    expect(await position.isVisible()).toBe(false);
    expect(await sent()).toEqual(["menu open", "menu closed"]);
  });

  test("only sends the last colour while the operator tries several", async () => {
    const { page, sent } = await openProjectionPage(snapshot());
    // Sets the values inside one call, so no time passes between the three events. The page waits
    // a moment before it sends a colour, and each new one replaces the one that is waiting.
    await page.locator("#text-color-custom").evaluate((chooser: HTMLInputElement) => {
      for (const color of ["#112233", "#445566", "#778899"]) {
        chooser.value = color;
        chooser.dispatchEvent(new Event("input"));
      }
    });
    await page.clock.fastForward(120);
    expect(await sent()).toEqual([{ type: "set_text_color", color: "#778899" }]);
  });

  test("shows why a request was refused, until one succeeds", async () => {
    const { page } = await openProjectionPage(snapshot());
    const status = page.locator("#window-action-status");
    // Sets the answer of the bridge first, then makes a request. The pointer goes back to the
    // upper edge each time, because the button can't be clicked while the toolbar is hidden.
    const enlarge = async (answerCode: "ok" | "live_locked") => {
      await page.evaluate((code) => {
        bridgeScript.answerCode = code;
      }, answerCode);
      await page.mouse.move(300, 20);
      await page.getByRole("button", { name: "Increase text size" }).click();
    };
    await enlarge("live_locked");
    await status.waitFor();
    expect(await status.innerText()).toBe(
      "The output action could not be completed. · DODAZEZEV_PROJECTION_QUICK_LIVE_LOCKED",
    );
    await enlarge("ok");
    await status.waitFor({ state: "hidden" });

    // The error message is only for the operator, so it disappears with the toolbar.
    await enlarge("live_locked");
    await status.waitFor();
    await page.mouse.move(300, 300);
    await status.waitFor({ state: "hidden" });
  });

  test("returns the keyboard focus to the console when it disappears, and after a click on the picture", async () => {
    const { page } = await openProjectionPage(snapshot({}, {}, { fullscreen: true }));
    // Counts how often the page has given the keyboard back. The number only grows, so an
    // unchanged value proves that a step did not do it.
    const returns = () => page.evaluate(() => bridgeScript.keyboardReturns);
    await page.mouse.click(300, 300);
    expect(await returns()).toBe(1);
    await page.mouse.move(300, 20);
    await page.getByRole("button", { name: "Increase text size" }).click();
    // A click on a button is no click on the picture. The keyboard goes back once the toolbar
    // disappears, which the next move causes.
    expect(await returns()).toBe(1);
    await page.mouse.move(300, 300);
    expect(await returns()).toBe(2);

    // Until the pointer has left, Escape still belongs to full screen.
    await page.mouse.move(300, 20);
    await page.getByRole("button", { name: "Toggle fullscreen" }).click();
    await page.mouse.move(300, 300);
    expect([await isShown(page), await returns()]).toEqual([false, 2]);
    // The 300 ms bridge the delay after which the page believes that the pointer has really left.
    // Only then does the count go from 2 to 3.
    await page.evaluate(() => document.documentElement.dispatchEvent(new PointerEvent("pointerleave")));
    await page.clock.fastForward(300);
    expect(await returns()).toBe(3);
  });

  test("doesn't handle the keys of the show, unless Tab has focused a control that needs them", async () => {
    const { page, sent } = await openProjectionPage(snapshot());
    const enlarge = page.getByRole("button", { name: "Increase text size" });
    const enlarged = { type: "change_font_size", delta: 1 };
    await page.mouse.move(300, 20);
    await enlarge.click();
    await page.keyboard.press("Space");
    expect(await sent()).toEqual([enlarged, "show key Space"]);
    expect(await isShown(page)).toBe(false);
    await page.mouse.move(300, 20);
    await enlarge.click();
    // Shift with an arrow key is no key of the show, so it is missing from the list below. It also
    // must not turn the clicked button into one that takes the next Space.
    await page.keyboard.press("Shift+ArrowRight");
    await page.keyboard.press("Space");
    expect(await sent()).toEqual([enlarged, "show key Space"]);

    await page.keyboard.press("Tab");
    while (!(await enlarge.evaluate((button) => button === document.activeElement))) {
      await page.keyboard.press("Tab");
    }
    // The button was reached with Tab, so Space presses it. It has no use for an arrow key, so
    // that one still goes to the show.
    await page.keyboard.press("Space");
    await page.keyboard.press("ArrowRight");
    expect(await sent()).toEqual([enlarged, "show key ArrowRight"]);
  });

  test.each([
    {
      name: "before a show, the arrow keys of a clicked move handle move the window",
      liveLocked: false,
      hint: /press an arrow key/,
      expected: { type: "move_window", direction: "left" },
    },
    {
      name: "during a show, they run it",
      liveLocked: true,
      hint: /^Move projection window$/,
      expected: "show key ArrowLeft",
    },
  ])("$name", async ({ liveLocked, hint, expected }) => {
    const { page, sent } = await openProjectionPage(snapshot({}, {}, { liveLocked }));
    const handle = page.locator("#projection-window-drag");
    await page.mouse.move(300, 20);
    expect(await handle.getAttribute("title")).toMatch(hint);
    await handle.click();
    await page.keyboard.press("ArrowLeft");
    expect(await sent()).toEqual([expected]);
    // The window has moved away from under the pointer.
    await page.mouse.move(300, 300);
    // Before a show the toolbar stays, so that the operator can press the arrow key again although
    // the pointer is elsewhere. During a show it gives way.
    expect(await isShown(page)).toBe(!liveLocked);
  });

  test("leaves the focus inside the application, or a screen reader would keep the keys of the show", async () => {
    const { page } = await openProjectionPage(snapshot());
    // The search starts at the parent, so focus on the application element itself doesn't count as
    // being inside.
    const isInApplication = () =>
      page.evaluate(() => !!document.activeElement?.parentElement?.closest('[role="application"]'));
    expect(await isInApplication()).toBe(true);
    await page.keyboard.press("Tab");
    expect([await isShown(page), await isInApplication()]).toEqual([true, true]);
    await page.keyboard.press("Space");
    expect([await isShown(page), await isInApplication()]).toEqual([false, true]);
  });

  test("disappears after a while when the pointer has left or doesn't move", async () => {
    const { page, sent } = await openProjectionPage(snapshot());
    await page.mouse.move(300, 20);
    await page.getByRole("button", { name: "Fine tune" }).click();
    await page.evaluate(() => document.documentElement.dispatchEvent(new PointerEvent("pointerleave")));
    // The pointer may only have left for a moment, so the menu isn't closed yet.
    await page.clock.fastForward(300);
    await page.clock.fastForward(2500);
    expect([await isShown(page), await page.locator("#position-panel").isVisible()]).toEqual([false, false]);
    expect(await sent()).toEqual(["menu open", "menu closed"]);

    // The window is resized, and the browser still reports the pointer over the button.
    const fullScreen = page.getByRole("button", { name: "Toggle fullscreen" });
    await page.mouse.move(300, 20);
    await fullScreen.hover();
    await page.evaluate(() => dispatchEvent(new Event("resize")));
    await page.clock.fastForward(2500);
    expect(await isShown(page)).toBe(false);

    await page.mouse.move(300, 20);
    await fullScreen.hover();
    // A pointer that really rests on a button keeps the toolbar for longer, but not forever: it is
    // still there after 5 seconds and gone after 13 in total.
    await page.clock.fastForward(5000);
    expect(await isShown(page)).toBe(true);
    await page.clock.fastForward(8000);
    expect(await isShown(page)).toBe(false);
  });

  test("shows how to return to a console that the new window covers, but not in a live show", async () => {
    const covering = { coversConsole: true, liveLocked: false };
    const { page } = await openProjectionPage(snapshot({}, {}, covering));
    await page.mouse.move(300, 300);
    expect(await isShown(page)).toBe(true);
    // `\W?` allows for one character on either side of the shortcut, such as a bracket.
    expect(await page.locator("#console-hint").innerText()).toMatch(/^Open main window · \W?Ctrl\+1\W?$/);
    await page.clock.fastForward(2500);
    expect(await isShown(page)).toBe(false);

    await openProjectionPage(snapshot({}, {}, { ...covering, liveLocked: true }));
    expect(await isShown(page)).toBe(false);
    await openProjectionPage(snapshot());
    expect([await isShown(page), await page.locator("#console-hint").isVisible()]).toEqual([false, false]);
  });

  test("offers no transparent background on desktops that don't support it", async () => {
    const { page } = await openProjectionPage(snapshot({}, {}, { canBeTransparent: false }));
    const toggle = page.locator("#transparent-toggle");
    expect([await toggle.isDisabled(), await toggle.getAttribute("title")]).toEqual([
      true,
      "This desktop shows no transparent windows.",
    ]);
  });

  test("has enough space for its menus in a low window", async () => {
    const { page } = await openProjectionPage(snapshot());
    await page.setViewportSize({ width: 960, height: 120 });
    for (const [name, menu] of [
      ["Fine tune", "position-panel"],
      ["Text color", "text-color-menu"],
    ] as const) {
      await page.mouse.move(300, 20);
      await page.getByRole("button", { name }).click();
      const box = await page.locator(`#${menu}`).boundingBox();
      // A menu that isn't displayed has no box. The expression is then null, which isn't `true`,
      // so the test fails as it should.
      expect(box && box.x >= 0 && box.x + box.width <= 960 && box.y + box.height <= 120).toBe(true);
    }
    await page.setViewportSize({ width: 1280, height: 720 });
  });
});

test("an initial snapshot that arrives late doesn't replace a newer one", async () => {
  const [first, second] = [snapshot({ text: "Wer da?" }), snapshot({ text: "Halt!" })];
  // The second snapshot has the higher revision. The page must go by that number and not by the
  // order in which the two arrive.
  const { page } = await openProjectionPage(first, { ...second, revision: first.revision + 1 });
  expect(await page.locator("#text").innerText()).toBe("Halt!");
});

test("the error message of a failed acknowledgement disappears with the next caption", async () => {
  const { page, show } = await openProjectionPage(snapshot());
  const status = page.locator("#window-action-status");
  const showWhile = async (rejectsAcknowledgements: boolean) => {
    await page.evaluate((rejects) => {
      bridgeScript.rejectsAcknowledgements = rejects;
    }, rejectsAcknowledgements);
    // The same snapshot is shown again, so only the outcome of the acknowledgement differs. The
    // bridge is set first because the page acknowledges while it shows the picture.
    await show(snapshot());
  };
  await showWhile(true);
  await status.waitFor();
  await showWhile(false);
  await status.waitFor({ state: "hidden" });
});

test("a caption is dragged in steps of its own height, but not in full screen", async () => {
  const { page, sent, show } = await openProjectionPage(snapshot({}, {}, { offsetYPercent: 10 }));
  const drag = async () => {
    // Measures the caption anew for each drag, since the first position no longer has to be right
    // after `show`.
    const block = await page.locator("#content").boundingBox();
    if (!block) throw new Error("There is no caption.");
    const [x, y] = [block.x + 20, block.y + 10];
    await page.mouse.move(x, y);
    await page.mouse.down();
    // A tiny first step must neither be sent by itself nor distort the result, which is measured
    // from where the button was pressed.
    await page.mouse.move(x, y + 0.1);
    await page.mouse.move(x, y + block.height / 2);
    await page.mouse.up();
    await page.mouse.move(x, y);
  };
  await drag();
  // Half of the caption's own height is 50 percent, added to the offset of 10 at the start: 10 +
  // 50 = 60. One message for the whole drag is expected, not one for each move.
  expect(await sent()).toEqual([{ type: "set_vertical_offset", value: 60 }]);
  await show(snapshot({}, {}, { fullscreen: true }));
  await drag();
  expect(await sent()).toEqual([]);
});

test("without quick controls, the window only shows the picture and handles the keys of the show", async () => {
  const { page, sent } = await openProjectionPage(snapshot({}, {}, { enabled: false }));
  await page.mouse.move(600, 20);
  await page.keyboard.press("Tab");
  await page.keyboard.press("ArrowLeft");
  expect(await page.getByRole("toolbar").isVisible()).toBe(false);
  expect(await page.evaluate(() => getComputedStyle(document.body).cursor)).toBe("none");
  expect(await sent()).toEqual(["show key ArrowLeft"]);
});

/** Returns the position of each line of the caption, in thousandths of the canvas. */
function linesOnCanvas(page: Page): Promise<number[][]> {
  // The function runs inside the page, so it must return plain numbers and can't use anything from
  // this module.
  return page.evaluate(() => {
    const [canvas, text] = ["canvas", "text"].map((id) => document.getElementById(id));
    if (!canvas || !text) throw new Error("The page is empty.");
    const whole = canvas.getBoundingClientRect();
    const range = document.createRange();
    // A range around the text gives a rectangle for each line, whereas the element itself would
    // give a single box around both.
    range.selectNodeContents(text);
    // Subtracting the canvas's corner removes the margin around the picture. A left edge at 120 of
    // 480 pixels and one at 320 of 1280 both become 250. Rounding to thousandths hides the
    // fractions of a pixel by which the sizes differ.
    return [...range.getClientRects()].map(({ left, right, top, bottom }) =>
      [
        ...[left, right].map((x) => (x - whole.left) / whole.width),
        ...[top, bottom].map((y) => (y - whole.top) / whole.height),
      ].map((share) => Math.round(share * 1000)),
    );
  });
}
