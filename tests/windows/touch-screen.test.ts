/*
 * Checks that the live console obeys fingers, including slow and resting ones. Touches are sent
 * through a socket to a virtual desktop with one display, so they reach the program from outside
 * the page. The setup is shared and ordered: desktop, then program, then a live show, then the
 * fingers. The tests read the result back from the console.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { openTouchScreen, type Place, type TouchScreen } from "../desktop/touch-screen";
import { startVirtualDesktop, type VirtualDesktop } from "../desktop/virtual-desktop";
import type { RunningProgram } from "./running-program";
import { openConsole, startSampleShow } from "./running-sample-show";
import { middleOnDesktop } from "./window-bounds";

// An operator uses a touch screen in the dark, with the fingers always in the same place.

let folder: string;
let desktop: VirtualDesktop;
let program: RunningProgram;
let controller: Page;
let fingers: TouchScreen;

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), "touch-screen-"));
  const touchSocket = path.join(folder, "fingers");
  desktop = await startVirtualDesktop({ displays: 1, touchSocket });
  // The show's files are encrypted with the keyring of this desktop.
  Object.assign(process.env, desktop.environment);
  program = await startSampleShow();
  controller = await program.page("controller");
  await openConsole(controller);
  await controller.getByRole("button", { name: "Go Live" }).click();
  await controller.locator("#start-local-performance").click();
  await controller.getByRole("button", { name: "End Show" }).waitFor();
  fingers = await openTouchScreen(touchSocket);
});
afterAll(async () => {
  // The question marks let the cleanup run even if the setup failed halfway. The program goes
  // before the desktop on which it runs.
  fingers?.close();
  await program?.remove();
  await desktop?.close();
  await rm(folder, { recursive: true, force: true });
});

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Measured anew for each touch, in coordinates of the desktop instead of the page.
 */
const placeOf = (selector: string) => middleOnDesktop(controller.locator(selector));

async function touch(finger: number, place: Place, forMs: number): Promise<void> {
  fingers.down(finger, place);
  await wait(forMs);
  fingers.up(finger, place);
}

/**
 * Gives the attribute's text, "true" or "false", and not a boolean.
 */
const isBlack = () => controller.locator("#blackout").getAttribute("aria-pressed");
const line = () => controller.locator(".lnq-operator-transport__line strong").innerText();

// Covers a short tap and long presses. The state carries over: if the first run turns the blackout
// on, the second turns it off and the third on again.
test.each([80, 900, 900])("a finger that stays on Blackout for %i ms presses it once", async (forMs) => {
  const before = await isBlack();
  await touch(1, await placeOf("#blackout"), forMs);
  await expect.poll(isBlack).toBe(before === "true" ? "false" : "true");
  // Leaves time for an unwanted second press, which would switch the state back.
  await wait(300);
  expect(await isBlack()).not.toBe(before);
});

test("a tap steps the show while another finger rests on the screen", async () => {
  const resting = await placeOf(".lnq-operator-cue-panel__text");
  fingers.down(1, resting);
  await wait(100);
  await touch(2, await placeOf("#next-cue"), 80);
  await expect.poll(line).toBe("2");
  fingers.up(1, resting);
});
