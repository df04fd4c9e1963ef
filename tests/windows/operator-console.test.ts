/*
 * Plays one evening on the real program: the show is unlocked, put live, stepped, searched,
 * dimmed, ended and reopened after a restart. The tests act on the controller page and compare its
 * current line with the text in the audience's window, which the first test opens. Where the
 * desktop's focus or pointer matters, they use xdotool instead of the browser's own input.
 * Program, pages and cue position are shared, so the tests can't be reordered, and several of them
 * end by restoring a position or setting for the next one.
 */
import { execFileSync } from "node:child_process";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { contrastOf } from "./contrast-of";
import type { RunningProgram } from "./running-program";
import { openProjectorSettings, startSampleShow } from "./running-sample-show";
import { windowBounds } from "./window-bounds";

// An evening at the console, from the locked show to its end. Each test continues where the previous one ended.
const show = sampleShow({ cueCount: 250 });
/**
 * Positions count from 1, as the operator sees them, while lines count from 0: position 5 reads
 * lines[4]. A position outside the show gives an empty text.
 */
const captionOf = (position: number) => show.lines[position - 1]?.texts.en ?? "";
/**
 * Position of the first stage direction that has a line before it, from which a test can step onto
 * it. At index 3, the position is 4.
 */
const firstSkipped = show.lines.findIndex(({ kind }, index) => index > 0 && kind === "stage_direction") + 1;

let program: RunningProgram;
let controller: Page;
/**
 * Assigned by the first test when it opens the output. Functions that use the picture fail before
 * that.
 */
let projection: Page;

beforeAll(async () => {
  program = await startSampleShow(undefined, show);
  controller = await program.page("controller");
});
afterAll(() => program.remove());

const button = (name: string) => controller.getByRole("button", { name, exact: true });
const currentLine = () => controller.locator(".lnq-operator-transport__line strong");
/**
 * Reads the rendered text, so a blackout gives an empty string.
 */
const picture = () => projection.locator("#canvas").innerText();

async function expectLine(position: number): Promise<void> {
  // Polls, because the console updates some time after the press that caused it.
  await expect.poll(() => currentLine().innerText()).toBe(String(position));
}

async function expectPicture(position: number): Promise<void> {
  // Compares the first three words, which are enough to tell which caption is shown.
  const words = captionOf(position).split(" ").slice(0, 3).join(" ");
  await expect.poll(picture).toContain(words);
}

/** Moves the real mouse. `left` and `top` are relative to the width and height of the picture. */
async function pointAtPicture(left: number, top: number): Promise<void> {
  // Asks for the bounds at each call, then turns the shares into desktop pixels. For a window at x
  // 1920 with a width of 1920, a left of 0.5 gives 2880.
  const { x, y, width, height } = await windowBounds(projection);
  execFileSync("xdotool", [
    "mousemove",
    ...[x + width * left, y + height * top].map((place) => String(Math.round(place))),
  ]);
}

async function jumpTo(position: number): Promise<void> {
  await controller.locator("#jump-cue").fill(String(position));
  await controller.locator("#jump-cue").press("Enter");
  // Waits for the console's line and not for the picture, because a jump before the show is live
  // doesn't change the output.
  await expectLine(position);
}

test("a local show opens with its password, and an output opens on a display", async () => {
  await controller.getByRole("button", { name: "Open Live Console" }).click();
  await controller.locator("#doz-unlock-password").fill(SAMPLE_SHOW_PASSWORD);
  await button("Unlock DOZ").click();
  await openProjectorSettings(controller);
  const stage = controller.locator('[data-output-id="main"]');
  const display = stage.getByRole("combobox");
  await display.selectOption({ index: 1 });
  await stage.getByRole("button", { name: "Open projection window" }).click();
  projection = await program.page("projection");
  // This text appears once the output is open, so the settings aren't left too early.
  await stage.getByText("Close this output before changing its display.").waitFor();
  await button("Save & Back to Console").click();
});

test("before the show is live, steps skip stage directions and change no output", async () => {
  const before = await picture();
  // Stands directly before the stage direction, so that one step has to pass over it: with the
  // direction at 4, the step goes from 3 to 5.
  await jumpTo(firstSkipped - 1);
  await button("Next").click();
  await expectLine(firstSkipped + 1);
  // The line has already moved at this point, so the unchanged picture isn't just a step that is
  // still pending.
  expect(await picture()).toBe(before);
});

