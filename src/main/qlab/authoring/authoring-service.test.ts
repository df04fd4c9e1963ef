/*
 * Runs the authoring service against a model of QLab in memory and checks which cues are in the
 * workspace afterwards. Sending has two steps: a request is prepared as a plan, and the plan is
 * then executed by its ID. Later revisions of the show are compared with the placed captions and
 * written over them. The tests step in between through variables and callbacks: they swap the open
 * show, move the clock, withdraw the permission to write, or make QLab quit at a chosen event.
 * They also edit cues directly, as a designer would in QLab, to check that such work survives.
 */
import type { QlabAuthoringOptions } from "@lanternquill/runtime-client/qlab/authoring-options";
import { beforeEach, describe, expect, test, vi } from "vitest";
import { allCaptions, endOfList } from "../../../../tests/builders/captions-for-qlab";
import { numberedLines, qlabShow } from "../../../../tests/builders/qlab-show";
import { qlabDouble } from "../../../../tests/qlab-double/qlab-double";
import type { ModelCue, ModelWorkspace } from "../../../../tests/qlab-double/workspace-model";
import type { ImportedPackage } from "../../packages/imported-package";
import { QlabAuthoringService } from "./authoring-service";
import type { AuthoringProgress } from "./service/authoring-context";

/**
 * This first double only gives the variables their types. Each test gets a new one.
 */
let { model, access } = qlabDouble();
let workspace: ModelWorkspace;
let list: ModelCue;
/**
 * The show that is open. The service asks for it each time, so a test opens another one by
 * assigning it here.
 */
let active: ImportedPackage;
let mayAuthor: boolean;
let onProgress: (progress: AuthoringProgress) => void;
let service: QlabAuthoringService;
let now: number;

beforeEach(() => {
  vi.spyOn(console, "info").mockReturnValue();
  vi.spyOn(console, "warn").mockReturnValue();
  ({ model, access } = qlabDouble());
  workspace = model.openWorkspace();
  list = workspace.currentList;
  active = qlabShow(numberedLines(60));
  mayAuthor = true;
  onProgress = () => undefined;
  now = Date.parse("2030-03-01T19:30:00.000Z");
  // The callbacks read the variables when they are called, not now. So a test can still change the
  // clock, the show, the permission or the progress handler after the service was made.
  service = new QlabAuthoringService({
    access: { ...access, now: () => now },
    activePackage: () => active,
    canAuthor: () => mayAuthor,
    onProgress: (progress) => onProgress(progress),
  });
});

/**
 * Changes to the target are merged into it, so a test can give the placement alone. The other
 * changes replace whole fields of the request.
 */
const request = (changes: object = {}, target: object = {}) => ({
  ...allCaptions(active, workspace),
  target: { ...endOfList(workspace), ...target },
  ...changes,
});

/**
 * Fails the test by itself if no plan was made. Tests of refused plans call `service.prepare`
 * directly.
 */
const prepare = async (...values: Parameters<typeof request>) => {
  const prepared = await service.prepare(request(...values));
  expect(prepared).toMatchObject({ ok: true, code: "ok" });
  return prepared.preview?.planId ?? "";
};

const send = async (...values: Parameters<typeof request>) => service.execute(await prepare(...values));

/**
 * Gives the text of a caption's first cue, or else the cue's own name. Captions and the designer's
 * cues can thus be compared in one list.
 */
const textsIn = (parent: ModelCue) =>
  parent.cues.map(({ cues, values }) => cues[0]?.values.text ?? values["q name"]);

const linesTo = (count: number) => numberedLines(count).map(({ en }) => en);

