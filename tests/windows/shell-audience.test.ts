/*
 * Checks what the audience sees on the second display, and which window has the keyboard, while
 * projections are opened, replaced, lost and closed. The tests share one shell, one console and
 * one screen reader. Before each test a new teal projection is opened, and afterwards it is closed
 * and the displays are released, because black stays behind a lost projection. The colour of one
 * pixel tells the states apart: teal is the page, black the backdrop, and magenta the bare desktop
 * that the audience should not see during a change.
 */
import { spawn } from "node:child_process";
import { afterAll, afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import type { ShellWindow } from "../../src/shell/contract";
import { PageMenuBar } from "../../src/shell/engine/page-menu-bar";
import { BackdropWindow } from "../../src/shell/x11/backdrop-window";
import { desktop } from "../desktop/own-desktop";
import { isDark, openScreen } from "../desktop/screen";
import { next, openShell, run, SLOW_PAGE } from "./open-shell";

const TEAL = "#008080";
const BLACK = "#000000";
/** Unlike white, no page that the engine has not painted yet has this colour. */
const DESKTOP = "#ff00ff";
/** A point in the corner of the second display, which only a full-screen window covers. */
const SPOT = { x: 1920 + 1900, y: 1060 };

const { shell, openWindow, openProjection } = await openShell();
const screen = await openScreen();
afterAll(screen.close);
await run("xsetroot", ["-solid", DESKTOP]);

const console = await openWindow({ bounds: { x: 100, y: 100, width: 800, height: 600 } });
const [, second] = shell.displays.list();
let projection: ShellWindow;

const activeWindow = async () => (await run("xdotool", ["getactivewindow", "getwindowname"])).stdout.trim();
const expectActive = (title: string) =>
  vi.waitFor(async () => expect(await activeWindow()).toBe(title), { timeout: 10_000 });

/** Waits until the audience sees this colour. */
const sees = (color: string, { x, y } = SPOT) =>
  vi.waitFor(async () => expect(await screen.colorAt(x, y)).toBe(color), { timeout: 10_000 });

/** Returns the colours that the audience sees during an operation, in order. */
async function colorsDuring(work: () => Promise<unknown>): Promise<readonly string[]> {
  const colors: string[] = [];
  const look = async () => {
    const color = await screen.colorAt(SPOT.x, SPOT.y);
    // Records changes only: the samples teal, teal, black, black, teal become teal, black, teal.
    if (colors.at(-1) !== color) colors.push(color);
  };
  // This look comes before the work starts, so the list begins with the colour from before the
  // operation.
  await look();
  let isDone = false;
  // `finally` also ends the sampling loop when the work fails. The error then surfaces at `await
  // working`.
  const working = work().finally(() => {
    isDone = true;
  });
  while (!isDone) await look();
  await working;
  await look();
  return colors;
}

beforeEach(async () => {
  projection = await openProjection(1920);
  await sees(TEAL);
});

afterEach(() => {
  // A failed test leaves its output and the black backdrops open.
  projection.close();
  shell.windows.releaseAllDisplays();
});

test("a projection covers its display, and the console keeps the keyboard focus", async () => {
  // The caption is visible before the window manager has finished placing the window.
  await vi.waitFor(() => expect(projection.bounds).toEqual(second?.bounds));
  await expectActive("Console");
  for (const isFullScreen of [false, true]) {
    // The listener has to exist before the call that causes the event, or a quick event would be
    // missed and the test would hang.
    const changed = next(projection, isFullScreen ? "fullScreenEntered" : "fullScreenLeft");
    projection.setFullScreen(isFullScreen);
    await changed;
  }
  // The desktop reports the new size and the new position separately.
  await vi.waitFor(() => expect(projection.bounds).toEqual(second?.bounds));
  await expectActive("Console");
  projection.close();
  await sees(DESKTOP);
});

test("a new projection replaces the old one without showing the desktop", async () => {
  const colors = await colorsDuring(async () => {
    projection.close();
    projection = await openProjection(1920);
    await sees(TEAL);
  });
  // Black in between is expected. Magenta in this list would mean that the desktop was visible
  // between the two projections.
  expect(colors).toEqual([TEAL, BLACK, TEAL]);
  projection.close();
  await sees(DESKTOP);
});

test("a new projection stays black until the engine has drawn its page", async () => {
  projection.close();
  // Kept before the spy replaces it, so that the mock can still do the real work.
  const { host } = BackdropWindow.prototype;
  let drawnFrames: Promise<unknown> | null = null;
  const hosting = vi.spyOn(BackdropWindow.prototype, "host").mockImplementation(function (
    this: BackdropWindow,
    page,
  ) {
    // Asks the page for its paint entries before the real method runs. A count of zero would mean
    // that the window is hosted before its page has drawn anything.
    drawnFrames = projection.page.evaluate("performance.getEntriesByType('paint').length");
    host.call(this, page);
  });
  onTestFinished(() => hosting.mockRestore());
  // The mock reads `projection` while the new one may still be opening, so the variable has to
  // point to the new window early. Otherwise it would question the closed one.
  const rememberWindow = (window: ShellWindow) => {
    projection = window;
  };
  await openProjection(1920, rememberWindow, SLOW_PAGE);
  await sees(TEAL);
  expect(await drawnFrames).toBeGreaterThan(0);
});

test("a new projection shows no menu bar, even before its menus arrive", async () => {
  // Menus that never arrive keep the window permanently in the state that is normally over too
  // quickly to observe.
  const menus = vi.spyOn(PageMenuBar.prototype, "show").mockImplementation(() => undefined);
  onTestFinished(() => menus.mockRestore());
  projection.close();
  projection = await openProjection(1920);
  // Five pixels below the top edge, where a menu bar would hide the teal page.
  await sees(TEAL, { x: SPOT.x, y: 5 });
});

test("after a page has died, its display is black until the projection is back", async () => {
  const { page } = console;
  const colors = await colorsDuring(async () => {
    // On a busy computer, the page may be reported as unresponsive before its memory is full.
    const gone = Promise.race([next(projection.page, "processGone"), next(projection.page, "unresponsive")]);
    // The loop fills the page's memory and never finishes, so the evaluation can only end with an
    // error, which is expected here.
    projection.page
      .evaluate("for (const all = [];;) all.push(new Array(1e6).fill(1.5))")
      .catch(() => undefined);
    await gone;
    projection.destroy();
    projection = await openProjection(1920);
    await sees(TEAL);
  });
  // The first and last colours are the teal of the old and the new projection. For teal, black,
  // teal, only black remains to be checked, and the filtered list is empty.
  expect(colors.slice(1, -1).filter((color) => !isDark(color))).toEqual([]);
  expect(await page.evaluate("1 + 1")).toBe(2);
  projection.close();
});

test("a lost projection leaves black until the operator releases the display", async () => {
  // The engine can't close the window of a page that hangs, so its last line would stay.
  projection.page.evaluate("for (;;);").catch(() => undefined);
  // Gives the endless loop time to start, so that the page really hangs when its window is
  // destroyed.
  await new Promise((resolve) => setTimeout(resolve, 200));
  projection.destroy();
  // A fixed wait with a single look, because polling for black would also accept black that
  // appears and then disappears.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(await screen.colorAt(SPOT.x, SPOT.y)).toBe(BLACK);
  shell.windows.releaseDisplay(second?.id ?? 0);
  await sees(DESKTOP);
});

test("the console gets the keys after a projection was lost, and after a click on its black", async () => {
  projection.focus();
  await expectActive("Projection");
  projection.destroy();
  await expectActive("Console");
  await sees(BLACK);
  await run("xdotool", ["mousemove", `${SPOT.x}`, `${SPOT.y}`, "click", "1"]);
  // The title is already right before the click has any effect, so polling would pass at once. The
  // wait gives a wrong change of focus time to happen.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(await activeWindow()).toBe("Console");
  expect(await screen.colorAt(SPOT.x, SPOT.y)).toBe(BLACK);
});

test("a projection that was lost in front of the console leaves no black there", async () => {
  // The same corner as `SPOT`, but on the first display, where the console is.
  const corner = { x: 1900, y: 1060 };
  const covering = await openProjection(0);
  onTestFinished(() => covering.close());
  await sees(TEAL, corner);
  covering.destroy();
  // The console covers x from 100 to 900, so this corner shows what is behind it. Black here would
  // have stayed on the operator's own display.
  await sees(DESKTOP, corner);
  await expectActive("Console");
  // The other projection is still visible.
  await sees(TEAL);
});

test("a projection that was lost in front of the console on the audience's display leaves black, and the console moves", async () => {
  const place = console.bounds;
  onTestFinished(() => console.setBounds(place));
  const moved = next(console, "moved");
  console.setBounds({ ...place, x: place.x + 1920 });
  await moved;
  projection.destroy();
  // The console was moved from x 100 to 2020, on the second display. A value below 1920 means that
  // it has left the audience's display.
  await vi.waitFor(() => expect(console.bounds.x).toBeLessThan(1920));
  await expectActive("Console");
  expect(await screen.colorAt(SPOT.x, SPOT.y)).toBe(BLACK);
});

test("a projection that is lost behind another program leaves the keyboard to that program", async () => {
  const covering = await openProjection(0);
  onTestFinished(() => covering.close());
  await expectActive("Projection");
  const otherProgram = spawn("zenity", ["--info", "--title=Stranger", "--text=Typing"], { stdio: "ignore" });
  onTestFinished(() => void otherProgram.kill());
  await expectActive("Stranger");
  covering.destroy();
  await sees(DESKTOP, { x: 1900, y: 1060 });
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(await activeWindow()).toBe("Stranger");
});

test("a projection that is closed while it replaces a lost one leaves no black", async () => {
  projection.destroy();
  await sees(BLACK);
  // Closes the window at its first paint, while the black of the lost projection is still there.
  // The opening may therefore fail, and that error is ignored below.
  const closedAtFirstPaint = openProjection(1920, (window) =>
    window.on("firstPaintReady", () => {
      window.show();
      window.close();
    }),
  );
  await closedAtFirstPaint.catch(() => undefined);
  await sees(DESKTOP);
});

test("a covered window continues painting", async () => {
  const cover = await openWindow({ title: "Cover", bounds: { x: 1920, y: 0, width: 1920, height: 1080 } });
  // Counts animation frames for one second. Engines pause or throttle them for pages they consider
  // hidden, so a count above 20 shows that the covered page is still being painted.
  const frames = `new Promise(done => { let count = 0; setTimeout(() => done(count), 1000);
    (function next() { count += 1; requestAnimationFrame(next); })(); })`;
  expect(await projection.page.evaluate(frames)).toBeGreaterThan(20);
  cover.destroy();
  projection.close();
});

test("a full-screen projection follows its display when the displays are rearranged", async () => {
  // The first round swaps the two displays, and the second restores the layout that the later
  // tests need.
  for (const [x, otherX] of [[0, 1920] as const, [1920, 0] as const]) {
    await run("xrandr", [
      "--output",
      "DUMMY1",
      "--pos",
      `${x}x0`,
      "--output",
      "DUMMY0",
      "--pos",
      `${otherX}x0`,
    ]);
    await vi.waitFor(() => expect(projection.bounds.x).toBe(x));
    // `SPOT` is fixed to the right-hand place, so the corner is calculated from the display's
    // current position.
    await vi.waitFor(async () => expect(await screen.colorAt(x + 1900, 1060)).toBe(TEAL));
  }
  projection.close();
});

test("an unplugged display is reported, doesn't darken the console, and is black from the moment it is back", async () => {
  const removed = next(shell.displays, "removed");
  // Attached before the display is unplugged, so the projection is destroyed as soon as the
  // removal is reported.
  const gone = removed.then(() => projection.destroy());
  await desktop.unplug(1);
  expect(await removed).toMatchObject({ id: second?.id, label: "DUMMY1" });
  await gone;
  expect(shell.displays.list()).toHaveLength(2);
  await new Promise((resolve) => setTimeout(resolve, 200));
  // This point is on the first display, to the right of and below the console, so a backdrop put
  // there by mistake would show as black.
  expect(await screen.colorAt(1500, 900)).toBe(DESKTOP);
  await sees(BLACK);
  const colors = await colorsDuring(async () => {
    const added = next(shell.displays, "added");
    await desktop.plugIn(1);
    expect(await added).toMatchObject({ id: second?.id });
    await new Promise((resolve) => setTimeout(resolve, 500));
  });
  // A single entry means that no other colour was sampled, from before the display was plugged in
  // until half a second after it was reported.
  expect(colors).toEqual([BLACK]);
});