test("a double click on Go Live starts the show at the selected cue and doesn't end it", async () => {
  await jumpTo(5);
  await button("Go Live").dblclick();
  await button("Start on this PC only").click();
  // If the second click of the double click had ended the show, this button would not stay
  // available.
  await button("End Show").waitFor();
  await expectPicture(5);
});

test("the mouse and keys step the show, and Space always toggles the blackout", async () => {
  await button("Next").click();
  await expectLine(6);
  await expectPicture(6);
  await controller.keyboard.press("Space");
  await expect.poll(picture).toBe("");
  await controller.keyboard.press("Space");
  await expectPicture(6);
  // Ends at cue 5, where the next test expects the picture to be.
  await controller.keyboard.press("ArrowLeft");
  await expectPicture(5);
});

test("Space also toggles the blackout after a press that isn't a click, whatever was pressed", async () => {
  // Covers a cue in the list, a control of the show and a navigation button, with three mouse
  // buttons for each, which makes nine combinations.
  for (const pressed of [".cue-timeline-entry:not(.active)", "#next-cue", "#nav-shows"]) {
    for (const mouseButton of ["left", "middle", "right"] as const) {
      await controller.locator(pressed).first().hover();
      await controller.mouse.down({ button: mouseButton });
      // The button is released over another element, so the pressed control receives no click,
      // though it may have taken the focus.
      await controller.locator(".lnq-operator-cue-panel__text").hover();
      await controller.mouse.up({ button: mouseButton });
      await controller.keyboard.press("Space");
      // The message names the combination, since the loops would otherwise hide which one failed.
      await expect.poll(picture, { message: `${mouseButton} button on ${pressed}` }).toBe("");
      await controller.keyboard.press("Space");
      await expectPicture(5);
    }
  }
});

test("menus don't block the keys of the show", async () => {
  await controller.keyboard.press("Alt");
  // Has to move the show from cue 5 to 6. If the menu bar had taken the key, the picture would
  // stay.
  await controller.keyboard.press("ArrowRight");
  await expectPicture(6);
  await controller.keyboard.press("F10");
  await controller.keyboard.press("Space");
  await expect.poll(picture).toBe("");
  await controller.keyboard.press("Space");
  await expectPicture(6);
});

test("after a click on the audience's picture, the keys still control the show", async () => {
  // Uses the desktop's pointer, because a click sent by the browser wouldn't move the keyboard
  // focus between windows.
  await pointAtPicture(0.5, 0.5);
  execFileSync("xdotool", ["click", "1"]);
  await pointAtPicture(0.5, 0.6);
  // xdotool sends the key to whichever window has the focus, so the controller has to have it back
  // first.
  await expect.poll(() => controller.evaluate(() => document.hasFocus())).toBe(true);
  execFileSync("xdotool", ["key", "Left"]);
  await expectPicture(5);
});

test("the operator can choose a custom colour in the audience's window", async () => {
  const clickOn = async (selector: string) => {
    // An element without a box fails the test with its selector as the message.
    const { x, y, width, height } =
      (await projection.locator(selector).boundingBox()) ?? expect.fail(selector);
    const page = await projection.evaluate(() => ({ width: innerWidth, height: innerHeight }));
    // The box is measured in pixels of the page, but the pointer needs shares of the window. A
    // centre at 640 in a page 1280 wide becomes 0.5, whatever the window's size on the desktop is.
    await pointAtPicture((x + width / 2) / page.width, (y + height / 2) / page.height);
    // A real click lasts about this long.
    execFileSync("xdotool", ["mousedown", "1", "sleep", "0.15", "mouseup", "1"]);
  };
  const color = () => projection.locator("#text").evaluate((text) => getComputedStyle(text).color);
  const before = await color();
  // Repeats the whole approach from the pointer's movement on, because a single attempt may miss
  // the toolbar. The short timeout inside leaves time for further attempts.
  await vi.waitFor(
    async () => {
      await pointAtPicture(0.5, 0.1);
      await pointAtPicture(0.5, 0.01);
      await clickOn("#text-color-toggle");
      await projection.locator("#text-color-custom").waitFor({ timeout: 1000 });
    },
    { timeout: 15_000 },
  );
  await clickOn("#text-color-custom");
  await expect
    .poll(async () => {
      // Presses the key again on each poll, until the colour of the text has changed.
      execFileSync("xdotool", ["key", "Down"]);
      return color();
    })
    .not.toBe(before);
  execFileSync("xdotool", ["key", "Return"]);
  // Moves the pointer away from the top of the picture again, so the toolbar isn't held open for
  // the next test.
  await pointAtPicture(0.5, 0.6);
});