describe("sending", () => {
  test("60 captions land in order, in three batches", async () => {
    const progress: unknown[] = [];
    // Reports without a phase end in a space, such as "25 ", and are filtered out below.
    onProgress = ({ completed, phase }) => progress.push(`${completed} ${phase ?? ""}`);
    const { ok, result } = await send();
    expect(ok).toBe(true);
    expect(result).toMatchObject({ status: "completed", counts: { create: 60, completed: 60, failed: 0 } });
    expect(textsIn(list)).toEqual(linesTo(60));
    // Batches hold 25 captions, so 60 are sent as 25, 25 and 10. Each report gives the number that
    // was completed before its batch.
    expect(progress.filter((step) => String(step).endsWith("writing"))).toEqual([
      "0 writing",
      "25 writing",
      "50 writing",
    ]);
  });

  test.each([
    { placement: "before", expected: ["Rain", ...linesTo(30), "Wind"] },
    { placement: "after", expected: ["Rain", "Wind", ...linesTo(30)] },
  ])("captions go $placement the selected cue", async ({ placement, expected }) => {
    // Needs two batches, of 25 and 5. The second has to follow the first, not the anchor, or the
    // order would be wrong.
    active = qlabShow(numberedLines(30));
    const [, wind] = ["Rain", "Wind"].map((name) => workspace.addCue(list, "Audio", { "q name": name }));
    // The anchor also has to be the selected cue in QLab, otherwise the plan is refused.
    if (wind) workspace.selected = [wind];
    await send({}, { placement, anchorCueUniqueId: wind?.id });
    expect(textsIn(list)).toEqual(expected);
  });

  test("with a look, a stage and a second language", async () => {
    active = qlabShow([{ id: "1", en: "Who’s there?", de: "Wer da?" }]);
    const style = {
      fontFamily: "Arial",
      fontSize: 60,
      textColor: "#ffcc00",
      horizontalPercent: 40,
      verticalPercent: 80,
      canvasWidth: 1280,
      canvasHeight: 720,
    } as const;
    const options: QlabAuthoringOptions = {
      projectionRoutingMode: "separate_screens",
      projectionOutputs: [
        { language: "en", qlabStageName: "Surtitles", qlabLayer: 9999, displayStyle: style },
        { language: "de", qlabStageName: "Balcony" },
      ],
    };
    expect(await send({ options })).toMatchObject({ ok: true });
    const [english, german] = list.cues[0]?.cues ?? [];
    // The layer is limited to 1000. The caption is 10 percent of the width left of the centre: (40
    // − 50) / 100 × 1280 = −128.
    expect(english?.values).toMatchObject({
      "stage name": "Surtitles",
      layer: 1000,
      "translation x": -128,
      "fixed width": 1280,
    });
    expect(german?.values).toMatchObject({ text: "Wer da?", "stage name": "Balcony" });
  });

  test("to a stage that the workspace does not have leaves no invisible caption", async () => {
    const { code, reason, result } = await send({ options: { qlabStageName: "Foyer" } });
    expect({ code, reason }).toEqual({ code: "failed", reason: "stage_missing" });
    // The whole first batch counts as failed, and the 35 captions after it are never tried.
    expect(result).toMatchObject({ status: "partial", counts: { completed: 0, failed: 25, skipped: 35 } });
    // The cues of the failed batch have been removed again, because nobody would notice captions
    // without a stage.
    expect(list.cues).toEqual([]);
  });

  test("continues after QLab was closed before a caption was complete", async () => {
    const isNumbered = (number: string) => list.cues.some(({ values }) => values["q number"] === number);
    // At this moment the third caption has its number but not yet its name, so QLab quits while it
    // is incomplete.
    model.onEvent = (event) => {
      if (event === "set q name" && isNumbered("3")) model.isRunning = false;
    };
    expect(await send()).toMatchObject({ ok: false });
    model.onEvent = () => undefined;
    model.isRunning = true;
    // The second caption is the last complete one. The rest is sent as a new selection behind it.
    const anchor = list.cues.find(({ values }) => values["q number"] === "2");
    workspace.selected = anchor ? [anchor] : [];
    const { selectedStableCueKeys } = request();
    const behind = { placement: "after", anchorCueUniqueId: anchor?.id };
    // Skips the two complete captions. The incomplete third one is sent again.
    expect(await send({ selectedStableCueKeys: selectedStableCueKeys.slice(2) }, behind)).toMatchObject({
      ok: true,
    });
    // Each line is there once, so nothing is left of the incomplete caption.
    expect(textsIn(list)).toEqual(linesTo(60));
  });

  test("isn’t blocked by a cue that QLab made right before it was closed, which a mere search leaves alone", async () => {
    active = qlabShow(numberedLines(2));
    workspace.cueTemplate = {};
    // QLab quits as soon as a cue exists, before the service can set anything in it.
    model.onMade = () => {
      model.isRunning = false;
    };
    expect(await send()).toMatchObject({ ok: false });
    // This leftover cue holds the number that the first caption needs.
    expect(list.cues.map(({ values }) => values["q number"])).toEqual(["1"]);
    model.onMade = () => undefined;
    model.isRunning = true;

    // The program searches for workspaces by itself, also during a show.
    const events: string[] = [];
    model.onEvent = (event) => events.push(event);
    await service.discoverTargets(false);
    await service.confirmPlacedRevision(workspace.id);
    // Searching may only read. Any other event would be a change to the workspace, possibly during
    // a show.
    expect(events.filter((event) => !event.startsWith("get"))).toEqual([]);

    // Sending, unlike searching, may clear away the leftover, so number 1 is free again.
    expect(await send()).toMatchObject({ ok: true });
    expect(textsIn(list)).toEqual(linesTo(2));
  });

  test("cancelled in the second batch leaves 25 and says so", async () => {
    onProgress = ({ completed, phase }) => {
      // Cancels when the second batch begins to be written.
      if (completed === 25 && phase === "writing") service.cancel();
    };
    const { ok, code, result } = await send();
    expect({ ok, code }).toEqual({ ok: false, code: "cancelled" });
    // 25 captions are verified. The 25 of the interrupted batch count as failed because they were
    // never confirmed, and the last 10 as skipped.
    expect(result).toMatchObject({
      status: "partial",
      counts: { completed: 25, failed: 25, skipped: 10 },
      message: expect.stringMatching(/unconfirmed batch.*QLab authoring was cancelled; inspect/),
    });
    // The interrupted batch leaves nothing in the list.
    expect(textsIn(list)).toEqual(linesTo(25));
  });

  test("ends with the verified batch when the show goes live", async () => {
    onProgress = ({ completed, phase }) => {
      // A report without a phase comes between two batches. So the permission ends when no batch
      // is being written, and none counts as failed.
      if (completed === 25 && !phase) mayAuthor = false;
    };
    const { code, result } = await send();
    expect(code).toBe("cancelled");
    // Unlike a cancellation within a batch, this leaves nothing unconfirmed: 25 are done and the
    // other 35 were not begun.
    expect(result).toMatchObject({
      status: "partial",
      counts: { completed: 25, failed: 0, skipped: 35 },
      message: "The verified batch finished; remaining cues were cancelled.",
    });
  });
});

