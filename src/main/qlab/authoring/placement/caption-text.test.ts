/*
 * Checks the comparison of caption texts and the fitting of new rows to captions that are already
 * in QLab. Manifests come from the real pack builder, and `placedCaption` turns a row into the cue
 * that QLab would report. The layout tests pass such a cue to `retainPlacedCaptionLayout` along
 * with a row, so the result depends on both the cue's state and the manifest.
 */
import { buildQlabProjectionManifest } from "@lanternquill/runtime-client/qlab/pack-builder";
import type { QlabCaptionPosition } from "@lanternquill/runtime-client/qlab/record-fields";
import { expect, test } from "vitest";
import { JOB_ID, placedCaption } from "../../../../../tests/builders/placed-caption";
import { captionTextEqual, qlabCaptionTextMatches, retainPlacedCaptionLayout } from "./caption-text";

// A break may stand for a space or for nothing, but it doesn't absorb a space after it when the
// other text has no break there. So "To\n be" differs from "To be": the break uses up the other
// text's space, then the remaining space meets "b". When both texts break at the same place, all
// the white space around it is skipped, as in the dialogue case.
test.each([
  { one: "To be, or not", other: "To be,\nor not", isSame: true },
  { one: "生きるべきか", other: "生きる\r\nべきか", isSame: true },
  { one: "生き\nるべきか", other: "生きるべ\nきか", isSame: true },
  { one: "To   be ", other: "\nTo be", isSame: true },
  { one: "To be", other: "Tobe", isSame: false },
  { one: "To\n be", other: "To be", isSame: false },
  { one: "To be", other: "To be, or", isSame: false },
  { one: "- Yes.\n - No.", other: "- Yes.\n- No.", isSame: true },
  { one: null, other: "", isSame: true },
])("$one has the same words as $other: $isSame", ({ one, other, isSame }) => {
  expect(captionTextEqual(one, other)).toBe(isSame);
});

const en = "Whether ’tis nobler in the mind to suffer the slings and arrows of outrageous fortune";
const pack = buildQlabProjectionManifest({
  jobId: JOB_ID,
  payload: { script: { masterLang: "en", lines: [{ id: "1", role: "HAMLET", translations: { en } }] } },
  options: { projectionOutputs: [{ language: "en" }], showSpeakerName: true },
});

test("the lines of a caption are broken for its width in QLab", () => {
  const [row] = pack.rows;
  if (!row) throw new Error("The script has a line.");
  // The sizes are set on the cue itself, which is read only when none of its children stands for
  // the output. Because the font size is a number and not null, the placed text is replaced
  // instead of kept.
  const placed = { ...placedCaption(row), fixedWidth: 800, fontSize: 40 };
  const kept = retainPlacedCaptionLayout(row, placed, pack);
  // 800 pixels minus the margins hold 36 characters that are 20 wide. The lines are balanced.
  expect(kept.text).toBe(
    "HAMLET\nWhether ’tis nobler in the\nmind to suffer the slings and\narrows of outrageous fortune",
  );
  expect(kept.projectionOutputs[0]?.text).toBe(kept.text);
  // The row still has its own line breaks here, so this passes only because breaks are ignored.
  expect(qlabCaptionTextMatches({ ...placed, text: kept.text }, row)).toBe(true);
  expect(qlabCaptionTextMatches({ ...placed, text: "HAMLET\nTo be" }, row)).toBe(false);
});

/** Each language in its usual position, when these are shown together on one Stage. */
const stacked = (...positions: readonly QlabCaptionPosition[]) => {
  const texts = { en: "Who’s there?", de: "Wer da?", fr: "Qui va là ?" };
  // Languages are taken in a fixed order and ids follow the index, so English is `output-1`
  // however many positions are given. That is how an output is recognised as the same one after
  // languages are added.
  const languages = Object.keys(texts).slice(0, positions.length);
  return buildQlabProjectionManifest({
    jobId: JOB_ID,
    payload: { script: { masterLang: "en", lines: [{ id: "1", translations: texts }] } },
    options: {
      projectionOutputs: languages.map((language, index) => ({
        id: `output-${index + 1}`,
        language,
        captionPosition: positions[index],
      })),
    },
    includeDozSync: true,
  });
};

// With one language, English stays in the middle, so German, which wants the middle, gets the top
// position that English leaves free. With two, German stays at the bottom and French gets the
// middle instead.
test.each([
  { name: "one language", before: stacked("middle_center") },
  { name: "two languages", before: stacked("top_center", "bottom_center") },
])("languages that are added to a caption with $name don't cover it", ({ before }) => {
  const after = stacked("top_center", "middle_center", "bottom_center");
  const [[old], [row]] = [before.rows, after.rows];
  if (!old || !row) throw new Error("The script has a line.");
  const { projectionOutputs } = retainPlacedCaptionLayout(row, placedCaption(old), after);
  const added = projectionOutputs.slice(old.projectionOutputs.length);
  // Placed languages are counted at their old heights, because their cues don't move. If a new
  // text covered one of them, the set would have fewer heights than the new row.
  const heights = [...old.projectionOutputs, ...added].map(({ qlab }) => qlab.translationY);
  expect(new Set(heights)).toEqual(new Set(row.projectionOutputs.map(({ qlab }) => qlab.translationY)));
});