test("the results of a new search begin with its first match", async () => {
  const results = controller.locator("#cue-search-results");
  const search = async (text: string) => {
    await controller.locator("#jump-cue").fill(text);
    await controller.locator("#jump-cue").press("Enter");
    await results.getByRole("button").first().waitFor();
    // Read as soon as the first result is there, so it shows where the list stands for this
    // search.
    return results.evaluate((list) => list.scrollTop);
  };
  await search("the");
  await results.evaluate((list) => list.scrollTo(0, list.scrollHeight));
  // Makes sure that the list was scrolled at all. Otherwise, the zero for the next search would
  // prove nothing.
  expect(await results.evaluate((list) => list.scrollTop)).toBeGreaterThan(0);
  expect(await search("you")).toBe(0);
  await controller.locator("#jump-cue").press("Escape");
});

test("a number that was typed and abandoned doesn't become part of the next one", async () => {
  const field = controller.locator("#jump-cue");
  await field.click();
  await controller.keyboard.type("1");
  // Leaves the field without confirming. If the first digit survived, the field would hold 12 and
  // the jump would not end at cue 2.
  await controller.locator(".lnq-operator-cue-panel__text").click();
  await field.click();
  await controller.keyboard.type("2");
  await controller.keyboard.press("Enter");
  await expectLine(2);
});

test.each([120, 210])("the current row stays in view at cue %i", async (position) => {
  await jumpTo(position);
  const row = controller.locator(".cue-timeline-entry.active");
  // The attribute counts from 0, so cue 120 has the sequence 119.
  await expect.poll(() => row.getAttribute("data-sequence")).toBe(String(position - 1));
  await expect
    .poll(() => row.evaluate((element) => element.getBoundingClientRect().bottom < innerHeight))
    .toBe(true);
  await expectPicture(position);
});

test("walking through the console with the Tab key doesn't lose the current row", async () => {
  await jumpTo(120);
  const isRowInView = () =>
    controller.locator(".cue-timeline-entry.active").evaluate((row) => {
      const { x, y, height } = row.getBoundingClientRect();
      // Asks what is really on top at a point just inside the row's left edge. A row that is
      // scrolled away or covered by something else therefore counts as not in view.
      return row.contains(document.elementFromPoint(x + 5, y + height / 2));
    });
  await expect.poll(isRowInView).toBe(true);
  const focusedName = () => controller.evaluate(() => document.activeElement?.textContent);
  // Walks on with Tab until the button for the later lines has the focus, however many controls
  // come before it.
  while ((await focusedName()) !== "Later lines") await controller.keyboard.press("Tab");
  // The row has to be gone here, or its return after the next Tab would show nothing.
  await expect.poll(isRowInView).toBe(false);
  await controller.keyboard.press("Tab");
  await expect.poll(isRowInView).toBe(true);
  await controller.locator("#jump-cue").press("Escape");
});

test("the cues don't scroll smoothly if the operator prefers reduced motion", async () => {
  const list = controller.locator(".lnq-operator-cue-panel__timeline");
  const countScrolls = async (position: number) => {
    await list.evaluate((element) => {
      // The counter lives in an attribute of the element, where both the page's handler and the
      // test can reach it.
      element.dataset.scrolls = "0";
      // Assigning the property replaces the handler of the previous call. A second listener would
      // count each scroll twice.
      element.onscroll = () => {
        element.dataset.scrolls = String(Number(element.dataset.scrolls) + 1);
      };
    });
    await jumpTo(position);
    // Gives a smooth scroll time to finish, so that its later events are counted, too.
    await controller.waitForTimeout(600);
    return Number(await list.getAttribute("data-scrolls"));
  };
  // Measured first, with motion allowed. A jump without animation gives exactly one scroll event,
  // a smooth one several.
  const smooth = await countScrolls(140);
  await controller.emulateMedia({ reducedMotion: "reduce" });
  expect(await countScrolls(120)).toBe(1);
  expect(smooth).toBeGreaterThan(1);
  // Removes the override, so the following tests run with the normal setting again.
  await controller.emulateMedia({ reducedMotion: null });
});