describe("a plan", () => {
  // Each change happens after the plan was made and before it is carried out. The plan must notice
  // it and write nothing.
  test.each<{ name: string; change: () => void; code: string; reason?: string }>([
    {
      name: "a cue number was changed in QLab",
      change: () => workspace.addCue(list, "Audio", { "q number": "X" }),
      code: "target_changed",
    },
    {
      name: "the designer has taken the number of a caption",
      // The plan needs the numbers 1 to 60, so this cue is in its way. That gets a reason of its
      // own, unlike the unrelated number above.
      change: () => workspace.addCue(list, "Audio", { "q number": "5" }),
      code: "target_changed",
      reason: "number_taken",
    },
    {
      name: "another show was opened",
      change: () => {
        // Made from the same lines, and still another show: equal texts don't keep a plan valid.
        active = qlabShow(numberedLines(60));
      },
      code: "cancelled",
    },
    {
      name: "two minutes have passed",
      change: () => {
        // Exactly two minutes. The plan has already expired at that moment.
        now += 120_000;
      },
      code: "not_ready",
    },
    {
      name: "the workspace was closed",
      change: () => model.workspaces.pop(),
      code: "target_changed",
    },
    {
      name: "QLab was quit",
      change: () => {
        model.isRunning = false;
      },
      code: "target_unavailable",
    },
  ])("writes nothing after $name", async ({ change, ...expected }) => {
    const planId = await prepare();
    change();
    const { ok, code, reason } = await service.execute(planId);
    // Rows without a reason expect it to be undefined, so a wrong reason fails as well.
    expect({ ok, code, reason }).toEqual({ ok: false, code: expected.code, reason: expected.reason });
    // Captions are Group cues. The Audio cues that some rows add don't count.
    expect(list.cues.filter(({ type }) => type === "Group")).toEqual([]);
  });

  test("is carried out once", async () => {
    const planId = await prepare();
    expect((await service.execute(planId)).ok).toBe(true);
    // The first execution uses up the plan, so confirming it twice can't write the captions twice.
    expect(await service.execute(planId)).toMatchObject({ ok: false, code: "not_ready" });
  });

  test.each<{
    name: string;
    /**
     * Returns changes to the target of the request, or undefined if the state of QLab or the show
     * is enough.
     */
    change: () => object | undefined;
    code: string;
    message: RegExp;
    reason?: string;
  }>([
    {
      name: "into a list with other cues, without an anchor",
      // `void` drops the new cue. Otherwise its fields would be merged into the target.
      change: () => void workspace.addCue(list, "Audio"),
      code: "conflict",
      message: /Choose a selected direct-child anchor/,
    },
    {
      name: "beside a cue that is not selected in QLab",
      // The anchor exists in the right list, but nothing has selected it in QLab.
      change: () => ({ placement: "after", anchorCueUniqueId: workspace.addCue(list, "Audio").id }),
      code: "target_changed",
      message: /Select the intended/,
    },
    {
      name: "while cues run",
      change: () => {
        workspace.activeCues = [list];
        return undefined;
      },
      code: "target_unavailable",
      message: /^Stop all QLab cues/,
      reason: "not_editable",
    },
    {
      name: "in Show mode",
      change: () => {
        workspace.isEditMode = false;
        return undefined;
      },
      code: "target_unavailable",
      message: /^Switch this QLab workspace to Edit mode/,
      reason: "not_editable",
    },
    {
      name: "while the show is live",
      change: () => {
        mayAuthor = false;
        return undefined;
      },
      code: "not_ready",
      message: /unavailable while the show is live/,
    },
  ])("is not made $name", async ({ change, code, message, reason }) => {
    // Has to come first, because the request is built from the workspace as it is then.
    const target = change();
    const prepared = await service.prepare(request({}, target));
    expect(prepared).toMatchObject({ ok: false, code, message: expect.stringMatching(message) });
    expect(prepared.reason).toBe(reason);
  });

  test("never places a caption a second time in a workspace", async () => {
    active = qlabShow(numberedLines(2));
    await send();
    // Another list of the same workspace. The captions in the first list still have to be found.
    const other = workspace.addList("Captions");
    const prepared = await service.prepare(request({}, { cueListUniqueId: other.id }));
    expect(prepared).toMatchObject({ ok: false, code: "conflict" });
  });
});

