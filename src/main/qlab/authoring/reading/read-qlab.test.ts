/*
 * Runs the target check, the workspace scan and the stage assignment against a double of QLab
 * instead of the application. Before each test a new double and workspace replace the shared
 * variables, so cues have to be built inside a test or in a function called from one. Captions are
 * placed as a Group with a Text and a Script child, marked through their notes, and then read back
 * through the real scripts' callers. The double also counts events and can lack abilities, so the
 * tests cover how QLab is read as well as what comes back.
 */
import { readdir } from "node:fs/promises";
import { beforeEach, describe, expect, test } from "vitest";
import { endOfList } from "../../../../../tests/builders/captions-for-qlab";
import { temporaryFolder } from "../../../../../tests/builders/temporary-folder";
import { qlabDouble } from "../../../../../tests/qlab-double/qlab-double";
import type { ModelCue, ModelWorkspace } from "../../../../../tests/qlab-double/workspace-model";
import { assignQlabStages } from "../importer/assign-stages";
import { readQlabAuthoringTarget } from "./read-target";
import { scanQlabWorkspace } from "./scan-workspace";

const jobId = "c4e7b1a0-95d3-4e6f-b8a2-1f6c0d3e7a43";
/**
 * The scripts recognise the show's captions by these notes, so the wording has to match the label
 * they search for. Key "1" ends in "line:1".
 */
const notesOf = (key: string) => `Lanternquill job: ${jobId} | Lanternquill cue key: line:${key}`;

/**
 * This first double only gives the variables their types. The hook below replaces it before a test
 * body runs.
 */
let { model, access } = qlabDouble();
let workspace: ModelWorkspace;
let list: ModelCue;

beforeEach(() => {
  ({ model, access } = qlabDouble());
  workspace = model.openWorkspace();
  list = workspace.currentList;
});

/**
 * Built at the time of the call, so it describes the workspace as the test has left it by then.
 * The changes come last and override single fields.
 */
const target = (changes = {}) => ({ ...endOfList(workspace), ...changes });

/**
 * The Text child carries the job label too. Its prefix about a child cue is what keeps it from
 * being listed as a caption of its own.
 */
const placeCaption = (parent: ModelCue, key: string) => {
  const group = workspace.addCue(parent, "Group", { notes: notesOf(key), mode: "timeline", "q number": key });
  const notes = `Lanternquill projection child cue: output-1; ${notesOf(key)}`;
  const child = workspace.addCue(group, "Text", { notes, text: "Who’s there?", duration: 43_200 });
  workspace.addCue(group, "Script", { "script source": "try\nend try" });
  return { group, child };
};

/**
 * Depending on what QLab supports, the program reads all cues at once, each cue with one event, or each value by
 * itself.
 */
const manners = [
  { hasFilters: true, hasProperties: true },
  { hasFilters: false, hasProperties: true },
  { hasFilters: false, hasProperties: false },
];

test.each(manners)("reads captions with their children where QLab has %o", async (manner) => {
  Object.assign(model, manner);
  // Enough captions for the program to read them together.
  const captions = Array.from({ length: 8 }, (_, index) => placeCaption(list, `${index + 1}`));
  workspace.addCue(list, "Audio", { notes: "Rain" });
  const { cues, cueCount } = await readQlabAuthoringTarget(access, target(), jobId);
  // Eight Groups and the Audio cue make 9. The 16 cues inside the Groups don't count, because they
  // are not directly in the list.
  expect(cueCount).toBe(9);
  expect(cues.map(({ uniqueId }) => uniqueId)).toEqual(captions.map(({ group }) => group.id));
  const { groups } = await scanQlabWorkspace(access, workspace.id, jobId);
  // The scan adds the list and parent of each caption, which toMatchObject ignores. All other
  // fields have to agree between the two scripts.
  expect(groups).toMatchObject(cues);
  expect(cues[7]).toMatchObject({
    qlabCueType: "Group",
    cueNumber: "8",
    groupMode: "timeline",
    duration: 43_200,
    text: null,
    children: [
      {
        uniqueId: captions[7]?.child.id,
        text: "Who’s there?",
        fontSize: 48,
        textColor: "#ffffff",
        fontRuns: [{ fontFamily: "Helvetica", fontName: "Helvetica" }],
        stageName: null,
        stageId: null,
        scriptSource: null,
      },
      { qlabCueType: "Script", scriptSource: "try\nend try", text: null },
    ],
  });
});

