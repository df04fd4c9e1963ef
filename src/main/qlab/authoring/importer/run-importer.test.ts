/*
 * Runs the importer's selection operation against a model of QLab, which a test can change while
 * the run is under way. `write` builds an operation from rows and executes it; the outcome is
 * checked on the model's cues and, through `read`, by the importer's own reader. `model.onEvent`
 * gets the name of an event before it takes effect, so its handler can play the designer, cancel
 * the run, make a script fail or let QLab quit. Several tests repeat a run and shift that moment
 * until a run no longer reaches it. The model, access, workspace and list are shared variables
 * that are replaced before each test.
 */
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { beforeEach, describe, expect, test, vi } from "vitest";
import { endOfList } from "../../../../../tests/builders/captions-for-qlab";
import { numberedLines, qlabShow } from "../../../../../tests/builders/qlab-show";
import { osascriptDouble } from "../../../../../tests/qlab-double/osascript-double";
import { qlabDouble } from "../../../../../tests/qlab-double/qlab-double";
import { ScriptError } from "../../../../../tests/qlab-double/script-error";
import type { ModelCue, ModelWorkspace } from "../../../../../tests/qlab-double/workspace-model";
import { readbackRowMatches } from "../placement/readback-match";
import { UNFINISHED_CAPTION } from "../reading/place-script";
import { readQlabAuthoringTarget } from "../reading/read-target";
import { QlabScriptRunner } from "../scripts/script-runner";
import {
  type QlabAuthoringSelectionOperation,
  QlabAuthoringSelectionOperationSchema,
} from "./operation-records";
import { cleanUpQlab, executeQlabSelectionOperation } from "./run-importer";

/**
 * `write` and `read` look these variables up when they are called, so they reach the current
 * test's double. A copy taken at module level would go on pointing to the first one.
 */
let { model, access } = qlabDouble();
let workspace: ModelWorkspace;
let list: ModelCue;

// A fresh model also drops the handlers, a stopped QLab and the `hasFilters` setting of the test
// before, which is why the tests don't restore them.
beforeEach(() => {
  vi.spyOn(console, "warn").mockReturnValue();
  ({ model, access } = qlabDouble());
  workspace = model.openWorkspace();
  list = workspace.currentList;
});

const show = qlabShow(numberedLines(4));
const { source, packageId } = show.verified.manifest;
const pack = show.verified.qlabPrepared;
if (!pack) throw new Error("The show has QLab cues.");

type Target = QlabAuthoringSelectionOperation["target"];

/**
 * Parsing makes a malformed operation fail here, before the importer runs. `target` is merged
 * field by field into the end of the list, whereas `changes` is spread last and replaces whole
 * top-level fields.
 */
const operationFor = (
  rows: readonly QlabProjectionCueRow[],
  target: Partial<Target> = {},
  changes: Partial<QlabAuthoringSelectionOperation> = {},
) =>
  QlabAuthoringSelectionOperationSchema.parse({
    kind: "lanternquill.qlab-authoring-operation",
    schemaVersion: 1,
    mode: "selection",
    source: {
      packageId,
      projectId: source.projectId,
      showId: source.showId,
      jobId: source.jobId,
      sourceRevisionId: source.revisionId,
      sourcePayloadChecksum: pack.show.sourcePayloadChecksum,
    },
    target: { ...endOfList(workspace), ...target },
    manifest: { ...pack, rows },
    ...changes,
  });

const write = (...operation: Parameters<typeof operationFor>) =>
  executeQlabSelectionOperation(access, operationFor(...operation));

/**
 * Reads through the importer's own reader, which yields captions of this job but not the
 * designer's cues beside them. The default argument is evaluated at each call, so it is the
 * current list. The list itself is addressed by a null parent.
 */
const read = async (cue: ModelCue = list) => {
  const target = { ...operationFor([]).target, parentCueUniqueId: cue === list ? null : cue.id };
  return (await readQlabAuthoringTarget(access, target, source.jobId)).cues;
};

/** The cues of a list: captions by their text, others by their name. */
const contentOf = (cue: ModelCue) =>
  cue.cues.map(({ cues, values }) => values.text ?? cues[0]?.values.text ?? values["q name"]);

/**
 * The cast is sound because the show is built with four lines, so the first two rows exist.
 */
const [first, second] = pack.rows as [QlabProjectionCueRow, QlabProjectionCueRow];
/**
 * The text is held twice, on the row and in each projection output, so both have to change
 * together.
 */
const otherText = (row: QlabProjectionCueRow, text: string): QlabProjectionCueRow => ({
  ...row,
  text,
  projectionOutputs: row.projectionOutputs.map((output) => ({ ...output, text })),
});