describe("a new revision", () => {
  // Updates without choosing single captions or overwriting the designer's settings, unless a test
  // says so.
  const update = (changes: object = {}) =>
    service.updatePlaced({
      workspaceUniqueId: workspace.id,
      options: {},
      keys: null,
      normalWorkspaceConfirmed: true,
      ...changes,
    });

  // Copies the values. The cues of the double are changed in place, so without a copy a comparison
  // with an earlier state would always succeed.
  const valuesOf = (cues: readonly ModelCue[]) => structuredClone(cues.map(({ values }) => values));

  test("has no captions to change, but deletes what an interrupted transfer has left", async () => {
    active = qlabShow(numberedLines(2));
    model.onEvent = (event) => {
      // QLab quits at the first deletion, when the service clears away a cue that it no longer
      // needs.
      if (event === "delete") model.isRunning = false;
    };
    expect(await send()).toMatchObject({ ok: false });
    // Both captions and the cue that should have been deleted.
    expect(list.cues).toHaveLength(3);
    model.onEvent = () => undefined;
    model.isRunning = true;
    // No caption is rewritten, but the leftover cue is gone afterwards. The count covers captions
    // only.
    expect(await update()).toMatchObject({ ok: true, updated: 0 });
    expect(textsIn(list)).toEqual(linesTo(2));
  });

  test("rewrites the changed captions only, marks the removed ones, and leaves the designer’s cues", async () => {
    active = qlabShow(numberedLines(5));
    await send();
    const rain = workspace.addCue(list, "Audio", { "q name": "Rain", notes: "Soft" });
    const [first, second, third, fourth, fifth] = list.cues as [
      ModelCue,
      ModelCue,
      ModelCue,
      ModelCue,
      ModelCue,
    ];
    // Includes the cues inside each Group, so that a change to a Text or Script cue is noticed
    // too.
    const untouched = [first, third, fourth, rain].flatMap((cue) => [...cue.all()]);
    const before = valuesOf(untouched);

    const lines = numberedLines(4).map((line) => (line.id === "2" ? { ...line, en: "Changed." } : line));
    active = qlabShow(lines, "8");
    const inspection = await service.inspectPlacement(workspace.id, {});
    expect(inspection).toMatchObject({ removedCount: 1, revisionConfirmed: true, editable: true });
    // There is a row for each line of the new script. The removed caption has none and is counted
    // separately.
    expect(inspection.rows.map(({ state }) => state)).toEqual(["current", "outdated", "current", "current"]);

    // One changed caption and one removed caption.
    expect(await update()).toEqual({ ok: true, code: "ok", updated: 2, message: null });
    expect(second.cues[0]?.values.text).toBe("Changed.");
    expect(fifth.cues[0]?.values.text).toBe("This caption cue was removed in Orrivane Cue.");
    expect(valuesOf(untouched)).toEqual(before);
    // A caption that is already marked as removed isn't written again.
    expect(await update()).toMatchObject({ ok: true, updated: 0 });
  });

  test("brings two languages with speaker names up to date, and leaves coloured words alone", async () => {
    const options: QlabAuthoringOptions = {
      showSpeakerName: true,
      useDefaultStage: true,
      projectionOutputs: [{ language: "en" }, { language: "de", captionPosition: "bottom_center" }],
    };
    // These lines make a comparison of texts difficult: a very long role name, a missing
    // translation, dashes, line breaks and spaces at the start.
    const script = [
      { id: "1", en: "Yes.", de: "Ja.", role: "THE SECOND GENTLEMAN OF THE KING’S OWN BEDCHAMBER" },
      { id: "2", en: "Not translated yet.", role: "BERNARDO" },
      { id: "3", en: "- Yes.\n - No.", de: " Doch.", role: "BERNARDO" },
      { id: "4", en: "Now or never.", de: "Jetzt oder nie.", role: "BERNARDO" },
      { id: "5", en: "Long live the king!", de: "Lang lebe der König!" },
      { id: "6", en: "Who’s there?", de: "Wer da?" },
      { id: "7", en: "Enough.", de: "Genug." },
    ];
    const statesOf = async () => {
      const { rows } = await service.inspectPlacement(workspace.id, options);
      return rows.map(({ state }) => state).join(" ");
    };
    active = qlabShow(script);
    expect(await send({ options })).toMatchObject({ ok: true });
    // Nothing has changed since sending, so any other state would mean that texts are compared in
    // another form than they are written in.
    expect(await statesOf()).toBe("current current current current current current current");

    const coloured = list.cues[3]?.cues[0];
    const [white] = (coloured?.values["text format"] ?? []) as object[];
    // Two formats in one text, as QLab has them when the designer colours some words.
    const colours = [white, { ...white, rgbacolor: { red: 1, green: 0, blue: 0, alpha: 1 } }];
    // Colours the fourth caption, whose text stays the same, and the sixth, whose text is about to
    // change.
    for (const at of [3, 5]) {
      const caption = list.cues[at]?.cues[0];
      if (caption) caption.values["text format"] = colours;
    }
    const { de: _, ...withoutGerman } = script[4] as (typeof script)[number];
    const changed = { ...script[5], en: "Who goes there?" } as (typeof script)[number];
    // The last line has no text any more.
    const empty = { ...script[6], en: "", de: " " } as (typeof script)[number];
    active = qlabShow([...script.slice(0, 4), withoutGerman, changed, empty], "8");
    // Seven lines but six rows, because a line without any text isn't a caption. The fifth is
    // outdated since its German text is gone, the sixth since its English text changed.
    expect(await statesOf()).toBe("current current current current outdated outdated");
    // The two outdated captions, and the seventh, whose line is now empty.
    expect(await update({ options })).toMatchObject({ ok: true, updated: 3 });
    expect(await statesOf()).toBe("current current current current current current");
    // Script cues have no text and are left out. The seventh caption is emptied without a note
    // that it was removed, because its line still exists.
    expect(list.cues.slice(4).map(({ cues }) => cues.flatMap(({ values }) => values.text ?? []))).toEqual([
      ["Long live the king!", ""],
      ["Who goes there?", "Wer da?"],
      ["", ""],
    ]);
    expect(coloured?.values["text format"]).toEqual(colours);

    // Every Script cue gets the new identity, and the coloured words stay.
    for (const { cues } of list.cues) {
      // Without its source, the Script cue no longer identifies the caption as up to date,
      // although the texts are.
      const script = cues.find(({ type }) => type === "Script");
      if (script) script.values["script source"] = "";
    }
    // The six captions that still have text. Their Script cues are restored without touching the
    // colours.
    expect(await update({ options })).toMatchObject({ ok: true, updated: 6 });
    expect(coloured?.values["text format"]).toEqual(colours);
    expect(await update({ options })).toMatchObject({ ok: true, updated: 0 });
  });

  describe("after the designer’s changes in QLab", () => {
    // The languages differ in their vertical position only.
    const style = (position: number) =>
      ({
        fontFamily: "Arial",
        fontSize: 60,
        textColor: "#ffcc00",
        horizontalPercent: 50,
        verticalPercent: position,
        canvasWidth: 1280,
        canvasHeight: 720,
      }) as const;
    const english = { language: "en", displayStyle: style(20) };
    const german = { language: "de", displayStyle: style(80) };
    const options = (...projectionOutputs: readonly object[]) =>
      ({ useDefaultStage: true, projectionOutputs }) as QlabAuthoringOptions;
    // Long enough to need more than one line at this size. The change is added at the end of the
    // English text alone.
    const line = (id: number, change = "") => ({
      id: `${id}`,
      en: `Whether ’tis nobler in the mind to suffer, ${id}${change}`,
      de: `Ob’s edler im Gemüt, die Pfeile zu erdulden, ${id}`,
    });
    // Gives the cue's own values, so assigning to them edits the cue. If the cue is missing, it
    // gives an empty object and such an edit is lost.
    const captionOf = (position: number, output = 0) => list.cues[position]?.cues[output]?.values ?? {};

    test("a caption without a Stage stays without one", async () => {
      active = qlabShow([line(1), line(2)]);
      await send({ options: options(english) });
      for (const position of [0, 1]) {
        // Takes the stage away in QLab, as the designer would.
        Object.assign(captionOf(position), { "stage name": "", "stage id": "none" });
      }
      active = qlabShow([line(1), line(2, "!")], "8");
      expect(await update({ options: options(english) })).toMatchObject({ ok: true, updated: 1 });
      // The second caption has been rewritten, and that must not give it back the stage from the
      // options.
      expect([captionOf(0), captionOf(1)]).toMatchObject([{ "stage name": "" }, { "stage name": "" }]);
    });

    test("a larger caption gets shorter lines", async () => {
      active = qlabShow([line(1)]);
      await send({ options: options(english, german) });
      const lines = () => String(captionOf(0).text).split("\n").length;
      expect(lines()).toBe(2);
      const [format] = captionOf(0)["text format"] as object[];
      // Twice the size that was sent, set in QLab and unknown to the options.
      captionOf(0)["text format"] = [{ ...format, fontsize: 120 }];
      // Only the German text is another one. The English words stay the same, but have to be
      // broken anew.
      active = qlabShow([{ ...line(1), de: "Sein oder nicht sein?" }], "8");
      expect(await update({ options: options(english, german) })).toMatchObject({ ok: true, updated: 1 });
      expect(lines()).toBe(3);
    });

    test("Japanese captions get their speakers' names, although they no longer begin in a substituted font", async () => {
      active = qlabShow([{ id: "1", en: "生きるべきか、死ぬべきか。", role: "HAMLET" }]);
      await send({ options: options(english) });
      // The script stays the same. Only the option for names makes the caption outdated.
      const withNames = { ...options(english), showSpeakerName: true };
      expect(await update({ options: withNames })).toMatchObject({ ok: true, updated: 1 });
      // The text now begins with Latin letters, where it began with Japanese ones when it was
      // sent.
      expect(captionOf(0).text).toBe("HAMLET\n生きるべきか、死ぬべきか。");
    });

    test("a language can be removed, and comes back with its look", async () => {
      // More captions than fit in one batch of 25. The last one is checked, so that the second
      // part is covered.
      active = qlabShow(Array.from({ length: 30 }, (_, index) => line(index + 1)));
      await send({ options: options(english, german) });
      const before = structuredClone(captionOf(29, 1));
      expect(await update({ options: options(english) })).toMatchObject({ ok: true, updated: 30 });
      // The Text cue stays and only loses its words. That is how its look can come back with the
      // language.
      expect(captionOf(29, 1).text).toBe("");
      expect(await update({ options: options(english, german) })).toMatchObject({ ok: true, updated: 30 });
      // Compares all values, so the position, format and notes must have come back too.
      expect(captionOf(29, 1)).toEqual(before);
    });

    const add = (values: object) => {
      if (list.cues[0]) workspace.addCue(list.cues[0], "Text", { text: "Bravo!", ...values });
    };
    // Has no notes, so nothing connects it with the caption.
    const addOwn = () => add({ "q name": "MC — Applause", duration: 50_000 });
    // Takes over the notes of the caption, and with them its identity. Only the words and the
    // timing tell the two apart.
    const copyForLater = () => add({ ...structuredClone(captionOf(0)), text: "Bravo!", "pre wait": 2 });
    // The other way round: the copy keeps the caption's words, and the first cue gets the
    // designer's. So neither the notes nor the order show which one is the caption.
    const changeOriginal = () => {
      add(structuredClone(captionOf(0)));
      captionOf(0).text = "Bravo!";
    };

    test.each([
      { name: "of his own", change: addOwn, overwriteSettings: false },
      { name: "of his own", change: addOwn, overwriteSettings: true },
      { name: "that he has copied from the caption", change: copyForLater, overwriteSettings: true },
      { name: "of which he has made a copy", change: changeOriginal, overwriteSettings: true },
    ])("the designer's Text cue $name stays beside the caption", async ({ change, overwriteSettings }) => {
      active = qlabShow([line(1), line(2)]);
      await send({ options: options(english) });
      // One update before the designer's change, so that the caption has already been rewritten
      // once and no longer has the text that was first sent.
      active = qlabShow([line(1, "!"), line(2)], "8");
      await update({ options: options(english) });
      change();
      expect(await service.inspectPlacement(workspace.id, options(english))).toMatchObject({
        revisionConfirmed: true,
      });
      const corrected = line(1, "?");
      active = qlabShow([corrected, line(2)], "9");
      // Adds German, so the service must make a new Text cue instead of taking the designer's.
      const both = options(english, german);
      // Both captions get a German text, even though only the first has a new English one.
      expect(await update({ options: both, overwriteSettings })).toMatchObject({ ok: true, updated: 2 });
      const texts = list.cues[0]?.cues.flatMap(({ values }) => values.text ?? []).map(String);
      // Where the lines break depends on the look, so only the words are compared.
      const words = texts?.map((text) => text.replaceAll("\n", " "));
      // Sorted, because the order within the Group doesn't matter here. A text that was
      // overwritten or doubled would show.
      expect(words?.sort()).toEqual(["Bravo!", corrected.de, corrected.en]);
      expect(await update({ options: both })).toMatchObject({ ok: true, updated: 0 });
    });

    test("a Script cue that the designer has copied for a script of his own stays", async () => {
      active = qlabShow([line(1)]);
      await send({ options: options(english) });
      const [group] = list.cues;
      // With one language, the second cue in the Group is the Script cue. The copy has its notes,
      // but another source.
      const own = { ...structuredClone(captionOf(0, 1)), "script source": "beep" };
      const copy = group && workspace.addCue(group, "Script", own);
      expect(await update({ options: options(english), overwriteSettings: true })).toMatchObject({
        ok: true,
      });
      // The very same cue at the same place, so it wasn't deleted and made again.
      expect(group?.cues[2]).toBe(copy);
      expect(copy?.values["script source"]).toBe("beep");
    });

    test("the designer's copy of a Text cue keeps its words when the caption is removed", async () => {
      active = qlabShow([line(1), line(2)]);
      await send({ options: options(english) });
      // This copy has the same notes as the caption that is about to be removed.
      copyForLater();
      active = qlabShow([line(2)], "8");
      expect(await update({ options: options(english) })).toMatchObject({ ok: true, updated: 1 });
      // Only the caption itself gets the note. The copy comes third, behind the Text and Script
      // cues.
      expect(captionOf(0).text).toMatch(/was removed/);
      expect(captionOf(0, 2).text).toBe("Bravo!");
    });

    const replaceNotes = () => {
      // The notes hold the key of the caption, so the Text cue can't be recognised by them any
      // more.
      captionOf(0).notes = "Slower here";
    };
    const copyText = () => {
      // An exact copy, so nothing shows which of the two is the caption.
      if (list.cues[0]) workspace.addCue(list.cues[0], "Text", structuredClone(captionOf(0)));
    };
    test.each([
      { name: "whose notes were replaced", change: replaceNotes, outputs: [english] },
      {
        name: "whose notes were replaced",
        change: replaceNotes,
        outputs: [english],
        overwriteSettings: true,
      },
      {
        name: "whose notes and name were replaced, in one of two languages",
        // The name is gone as well, so only the other language's cue can still be recognised.
        change: () => {
          replaceNotes();
          captionOf(0)["q name"] = "English";
        },
        sent: [english, german],
        outputs: [english, german],
      },
      { name: "that was copied within its Group", change: copyText, outputs: [english, german] },
    ])("no text is written beside one $name", async (given) => {
      // Sends in English alone unless the row says otherwise. In the last row, German is thus new
      // when the update comes.
      const { change, sent = [english], outputs, overwriteSettings = false } = given;
      active = qlabShow([line(1), line(2)]);
      await send({ options: options(...sent) });
      change();
      const before = valuesOf(list.all());
      active = qlabShow([line(1, "!"), line(2)], "8");
      // The service refuses instead of guessing. If it made a new Text cue, the audience would see
      // two texts at once. Permission to overwrite settings doesn't change that.
      expect(await update({ options: options(...outputs), overwriteSettings })).toMatchObject({
        ok: false,
        code: "conflict",
        updated: 0,
      });
      // The refusal comes before the first write, so the whole list is as it was.
      expect(valuesOf(list.all())).toEqual(before);
    });
  });

  test("finds each caption where the designer has put it", async () => {
    active = qlabShow(numberedLines(3));
    await send();
    const scene = workspace.addCue(workspace.addList("Act 2"), "Group", { "q name": "Scene 1" });
    const moved = list.cues[1] as ModelCue;
    // Moves the second caption to another list, and there into a Group.
    workspace.move(moved, scene, null);
    active = qlabShow(numberedLines(3).map((line) => ({ ...line, en: `${line.en} Yes.` })));
    expect(await update()).toMatchObject({ ok: true, updated: 3 });
    // The captions are updated where they are. The moved one is neither brought back nor made
    // again in its old list.
    expect(textsIn(list)).toEqual(["Line 1. Yes.", "Line 3. Yes."]);
    expect(textsIn(scene)).toEqual(["Line 2. Yes."]);
  });

  test("stops if a caption exists twice", async () => {
    active = qlabShow(numberedLines(1));
    await send();
    // Has the notes of the caption's Group, so two cues claim the same caption, even though one is
    // just a Text cue.
    workspace.addCue(list, "Text", { notes: list.cues[0]?.values.notes });
    expect(await update()).toMatchObject({ ok: false, code: "conflict", updated: 0 });
  });

  test("keeps a timing that was changed by hand, unless it may be overwritten", async () => {
    active = qlabShow(numberedLines(1));
    await send();
    const [group] = list.cues;
    if (group) group.values["pre wait"] = 3;
    // The changed timing stops the update, although the text itself is current.
    expect(await update()).toMatchObject({ ok: false, code: "conflict" });
    expect(await update({ overwriteSettings: true })).toMatchObject({ ok: true, updated: 1 });
    // Back to the value with which the caption was sent.
    expect(group?.values["pre wait"]).toBe(0);
  });

  test("stops where it is when it is cancelled", async () => {
    active = qlabShow(numberedLines(2));
    await send();
    // Cancels at the first contact with QLab, and again at each later one.
    model.onEvent = () => service.cancel();
    const { code, diagnosticCode } = await update({ overwriteSettings: true });
    expect({ code, diagnosticCode }).toEqual({
      code: "cancelled",
      diagnosticCode: "DODAZEZEV_QLAB_ACTION_CANCELLED",
    });
  });

  test("does not mark a utility cue as a removed caption", async () => {
    active = qlabShow(numberedLines(1));
    await send();
    const { jobId } = active.verified.manifest.source;
    // The key belongs to this show's job but names a utility cue. Since no line of the script has
    // this key, it could be mistaken for a removed caption.
    const notes = `Lanternquill job: ${jobId} | Lanternquill cue key: job:${jobId}:utility:standby`;
    const standby = workspace.addCue(list, "Text", { notes, text: "Soon" });
    expect(await update()).toMatchObject({ ok: true, updated: 0 });
    expect(standby.values.text).toBe("Soon");
  });
});

