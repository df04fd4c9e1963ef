/*
 * Runs the authoring service against a simulated QLab and follows dropped captions from the drag
 * to the finished cues. The helpers prepare a selection, build the Groups that a drop would
 * create, and return the record that the service receives afterwards. Tests then disturb the model
 * between or during those steps and check both the answer and the cues that remain. The model, the
 * show and the service are shared variables that are renewed before each test, so the helpers work
 * on their current values.
 */
import { randomUUID } from "node:crypto";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { beforeEach, expect, test, vi } from "vitest";
import { allCaptions } from "../../../../../tests/builders/captions-for-qlab";
import { numberedLines, qlabShow } from "../../../../../tests/builders/qlab-show";
import { qlabDouble } from "../../../../../tests/qlab-double/qlab-double";
import type { ModelCue, ModelWorkspace } from "../../../../../tests/qlab-double/workspace-model";
import { QlabAuthoringService } from "../authoring-service";
import { stableMarker } from "../placement/transfer-marker";
import type { ReceivedNativeTransfer } from "./received-transfer";

let { model, access } = qlabDouble();
let workspace: ModelWorkspace;
let list: ModelCue;
let service: QlabAuthoringService;
let active = qlabShow(numberedLines(2));

beforeEach(() => {
  vi.spyOn(console, "info").mockReturnValue();
  vi.spyOn(console, "warn").mockReturnValue();
  ({ model, access } = qlabDouble());
  workspace = model.openWorkspace();
  list = workspace.currentList;
  active = qlabShow(numberedLines(2));
  // The service reads the show through a function, so a test can replace `active` later without
  // building a new service.
  service = new QlabAuthoringService({ access, activePackage: () => active, canAuthor: () => true });
});

const request = (options: object) => ({ ...allCaptions(active, workspace), options });

/** The Group that QLab creates from a dropped caption: with Text cues, but without Stages and a Script cue. */
function drop(row: QlabProjectionCueRow, transferId: string) {
  const { jobId, revisionId } = active.verified.manifest.source;
  const stableCueKey = row.stableCueKey ?? "";
  const marker = stableMarker(transferId, stableCueKey);
  // The job and caption key identify the owner, and the marker and revision in the Group's notes
  // are what findReceivedGroups looks for. Without them a drop would be refused as CUE_IDENTITY.
  const owner = `Lanternquill job: ${jobId} | Lanternquill cue key: ${stableCueKey}`;
  const group = workspace.addCue(list, "Group", {
    "q name": row.qlab.qName,
    "q number": row.cueNumber,
    notes: `Lanternquill source revision: ${revisionId} | ${owner} | ${marker}`,
    mode: "timeline",
    "fade and stop others": 2,
  });
  for (const { id, text, qlab } of row.projectionOutputs) {
    workspace.addCue(group, "Text", {
      "q name": qlab.qName,
      notes: `Lanternquill projection child cue: ${id}; | ${owner}`,
      text,
      layer: qlab.layer,
      "translation y": qlab.translationY,
      duration: 43_200,
    });
  }
  // There is no transferId here, so readTransfers has to take it from the marker.
  return { stableCueKey, groupCueUniqueId: group.id, marker };
}

/**
 * Uses one transfer id for all rows, because readTransfers rejects a mixture. The options go into
 * the request and the record alike.
 */
async function dragAll(options: object = {}): Promise<ReceivedNativeTransfer> {
  const { manifest, selectedRows, target } = await service.prepareExportSelection(request(options));
  const transferId = randomUUID();
  const expectedTransfers = selectedRows.map((row) => drop(row, transferId));
  return { target, manifest, expectedTransfers, options };
}

/**
 * A pending drop is completed first only if its options equal these, so a test that drags with
 * options must pass the same ones here. With keys null, every caption is included.
 */
const update = (options: object = {}) =>
  service.updatePlaced({
    workspaceUniqueId: workspace.id,
    options,
    keys: null,
    normalWorkspaceConfirmed: true,
  });

/**
 * Collects the distinct child lists, such as "Text,Script". A set with that single entry proves
 * that every Group has exactly one of each, in this order.
 */
const childrenOf = (cues: readonly ModelCue[]) =>
  new Set(cues.map(({ cues: children }) => children.map(({ type }) => type).join()));

