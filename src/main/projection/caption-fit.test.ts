import { createBlackProjectionModel } from "@lanternquill/projection-core/display/renderer-model";
import { expect, test } from "vitest";
import { findFittingPhraseStarts, fitCaption } from "./caption-fit";

const { visual } = createBlackProjectionModel();
const sentence = "Besides, Mr. Worthing has not quite finished yet. ";

const fitOf = (text: string, canvas = { width: 1920, height: 1080 }) =>
  fitCaption({ text, roleLabel: null, visual }, canvas);

test("leaves a caption alone that fits at the size of its output", () => {
  expect(fitOf(sentence)).toBeUndefined();
});

test("makes a longer caption just as small as it has to be", () => {
  const sizes = [3, 4, 5].map((times) => fitOf(sentence.repeat(times))?.fontSizePx ?? 58);
  expect(sizes).toEqual([...sizes].sort((a, b) => b - a));
  expect(fitOf(sentence.repeat(4))).toMatchObject({ maxLines: 2 });
});

test("gives more lines than the output has to a text that brings them, or that would get too small", () => {
  expect(fitOf("- Who's there?\n- Me.\n- Who?")).toEqual({ fontSizePx: 58, maxLines: 3 });
  expect(fitOf(sentence.repeat(9))).toMatchObject({ maxLines: 3 });
});

test("a low canvas counts as well", () => {
  const lowCanvas = { width: 1920, height: 120 };
  expect(fitOf("- Who's there?\n- Me.", lowCanvas)?.fontSizePx).toBeLessThan(58);
  expect(fitOf("Who's there?", lowCanvas)).toBeUndefined();
});

test("a Japanese caption that gets smaller keeps its phrases whole", () => {
  const text = "両親を失ったと言いましたが、むしろ両親の方が私を失くしたようなのです。".repeat(3);
  const captionFit = fitOf(text);
  expect(captionFit).toMatchObject({ maxLines: 2 });
  expect(findFittingPhraseStarts({ text, visual, captionFit }, { width: 1920, height: 1080 })).toBeDefined();
});