test("reads written cues in the order in which they are asked for, and only from their place", async () => {
  const [first, second, inner] = ["1", "2", "3"].map((key) => placeCaption(list, key).group);
  if (!first || !second || !inner) throw new Error("There are three.");
  // Asked for in reverse, so an answer in the order of the list would fail.
  const { cues } = await readQlabAuthoringTarget(access, target(), jobId, {
    cueUniqueIds: [second.id, first.id],
  });
  expect(cues.map(({ uniqueId }) => uniqueId)).toEqual([second.id, first.id]);
  // The cue still exists with its notes, but it is now inside another Group instead of directly in
  // the list. That alone must refuse it.
  workspace.move(inner, first, null);
  const moved = readQlabAuthoringTarget(access, target(), jobId, { cueUniqueIds: [inner.id] });
  await expect(moved).rejects.toMatchObject({ code: "target_changed" });
});

test("a quick check reads no cue, and still looks for the anchor", async () => {
  const { group, child } = placeCaption(list, "1");
  const check = (anchorCueUniqueId: string) =>
    readQlabAuthoringTarget(access, target(), jobId, { anchorCueUniqueId, targetOnly: true });
  // The count is still taken, while both lists stay empty because the script returns before it
  // fills them.
  expect(await check(group.id)).toMatchObject({ cueCount: 1, cues: [], occupiedCueNumbers: [] });
  // The Text child is in the workspace, but one level too deep to be an anchor in the list.
  await expect(check(child.id)).rejects.toMatchObject({ code: "target_changed" });
});

test("the designer's own cues may have any number", async () => {
  // The second number is only white space and the third has 65 characters. The fourth has 33
  // characters but 66 UTF-16 units, as each emoji takes two, so it is over the limit of 64 as
  // well. The last one is kept, and the schema trims it to "8".
  for (const number of ["7.5", " \u00a0", "9".repeat(65), "🎭".repeat(33), " 8 "]) {
    workspace.addCue(list, "Audio", { "q number": number });
  }
  const { occupiedCueNumbers } = await readQlabAuthoringTarget(access, target(), jobId);
  expect(occupiedCueNumbers.map(({ cueNumber }) => cueNumber)).toEqual(["7.5", "8"]);
});

// The changes are functions because the table is built before the hook has opened a workspace. A
// function that alters the workspace itself returns undefined, and the target then keeps its usual
// fields.
test.each<{ name: string; change: () => object | undefined }>([
  { name: "another workspace", change: () => ({ workspaceUniqueId: "gone" }) },
  { name: "another cue list", change: () => ({ cueListUniqueId: "gone" }) },
  { name: "a deleted Group", change: () => ({ parentCueUniqueId: "gone" }) },
  {
    name: "a Text cue for a Group",
    change: () => ({ parentCueUniqueId: workspace.addCue(list, "Text").id }),
  },
  {
    name: "a Group of another list",
    // This Group is real and of the right type, so only the comparison with the cue list can
    // refuse it.
    change: () => ({ parentCueUniqueId: workspace.addCue(workspace.addList("Sound"), "Group").id }),
  },
  {
    name: "a running cue",
    change: () => {
      workspace.activeCues = [workspace.addCue(list, "Audio")];
      return undefined;
    },
  },
  {
    name: "Show mode",
    change: () => {
      workspace.isShowMode = true;
      return undefined;
    },
  },
])("no captions go to $name", async ({ change }) => {
  const changed = target(change());
  await expect(readQlabAuthoringTarget(access, changed, jobId)).rejects.toMatchObject({
    code: "target_changed",
  });
});

