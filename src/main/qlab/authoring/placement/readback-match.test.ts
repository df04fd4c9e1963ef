/*
 * Checks the comparison between cues read back from QLab and the manifest rows they were placed
 * from. A row is built from a one-line script, placedCaption turns it into the cue that a correct
 * placement would leave, and a test changes one detail of that cue before it asks for the verdict.
 * The three rows near the top are shared, so changes return copies and never touch the placed cue.
 * Further tests cover the message of the Script cue, the settings that an update must keep and the
 * marker of a drag.
 */
import { buildQlabProjectionManifest } from "@lanternquill/runtime-client/qlab/pack-builder";
import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import { describe, expect, test } from "vitest";
import { JOB_ID, placedCaption } from "../../../../../tests/builders/placed-caption";
import { UNFINISHED_CAPTION } from "../reading/place-script";
import type { QlabAuthoringReadbackCue } from "../reading/readback-records";
import { matchesFlatBridgeMessage, preservedQlabSettingsMatch, readbackRowMatches } from "./readback-match";
import { stableMarker } from "./transfer-marker";

/**
 * Builds the single row of a one-line show. The first output gets the id output-1 and the second
 * output-10, so that one id is the beginning of the other and a comparison by prefix would confuse
 * them. A third output would repeat output-10, so pass at most two.
 */
const rowOf = ({ type = "dialogue", outputs = ["en"], includeDozSync = true }): QlabProjectionCueRow => {
  const { rows } = buildQlabProjectionManifest({
    jobId: JOB_ID,
    includeDozSync,
    payload: {
      script: {
        masterLang: "en",
        lines: [{ id: "1", type, translations: { en: "Who’s there?", de: "Wer da?" } }],
      },
    },
    options: {
      projectionOutputs: outputs.map((language, index) => ({
        id: `output-${index === 0 ? 1 : 10}`,
        language,
        captionPosition: index === 0 ? "top_center" : "bottom_center",
      })),
      stageDirectionMode: "memo",
    },
  });
  if (!rows[0]) throw new Error("The script has a line.");
  return rows[0];
};

/**
 * Its placed cue has the Text cue of output-1 at index 0, that of output-10 at index 1 and the
 * Script cue at index 2. The tests below rely on these positions.
 */
const group = rowOf({ outputs: ["en", "de"] });
const single = rowOf({ includeDozSync: false });
const memo = rowOf({ type: "sd" });

type Change = (cue: QlabAuthoringReadbackCue) => QlabAuthoringReadbackCue;

/**
 * Replaces properties of the child at one index and leaves the others as they are. An index
 * without a child changes nothing, and a test that expects a match would then pass without testing
 * anything.
 */
const withChild =
  (index: number, changes: object): Change =>
  (cue) => ({
    ...cue,
    children: cue.children.map((child, at) => (at === index ? { ...child, ...changes } : child)),
  });

test.each([
  { name: "a Group of two outputs", row: group },
  { name: "one Text cue", row: single },
  { name: "a Memo", row: memo },
])("a caption as it was written matches: $name", ({ row }) => {
  expect(readbackRowMatches(placedCaption(row), row)).toBe(true);
});

// Each change starts from a cue that matches, as the test above proves, so a refusal comes from
// that change alone. With the longer id, both children claim output-10 and none is left for
// output-1.
test.each<{ name: string; row: QlabProjectionCueRow; change: Change }>([
  { name: "another text", row: single, change: (cue) => ({ ...cue, text: "Who is there?" }) },
  { name: "another layer", row: single, change: (cue) => ({ ...cue, layer: 1 }) },
  { name: "a wait", row: single, change: (cue) => ({ ...cue, preWait: 0.5 }) },
  { name: "another name of a Memo", row: memo, change: (cue) => ({ ...cue, qName: "Mine" }) },
  { name: "a Group that plays in turn", row: group, change: (cue) => ({ ...cue, groupMode: "playlist" }) },
  { name: "a missing output", row: group, change: (cue) => ({ ...cue, children: cue.children.slice(1) }) },
  {
    name: "the output with a longer id",
    row: group,
    change: withChild(0, { notes: "Lanternquill projection child cue: output-10" }),
  },
  { name: "a child that ends others", row: group, change: withChild(1, { fadeAndStopOthers: 1 }) },
  { name: "a Script cue of another’s making", row: group, change: withChild(2, { scriptSource: "beep" }) },
  {
    name: "two Script cues",
    row: group,
    // The slice from index 2 holds just the Script cue, so the Group ends up with a second copy of
    // it and is otherwise intact.
    change: (cue) => ({ ...cue, children: [...cue.children, ...cue.children.slice(2)] }),
  },
  {
    name: "a text for an output that is gone",
    row: single,
    // Takes the child of output-10, while this row has only output-1. Its text isn't empty, which
    // is what makes it a stray caption.
    change: (cue) => ({ ...cue, children: placedCaption(group).children.slice(1, 2) }),
  },
])("does not match: $name", ({ row, change }) => {
  expect(readbackRowMatches(change(placedCaption(row)), row)).toBe(false);
});

// The row has one output but the cue still has children for two. Emptying the second child keeps
// it from counting as stray. The first child takes the translationY of the new row, because its
// appearance is compared with that row and not with the one it was placed from.
test("an output that was deselected may leave an empty Text cue", () => {
  const row = rowOf({});
  const placed = placedCaption(group);
  const emptied = withChild(1, { text: "" })(placed);
  const first = withChild(0, { translationY: row.projectionOutputs[0]?.qlab.translationY })(emptied);
  expect(readbackRowMatches(first, row)).toBe(true);
});