test.each([true, false])(
  "makes captions that are read back as they were meant; QLab sets several cues at once: %s",
  async (hasFilters) => {
    model.hasFilters = hasFilters;
    const { rows } = await write(pack.rows);
    expect(rows.map(({ action }) => action)).toEqual(["create", "create", "create", "create"]);
    const cues = await read();
    // Equal IDs in equal order show that the result reports the cues that are really in the list,
    // and that no further caption is there.
    expect(cues.map(({ uniqueId }) => uniqueId)).toEqual(rows.map(({ uniqueId }) => uniqueId));
    for (const [index, row] of pack.rows.entries()) {
      const cue = cues[index];
      // A missing cue makes this undefined, which isn't true, so the test fails here with a plain
      // mismatch.
      expect(cue && readbackRowMatches(cue, row)).toBe(true);
      expect(cue?.cueNumber).toBe(row.cueNumber);
    }
  },
);

test.each([
  { placement: "before", expected: ["Rain", "Line 1.", "Line 2.", "Thunder", "Wind"] },
  { placement: "after", expected: ["Rain", "Thunder", "Line 1.", "Line 2.", "Wind"] },
  { placement: "end", expected: ["Rain", "Thunder", "Wind", "Line 1.", "Line 2."] },
] as const)("puts new captions $placement, in order, and leaves the designer’s cues alone", async (place) => {
  const { placement, expected } = place;
  const scene = workspace.addCue(list, "Group", { "q name": "Scene 1" });
  // Each placement is tried directly in the list and then inside a Group, in the same workspace.
  for (const parent of [list, scene]) {
    const cues = ["Rain", "Thunder", "Wind"].map((name) =>
      workspace.addCue(parent, "Audio", { "q name": name }),
    );
    // The model changes values in place, so a comparison needs a deep copy from before the run.
    const before = structuredClone(cues.map(({ values }) => values));
    // The anchor is the middle cue, Thunder, so “before” and “after” give different orders. The
    // end of a list needs no anchor.
    const anchorCueUniqueId = placement === "end" ? null : (cues[1]?.id ?? "");
    const parentCueUniqueId = parent === list ? null : scene.id;
    // The first pass has already used the numbers of both rows in this workspace, and a number
    // that is taken stops the run. The captions in the Group therefore go without numbers.
    const rows =
      parent === list ? [first, second] : [first, second].map((row) => ({ ...row, cueNumber: "" }));
    await write(rows, { placement, anchorCueUniqueId, parentCueUniqueId });
    expect(contentOf(parent).filter((name) => name !== "Scene 1")).toEqual(expected);
    expect(cues.map(({ values }) => values)).toEqual(before);
  }
});

describe("a placed caption", () => {
  // Writes the first caption and then edits it as a designer would: a new name and more notes on
  // the Group, and a shifted position and more notes on the Text cue inside. The tests below check
  // which of these edits survive another run.
  const place = async () => {
    await write([first]);
    const [group] = list.cues;
    const [caption] = group?.cues ?? [];
    if (!group || !caption) throw new Error("The caption was written.");
    group.values["q name"] = "My own name";
    group.values.notes += "\nFade by hand!";
    caption.values["translation x"] = 40;
    caption.values.notes += " Slower!";
    return { group, caption };
  };

  // With the setting on, the designer's offset of 40 stays; with it off, the offset goes back to
  // 0. Text, name and notes are treated alike in both cases.
  test.each([
    { preserveExistingSettings: true, left: 40 },
    { preserveExistingSettings: false, left: 0 },
  ])("is updated in place, and keeps its look: $preserveExistingSettings", async ({ left, ...settings }) => {
    const { group, caption } = await place();
    const { rows } = await write([otherText(first, "New.")], {}, settings);
    expect(rows).toMatchObject([{ action: "update", uniqueId: group.id }]);
    expect(list.cues).toEqual([group]);
    expect(group.cues).toHaveLength(2);
    expect(caption.values).toMatchObject({ text: "New.", "translation x": left });
    expect(group.values).toMatchObject({ "q name": "My own name", "q number": "1" });
    // The `$` matters: the designer's addition has to remain the end of the notes, not merely
    // occur in them.
    expect(group.values.notes).toMatch(/Fade by hand!$/);
    expect(caption.values.notes).toMatch(/Slower!$/);
  });

  test("of another deployment stays as it is", async () => {
    const { group, caption } = await place();
    // The notes carry the job ID that ties a caption to its deployment. With another ID, the
    // importer no longer recognises this caption as its own.
    group.values.notes = String(group.values.notes).replace(source.jobId, crypto.randomUUID());
    // The untouched caption still holds number 1, so the new one needs another number, or the run
    // would stop.
    const { rows } = await write([otherText({ ...first, cueNumber: "1a" }, "New.")]);
    expect(rows).toMatchObject([{ action: "create" }]);
    expect(contentOf(list)).toEqual(["Line 1.", "New."]);
    expect(caption.values.text).toBe("Line 1.");
  });

  test("that becomes another type of cue is replaced in its place", async () => {
    const { group } = await place();
    // Without a cue behind the caption, a replacement at the end of the list would look the same
    // as one in its place.
    workspace.addCue(list, "Audio", { "q name": "Rain" });
    const kind = { qlabCueType: "memo", projectionOutputs: [], dozSync: null, notes: "Aside" };
    const memo = { ...first, ...kind } as QlabProjectionCueRow;
    const { rows } = await write([memo]);
    expect(rows).toMatchObject([{ action: "update", uniqueId: list.cues[0]?.id }]);
    // The action is still “update”, although the cue is a new one with another ID, because a cue
    // can't take over the old one when its type differs.
    expect(rows[0]?.uniqueId).not.toBe(group.id);
    expect(list.cues.map(({ type }) => type)).toEqual(["Memo", "Audio"]);
    expect(list.cues[0]?.values).toMatchObject({ "q number": "1", "q name": "Line 1." });
    // What the designer wrote comes first, and the notes of the row itself follow on a new line.
    expect(list.cues[0]?.values.notes).toMatch(/Fade by hand!\nAside$/);
  });

  test("says that it was removed, until it is back in the show", async () => {
    const { group, caption } = await place();
    // There are no rows in this run. The caption is named by its ID alone, and no key is retained.
    const removed = { retainedStableCueKeys: [], removedCueIds: [group.id] };
    await write([], {}, { reconcileRemoved: removed });
    const notice = "This caption cue was removed in Orrivane Cue.";
    expect(caption.values.text).toBe(notice);
    // The notice is added behind the designer's own words. Writing the row again removes it, so
    // that those words end the notes once more.
    expect(group.values.notes).toMatch(new RegExp(`Fade by hand!\\s${notice}$`));
    await write([first]);
    expect(caption.values.text).toBe("Line 1.");
    expect(group.values.notes).toMatch(/Fade by hand!$/);
  });
});

