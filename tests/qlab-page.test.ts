/*
 * Runs the page's state against the real main process code and a simulated QLab, covering sending,
 * updating, cancelling and the checks of what is already placed. One show and one QLab model serve
 * all tests, while beforeEach gives each an empty workspace and a new page. Changing a choice
 * discards the known placement, and a new check follows in the background. Tests therefore wait
 * with checked() before they select and send. A test that changes the shared model or show has to
 * restore it.
 */
import { setTimeout as wait } from "node:timers/promises";
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { currentSnapshot } from "../src/main/show/controller-snapshot";
import { selectAll, selectRow } from "../src/renderer/controller/qlab/library/select-captions";
import { checkPlacement } from "../src/renderer/controller/qlab/placement/check-placement";
import { needsUpdate } from "../src/renderer/controller/qlab/placement/placement";
import { QlabPage } from "../src/renderer/controller/qlab/qlab-page";
import { sendSelected } from "../src/renderer/controller/qlab/transfer/send-captions";
import { updatePlaced } from "../src/renderer/controller/qlab/transfer/update-captions";
import { numberedLines, qlabShow } from "./builders/qlab-show";
import { setLive } from "./builders/running-show";
import { showBesideQlab } from "./builders/show-beside-qlab";
import { ScriptError } from "./qlab-double/script-error";
import type { ModelWorkspace } from "./qlab-double/workspace-model";

// Tests the rules of the page together with the main process and a simulated QLab.

const LINES = 60;
/**
 * The German text and the role are needed by the tests with several languages or with speakers.
 * Caption 11 has "Zeile 11." and the speaker "Hamlet".
 */
const lines = numberedLines(LINES).map((line) => ({ ...line, de: `Zeile ${line.id}.`, role: "Hamlet" }));
const { running, model, workspace, qlab } = showBesideQlab(qlabShow(lines));
vi.spyOn(console, "info").mockReturnValue();
vi.spyOn(console, "warn").mockReturnValue();
afterAll(() => workspace.dispose());

let hamlet: ModelWorkspace;
let page: QlabPage;
const show = (isShown = true) => page.sync(currentSnapshot(running.show), isShown);
const checked = () => expect.poll(() => page.view.placement !== null && !page.view.checking).toBe(true);

beforeEach(async () => {
  // The array is emptied in place, because the model is shared by all tests and keeps using it.
  // Cues from an earlier test would otherwise be counted as placed.
  model.workspaces.length = 0;
  hamlet = model.openWorkspace("Hamlet");
  page = new QlabPage({ ...qlab });
  show();
  await checked();
});

const row = (position: number) => {
  const found = page.view.page?.rows[position];
  if (!found) throw new Error(`The list has no caption ${position}.`);
  return found;
};
/**
 * Selects a range as a click and a second, extending click do. The ends may come in either order:
 * select(9, 0) takes the first ten captions.
 */
async function select(from: number, to: number): Promise<void> {
  await selectRow(page, row(from), false);
  await selectRow(page, row(to), true);
}
/**
 * Counts Text cues, which equals the number of captions as long as each has one language.
 */
const captionCount = () => hamlet.allCues().filter(({ type }) => type === "Text").length;

test("one click sends the new captions and updates the others", async () => {
  await select(9, 0);
  await sendSelected(page);
  expect(page.view).toMatchObject({
    message: "Placed 10 new subtitles and updated 0 in place.",
    busy: false,
  });
  expect([page.view.selection.size, captionCount()]).toEqual([0, 10]);

  page.choose({ speaker: true, layer: 5 });
  // The choice has made the earlier placement void, so the rows are selected after the new check.
  await checked();
  await selectAll(page, true);
  await sendSelected(page);
  // The number of updates is left open here. The counts below settle the result: all 60 captions
  // are current, and none is outdated or doubled.
  expect(page.view.message).toMatch(/^Placed 50 new subtitles and updated \d+ in place\.$/);
  expect(page.view.placement?.counts).toEqual({ missing: 0, current: LINES, outdated: 0, duplicate: 0 });
});

