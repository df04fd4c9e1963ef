/*
 * Operates the program's menu bar and checks the effects in the page, on the desktop and in other
 * programs. Page scripts can't see the menus, so choose looks up an item by name in the
 * accessibility tree, asks the engine for its box and clicks the middle of it. The program, its
 * controller page and the engine session belong together, and start replaces the three of them at
 * once. The tests run in order: the language test ends in Arabic, which the last test expects
 * before and after its restart.
 */
import { execFile } from "node:child_process";
import { mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { promisify } from "node:util";
import type { CDPSession, Page } from "playwright-core";
import { afterAll, beforeAll, expect, onTestFinished, test } from "vitest";
import { privacyPolicyUrl, webOrigin } from "../../deployment.json";
import { projectionToolbarCopy } from "../../src/common/texts/projection-toolbar-copy";
import { menuLabels } from "../../src/shell/menu-labels";
import { DISPLAY_SIZE } from "../desktop/virtual-desktop";
import { eventually, type RunningProgram } from "./running-program";
import { openConsole, openOutputs, startSampleShow } from "./running-sample-show";
import { middleOnDesktop } from "./window-bounds";

const run = promisify(execFile);
const patience = { timeout: 10_000 };

let program: RunningProgram;
let controller: Page;
/**
 * A DevTools session is bound to one page, so this one is useless after a restart until start has
 * replaced it.
 */
let engine: CDPSession;
/** Contains a replacement for `xdg-open` and a list of what it was asked to open. */
let folder: string;

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "menu-"));
  // The script appends its first argument as one line, so several calls are kept. It needs the
  // executable mode to be found as a command.
  await writeFile(`${folder}/xdg-open`, `#!/bin/sh\necho "$1" >> "${folder}/opened"\n`, { mode: 0o755 });
  // The folder goes to the front so that the replacement wins over an installed xdg-open. This has
  // to precede the start, because a process receives its environment when it is launched.
  process.env.PATH = `${folder}:${process.env.PATH}`;
  await start();
  await openConsole(controller);
  await openOutputs(controller);
});
afterAll(async () => {
  await program.remove();
  await rm(folder, { recursive: true });
});

async function start(userDataFolder?: string): Promise<void> {
  program = await startSampleShow(userDataFolder);
  controller = await program.page("controller");
  engine = await controller.context().newCDPSession(controller);
}

/**
 * Returns the items of the menu bar and of the open menu. Page scripts can't access them, so they are read from the
 * accessibility tree.
 */
async function menuItems(
  session = engine,
): Promise<readonly { readonly name: string; readonly id: number }[]> {
  const { nodes } = await session.send("Accessibility.getFullAXTree");
  // The role is compared in the accessibility tree of the whole page, so items of the bar and of
  // an open menu arrive in one flat list.
  return nodes
    .filter(({ role }) => role?.value === "menuitem")
    .map(({ name, backendDOMNodeId = 0 }) => ({ name: String(name?.value), id: backendDOMNodeId }));
}

/**
 * Compares the beginning of the name, so an item is also found if its name continues after the
 * label. Returns null if nothing matches.
 */
async function findItem(name: string) {
  return (await menuItems()).find((candidate) => candidate.name.startsWith(name)) ?? null;
}

async function press({ id }: { readonly id: number }): Promise<void> {
  const { model } = await engine.send("DOM.getBoxModel", { backendNodeId: id });
  // The box is a list of four corners, clockwise from the top left, as x and y in turn. For 10, 0,
  // 50, 0, 50, 20, 10, 20, the picked values are left 10, top 0, right 50 and bottom 20, and the
  // click lands at 30, 10.
  const [left = 0, top = 0, right = 0, , , bottom = 0] = model.content;
  await controller.mouse.click((left + right) / 2, (top + bottom) / 2);
}

async function choose(menu: string, item: string): Promise<void> {
  await eventually(`"${item}" in the menu "${menu}"`, async () => {
    // The item is looked for first, so a menu that is already open isn't pressed again.
    let shown = await findItem(item);
    // An output that is being placed may take the keyboard focus for a moment, which closes the menu. It is opened
    // again then.
    const closed = shown ? null : await findItem(menu);
    if (closed) {
      await press(closed);
      shown = await findItem(item);
    }
    if (shown) await press(shown);
    // Null means that the item wasn't there in this attempt.
    return shown;
  });
}

async function activeWindow(): Promise<string> {
  // If xdotool fails, the name is empty, so a poll asks again instead of ending with the error.
  const { stdout } = await run("xdotool", ["getactivewindow", "getwindowname"]).catch(() => ({ stdout: "" }));
  return stdout.trim();
}

test("the commands of the Edit menu work in the jump field", async () => {
  const field = controller.locator("#jump-cue");
  const expectText = (text: string) => expect.poll(() => field.inputValue()).toBe(text);
  // The typed text becomes 42, then empty, 42 and empty again through Cut, Undo and Redo. The
  // clipboard still holds 42 for the first Paste.
  await field.clear();
  await field.pressSequentially("42");
  await choose("Edit", "Select All");
  await choose("Edit", "Cut");
  await expectText("");
  await choose("Edit", "Undo");
  await expectText("42");
  await choose("Edit", "Redo");
  await expectText("");
  await choose("Edit", "Paste");
  await choose("Edit", "Select All");
  await choose("Edit", "Copy");
  // Drops the selection. Otherwise, the second Paste would replace the selected 42 instead of
  // adding to it.
  await field.press("End");
  await choose("Edit", "Paste");
  await expectText("4242");
});

