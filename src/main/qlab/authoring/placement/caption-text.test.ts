import { buildQlabProjectionManifest } from "@lanternquill/runtime-client/qlab/pack-builder";
import { expect, test } from "vitest";
import { JOB_ID, placedCaption } from "../../../../../tests/builders/placed-caption";
import { captionTextEqual, qlabCaptionTextMatches, retainPlacedCaptionLayout } from "./caption-text";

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
  const placed = { ...placedCaption(row), fixedWidth: 800, fontSize: 40 };
  const kept = retainPlacedCaptionLayout(row, placed, pack);
  // 800 pixels minus the margins hold 36 characters that are 20 wide. The lines are balanced.
  expect(kept.text).toBe(
    "HAMLET\nWhether ’tis nobler in the\nmind to suffer the slings and\narrows of outrageous fortune",
  );
  expect(kept.projectionOutputs[0]?.text).toBe(kept.text);
  expect(qlabCaptionTextMatches({ ...placed, text: kept.text }, row)).toBe(true);
  expect(qlabCaptionTextMatches({ ...placed, text: "HAMLET\nTo be" }, row)).toBe(false);
});