test("a number that another cue has taken meanwhile stops the run, which leaves nothing behind", async () => {
  // Only one of the four rows clashes with this number, yet none of the four captions may stay.
  workspace.addCue(list, "Audio", { "q name": "Rain", "q number": "2" });
  await expect(write(pack.rows)).rejects.toMatchObject({ reason: "number_taken" });
  expect(contentOf(list)).toEqual(["Rain"]);
});

test("a failure right after the first new cue leaves nothing behind", async () => {
  model.onEvent = (event) => {
    if (event !== "set notes") return;
    // The handler removes itself before it throws, so that only this one event fails and the
    // importer can still clean up.
    model.onEvent = () => undefined;
    throw new ScriptError("AppleEvent handler failed.", -10_000);
  };
  await expect(write([first])).rejects.toThrow();
  expect(list.cues).toEqual([]);
});

test("a cancelled run ends between two captions", async () => {
  const cancellation = new AbortController();
  // Aborts at the first event at which the finished first caption stands in the list. The run has
  // to stop before the second one is in place, and must not undo the first.
  model.onEvent = () => {
    if (contentOf(list).includes("Line 1.")) cancellation.abort();
  };
  const { signal } = cancellation;
  const run = executeQlabSelectionOperation(access, operationFor(pack.rows), { signal });
  await expect(run).rejects.toMatchObject({ code: "target_changed" });
  const cues = await read();
  expect(cues).toHaveLength(1);
  expect(cues.every((cue) => readbackRowMatches(cue, first))).toBe(true);
  // The finished caption is left selected, so it marks where the work ended.
  expect(workspace.selected).toEqual(list.cues);
});