test.each(["ru", "il"])(
  "the shortcuts of the Edit menu work on a keyboard without Latin letters: %s",
  async (layout) => {
    const setLayout = (name: string) => run("setxkbmap", ["-layout", name]);
    // Registered before the layout changes, so later tests get the Latin layout back even if this
    // one fails.
    onTestFinished(async () => void (await setLayout("us")));
    await setLayout(layout);
    const field = controller.locator("#jump-cue");
    await field.fill("57");
    const { x, y } = await middleOnDesktop(field);
    // Key codes, because this keyboard layout has no Latin letters.
    const [control = "", selectAll, cut, paste] = ["37", "38", "53", "55"];
    // Control goes down first and up last, so it is held during the whole press of the other key.
    const pressWithControl = (key = "") =>
      run("xdotool", ["keydown", control, "keydown", key, "keyup", key, "keyup", control]);
    // A real click gives the field the keyboard focus, which the key presses from xdotool depend
    // on.
    await run("xdotool", ["mousemove", String(x), String(y), "click", "1"]);
    await pressWithControl(selectAll);
    await pressWithControl(cut);
    await expect.poll(() => field.inputValue()).toBe("");
    await pressWithControl(paste);
    await expect.poll(() => field.inputValue()).toBe("57");
    await field.clear();
  },
);

test("the View and Window menus change the window's size", async () => {
  const width = () => controller.evaluate(() => innerWidth);
  const before = await width();
  for (const [menu, item] of [
    ["View", "Toggle Full Screen"],
    ["Window", "Zoom"],
  ] as const) {
    await choose(menu, item);
    // Ten pixels are left for borders: on a display 1920 wide, 1911 is enough.
    await expect.poll(width, patience).toBeGreaterThan(DISPLAY_SIZE.width - 10);
    await choose(menu, item);
    // The exact width has to return, so that the second command starts from the same window as the
    // first.
    await expect.poll(width, patience).toBe(before);
  }
});

test("F10 opens the menu of an output, and Escape only closes that menu", async () => {
  const output = await program.page("projection");
  // The output is a page of its own, so its menu doesn't appear in the controller's accessibility
  // tree.
  const session = await output.context().newCDPSession(output);
  const isMenuOpen = async () => (await menuItems(session)).length > 0;
  await output.keyboard.press("Shift+F10");
  expect(await isMenuOpen()).toBe(false);
  await output.keyboard.press("F10");
  expect(await isMenuOpen()).toBe(true);
  await output.keyboard.press("Escape");
  expect(await isMenuOpen()).toBe(false);
});

test("the Window menu brings the controller to the front", async () => {
  const title = await controller.title();
  await choose("Window", "Minimize");
  // Waits until the controller has really left the front. Otherwise, the check after the shortcut
  // could pass without it.
  await expect.poll(activeWindow, patience).not.toBe(title);
  await (await program.page("projection")).keyboard.press("Control+1");
  await expect.poll(activeWindow, patience).toBe(title);

  const otherProgram = execFile("zenity", ["--info", "--title=Stranger", "--text=Over everything"]);
  onTestFinished(() => void otherProgram.kill());
  // The other window has to be in front first, or the last check would succeed at once.
  await expect.poll(activeWindow, patience).toBe("Stranger");
  await choose("Window", "Bring All to Front");
  await expect.poll(activeWindow, patience).toBe(title);
});

test("the Help menu opens web pages and the log folder in other programs", async () => {
  for (const item of ["Privacy Policy", "Delete account", "Diagnostics"]) await choose("Help", item);
  // Both lists are sorted, because separate processes may write their lines in another order.
  const opened = async () => (await readFile(`${folder}/opened`, "utf8")).trim().split("\n").sort();
  await expect
    .poll(opened, patience)
    .toEqual(
      [
        privacyPolicyUrl,
        `${webOrigin}/dashboard/account#delete-account`,
        path.join(program.userDataFolder, "diagnostics-v1"),
      ].sort(),
    );
});

// Arabic has to stay the last locale, because the next test looks for the Arabic menu labels.
test.each(["de", "ja", "ar"])("all texts change immediately with the language: %s", async (locale) => {
  await controller.locator("#nav-shows").click();
  await controller.locator("#locale-select").selectOption(locale);
  await expectLanguage(locale);
  const projection = await program.page("projection");
  await expect.poll(() => projection.title()).toBe(projectionToolbarCopy(locale).windowTitle);
  await controller.locator(".cloud-package-item button").first().click();
});

test("the File menu asks before it closes an output, and the language is kept for the next start", async () => {
  const { file, quit, closeWindow } = menuLabels("ar");
  // The console can't be closed while an output is open.
  await choose(file, closeWindow);
  // With an output still open, quitting asks for confirmation. After the restart below, no output
  // is open and closing the window ends the program directly.
  await choose(file, quit);
  await controller.locator("#confirm-quit").click();
  expect(await program.ended()).toBe(0);

  // The same user data folder carries the chosen language over to the new process.
  await start(program.userDataFolder);
  await expectLanguage("ar");
  await choose(file, closeWindow);
  expect(await program.ended()).toBe(0);
});

async function expectLanguage(locale: string): Promise<void> {
  const { file, edit, view, window, help } = menuLabels(locale);
  const names = async () => (await menuItems()).map(({ name }) => name);
  // Compares the complete list in order, so it has to be called while no menu is open. An open
  // menu would add its items.
  await expect.poll(names, patience).toEqual([file, edit, view, window, help]);
  const page = controller.locator(`html[lang="${locale}"][dir="${locale === "ar" ? "rtl" : "ltr"}"]`);
  await page.waitFor();
}