test("without QLab running nothing is read, and nothing starts it", async () => {
  model.isRunning = false;
  await expect(scanQlabWorkspace(access, workspace.id, jobId)).rejects.toMatchObject({
    code: "qlab_not_running",
  });
  // Even one event would be too many, since addressing an application from AppleScript can launch
  // it.
  expect(model.eventCount).toBe(0);
});

test("a scan finds the captions of the show at any depth, each once", async () => {
  const outer = workspace.addCue(list, "Group");
  const inner = workspace.addCue(outer, "Group");
  const { group } = placeCaption(inner, "1");
  // A caption directly in a list has no parent Group, so its parent is expected to be null below,
  // although QLab names the list as its parent.
  const memo = workspace.addCue(workspace.addList("Notes"), "Memo", { notes: notesOf("2") });
  workspace.addCue(list, "Text", { notes: "Lanternquill job: another" });
  // Its notes belong to this show, but an Audio cue can't be a caption, so the type has to exclude
  // it.
  workspace.addCue(list, "Audio", { notes: notesOf("3") });
  const { groups, workspaceRunning } = await scanQlabWorkspace(access, workspace.id, jobId);
  expect(workspaceRunning).toBe(false);
  expect(groups).toMatchObject([
    { uniqueId: group.id, cueListUniqueId: list.id, parentCueUniqueId: inner.id },
    { uniqueId: memo.id, qlabCueType: "Memo", cueListUniqueId: memo.list.id, parentCueUniqueId: null },
  ]);
});

test("a scan takes as many events for many captions as for a few", async () => {
  for (let number = 0; number < 100; number += 1) placeCaption(list, String(number));
  workspace.addList("Sounds", "Cart");
  await scanQlabWorkspace(access, workspace.id, jobId);
  // Each caption is three cues, so there are 300. One event for each cue or caption would go far
  // past this limit.
  expect(model.eventCount).toBeLessThan(40);
});

describe("a received caption", () => {
  // Scans first, because the binding must repeat the notes as QLab returns them. The changes are
  // spread last so that a case can replace any field. The second scan shows what the cue really
  // has, independent of what the assignment reports.
  const route = async (changes: object) => {
    const { group, child } = placeCaption(list, "1");
    const { groups } = await scanQlabWorkspace(access, workspace.id, jobId);
    const binding = {
      groupUniqueId: group.id,
      cueUniqueId: child.id,
      parentNotes: groups[0]?.notes ?? "",
      childNotes: groups[0]?.children[0]?.notes ?? "",
      stageName: null,
      ...changes,
    };
    await assignQlabStages(access, workspace.id, jobId, [binding]);
    const scan = await scanQlabWorkspace(access, workspace.id, jobId);
    return scan.groups[0]?.children[0]?.stageName;
  };

  // A name wins its own stage, true gives the default stage of the double, and without either the
  // cue keeps no stage.
  test.each([
    { changes: { stageName: "Balcony" }, stage: "Balcony" },
    { changes: { useDefaultStage: true }, stage: "Surtitles" },
    { changes: { useDefaultStage: false }, stage: null },
    { changes: {}, stage: null },
  ])("goes to the stage $stage by $changes", async ({ changes, stage }) => {
    expect(await route(changes)).toBe(stage);
  });

  test("whose notes were changed stays where it is", async () => {
    // The notes in the binding no longer match those of the cue, which stands for a cue that
    // somebody edited after it was received.
    await expect(route({ childNotes: "Mine", stageName: "Balcony" })).rejects.toMatchObject({
      code: "target_changed",
    });
  });
});

test("leaves no file behind, also after a failure", async () => {
  const temporary = temporaryFolder();
  // A folder of its own, so that files of other tests can't show up in the listing.
  const here = { ...access, folders: { ...access.folders, temporary } };
  await scanQlabWorkspace(here, workspace.id, jobId);
  await expect(scanQlabWorkspace(here, "gone", jobId)).rejects.toThrow();
  expect(await readdir(temporary)).toEqual([]);
});