test("captions can be sent once the designer's cues no longer have their numbers", async () => {
  // This number collides with the second of the three captions selected below.
  const sound = hamlet.addCue(hamlet.currentList, "Audio", { "q number": "2" });
  hamlet.selected = [sound];
  await select(0, 2);
  await sendSelected(page);
  expect(page.view.message).toMatch(/^Other cues in QLab already have the numbers of these subtitles\./);
  sound.values["q number"] = "";
  // Nothing is selected again before this call, so the refused attempt must have kept the
  // selection.
  await sendSelected(page);
  expect(page.view.message).toBe("Placed 3 new subtitles and updated 0 in place.");
});

test("a caption's Text cue that the designer has copied for an announcement stays, and stops no update", async () => {
  await select(0, 2);
  await sendSelected(page);
  const [caption] = hamlet.currentList.cues[0]?.cues ?? [];
  // The pasted cue carries over all values of the caption's Text cue, notes included, and differs
  // in its text. The update must still tell the two apart.
  const announcement = hamlet.pasteCue("Text", {
    ...caption?.values,
    text: "Please switch off your phones.",
  });
  if (caption) caption.values.text = "An older text.";
  await updatePlaced(page, null);
  expect(page.view.message).toBe("Updated 1 subtitles in place.");
  expect(caption?.values.text).toBe("Line 1.");
  expect(hamlet.currentList.cues.at(-1)).toBe(announcement);
  expect(announcement.values.text).toBe("Please switch off your phones.");
});

test("a copy with other words also stays inside the caption when all settings are applied", async () => {
  await select(0, 0);
  await sendSelected(page);
  const [group] = hamlet.currentList.cues;
  const [caption] = group?.cues ?? [];
  if (!group || !caption) throw new Error("The caption is not in QLab.");
  // The announcement keeps the caption's notes and adds a line of its own. The next copy is
  // identical to the caption. Applying all settings has to remove that identical copy and keep the
  // announcement with its words and its added line.
  const notes = `${caption.values.notes}\nOn Anna’s sign`;
  const announcement = hamlet.addCue(group, "Text", { ...caption.values, notes, text: "Please stand up." });
  hamlet.addCue(group, "Text", caption.values);
  await updatePlaced(page, null, true);
  expect(page.view.message).toBe("Updated 1 subtitles in place.");
  const texts = group.cues.filter(({ type }) => type === "Text");
  expect(texts).toEqual([caption, announcement]);
  expect(announcement.values).toMatchObject({
    text: "Please stand up.",
    notes: expect.stringMatching(/On Anna’s sign$/),
  });
  expect(page.view.placement).toMatchObject({ counts: { current: 1 }, canLead: true });
});

test("the page says what is wrong when two languages would cover each other", async () => {
  // German is added as a second language, but just one stage is named. Entries of extraStages
  // belong to extraLanguages by position, so naming "Surtitles" there gives German a stage of its
  // own and the message goes away.
  page.choose({ extraLanguages: ["de", ""], routing: "separate_screens", stage: "Balcony" });
  const problem = /^Each language needs its own Stage, or its own position on a shared Stage\. · /;
  await expect.poll(() => page.view.message).toMatch(problem);
  page.choose({ extraStages: ["Surtitles", ""] });
  await checked();
  expect(page.view.message).toBe("");
});

test("the message about a transfer that failed because QLab quit stays visible", async () => {
  await select(0, 9);
  model.onEvent = (event) => {
    if (event === "set script source") model.isRunning = false;
  };
  await sendSelected(page);
  model.onEvent = () => undefined;
  const failure = /^The operation could not be completed\./;
  expect(page.view.message).toMatch(failure);
  // The page checks QLab once more, because its workspace has gone.
  await expect.poll(() => page.view.isCheckDue).toBe(false);
  await expect.poll(() => page.view.checking).toBe(false);
  expect(page.view.message).toMatch(failure);
  // The model is shared, so later tests need QLab running again.
  model.isRunning = true;
});