// With batches of 25, 60 captions need three, so the test also covers the boundaries between them.
test("60 dropped captions get one Script cue each, and their stage; the designer’s selection stays", async () => {
  active = qlabShow(numberedLines(60));
  const transfer = await dragAll({ useDefaultStage: true });
  const sounds = workspace.addList("Sounds");
  const rain = workspace.addCue(sounds, "Audio");
  // Puts the designer in another list with a cue selected, so that any change of list or selection
  // during the writing would show.
  workspace.currentList = sounds;
  workspace.selected = [rain];
  expect(await service.readbackNativeTransfer(transfer)).toBe(true);
  expect(list.cues).toHaveLength(60);
  expect([workspace.currentList, workspace.selected]).toEqual([sounds, [rain]]);
  expect(childrenOf(list.cues)).toEqual(new Set(["Text,Script"]));
  expect(new Set(list.cues.map(({ cues }) => cues[0]?.values["stage name"]))).toEqual(new Set(["Surtitles"]));
  expect((await service.inspectPlacement(workspace.id, {})).revisionConfirmed).toBe(true);
});

/** Lets QLab quit while the second caption is being completed. */
async function breakOff(transfer: ReceivedNativeTransfer): Promise<void> {
  // The second script source stops the model, which leaves the drop partly written. The readback
  // rejects instead of returning false, because losing QLab isn't a failed check. The drop stays
  // pending, and the model is then started again for the rest of the test.
  let scripts = 0;
  model.onEvent = (event) => {
    if (event === "set script source") scripts += 1;
    if (scripts === 2) model.isRunning = false;
  };
  await expect(service.readbackNativeTransfer(transfer)).rejects.toThrow();
  model.onEvent = () => undefined;
  model.isRunning = true;
}

test("an interrupted drop is completed before the next update, without doubles", async () => {
  await breakOff(await dragAll());
  // While the drop is unfinished, a new drag is refused, since it could create the same captions
  // twice.
  await expect(service.prepareExportSelection(request({}))).rejects.toMatchObject({ code: "partial" });
  // Counts both captions of the drop, including any that the first attempt had already completed.
  expect(await update()).toMatchObject({ ok: true, updated: 2 });
  expect(childrenOf(list.cues)).toEqual(new Set(["Text,Script"]));
});

test("a dropped caption that was deleted meanwhile blocks nothing", async () => {
  await breakOff(await dragAll());
  const [first] = list.cues;
  if (first) workspace.delete(first);
  // The missing Group makes the completion fail with CUE_IDENTITY. The drop is then forgotten, and
  // the remaining caption is updated in the ordinary way.
  expect(await update()).toMatchObject({ ok: true, updated: 1 });
  list.cues.length = 0;
  await expect(service.prepareExportSelection(request({}))).resolves.toBeDefined();
});

test("an update that is cancelled while an edited drop is checked changes nothing", async () => {
  await breakOff(await dragAll());
  const caption = list.cues[1]?.cues[0];
  if (caption) caption.values.text = "Mine";
  // Cancels at the first event of the update and removes itself, so it fires once.
  model.onEvent = () => {
    model.onEvent = () => undefined;
    service.cancel();
  };
  // The edited text would normally make the service forget the drop and update the caption anyway.
  // The cancellation has to win over that, or "Mine" would be overwritten.
  expect(await update()).toMatchObject({ ok: false, code: "cancelled", updated: 0 });
  expect(caption?.values.text).toBe("Mine");
});

test.each<{ name: string; spoil: (groups: readonly ModelCue[]) => void }>([
  {
    name: "was copied in QLab",
    // The copy carries the same notes, marker included, so two Groups claim one caption and
    // neither can be chosen.
    spoil: ([group]) => workspace.addCue(list, "Group", { notes: group?.values.notes }),
  },
  {
    name: "was edited",
    spoil: ([group]) => {
      const caption = group?.cues[0];
      if (caption) caption.values.text = "Mine";
    },
  },
  {
    name: "came into a workspace in Show mode",
    spoil: () => {
      workspace.isShowMode = true;
    },
  },
])("a dropped caption that $name is not touched", async ({ spoil }) => {
  const transfer = await dragAll();
  spoil(list.cues);
  expect(await service.readbackNativeTransfer(transfer)).toBe(false);
  // No Script cue in any Group shows that the refusal came before the first write, also for the
  // captions that weren't spoiled.
  expect(list.cues.flatMap(({ cues }) => cues).some(({ type }) => type === "Script")).toBe(false);
});