describe("the operator selects cues in QLab while captions are created", () => {
  // Puts only the given captions into the list for the duration of a read, because
  // `selectBeforeEachMake` checks take them out first. The second `splice` swaps the designer's
  // cues back in.
  const readAll = async (captions: readonly ModelCue[]) => {
    const designed = list.cues.splice(0);
    list.cues.push(...captions);
    const cues = await read();
    expect(cues).toHaveLength(captions.length);
    list.cues.splice(0, captions.length, ...designed);
    return cues;
  };
  // Gives a cue as its name followed by its children in the same form, so one comparison with
  // `design` covers both nesting and order.
  const designOf = (cue: ModelCue): unknown => [cue.values["q name"], ...cue.cues.map(designOf)];

  /** Runs the importer once for each cue that it makes, and selects cues right before that one is made. */
  async function selectBeforeEachMake(
    names: readonly string[],
    check: (run: Promise<unknown>) => Promise<void>,
  ) {
    let makes = 0;
    // Goes on as long as the run before reached its moment. If a whole run makes 8 cues, the run
    // with `selectedAt` 9 selects nothing, and the check for 10 fails because 8 is less than 9.
    // The last run is thus an undisturbed one.
    for (let selectedAt = 1; selectedAt === 1 || makes >= selectedAt - 1; selectedAt += 1) {
      list.cues.length = 0;
      const scene = workspace.addCue(list, "Group", { "q name": "Scene 1" });
      for (const name of ["Rain", "Thunder", "Wind"]) workspace.addCue(scene, "Audio", { "q name": name });
      for (const name of ["Steps", "Door"]) workspace.addCue(list, "Audio", { "q name": name });
      makes = 0;
      model.onEvent = (event) => {
        if (event === "make") makes += 1;
        if (event !== "make" || makes !== selectedAt) return;
        workspace.selected = workspace
          .allCues()
          .filter(({ values }) => names.includes(String(values["q name"])));
      };
      await check(write([first, second]));
    }
    // `makes` is the count of that last, undisturbed run. It shows that the loop went through the
    // making of both captions and didn't end early.
    expect(makes).toBeGreaterThan(6);
  }

  const design = ["Main Cue List", ["Scene 1", ["Rain"], ["Thunder"], ["Wind"]], ["Steps"], ["Door"]];

  test.each([true, false])(
    "several go back to where they were, and the importer says why it stopped; QLab filters: %s",
    async (hasFilters) => {
      model.hasFilters = hasFilters;
      const reasons: unknown[] = [];
      await selectBeforeEachMake(["Rain", "Wind", "Steps"], async (run) => {
        // Runs that aren't stopped add nothing here, so the list of reasons also tells how many
        // selections were harmful.
        await run.catch(({ reason }) => reasons.push(reason));
        // The designer's Scene 1, Steps and Door are the first three cues, and whatever follows is
        // the importer's. Taking the captions out leaves the bare design to compare.
        const captions = list.cues.splice(3);
        expect(designOf(list)).toEqual(design);
        // A stopped run may have finished fewer than two captions, or none, and `every` accepts
        // that. Those that are there have to be complete.
        expect(
          (await readAll(captions)).every((cue, at) => readbackRowMatches(cue, [first, second][at] ?? first)),
        ).toBe(true);
      });
      // Only new Groups take in selected cues: the draft Group and one for each caption.
      expect(reasons).toEqual(["cues_selected", "cues_selected", "cues_selected"]);
    },
  );

  test("a single selected cue does not mislead the importer, and stays selected", async () => {
    const selections: unknown[] = [];
    await selectBeforeEachMake(["Thunder"], async (run) => {
      await run;
      expect((await read()).map((cue, at) => readbackRowMatches(cue, [first, second][at] ?? first))).toEqual([
        true,
        true,
      ]);
      // One run adds its selection per round. In the last round of `selectBeforeEachMake` nothing
      // is selected by the operator, so the check below leaves out that entry as well as the
      // first.
      selections.push(...workspace.selected.map(({ values }) => values["q name"]));
      list.cues.splice(3);
      expect(designOf(list)).toEqual(design);
    });
    // Before the first cue is made, the importer has already read the selection.
    expect(new Set(selections.slice(1, -1))).toEqual(new Set(["Thunder"]));
  });

  test("several in another cue list stay there, and stay selected", async () => {
    const effects = workspace.addList("Effects");
    const cues = ["Rain", "Wind"].map((name) => workspace.addCue(effects, "Audio", { "q name": name }));
    model.onEvent = (event) => {
      if (event !== "set mode") return;
      // The operator acts once only. Without this, each later “set mode” would switch the list and
      // the selection again.
      model.onEvent = () => undefined;
      workspace.currentList = effects;
      workspace.selected = cues;
    };
    await write([first]);
    expect(contentOf(list)).toEqual(["Line 1."]);
    expect(effects.cues).toEqual(cues);
    expect(workspace.selected).toEqual(cues);
  });

  test("those that a new Group has taken in when QLab quits are still there after the next run", async () => {
    const names = ["Rain", "Wind"];
    const cues = names.map((name) => workspace.addCue(list, "Audio", { "q name": name }));
    let makes = 0;
    model.onEvent = (event) => {
      if (event === "make") makes += 1;
      // The third cue is the caption's Group.
      if (event === "make" && makes === 3) workspace.selected = cues;
      // The importer is about to put them back.
      if (event === "move" && cues[0]?.parent !== list) model.isRunning = false;
    };
    await expect(write([first])).rejects.toThrow();
    expect(contentOf(list)).not.toContain("Rain");
    model.isRunning = true;
    // With the old handler, QLab would quit again as soon as the next run moves the cues back.
    model.onEvent = () => undefined;
    await write([first]);
    // The cues have to come out of the leftover Group in their old order and before that Group is
    // deleted, as they would otherwise be lost with it.
    expect(contentOf(list)).toEqual([...names, "Line 1."]);
  });
});

test("a sound that the designer pastes at any moment stays below the selected cue, unchanged", async () => {
  const sound = { "q name": "Rain", notes: "Soft", "q number": "R", "pre wait": 7 };
  let events = 0;
  // Event numbers start at 1 and grow by 4, so the sound is pasted before event 1, 5, 9 and so on,
  // until the number exceeds the events of the run just finished.
  let pastedAt = 1;
  model.onEvent = () => {
    events += 1;
    if (events === pastedAt) workspace.pasteCue("Audio", sound);
  };
  do {
    list.cues.length = 0;
    const anchor = workspace.addCue(list, "Audio", { "q name": "Door" });
    workspace.addCue(list, "Audio", { "q name": "Wind" });
    // The selection decides where a paste lands, so this puts the sound below the anchor.
    workspace.selected = [anchor];
    events = 0;
    await write([first, second], { placement: "after", anchorCueUniqueId: anchor.id });
    const names = contentOf(list).map(String);
    const moment = `pasted before event ${pastedAt}`;
    expect(
      names.filter((name) => name.startsWith("Line")),
      moment,
    ).toEqual(["Line 1.", "Line 2."]);
    // Where Rain stands among the captions depends on the moment. Only its place between the
    // designer's own cues is fixed, so the captions are filtered out.
    expect(
      names.filter((name) => !name.startsWith("Line")),
      moment,
    ).toEqual(["Door", "Rain", "Wind"]);
    expect(list.cues.find(({ values }) => values["q name"] === "Rain")?.values).toMatchObject(sound);
    // The next one doesn't land in the selected caption either.
    expect(workspace.pasteCue("Audio").parent, moment).toBe(list);
    // Every moment would take seconds.
    pastedAt += 4;
  } while (pastedAt <= events);
});

