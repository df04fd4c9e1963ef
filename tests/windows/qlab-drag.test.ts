/*
 * Compares the drag areas that are reported in `places.json` with the visible parts of the
 * selected captions, while scrolling and layout changes move them. A drop is then imitated: the
 * cues from `cues.bplist` are pasted into the simulated QLab, and a signal tells the program to
 * continue. The second test needs the selection that the first one made.
 */
import { readFileSync } from "node:fs";
import path from "node:path";
import { isDeepStrictEqual } from "node:util";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Rectangle } from "../../src/shell/contract";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { temporaryFolder } from "../builders/temporary-folder";
import { paste } from "../qlab-double/dragging-mac";
import { computerWithQlab } from "./running-beside-qlab";
import type { RunningProgram } from "./running-program";

// The system starts a drag from the rows of the selected captions, wherever they are visible.

const folder = temporaryFolder();
const patience = { timeout: 15_000 };

let computer: Awaited<ReturnType<typeof computerWithQlab>>;
let program: RunningProgram;
let page: Page;

beforeAll(async () => {
  computer = await computerWithQlab(sampleShow({ cueCount: 60 }), folder);
  program = await computer.start();
  page = await program.page("controller");
  await page.getByLabel("More actions").click();
  await page.getByRole("button", { name: "Prepare cues for QLab" }).click();
  await page.getByText("60 not placed").waitFor(patience);
});
afterAll(async () => {
  // The program ends first, because it may use the simulated QLab until then.
  await program.remove();
  await computer.close();
});

const list = () => page.getByRole("listbox");
const caption = (index: number) => list().getByRole("option").nth(index);
const places = (): readonly Rectangle[] => JSON.parse(readFileSync(path.join(folder, "places.json"), "utf8"));

/** Returns the visible part of a caption in the list. */
async function seen(index: number): Promise<Rectangle> {
  const [row, frame] = [await caption(index).boundingBox(), await list().boundingBox()];
  if (!row || !frame) throw new Error("The caption is not on the page.");
  // A row at 80 with a height of 50, in a list that starts at 100, is visible from 100 to 130, so
  // its height becomes 30. A row completely outside would get a negative height, so `isOver` is
  // only called with captions that are at least partly visible.
  const top = Math.max(row.y, frame.y);
  return { ...row, y: top, height: Math.min(row.y + row.height, frame.y + frame.height) - top };
}

/** Checks that a drag can start exactly on the visible parts of these captions. */
const isOver = (...indexes: readonly number[]) =>
  expect
    .poll(async () => isDeepStrictEqual(places(), await Promise.all(indexes.map(seen))), patience)
    .toBe(true);

const scrollTo = (index: number, more: number) =>
  caption(index).evaluate((row, pixels) => {
    const rows = row.parentElement;
    // The difference of the offsets is the distance of the row from the start of the list. With
    // `more` = 20, the first 20 pixels of the row are hidden above the edge.
    if (rows) rows.scrollTop = (row as HTMLElement).offsetTop - rows.offsetTop + pixels;
  }, more);

test("the drag areas follow the captions when they move", async () => {
  await caption(1).click();
  await caption(3).click();
  await page.getByText("Press a selected subtitle and drag it into QLab").waitFor(patience);
  await isOver(1, 3);
  await scrollTo(1, 20);
  await isOver(1, 3);
  // Caption 2 is now at the top edge, so caption 1 is still selected but has no drag area.
  await scrollTo(2, 0);
  await isOver(3);
  // Opening this section changes the layout around the list, without a scroll of the list itself.
  await page.getByText("Placed in QLab as:").click();
  await caption(3).scrollIntoViewIfNeeded();
  await isOver(3);
  await page.setViewportSize({ width: 900, height: 640 });
  await caption(3).scrollIntoViewIfNeeded();
  await isOver(3);
  // Both selected captions are now out of view. Their areas must disappear, not remain at the last
  // position.
  await scrollTo(40, 0);
  await expect.poll(places).toEqual([]);
});

test("dropped captions are completed in QLab, and the page reports it", async () => {
  await scrollTo(1, 0);
  await caption(1).scrollIntoViewIfNeeded();
  await isOver(1, 3);
  const { currentList } = computer.workspace;
  paste(currentList, readFileSync(path.join(folder, "cues.bplist")));
  // `process.kill` only sends the signal here, and the program continues. The cues must be in the
  // list before, because the program looks for them afterwards.
  process.kill(program.processId, "SIGUSR2");
  await page.getByText("Placed 2 new subtitles and updated 0 in place.").waitFor(patience);
  await page.getByText("2 in QLab").waitFor(patience);
  expect(currentList.cues.map(({ cues }) => cues.map(({ type }) => type))).toEqual([
    ["Text", "Script"],
    ["Text", "Script"],
  ]);
});
