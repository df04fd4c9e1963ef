/*
 * Checks which rows a selection yields and when it is refused. The manifest comes from the same
 * show as the signed cues, so they agree until a case alters the first row, which is that of line
 * a.
 */
import type {
  QlabProjectionCueRow,
  QlabProjectionPackManifest,
} from "@lanternquill/runtime-client/qlab/pack-manifest";
import { expect, test } from "vitest";
import { qlabShow } from "../../../../../tests/builders/qlab-show";
import { validateSelectedRows } from "./selected-rows";

/**
 * Line c has German words but a blank text in the master language, and gets no row.
 */
const show = qlabShow([
  { id: "a", en: "Who’s there?", de: "Wer da?" },
  { id: "b", en: "[thunder]", type: "accessibility caption" },
  { id: "c", en: " ", de: "Nichts" },
]);
const pack = show.verified.qlabPrepared as QlabProjectionPackManifest;

const select = (keys: readonly string[], changes: Partial<QlabProjectionCueRow> = {}) => {
  const [row, ...others] = pack.rows;
  return validateSelectedRows(
    show,
    { ...pack, rows: [{ ...row, ...changes } as QlabProjectionCueRow, ...others] },
    keys,
  );
};

// The keys are given in reverse to show that their order has no effect. Line c is signed but has
// no row, so it is skipped instead of refused.
test("gives the rows in the order of the show, without what is not exported", () => {
  const rows = select(["line:c", "line:b", "line:a"]);
  expect(rows.map(({ lineId, text }) => [lineId, text])).toEqual([
    ["a", "Who’s there?"],
    ["b", "[ thunder ]"],
  ]);
});

const [output] = pack.rows[0]?.projectionOutputs ?? [];

// Cases without keys select line a, the altered row. The last one gives that row the key of line
// b, so two rows share the selected key.
test.each<{ name: string; keys?: readonly string[]; changes?: Partial<QlabProjectionCueRow>; code?: string }>(
  [
    { name: "a utility cue", keys: ["job:1:utility:blackout"], code: "invalid_request" },
    { name: "a caption that is not in the show", keys: ["line:x"] },
    { name: "another place in the show", changes: { targetIndex: 1 } },
    { name: "another text", changes: { textByLanguage: { en: "Who is there?" } } },
    { name: "a text in a language that was not signed", changes: { textByLanguage: { fr: "Qui est là ?" } } },
    { name: "a missing output", changes: { projectionOutputs: [] } },
    {
      name: "an output with another text",
      changes: { projectionOutputs: output ? [{ ...output, text: "Hi" }] : [] },
    },
    { name: "a caption that stands there twice", changes: { stableCueKey: "line:b" }, keys: ["line:b"] },
  ],
)("refuses $name", ({ keys = ["line:a"], changes, code = "source_changed" }) => {
  expect(() => select(keys, changes)).toThrow(expect.objectContaining({ name: "AuthoringFailure", code }));
});