test("a double click on a cue jumps to it, however slow, even if another cue scrolls under the pointer", async () => {
  // One fixed point over the list. The pointer stays there while the cues move beneath it.
  const [x, y] = [200, 620];
  const cueUnderPointer = () =>
    controller.evaluate(
      ([left, top]) => document.elementFromPoint(left, top)?.closest("button")?.getAttribute("data-sequence"),
      [x, y] as const,
    );
  const liveCue = () =>
    controller.evaluate(async () => {
      const snapshot = await globalThis.lanternquillDodazezev?.getSnapshot();
      // Converted to a string, so it can be compared with the data-sequence attribute.
      return String(snapshot?.projection.cueContext.currentIndex);
    });
  const before = await liveCue();
  await controller.mouse.click(x, y);
  await expect.poll(liveCue).not.toBe(before);
  const chosen = await liveCue();
  // The first click has made the list scroll. The second press has to wait until another cue lies
  // under the pointer, because that is the case in question.
  await expect.poll(cueUnderPointer).not.toBe(chosen);
  // The click count marks this press as the second one of a double click, regardless of the time
  // that has passed.
  await controller.mouse.down({ clickCount: 2 });
  await controller.mouse.up({ clickCount: 2 });
  expect(await liveCue()).toBe(chosen);
  // A further single click at the same point must keep the chosen cue, too.
  await controller.mouse.click(x, y);
  expect(await liveCue()).toBe(chosen);
  // Later tests rely on the show standing at cue 210.
  await jumpTo(210);
});

test("a notification that appears or disappears doesn't move the cues under the pointer", async () => {
  // The whole sequence runs within one call, so no round trip to the test lets a frame pass
  // between a change and its measurement.
  const cues = await controller.evaluate(async () => {
    const list = document.querySelector(".lnq-operator-cue-panel__timeline");
    const notice = document.querySelector("#action-error");
    if (!list || !notice) throw new Error("The console is not shown.");
    const { left, top, bottom } = list.getBoundingClientRect();
    // A pending click is handled before the next frame, so this mustn't wait for one.
    const shown = async (text: string) => {
      notice.textContent = text;
      // Lets pending microtasks run, such as the callbacks of mutation observers, without giving
      // the browser a chance to paint.
      await Promise.resolve();
      // Samples three heights: 100 pixels below the top of the list, its middle, and 20 pixels
      // above its bottom.
      return [top + 100, (top + bottom) / 2, bottom - 20].map((y) =>
        document
          .elementFromPoint(left + 60, y)
          ?.closest("button")
          ?.getAttribute("data-sequence"),
      );
    };
    // The timeout starts within the animation frame and ends after it, so work that belongs to the
    // frame is done by then.
    const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    const seen = [];
    // Covers the top, a place further down, and the end. The browser limits the last value to the
    // largest possible position.
    for (const scrollTop of [0, 500, list.scrollHeight]) {
      // Setting scrollTop alone sends no wheel event, so one is dispatched to resemble scrolling
      // by hand.
      list.dispatchEvent(new WheelEvent("wheel"));
      list.scrollTop = scrollTop;
      await frame();
      const before = await shown("");
      const during = await shown("Something went wrong.");
      // Scrolls again while the notification is shown, so that its disappearance is tested from a
      // settled position as well.
      list.scrollTop = scrollTop;
      await frame();
      // The properties are evaluated from left to right, so the notification is still there for
      // the first and gone for the second.
      seen.push({ before, during, later: await shown("Something went wrong."), after: await shown("") });
    }
    return seen;
  });
  for (const { before, during, later, after } of cues) {
    expect(during).toEqual(before);
    expect(after).toEqual(later);
  }
});

/** Jumps as a QLab cue does, while the operator looks at the settings. */
async function jumpBehindSettings(position: number): Promise<void> {
  // The action goes through the bridge while the settings cover the console, so the list has to
  // find the row when it is shown again. Here, too, the sequence is one less than the position.
  await controller.locator("#nav-setup").click();
  await controller.evaluate(
    (sequence) => globalThis.lanternquillDodazezev?.applyOperatorAction({ type: "jump", sequence }),
    position - 1,
  );
  await button("Save & Back to Console").click();
}