test.each<{ name: string; obstruct: () => void; clear?: () => void }>([
  {
    name: "a cue ran at the moment of the drop",
    obstruct: () => {
      workspace.activeCues = [list];
    },
    clear: () => {
      workspace.activeCues = [];
    },
  },
  {
    name: "a text was edited before the check",
    // This case has no clear step: the edit is still there when the update runs, so the drop is
    // given up and its captions are updated like others.
    obstruct: () => {
      const caption = list.cues[0]?.cues[0];
      if (caption) caption.values.text = "Mine";
    },
  },
  {
    name: "QLab quit while the Script cues were written",
    obstruct: () => {
      model.onEvent = (event) => {
        if (event === "set script source") model.isRunning = false;
      };
    },
    clear: () => {
      model.onEvent = () => undefined;
      model.isRunning = true;
    },
  },
])("when $name, the next update finishes the drop, on its Stage", async ({ obstruct, clear }) => {
  const options = { projectionOutputs: [{ language: "en", qlabStageName: "Balcony" }] };
  const transfer = await dragAll(options);
  obstruct();
  // Some obstacles make the readback return false and others make it throw, so both are reduced to
  // false.
  expect(await service.readbackNativeTransfer(transfer).catch(() => false)).toBe(false);
  clear?.();
  await expect(service.prepareExportSelection(request({}))).rejects.toMatchObject({ code: "partial" });
  // The captions count as outdated, not as absent, because their Groups are already in QLab.
  expect((await service.inspectPlacement(workspace.id, options)).rows.map(({ state }) => state)).toEqual([
    "outdated",
    "outdated",
  ]);
  expect(await update(options)).toMatchObject({ ok: true, updated: 2 });
  expect(childrenOf(list.cues)).toEqual(new Set(["Text,Script"]));
  expect(list.cues.map(({ cues }) => cues[0]?.values["stage name"])).toEqual(["Balcony", "Balcony"]);
  // A second update finds nothing to do, which shows that the first one left no pending drop and
  // no difference.
  expect(await update(options)).toMatchObject({ ok: true, updated: 0 });
});

const stageNames = () => list.cues.map(({ cues }) => cues[0]?.values["stage name"]);

test("after a finished drop, a caption from which the designer has taken the Stage stays without one", async () => {
  const options = { projectionOutputs: [{ language: "en", qlabStageName: "Balcony" }] };
  expect(await service.readbackNativeTransfer(await dragAll(options))).toBe(true);
  // Imitates the designer removing the Stage by hand after the drop was confirmed.
  for (const { cues } of list.cues)
    Object.assign(cues[0]?.values ?? {}, { "stage name": "", "stage id": "none" });
  // The new revision changes only the first caption, so one update is expected. Neither the
  // changed nor the unchanged caption may get its Stage back.
  active = qlabShow([{ id: "1", en: "Changed." }, ...numberedLines(2).slice(1)], "8");
  expect(await update(options)).toMatchObject({ ok: true, updated: 1 });
  expect(stageNames()).toEqual(["", ""]);
});

test.each([
  {
    name: "QLab quit",
    obstruct: () => {
      model.onEvent = (event) => {
        if (event === "set stage name") model.isRunning = false;
      };
    },
  },
  {
    name: "the Stage didn't exist yet",
    obstruct: () => {
      workspace.stages = [];
    },
  },
])(
  "if $name before the captions were on their Stage, an update after a restart puts them there",
  async ({ obstruct }) => {
    const options = { projectionOutputs: [{ language: "en", qlabStageName: "Balcony" }] };
    const transfer = await dragAll(options);
    const { stages } = workspace;
    obstruct();
    expect(await service.readbackNativeTransfer(transfer).catch(() => false)).toBe(false);
    model.onEvent = () => undefined;
    model.isRunning = true;
    workspace.stages = stages;
    // The Script cues are written before the Stages, so at this point only the Stages are missing.
    expect(childrenOf(list.cues)).toEqual(new Set(["Text,Script"]));
    // A new service remembers no pending drop, so the update has to recognise the missing Stages
    // without that record.
    service = new QlabAuthoringService({ access, activePackage: () => active, canAuthor: () => true });
    expect(await update(options)).toMatchObject({ ok: true, updated: 2 });
    expect(stageNames()).toEqual(["Balcony", "Balcony"]);
  },
);

test("a drop from another show is ignored", async () => {
  const transfer = await dragAll();
  active = qlabShow(numberedLines(2));
  // Resets the count after the drag, so that zero proves the refused drop sent QLab no event at
  // all.
  model.eventCount = 0;
  expect(await service.readbackNativeTransfer(transfer)).toBe(false);
  expect(model.eventCount).toBe(0);
});