test("sounds that the designer pastes while the importer changes the selection stay in order", async () => {
  let changes = 0;
  let changedAt = 1;
  // Counts down to the second paste. It is set to 20 with the first one, so Hail follows right
  // before the twentieth event after that.
  let eventsToSecond = 0;
  model.onEvent = (event) => {
    eventsToSecond -= 1;
    if (eventsToSecond === 0) workspace.pasteCue("Audio", { "q name": "Hail" });
    if (event !== "set selected") return;
    changes += 1;
    if (changes !== changedAt) return;
    workspace.pasteCue("Audio", { "q name": "Rain" });
    eventsToSecond = 20;
  };
  do {
    list.cues.length = 0;
    const anchor = workspace.addCue(list, "Audio", { "q name": "Door" });
    workspace.selected = [anchor];
    changes = 0;
    await write([first], { placement: "after", anchorCueUniqueId: anchor.id });
    // A change late in the run may leave fewer than 20 events. Hail is then pasted after the run,
    // which has to give the same order.
    if (eventsToSecond > 0) workspace.pasteCue("Audio", { "q name": "Hail" });
    const names = contentOf(list).filter((name) => name !== "Line 1.");
    expect(names, `at change ${changedAt}`).toEqual(["Door", "Rain", "Hail"]);
    changedAt += 1;
  } while (changes >= changedAt);
});

test("a Group that the designer makes in an empty list while the captions are made stays unchanged", async () => {
  const values = { "q name": "Scene 1", notes: "Soft", "pre wait": 7 };
  let changes = 0;
  let changedAt = 1;
  let eventsToGroup = 0;
  model.onEvent = (event) => {
    eventsToGroup -= 1;
    if (eventsToGroup === 0) workspace.pasteCue("Group", values);
    if (event === "set selected") changes += 1;
    // The Group is pasted before the second event after the chosen change, which puts it between
    // steps of the importer.
    if (event === "set selected" && changes === changedAt) eventsToGroup = 2;
  };
  do {
    list.cues.length = 0;
    workspace.selected = [];
    changes = 0;
    await write([first, second]);
    const scene = list.cues.find(({ values }) => values["q name"] === "Scene 1");
    // If the Group is gone, this is undefined and fails too, so the check covers both deletion and
    // changes.
    expect(scene?.values, `after change ${changedAt}`).toMatchObject(values);
    changedAt += 1;
  } while (changes >= changedAt);
});

test("new captions that QLab puts into each other don’t take in what the designer pastes next", async () => {
  let makes = 0;
  let sound: ModelCue | undefined;
  model.onEvent = (event) => {
    if (event === "make") makes += 1;
    // The first caption is the third cue. Without a selection, QLab puts the second one at the end of the list.
    if (event === "make" && makes === 4) workspace.selected = [];
    if (event === "make" && makes === 5) workspace.selected = list.cues.slice(-1);
    // `??=` pastes one sound only, at the first script. Otherwise each script would bring another
    // sound, and just the last would be checked.
    if (event === "set script source") sound ??= workspace.pasteCue("Audio");
  };
  const door = workspace.addCue(list, "Audio", { "q name": "Door" });
  workspace.selected = [door];
  await write(pack.rows, { placement: "after", anchorCueUniqueId: door.id });
  expect(sound?.parent).toBe(list);
});

test("a sound that the designer pastes among leftovers while they are searched isn’t deleted with them", async () => {
  let events = 0;
  let pastedAt = 0;
  let sound: ModelCue | undefined;
  model.onEvent = (event) => {
    events += 1;
    // The test is about the search, which ends at the first deletion. An infinite moment is never
    // reached, so nothing is pasted from then on.
    if (event === "delete") pastedAt = Number.POSITIVE_INFINITY;
    if (events === pastedAt) sound = workspace.pasteCue("Audio");
  };
  // A run without a paste means that the moment lay beyond the search, and that ends the loop. The
  // first run has no predecessor, hence the separate condition.
  for (let at = 1; at === 1 || sound; at += 1) {
    list.cues.length = 0;
    // Imitates what a crash leaves: a marked Group that contains a marked Memo and a marked Group.
    // As it is selected, the paste lands near it.
    const draft = workspace.addCue(list, "Group", { notes: UNFINISHED_CAPTION });
    for (const type of ["Memo", "Group"]) workspace.addCue(draft, type, { notes: UNFINISHED_CAPTION });
    workspace.selected = [draft];
    sound = undefined;
    events = 0;
    pastedAt = at;
    await write([first]);
    if (sound) expect(list.cues, `pasted before event ${at}`).toContain(sound);
  }
});