test("a discovery right after a cancellation is not cancelled with the work before it", async () => {
  const preparing = service.prepare(request());
  // Waits until the preparation has reached QLab, so that the cancellation meets work in progress.
  // Further events have no effect on the resolved promise.
  await new Promise<string>((resolve) => {
    model.onEvent = resolve;
  });
  service.cancel();
  // Begins before the cancelled preparation has ended, so a cancellation that was kept for all the
  // work in the queue would stop it too.
  const discovery = service.discoverTargets();
  expect(await preparing).toMatchObject({ ok: false, code: "cancelled" });
  expect(await discovery).toMatchObject({ status: "available" });
});

test("the identity of the cues is only valid for the open show", async () => {
  // Reading it doesn't calculate it. There is none until it has been refreshed.
  expect(service.getVerifiedSourceIdentity()).toBeNull();
  const identity = await service.refreshVerifiedSourceIdentity();
  expect(service.getVerifiedSourceIdentity()).toBe(identity);
  expect(identity?.sourceIdentityKeyV2).toMatch(/^lnq2_/);
  // A copy with equal content still counts as another show, because the package object itself is
  // compared.
  active = { ...active };
  expect(service.getVerifiedSourceIdentity()).toBeNull();
});

test("outside macOS it starts with any path of the launch token, and reports that QLab is unavailable", async () => {
  // A path in the Windows style must not make the constructor throw, although QLab can't run
  // there.
  const elsewhere = new QlabAuthoringService({
    access: { ...access, platform: "win32" },
    activePackage: () => active,
    canAuthor: () => false,
    bridgeTokenFilePath: "C:\\token",
  });
  // The result is a status that the window can show, not a rejected promise.
  expect(await elsewhere.discoverTargets()).toMatchObject({ status: "failed" });
});
