import { createBlackProjectionModel } from "@lanternquill/projection-core/display/renderer-model";
import { expect, test } from "vitest";
import { findFittingPhraseStarts, fitCaption } from "./caption-fit";

const { visual } = createBlackProjectionModel();
const sentence = "Besides, Mr. Worthing has not quite finished yet. ";

const fitOf = (text: string, canvas = { width: 1920, height: 1080 }) =>
  fitCaption({ text, roleLabel: null, visual }, canvas);

test("a caption that fits keeps the size of its output", () => {
  expect(fitOf(sentence)).toEqual({ fontSizePx: 58, maxLines: 2 });
});

test("a longer caption is only made as small as necessary", () => {
  const sizes = [3, 4, 5].map((times) => fitOf(sentence.repeat(times)).fontSizePx);
  expect(sizes).toEqual([...sizes].sort((a, b) => b - a));
  expect(fitOf(sentence.repeat(4))).toMatchObject({ maxLines: 2 });
});

test("a caption gets more lines than its output has if its text contains them, or if it would become too small", () => {
  expect(fitOf("- Who's there?\n- Me.\n- Who?")).toEqual({ fontSizePx: 58, maxLines: 3 });
  expect(fitOf(sentence.repeat(9))).toMatchObject({ maxLines: 3 });
});

test("the height of the canvas limits the size, too", () => {
  const lowCanvas = { width: 1920, height: 120 };
  expect(fitOf("- Who's there?\n- Me.", lowCanvas).fontSizePx).toBeLessThan(58);
  expect(fitOf("Who's there?", lowCanvas).fontSizePx).toBe(58);
});

test.each([
  ["is too long", "両親を失ったと言いましたが、むしろ両親の方が私を失くしたようなのです。".repeat(3)],
  ["would just fit", "婚約とは、若い娘にとって不意の出来事であるべきです。嬉しいにせよ、嬉しくないにせよ。"],
])("phrases aren't split in a Japanese caption that %s", (_, text) => {
  const canvas = { width: 1920, height: 1080 };
  const model = { text, roleLabel: null, visual: { ...visual, fontSizePx: 78 } };
  const captionFit = fitCaption(model, canvas);
  expect(captionFit).toMatchObject({ maxLines: 2 });
  expect(findFittingPhraseStarts({ ...model, captionFit }, canvas)).toBeDefined();
});

test("no caption is too long for a small canvas", () => {
  const canvas = { width: 384, height: 96 };
  const model = { text: sentence.repeat(6), roleLabel: "Gwendolen", visual };
  const { fontSizePx, maxLines } = fitCaption(model, canvas);
  expect(fontSizePx).toBeGreaterThan(5);
  expect(fontSizePx * maxLines * visual.lineHeight).toBeLessThan(canvas.height);
});