test("a sound that is pasted after the last caption doesn’t land in it, even if the first one is a Memo", async () => {
  const memo = { ...first, qlabCueType: "memo", projectionOutputs: [], dozSync: null };
  await write([memo as QlabProjectionCueRow, second]);
  // The one selected cue is the second caption's Group, not the Memo that was written first.
  expect(workspace.selected.map(({ type }) => type)).toEqual(["Group"]);
  expect(workspace.pasteCue("Audio").parent).toBe(list);
});

test("an anchor that the designer drags into a Group doesn’t take the captions along", async () => {
  const anchor = workspace.addCue(list, "Audio", { "q name": "Rain" });
  const scene = workspace.addCue(list, "Group", { "q name": "Scene 1" });
  model.onEvent = (event) => {
    if (event === "set script source") workspace.move(anchor, scene, null);
  };
  const run = write([first, second], { placement: "after", anchorCueUniqueId: anchor.id });
  await expect(run).rejects.toMatchObject({ code: "target_changed" });
  // The captions that were already made are removed, and the anchor stays where the designer has
  // put it.
  expect(list.cues).toEqual([scene]);
  expect(scene.cues).toEqual([anchor]);
});

test.each([
  { name: "with notes", type: "Memo", values: { notes: "Wait for the bell" } },
  { name: "with a pre-wait", type: "Memo", values: { "pre wait": 3 } },
  { name: "around a sound", type: "Group", values: {} },
])(
  "a $type $name that the designer makes after a crash isn’t taken for the importer’s lost one",
  async (made) => {
    const { type, values } = made;
    const sound = workspace.addCue(list, "Audio");
    workspace.cueTemplate = {};
    model.onMade = () => {
      // QLab quits after the cue exists but before the importer gets an answer, so the importer
      // can't know which cue was made.
      if (workspace.selected[0]?.type === type) model.isRunning = false;
    };
    await expect(write([first])).rejects.toThrow();
    // Takes away the cue that was lost, so that the designer's cue of the same type is the only
    // candidate that the next run could mistake for it.
    list.cues.splice(0, list.cues.length, sound);
    model.isRunning = true;
    model.onMade = () => undefined;
    const cue = workspace.addCue(list, type, { "q number": "X", ...values });
    if (type === "Group") workspace.move(sound, cue, null);
    const before = structuredClone([cue.values, cue.cues.length]);
    await write([first]);
    expect(list.cues).toContain(cue);
    expect([cue.values, cue.cues.length]).toEqual(before);
  },
);

test.each([
  { type: "Script", values: { notes: "Ask Ben for the script" } },
  { type: "Memo", values: { notes: "Wait for the bell" } },
  { type: "Text", values: { notes: "Ask Anna for the words" } },
  { type: "Group", values: {} },
])("a $type without a name stays if the designer adds it below what a crash has left", async (made) => {
  for (const { event: moment, count } of [
    // The first caption's Group has no mark yet.
    { event: "make", count: 4 },
    { event: "set text", count: 1 },
    // The draft Group contains only its Memo.
    { event: "delete", count: 1 },
  ]) {
    list.cues.length = 0;
    const rain = workspace.addCue(list, "Audio");
    const target = { placement: "after", anchorCueUniqueId: rain.id } as const;
    workspace.selected = [rain];
    let events = 0;
    model.onEvent = (event) => {
      if (event === moment) events += 1;
      // Once the count is reached this holds for later events too, so QLab stays closed until the
      // test starts it again.
      if (events === count) model.isRunning = false;
    };
    await expect(write([first, second], target)).rejects.toThrow();
    model.onEvent = () => undefined;
    model.isRunning = true;
    // The last cue of all is part of what the crash has left, so the designer's cue is pasted
    // right there.
    workspace.selected = list.all().slice(-1);
    const cue = workspace.pasteCue(made.type, { "q number": "X", ...made.values });
    if (made.type === "Group") workspace.addCue(cue, "Audio");
    const before = structuredClone([cue.values, cue.cues.length]);
    await write([first, second], target);
    // The importer's own cues are known by this word in their notes. What remains has to be the
    // anchor and the designer's cue, in this order.
    const others = list.cues.filter(({ values }) => !String(values.notes).includes("Lanternquill"));
    // The moment is in both arrays only so that a failure shows which case it was.
    expect([moment, ...others.map(({ id }) => id)]).toEqual([moment, rain.id, cue.id]);
    expect([cue.values, cue.cues.length]).toEqual(before);
  }
});

test("a cue that the designer moves while leftovers are searched isn’t deleted in place of one", async () => {
  const [rain] = ["Rain", "Wind"].map((name) => workspace.addCue(list, "Audio", { "q name": name }));
  workspace.addCue(list, "Memo", { notes: UNFINISHED_CAPTION });
  model.onEvent = (event) => {
    if (event !== "get notes" || !rain) return;
    model.onEvent = () => undefined;
    // Moves Rain to the end while the notes are read: Rain, Wind, Memo becomes Wind, Memo, Rain. A
    // deletion by the position 3, where the Memo was found, would now hit Rain.
    workspace.move(rain, list, null);
  };
  await write([first]);
  expect(contentOf(list)).toEqual(["Wind", "Rain", "Line 1."]);
});

