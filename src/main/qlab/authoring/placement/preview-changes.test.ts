/*
 * Checks what the preview decides for a selected caption, how new captions get their numbers, and
 * what changes the target's fingerprint. All the cases start from one show with three lines.
 * `placedCaption` makes the cue that QLab would report for a row, and `readbackOf` combines such
 * cues with other numbers that are in use in the workspace.
 */
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { describe, expect, test } from "vitest";
import { placedCaption, readbackOf } from "../../../../../tests/builders/placed-caption";
import { numberedLines, qlabShow } from "../../../../../tests/builders/qlab-show";
import type { QlabAuthoringReadbackCue } from "../reading/readback-records";
import { resolveAuthoringCueNumbers } from "./cue-numbers";
import { previewChanges } from "./preview-changes";
import { targetFingerprint } from "./target-fingerprint";
import { stableMarker } from "./transfer-marker";

const rows = qlabShow(numberedLines(3)).verified.qlabPrepared?.rows ?? [];
const [first, second] = rows as [QlabProjectionCueRow, QlabProjectionCueRow, QlabProjectionCueRow];
const placed = placedCaption(first);
/**
 * Keeps only the first child, which leaves out the Script cue.
 */
const withoutBridge = { ...placed, children: placed.children.slice(0, 1) };
const transfer = stableMarker("5f0c2a44-8a0b-4c39-9d6a-2b9c3a7f1e10", "line:1");

/**
 * Returns the action of the first change. The check of the counts also requires that all selected
 * captions got this same action, so one value is enough for a selection of two.
 */
const actionFor = (
  cues: readonly QlabAuthoringReadbackCue[],
  { numbers = {}, overwriteSettings = false, selected = [first] } = {},
) => {
  const selectedStableCueKeys = selected.map(({ stableCueKey }) => stableCueKey ?? "");
  const request = { selectedStableCueKeys, overwriteSettings };
  const { changes, counts } = previewChanges(request, selected, readbackOf(cues, numbers));
  const actions = changes.map(({ action }) => action);
  expect(counts).toMatchObject({ selected: selected.length, [actions[0] ?? ""]: actions.length });
  return actions[0];
};

// The copy has an empty number, so it is the shared key that leads to the conflict, whichever
// check reports it. A number in `numbers` belongs to a cue that isn't a caption, so no other
// number is sought for the new caption. The missing Script cue is a conflict or an update
// depending only on the drag's marker in the notes. In the last case, " 1" keeps its space while
// numbers are resolved, but the preview trims it and finds "1" twice.
test.each<{ name: string; cues: readonly QlabAuthoringReadbackCue[]; action: string; options?: object }>([
  { name: "nothing is there", cues: [], action: "create" },
  { name: "the caption is there", cues: [placed], action: "update" },
  { name: "it has another number in QLab", cues: [{ ...placed, cueNumber: "Q7" }], action: "update" },
  {
    name: "it is there twice",
    cues: [placed, { ...placed, uniqueId: "copy", cueNumber: "" }],
    action: "conflict",
  },
  {
    name: "its number is the designer’s",
    cues: [],
    options: { numbers: { "1": "rain" } },
    action: "conflict",
  },
  { name: "it was given a wait", cues: [{ ...placed, preWait: 2 }], action: "conflict" },
  {
    name: "it was given a wait that may be overwritten",
    cues: [{ ...placed, preWait: 2 }],
    options: { overwriteSettings: true },
    action: "update",
  },
  { name: "its Script cue was deleted", cues: [withoutBridge], action: "conflict" },
  {
    name: "it was dragged in and has no Script cue yet",
    cues: [{ ...withoutBridge, notes: `${placed.notes} | ${transfer}` }],
    action: "update",
  },
  {
    name: "two selected captions have one number",
    cues: [],
    options: { selected: [first, { ...second, cueNumber: " 1" }] },
    action: "conflict",
  },
])("when $name: $action", ({ cues, action, options }) => {
  expect(actionFor(cues, options)).toBe(action);
});

// No row is passed for the key, yet the key still gets a change, so the operator sees why the
// caption can't be sent.
test("a caption that the options leave out is a conflict", () => {
  const { changes } = previewChanges({ selectedStableCueKeys: ["line:1"] }, [], readbackOf([]));
  expect(changes).toEqual([
    {
      stableCueKey: "line:1",
      action: "conflict",
      reason: "This cue is not exportable under the selected QLab options.",
      changedFields: [],
    },
  ]);
});

describe("a new caption whose number another caption has gets the next free one", () => {
  const long = "x".repeat(64);

  // A number may have 64 characters. For the longest one, the suffix ".1" takes two of them, so 62
  // of the original remain. In the second case "a1.1" is in use, which also rules out "A1.1", and
  // the count goes on to 2.
  test.each<{ number: string; others: Readonly<Record<string, string>>; expected: string }>([
    { number: "A1", others: {}, expected: "A1.1" },
    { number: "A1", others: { "a1.1": "rain" }, expected: "A1.2" },
    { number: long, others: {}, expected: `${"x".repeat(62)}.1` },
  ])("$number beside $others becomes $expected", ({ number, others, expected }) => {
    // The holder has the number in lower case, so the rows with "A1" also check that case is
    // ignored when the holder is looked up.
    const holder = { ...placed, cueNumber: number.toLowerCase() };
    const [row] = resolveAuthoringCueNumbers(
      [{ ...second, cueNumber: number }],
      readbackOf([holder], others),
    );
    expect(row?.cueNumber).toBe(expected);
  });
});

test("the fingerprint changes with any number of the workspace and with anything in a selected caption", () => {
  const fingerprint = (cues: readonly QlabAuthoringReadbackCue[], numbers = {}) =>
    targetFingerprint(readbackOf(cues, numbers), ["line:1"]);
  const other = placedCaption(second);
  const before = fingerprint([placed, other], { rain: "r", wind: "w" });
  // Two things differ here without effect: the text of a caption that isn't selected, and the
  // order in which the numbers are listed.
  expect(fingerprint([placed, { ...other, text: "Changed" }], { wind: "w", rain: "r" })).toBe(before);
  // The number that is gone belonged to neither caption, but it still counts, because it affects
  // which numbers are free.
  expect(fingerprint([placed, other], { rain: "r" })).not.toBe(before);
  expect(fingerprint([{ ...placed, qName: "Mine" }, other], { rain: "r", wind: "w" })).not.toBe(before);
});