// makeCount is the make event at which QLab begins to fail. With 3, two makes pass and the third
// throws.
test.each([
  { name: "the first caption is finished", makeCount: 3 },
  { name: "the fourth caption is finished", makeCount: 12 },
  { name: "the last caption is finished", makeCount: 19 },
])("if QLab stops before $name, the next click sends the others in order", async ({ makeCount }) => {
  const { currentList } = hamlet;
  hamlet.addList("Interval");
  hamlet.selected = [hamlet.addCue(currentList, "Audio")];
  await select(0, 5);
  let makes = 0;
  model.onEvent = (event) => {
    if (event === "make") makes += 1;
    // This is tested on every event, so after the limit is reached all further requests fail too,
    // not just those that make cues.
    if (makes >= makeCount) throw new ScriptError("QLab got an error: AppleEvent timed out.", -1712);
  };
  await sendSelected(page);
  model.onEvent = () => undefined;
  await checkPlacement(page);
  await checked();
  await select(0, 5);
  await sendSelected(page);
  // The Audio cue has no children and gives undefined. The six captions must follow it once each
  // and in order, whether the first attempt had finished them or not.
  const texts = currentList.cues.map(({ cues }) => cues[0]?.values.text);
  expect(texts).toEqual([undefined, "Line 1.", "Line 2.", "Line 3.", "Line 4.", "Line 5.", "Line 6."]);
});

test("after a restart, the designer's choices for QLab are restored", async () => {
  const stored = new Map<string, string>();
  // Both pages of this test read and write the same map, which stands in for storage that outlives
  // a restart. An unknown key gives null, as in a browser.
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  page = new QlabPage({ ...qlab });
  show();
  page.choose({
    language: "de",
    extraLanguages: ["en", ""],
    speaker: true,
    routing: "separate_screens",
    stage: "Balcony",
    extraStages: ["Surtitles", ""],
    layer: 5,
  });
  await checked();
  await select(0, 9);
  await sendSelected(page);

  // This page gets no choices from the test. The ten captions count as current, not outdated,
  // because the restored settings match those they were sent with.
  page = new QlabPage({ ...qlab });
  show();
  await checked();
  expect(page.view.placement?.counts).toMatchObject({ current: 10, outdated: 0 });
  await select(10, 10);
  await sendSelected(page);
  // The Text cues follow the order of the languages. The first takes the chosen stage and layer 5,
  // the second the extra stage and layer 6.
  const [german, english] = hamlet.currentList.cues.at(-1)?.cues ?? [];
  expect(german?.values).toMatchObject({ text: "Hamlet\nZeile 11.", "stage name": "Balcony", layer: 5 });
  expect(english?.values).toMatchObject({ "stage name": "Surtitles", layer: 6 });
  vi.unstubAllGlobals();
});