test("a cancelled run that was too slow and had to be killed leaves nothing unfinished", async () => {
  const cancellation = new AbortController();
  let script = new AbortController();
  const osascript = osascriptDouble(model);
  const { runQlabAppleScript } = new QlabScriptRunner("darwin", (run) => {
    // Each script gets its own controller, so that the abort below kills only the one that is
    // running and later clean-up scripts can still work.
    script = new AbortController();
    return osascript({ ...run, signal: script.signal });
  });
  model.onEvent = (event) => {
    // Waits until the list holds at least two cues, so that the first caption is finished before
    // the kill comes.
    if (event !== "set script source" || list.cues.length < 2) return;
    cancellation.abort();
    script.abort();
  };
  const operation = operationFor(pack.rows);
  const { signal } = cancellation;
  const run = executeQlabSelectionOperation({ ...access, runQlabAppleScript }, operation, { signal });
  await expect(run).rejects.toMatchObject({ code: "target_changed" });
  expect(contentOf(list)).toEqual(["Line 1."]);
  // The last finished caption is selected, so that the next ones can follow it.
  expect(workspace.selected).toEqual(list.cues);
});

test("after QLab has quit, the next captions can follow the last finished one", async () => {
  const rain = workspace.addCue(list, "Audio", { "q name": "Rain" });
  workspace.selected = [rain];
  model.onEvent = (event) => {
    // The first caption is already in the list, so this is the text of the second one, which stays
    // unfinished.
    if (event === "set text" && contentOf(list).includes("Line 1.")) model.isRunning = false;
  };
  await expect(write(pack.rows, { placement: "after", anchorCueUniqueId: rain.id })).rejects.toThrow();
  model.onEvent = () => undefined;
  model.isRunning = true;
  // Cleans up without another run: it deletes the unfinished cues and selects the last finished
  // caption.
  await cleanUpQlab(access);
  expect(contentOf(list)).toEqual(["Rain", "Line 1."]);
  expect(workspace.selected).toEqual([list.cues[1]]);
});

test("the removal of captions isn’t continued after it was cancelled", async () => {
  const { rows } = await write(pack.rows);
  const cancellation = new AbortController();
  const removedCueIds = rows.map(({ uniqueId }) => uniqueId);
  const operation = operationFor([], {}, { reconcileRemoved: { retainedStableCueKeys: [], removedCueIds } });
  model.onEvent = (event) => {
    // Aborts at the first caption's text. The other three have to keep their words.
    if (event === "set text") cancellation.abort();
  };
  const { signal } = cancellation;
  const run = executeQlabSelectionOperation(access, operation, { signal });
  await expect(run).rejects.toMatchObject({ code: "target_changed" });
  expect(contentOf(list).slice(1)).toEqual(["Line 2.", "Line 3.", "Line 4."]);
});

test("a cue that QLab makes after its time-out is used, and none is left over", async () => {
  model.onMade = () => {
    // The cue is already made when this error arrives, so trying again blindly would leave two.
    // Exactly two cues in the list at the end rule that out.
    throw new ScriptError("AppleEvent timed out.", -1712);
  };
  await write([first, second]);
  const cues = await read();
  expect(cues.map((cue, at) => readbackRowMatches(cue, [first, second][at] ?? first))).toEqual([true, true]);
  expect(list.cues).toHaveLength(2);
});

describe("a QLab that puts words and a script into new cues", () => {
  /** The draft Group with its Memo, and a Group, a Text cue and a Script cue for each caption. */
  const cueCount = 2 + 3 * pack.rows.length;

  /** Runs the importer once for each cue that it makes. Does something right before that one, and before the next. */
  async function actBeforeEachMake(acts: readonly (() => void)[], run: () => Promise<void>): Promise<void> {
    workspace.newContents = { Text: { text: "Text" }, Script: { "script source": "beep" } };
    // With four rows this is 2 + 3 × 4 = 14 runs, each with a new list and a new count.
    for (let position = 0; position < cueCount; position += 1) {
      list.cues.length = 0;
      const [rain] = ["Rain", "Wind"].map((name) => workspace.addCue(list, "Audio", { "q name": name }));
      workspace.selected = rain ? [rain] : [];
      let makes = 0;
      model.onEvent = (event) => {
        if (event !== "make") return;
        // For position 3, the index is -3, -2 and -1 at the first three cues, which finds no act.
        // The fourth cue gets `acts[0]`, the fifth `acts[1]`, and indexes past the end do nothing
        // again.
        acts[makes - position]?.();
        makes += 1;
      };
      await run();
    }
  }
  const selectWind = () => {
    workspace.selected = list.cues.filter(({ values }) => values["q name"] === "Wind");
  };
  const otherCues = () => contentOf(list).filter((name) => !String(name).startsWith("Line"));

  // Shared, because the acts are defined before the run creates its controller. `cancel` reads the
  // variable only when it is called.
  let cancellation: AbortController;
  const cancel = () => cancellation.abort();
  const quit = () => {
    model.isRunning = false;
  };
  test.each([
    { name: "another cue is selected", act: selectWind },
    { name: "the operator cancels", act: cancel },
    { name: "it quits", act: quit },
  ])("keeps none of them when $name", async ({ act }) => {
    workspace.cueTemplate = {};
    await actBeforeEachMake([act], async () => {
      cancellation = new AbortController();
      const { signal } = cancellation;
      // Whether the run is rejected depends on the act and its moment. What counts here is what is
      // left after the clean-up.
      await executeQlabSelectionOperation(access, operationFor(pack.rows), { signal }).catch(() => undefined);
      model.isRunning = true;
      await cleanUpQlab(access);
      expect(otherCues()).toEqual(["Rain", "Wind"]);
    });
  });

  test("keeps a text that the designer pastes between selecting other cues", async () => {
    const values = { text: "Please switch off your phones.", "q number": "P", "pre wait": 7 };
    let text: ModelCue | undefined;
    const paste = () => {
      text = workspace.pasteCue("Text", values);
    };
    const selectText = () => {
      workspace.selected = text ? [text] : [];
    };
    // The text is pasted before one cue, Wind is selected before the next, and the pasted text
    // before the one after that. Close to the end of a run, only the first acts still happen.
    await actBeforeEachMake([paste, selectWind, selectText], async () => {
      await write(pack.rows);
      expect(text?.values).toMatchObject(values);
      expect(otherCues().sort()).toEqual([values.text, "Rain", "Wind"]);
    });
  });
});