test.each([
  { name: "a long jump", jump: jumpTo },
  { name: "a jump behind the settings", jump: jumpBehindSettings },
])("a notification soon after $name doesn't hide the current row", async ({ jump }) => {
  const isInView = () =>
    controller.locator(".cue-timeline-entry.active").evaluate((row) => {
      const { x, y, height } = row.getBoundingClientRect();
      return row.contains(document.elementFromPoint(x + 5, y + height / 2));
    });
  // Otherwise the list would still be scrolling to this cue.
  await controller.emulateMedia({ reducedMotion: "reduce" });
  await jumpTo(110);
  await expect.poll(isInView).toBe(true);
  await controller.emulateMedia({ reducedMotion: null });
  const notice = controller.locator("#action-error");
  // Installed before the jump, because it has to catch the first scroll event. The notification
  // then follows 450 milliseconds later, and once keeps it from being repeated.
  await notice.evaluate((element) => {
    const list = document.querySelector(".lnq-operator-cue-panel__timeline");
    const notify = () => setTimeout(() => element.append("Something went wrong."), 450);
    list?.addEventListener("scroll", notify, { once: true });
  });
  await jump(195);
  // The row is checked after the notification has appeared. An earlier check could pass while the
  // list is still undisturbed.
  await expect.poll(() => notice.textContent()).toBe("Something went wrong.");
  await expect.poll(isInView).toBe(true);
  await notice.evaluate((element) => element.replaceChildren());
  // Removes what this run has changed and returns to cue 210, where the ending test expects the
  // show.
  await jumpTo(210);
});

test("at the lowest brightness, warnings, the current cue and the focus are still visible", async () => {
  // The blackout makes its warning appear, which is one of the texts measured below.
  await button("Blackout").click();
  await button("Low glare").click();
  await controller.locator("#low-glare-level").fill("35");
  await controller.keyboard.press("Escape");
  for (const text of [
    "#phone-control-status",
    ".lnq-operator-status__blackout",
    ".lnq-operator-cue-panel__text",
    ".cue-timeline-entry.active .lnq-operator-cue-panel__item-text",
    ".cue-timeline-entry.active .lnq-operator-cue-panel__item-role",
    ".lnq-operator-transport__line strong",
  ]) {
    await expect.poll(() => contrastOf(controller.locator(text)), { message: text }).toBeGreaterThan(4.5);
  }
  const other = controller.locator(".cue-timeline-entry:not(.active) .lnq-operator-cue-panel__item-text");
  // The other cues have to stay below the limit that the current one exceeds. This also shows that
  // the dimming is in effect.
  expect(await contrastOf(other.first())).toBeLessThan(4.5);
  for (const id of ["#nav-shows", "#next-cue", "#jump-cue"]) {
    const control = controller.locator(id);
    await control.focus();
    // Checked before the contrast, because the colour of an outline says nothing if no outline is
    // drawn.
    expect(await control.evaluate((element) => getComputedStyle(element).outlineStyle)).toBe("solid");
    await expect.poll(() => contrastOf(control, "outlineColor"), { message: id }).toBeGreaterThan(3);
  }
  // The same button ends the blackout, so the empty picture in the next test comes from the end of
  // the show.
  await button("Blackout").click();
});

test("the preview stays at the cue where the show has ended", async () => {
  await button("End Show").click();
  await button("Go Live").waitFor();
  await expectLine(210);
  await expect.poll(picture).toBe("");
});

test("a custom shortcut is kept after a restart", async () => {
  await button("Keyboard shortcuts").click();
  // The name goes on with the key that is currently assigned, so only its beginning is matched.
  await controller.getByRole("button", { name: /^GO \/ Next: / }).click();
  await controller.keyboard.press("n");
  await button("Done").click();
  await controller.keyboard.press("Control+q");
  // Confirms the question that the shortcut for quitting has raised.
  await button("Blackout and quit").click();
  expect(await program.ended()).toBe(0);

  // Reuses the folder of the ended program, which is where the shortcut has to come from. The
  // projection page belongs to the old process and can't be used after this.
  program = await startSampleShow(program.userDataFolder);
  controller = await program.page("controller");
  await currentLine().waitFor();
  const before = Number(await currentLine().innerText());
  await controller.keyboard.press("n");
  // Greater instead of exactly one more, because a step may pass over stage directions.
  await expect.poll(async () => Number(await currentLine().innerText())).toBeGreaterThan(before);
});