// The slice keeps both Text cues and drops the Script cue. Without a Script cue the answer is the
// value of stagedNative, which is false by default.
test("only a Group that is being dragged in may lack its Script cue", () => {
  const placed = placedCaption(group);
  const dragged = { ...placed, children: placed.children.slice(0, 2) };
  expect(readbackRowMatches(dragged, group, { stagedNative: true })).toBe(true);
  expect(readbackRowMatches(dragged, group)).toBe(false);
});

describe("the look of a caption", () => {
  const displayStyle = {
    fontFamily: "Arial",
    fontSize: 72,
    textColor: "#FFcc00",
    horizontalPercent: 50,
    verticalPercent: 50,
    canvasWidth: 1920,
    canvasHeight: 1080,
  } as const;
  const [output] = single.projectionOutputs;
  if (!output) throw new Error("The row has an output.");
  // The argument is spread last, so a case can add a style or a stage, or replace the zero
  // translations.
  const styled = (qlab: object) => ({
    ...single,
    projectionOutputs: [{ ...output, qlab: { ...output.qlab, translationX: 0, translationY: 0, ...qlab } }],
  });
  const arial = { fontFamily: "Arial", fontName: "ArialMT" };
  // What QLab reports for the style above. The colour differs from it in upper and lower case
  // only, and the width equals canvasWidth, so the unchanged case shows that case doesn't matter.
  const look = {
    translationX: 0,
    translationY: 0,
    ...arial,
    fontRuns: [arial],
    fontSize: 72,
    textColor: "#ffcc00",
    fixedWidth: 1920,
  };

  // A translation may be off by 0.00009 but not by 0.0001. A further font run is accepted for
  // Hiragino Sans but not for Menlo, and a cue without font runs is refused.
  test.each([
    { seen: {}, isSame: true },
    { seen: { translationX: 0.000_09 }, isSame: true },
    { seen: { translationX: 0.0001 }, isSame: false },
    { seen: { fixedWidth: 1919.9 }, isSame: false },
    { seen: { textColor: null }, isSame: false },
    {
      seen: { fontRuns: [arial, { fontFamily: "Hiragino Sans", fontName: "HiraginoSans-W3" }] },
      isSame: true,
    },
    { seen: { fontRuns: [arial, { fontFamily: "Menlo", fontName: "Menlo-Regular" }] }, isSame: false },
    { seen: { fontRuns: [] }, isSame: false },
  ])("with $seen is the expected one: $isSame", ({ seen, isSame }) => {
    const row = styled({ displayStyle });
    expect(readbackRowMatches({ ...placedCaption(row), ...look, ...seen }, row)).toBe(isSame);
  });

  // A named stage has to be the one seen. With useDefaultStage set to true the name doesn't
  // matter, but there must be a stage. If neither is given, the cue may be on Main.
  test.each([
    { expected: { stageName: "Balcony" }, seen: { stageName: "Balcony", stageId: "B" }, isSame: true },
    { expected: { stageName: "Balcony" }, seen: {}, isSame: false },
    { expected: { useDefaultStage: true }, seen: { stageName: "Main", stageId: "A" }, isSame: true },
    { expected: { useDefaultStage: true }, seen: {}, isSame: false },
    { expected: { useDefaultStage: false }, seen: { stageName: "Main", stageId: "A" }, isSame: false },
    { expected: {}, seen: { stageName: "Main", stageId: "A" }, isSame: true },
  ])("on the stage $seen where $expected is asked for: $isSame", ({ expected, seen, isSame }) => {
    const row = styled(expected);
    expect(readbackRowMatches({ ...placedCaption(row), ...seen }, row)).toBe(isSame);
  });
});

// The order of members doesn't count, but their types do. A member that is null must still be
// present: without b the payload has one member instead of two.
test.each([
  { payload: { a: 1, b: null }, isSame: true },
  { payload: { a: "1", b: null }, isSame: false },
  { payload: { a: 1 }, isSame: false },
  { payload: { a: 1, b: null, c: 2 }, isSame: false },
])("$payload is the expected message: $isSame", ({ payload, isSame }) => {
  expect(matchesFlatBridgeMessage(payload, '{"b":null,"a":1}')).toBe(isSame);
});

test("an update that keeps the settings may change texts only", () => {
  const before = placedCaption(group);
  expect(preservedQlabSettingsMatch(before, withChild(0, { text: "New" })(before))).toBe(true);
  expect(preservedQlabSettingsMatch(before, withChild(0, { fadeAndStopOthersTime: 0.5 })(before))).toBe(
    false,
  );
  expect(preservedQlabSettingsMatch(before, { ...before, children: before.children.slice(1) })).toBe(false);
  // The first child is now marked as left behind by an interrupted run, so its absence afterwards
  // is accepted. The same absence is refused in the line before, where the child has its usual
  // notes.
  const interrupted = withChild(0, { notes: UNFINISHED_CAPTION })(before);
  expect(preservedQlabSettingsMatch(interrupted, { ...before, children: before.children.slice(1) })).toBe(
    true,
  );
});

// The transfer id stands in the marker as it is, while the key of the caption is encoded. The key
// has a letter outside ASCII to cover that.
test("the marker of a drag identifies the transfer and the caption", () => {
  expect(stableMarker("ID", "line:ä?")).toBe("Lanternquill native drag v1 transfer=ID cue=bGluZTrDpD8");
});