test("a hanging QLab causes a single time-out", async () => {
  // `setImmediate` stays real, since the loop below uses it to let the importer proceed while the
  // clock stands still.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  let runs = 0;
  const { runQlabAppleScript } = new QlabScriptRunner("darwin", async ({ arguments: [option], signal }) => {
    const end = { exitCode: null, output: "0", errorText: "", isOutputTooLong: false };
    // Calls with this option are answered at once and aren't counted. The others hang until their
    // signal is aborted.
    if (option === "-l") return { ...end, exitCode: 0 };
    runs += 1;
    return new Promise((resolve) => signal.addEventListener("abort", () => resolve(end)));
  });
  const run = executeQlabSelectionOperation({ ...access, runQlabAppleScript }, operationFor(pack.rows));
  // The expectation is attached before the clock moves. The rejection would otherwise come while
  // nothing handles it.
  const rejection = expect(run).rejects.toMatchObject({
    diagnosticCode: "DODAZEZEV_QLAB_DISCOVER_PROCESS_TIMEOUT",
  });
  // The time-out can only run out once a script has been started, so the clock has to wait for
  // that.
  while (runs === 0) await new Promise((resolve) => setImmediate(resolve));
  await vi.advanceTimersByTimeAsync(135_000);
  await rejection;
  // After the time-out, no second script may be started, as it would hang just as long.
  expect(runs).toBe(1);
  vi.useRealTimers();
});

test("QLab may quit at any moment: the next run deletes what was left, and finishes the captions", async () => {
  workspace.cueTemplate = {};
  let step = 0;
  let lastStep = 0;
  model.onEvent = (event) => {
    // Reading changes no cue, so it makes no difference whether QLab quits before or after it.
    if (event.startsWith("get")) return;
    step += 1;
    if (step === lastStep) model.isRunning = false;
  };
  for (;;) {
    list.cues.length = 0;
    const rain = workspace.addCue(list, "Audio", { "q name": "Rain" });
    step = 0;
    lastStep += 1;
    const isInterrupted = await write([first, second]).then(
      () => false,
      () => true,
    );
    // The loop has no other exit: it ends with the first run that has fewer steps than `lastStep`,
    // in other words one that QLab survives.
    if (!isInterrupted) break;
    // A GO of the leftover draft Group must not show anything.
    const draft = list.cues.find(
      ({ values }) => values.notes === UNFINISHED_CAPTION && values["q name"] !== "",
    );
    // A draft with a single cue or without its mark isn't checked. Once there is more in it, the
    // mode and the Memo in first place ensure that a GO starts just the Memo.
    if (draft && draft.cues.length > 1) {
      expect([draft.values.mode, draft.cues[0]?.type]).toEqual(["start_first", "Memo"]);
    }
    model.isRunning = true;
    // Adding 1 to negative infinity changes nothing, so `step` can't reach `lastStep` and the
    // second run isn't interrupted.
    step = Number.NEGATIVE_INFINITY;
    await write([first, second]);
    const cues = await read();
    expect(cues.map((cue, index) => readbackRowMatches(cue, [first, second][index] ?? first))).toEqual([
      true,
      true,
    ]);
    // Rain and the two captions: nothing of the interrupted run is left, and no caption is there
    // twice.
    expect(list.cues).toHaveLength(3);
    expect(list.cues[0]).toBe(rain);
  }
  // The value is one more than the number of interrupted runs, so this asks for at least 50 of
  // them and keeps the loop from passing after a few.
  expect(lastStep).toBeGreaterThan(50);
});
