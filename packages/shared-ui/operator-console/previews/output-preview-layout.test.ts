/*
 * Checks how a frame is fitted into its slot and which layout a set of outputs gets, with the edge
 * cases of both.
 */
import { expect, test } from "vitest";
import {
  containOperatorPreviewAspectRatio,
  resolveOperatorOutputPreviewLayout,
} from "./output-preview-layout";

// At 1000 by 400 and ratio 2 the height limits: 400 × 2 = 800. An unusable ratio counts as 16:9,
// and an empty slot as 1 by 1 px.
test.each([
  { slot: [1000, 400], ratio: 2, frame: [800, 400] },
  { slot: [400, 1000], ratio: 16 / 9, frame: [400, 225] },
  { slot: [1600, 900], ratio: 16 / 9, frame: [1600, 900] },
  { slot: [1600, 1600], ratio: Number.NaN, frame: [1600, 900] },
  { slot: [0, 0], ratio: 0, frame: [1, 0.5625] },
] as const)("a frame of $ratio fits into $slot", ({ slot: [width, height], ratio, frame }) => {
  // Relies on the width coming before the height in the result.
  expect(Object.values(containOperatorPreviewAspectRatio(width, height, ratio))).toEqual(frame);
});

// 4000 by 1000 is exactly 4, which still counts as a strip. 2560 by 1080 is about 2.4, and a
// height of 0 doesn't count either.
test.each([
  { layout: "empty", outputs: [] },
  { layout: "single", outputs: [[1920, 1080]] },
  {
    layout: "split",
    outputs: [
      [1920, 240],
      [1920, 240],
    ],
  },
  {
    layout: "stacked",
    outputs: [
      [1920, 240],
      [1920, 240],
      [4000, 1000],
    ],
  },
  {
    layout: "focused",
    outputs: [
      [1920, 240],
      [1920, 240],
      [2560, 1080],
    ],
  },
  {
    layout: "focused",
    outputs: [
      [1920, 240],
      [1920, 240],
      [1920, 0],
    ],
  },
] as const)("$outputs are $layout", ({ layout, outputs }) => {
  const shapes = outputs.map(([sourceWidth, sourceHeight]) => ({ sourceWidth, sourceHeight }));
  expect(resolveOperatorOutputPreviewLayout(shapes)).toBe(layout);
});
