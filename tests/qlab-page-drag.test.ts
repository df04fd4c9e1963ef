/*
 * Drives the controller page's own state, without drawing it, through selecting, preparing,
 * dropping and reporting. Each test gets a new Mac, show, workspace and page. A selection leads to
 * a prepared drag by itself, so tests click rows, wait in prepared() until page and main process
 * agree, and then let the Mac drop. Results are read from the page's message and from the cue
 * numbers in the list.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { currentSnapshot } from "../src/main/show/controller-snapshot";
import { dragChoiceOf } from "../src/renderer/controller/qlab/drag/drag-choice";
import { selectAll, selectRow } from "../src/renderer/controller/qlab/library/select-captions";
import { QlabPage } from "../src/renderer/controller/qlab/qlab-page";
import { numberedLines, qlabShow } from "./builders/qlab-show";
import { showBesideQlab } from "./builders/show-beside-qlab";
import { DraggingMac } from "./qlab-double/dragging-mac";
import type { ModelCue } from "./qlab-double/workspace-model";

// The operator selects captions on the page and drags them into a simulated QLab.

let mac: DraggingMac;
let beside: ReturnType<typeof showBesideQlab>;
let list: ModelCue;
let page: QlabPage;

beforeEach(async () => {
  vi.spyOn(console, "info").mockReturnValue();
  vi.spyOn(console, "warn").mockReturnValue();
  mac = new DraggingMac();
  beside = showBesideQlab(qlabShow(numberedLines(6)), mac.computer);
  list = beside.model.openWorkspace("Hamlet").currentList;
  const [controller] = beside.running.shell.windows.opened;
  if (controller) controller.nativeHandle = new Uint8Array(8);
  // The page gets a shallow copy, so a spy on page.qlab leaves the methods of beside.qlab alone.
  page = new QlabPage({ ...beside.qlab });
  show();
  await checked();
});
afterEach(() => beside.workspace.dispose());

const show = (isShown = true) => page.sync(currentSnapshot(beside.running.show), isShown);
const checked = () => expect.poll(() => page.view.placement !== null && !page.view.checking).toBe(true);

/**
 * Positions count from 0. Clicking a row a second time deselects it, and the other rows stay
 * selected.
 */
async function click(...positions: readonly number[]): Promise<void> {
  for (const position of positions) {
    const row = page.view.page?.rows[position];
    if (row) await selectRow(page, row, false);
  }
}

/** Waits until the selected captions can be dragged, and sets the position of their rows. */
async function prepared(): Promise<void> {
  // The expression gives null until the page holds a prepared drag, so polling goes on until the
  // page has one and the main process also calls it ready.
  await expect.poll(() => page.view.drag.prepared && page.view.qlab?.drag.status).toBe("ready");
  const { transferId } = page.view.drag.prepared ?? { transferId: "" };
  await page.qlab.mountDrag({ transferId, rows: [{ x: 0, y: 0, width: 300, height: 20 }] });
}

const numbers = () => list.cues.map(({ values }) => values["q number"]);

test("after quick clicks, only the final selection is prepared for dragging", async () => {
  const prepare = vi.spyOn(page.qlab, "prepareDrag");
  // The selection grows to rows 0, 1 and 2, then the last click takes row 1 out again. Rows 0 and
  // 2 remain, which are the captions numbered 1 and 3.
  await click(0, 1, 2, 1);
  expect(dragChoiceOf(page.view)).toMatchObject({ preparing: true, ready: false });
  await prepared();
  expect(prepare).toHaveBeenCalledOnce();
  mac.drag(list);
  await expect.poll(() => page.view.message).toBe("Placed 2 new subtitles and updated 0 in place.");
  expect(numbers()).toEqual(["1", "3"]);
  expect(page.view.selection.size).toBe(0);
});

test("existing captions in the selection are updated after the drop of the new ones", async () => {
  await click(0);
  await prepared();
  mac.drag(list);
  await expect.poll(() => page.view.message).toContain("Placed 1 new");
  const caption = list.cues[0]?.cues[0];
  if (caption) caption.values.text = "An older text.";

  await selectAll(page, true);
  // One of six captions is already in QLab, so five are new. This wait comes first because
  // prepared() accepts whichever drag is ready, without looking at its captions.
  await expect.poll(() => page.view.newKeys.length).toBe(5);
  await prepared();
  mac.drag(list);
  await expect.poll(() => page.view.message).toBe("Placed 5 new subtitles and updated 1 in place.");
  expect(caption?.values.text).toBe("Line 1.");
  expect(numbers()).toHaveLength(6);
});

test("captions can be dragged after they were deselected and immediately selected again", async () => {
  await click(0);
  await prepared();
  await click(1, 1);
  await prepared();
  mac.drag(list);
  await expect.poll(numbers).toEqual(["1"]);
});

test("after a drag without a drop, the captions can be dragged again", async () => {
  await click(0);
  await prepared();
  const { transferId } = page.view.drag.prepared ?? {};
  mac.drag(null);
  // While no drag is prepared, the fallback gives the old id, so the poll continues. It ends once
  // a drag with a different id is there.
  await expect.poll(() => page.view.drag.prepared?.transferId ?? transferId).not.toBe(transferId);
  await prepared();
  mac.drag(list);
  await expect.poll(numbers).toEqual(["1"]);
});

test("a drop that QLab has lost is reported after checking again", async () => {
  await click(0, 1);
  await prepared();
  // Each script event empties the list, so neither of the two dropped captions can be found again:
  // the message says 0 / 2. The missing count is 6 because it covers the whole show, not just the
  // drop.
  beside.model.onEvent = (event) => {
    if (event === "set script source") list.cues.length = 0;
  };
  mac.drag(list);
  await expect.poll(() => page.view.message).toMatch(/^The drop could not be verified\. .* · 0 \/ 2 · \w+$/);
  expect(page.view.placement?.counts.missing).toBe(6);
});

test("after leaving the page, the show can go live immediately", async () => {
  await click(0);
  await prepared();
  expect(beside.workspace.isAuthoringBusy()).toBe(true);
  show(false);
  await expect.poll(() => beside.workspace.isAuthoringBusy()).toBe(false);
  expect(mac.places).toEqual([]);
});