test("a workspace that was prepared on another computer needs an update before it can control the show", async () => {
  await select(0, 9);
  await sendSelected(page);
  expect(page.view.placement).toMatchObject({ counts: { current: 10 }, canLead: true });
  for (const { type, values } of hamlet.allCues()) {
    if (type !== "Script") continue;
    const source = String(values["script source"]);
    // Swaps the folder and keeps the file name: a path "/a/b/token" becomes
    // "/var/folders/another/token". The match is greedy, so it runs up to the last slash on that
    // line of the script.
    values["script source"] = source.replace(/(?<=lnqTokenFile to ").*(?=\/)/, "/var/folders/another");
  }
  await checkPlacement(page);
  const { placement } = page.view;
  // The counts don't show the difference, since the captions themselves are current. needsUpdate
  // has to report it.
  expect(placement?.counts).toMatchObject({ current: 10, outdated: 0 });
  expect(placement && needsUpdate(placement)).toBe(true);
  await updatePlaced(page, null);
  expect(page.view.message).toBe("Updated 10 subtitles in place.");
  expect(page.view.placement).toMatchObject({ canLead: true });
});

// written is the highest number of captions that may be added after the cancelling, beyond the ten
// already placed. Cancelling during updatePlaced allows all 50 others, because the new captions
// are sent before the update.
test.each([
  { request: "discoverTargets", written: 0 },
  { request: "prepare", written: 0 },
  // A step that has begun is completed.
  { request: "execute", written: 25 },
  { request: "updatePlaced", written: LINES - 10 },
] as const)(
  "after cancelling $request, nothing more is written and the page reports it",
  async ({ request, written }) => {
    await select(0, 9);
    await sendSelected(page);
    await selectAll(page, true);

    // The method is taken before the spy replaces it; otherwise the replacement would call itself.
    // The page cancels right after the request has started and before its answer is there.
    const ask = page.qlab[request] as () => Promise<never>;
    vi.spyOn(page.qlab, request).mockImplementationOnce((...values: unknown[]) => {
      const answer = ask(...(values as []));
      page.cancel();
      return answer;
    });
    await sendSelected(page);
    expect(page.view.message).toMatch(/^Cancelled\. Check QLab .* · DODAZEZEV_QLAB_[A-Z]+_CANCELLED$/);
    expect(captionCount() - 10).toBeLessThanOrEqual(written);
    expect(page.view.selection.size).toBe(LINES);
  },
);

test("typing a name only sends one request, and clears the previous selection", async () => {
  await select(0, 3);
  const discover = vi.spyOn(page.qlab, "discoverTargets");
  // The three choices follow each other without a pause. Placement and selection are cleared at
  // once, while the request waits and is sent a single time.
  for (const stage of ["S", "Su", "Sur"]) page.choose({ stage });
  expect([page.view.placement, page.view.selection.size]).toEqual([null, 0]);
  await checked();
  expect(discover).toHaveBeenCalledOnce();
});

test("a reply for earlier choices is not shown", async () => {
  const { inspectPlacement } = page.qlab;
  const inspect = vi.spyOn(page.qlab, "inspectPlacement").mockImplementationOnce(async (request) => {
    // QLab has already answered for layer 6 when the choice changes to 7, but the page hasn't
    // received the answer yet. It must drop that answer, so the placement stays null until the
    // check for layer 7.
    const answer = await inspectPlacement(request);
    page.choose({ layer: 7 });
    return answer;
  });
  page.choose({ layer: 6 });
  await expect.poll(() => inspect.mock.calls.length).toBe(1);
  await expect.poll(() => page.view.options.qlabLayer).toBe(7);
  expect(page.view.placement).toBeNull();
  await checked();
  expect(inspect.mock.lastCall?.[0].options.qlabLayer).toBe(7);
});

test("a new choice while QLab's Stages are still being read is checked afterwards", async () => {
  // With a path and no unsaved changes the workspace's stages can be read. The slow replacement
  // below keeps that reading busy for 600 ms, long enough for the next choice to fall into it.
  Object.assign(hamlet, { path: "/Hamlet.qlab5", isModified: false });
  vi.spyOn(workspace.savedWorkspaces, "readStageNames").mockImplementation(() => wait(600, ["Balcony"]));
  page = new QlabPage({ ...qlab });
  show();
  await expect.poll(() => workspace.isAuthoring).toBe(true);
  page.choose({ speaker: true });
  await checked();
  expect(page.view).toMatchObject({ message: "", stageList: { list: { stages: ["Balcony"] } } });
});

test("the designer chooses among several workspaces, and a closed one isn't offered", async () => {
  const macbeth = model.openWorkspace("Macbeth");
  page = new QlabPage({ ...qlab });
  show();
  await expect.poll(() => page.view.workspaces.length).toBe(2);
  expect(page.view.chosenWorkspace).toBeNull();
  page.change({ workspaceId: macbeth.id });
  await checked();
  await select(0, 1);
  await sendSelected(page);
  // No Text cue is in Hamlet, so both captions went to the chosen workspace.
  expect(captionCount()).toBe(0);
  expect(page.view.placement?.counts.current).toBe(2);

  // Takes away Macbeth, which was opened last. The one workspace that remains is then chosen
  // without the designer.
  model.workspaces.pop();
  await checkPlacement(page);
  expect(page.view.chosenWorkspace?.name).toBe("Hamlet");
  await checked();
  expect(page.view.placement?.counts.current).toBe(0);
});

test("during a live show the selection stays, and can't be changed or sent", async () => {
  await select(0, 3);
  setLive(running.show, true);
  // The page learns about the live show through sync, so without this call the click below would
  // still change the selection. It must stay at four captions.
  show();
  await selectRow(page, row(8), false);
  expect([page.view.locked, page.view.selection.size]).toEqual([true, 4]);
  await expect.poll(() => page.view.message).toContain("DODAZEZEV_QLAB_ACTION_NOT_READY");
  // The show is shared, and the next test needs a page that isn't locked.
  setLive(running.show, false);
});

test("leaving the page removes the prepared drag", async () => {
  await select(0, 3);
  const clearDrag = vi.spyOn(page.qlab, "clearDrag");
  show(false);
  // This is checked without waiting: the request to clear the drag and the emptied selection must
  // come from the sync call itself.
  expect(clearDrag).toHaveBeenCalled();
  expect([page.view.selection.size, page.view.placement]).toEqual([0, null]);
});
