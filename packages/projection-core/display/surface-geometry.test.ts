/*
 * Checks the geometry of the reference canvas and the test for text that leaves the safe area. The
 * canvas cases cover fitting, centring and unusable sizes. The fit cases change one measurement at
 * a time from a layout that fits, so each result has a single cause.
 */
import { expect, test } from "vitest";
import {
  calculateProjectionSourceCanvasLayout,
  describeProjectionCanvas,
  evaluateProjectionViewportFit,
  type ProjectionViewportMeasurements,
} from "./surface-geometry";

test("centres the reference canvas and makes it completely visible", () => {
  // The width decides: 1280 / 1920 is about 0.667, less than 1024 / 1080 with about 0.948. The
  // centre is half of the window, 640 and 512.
  const sizes = { viewportWidth: 1280, viewportHeight: 1024, sourceWidth: 1920, sourceHeight: 1080 };
  expect(calculateProjectionSourceCanvasLayout(sizes)).toEqual({
    width: 1920,
    height: 1080,
    left: 640,
    top: 512,
    scale: 1280 / 1920,
  });
  expect(calculateProjectionSourceCanvasLayout({ ...sizes, viewportHeight: 0 })).toBeNull();
  expect(
    calculateProjectionSourceCanvasLayout({ ...sizes, sourceWidth: Number.POSITIVE_INFINITY }),
  ).toBeNull();
});

// A missing window gives the scale null, but a window without width gives 0. Neither has a
// percentage.
test.each([
  { viewport: undefined, scale: null, percent: null },
  { viewport: { width: 960, height: 900 }, scale: 0.5, percent: "50%" },
  { viewport: { width: 1280, height: 900 }, scale: 1280 / 1920, percent: "66.7%" },
  { viewport: { width: 0, height: 900 }, scale: 0, percent: null },
])("formats the canvas size at $percent", ({ viewport, ...description }) => {
  expect(describeProjectionCanvas({ width: 1920, height: 1080 }, viewport)).toEqual({
    dimensions: "1920 × 1080 px",
    ...description,
  });
});

/**
 * Scroll and client sizes are equal, so nothing is cut off.
 */
const inPlace = { scrollWidth: 800, clientWidth: 800, scrollHeight: 100, clientHeight: 100 };
/**
 * The content touches the left and right edges of the safe area, so a left edge of 92 is exactly 8
 * px outside. Changes go to the second text block to prove that more than the first is checked.
 */
const measure = (changes: {
  readonly content?: Partial<ProjectionViewportMeasurements["content"]>;
  readonly textBlock?: Partial<typeof inPlace>;
}): ProjectionViewportMeasurements => ({
  safe: { top: 100, right: 900, bottom: 500, left: 100 },
  content: { top: 200, right: 900, bottom: 300, left: 100, ...inPlace, ...changes.content },
  textBlocks: [inPlace, { ...inPlace, ...changes.textBlock }],
});

// The tolerance is 16 % of the font size, but at least 8 px. A 40 px font would give 6.4 and gets
// 8, while 140 px gives 22.4, so 22 px outside still fits. A deviation equal to the tolerance is
// accepted.
test.each([
  {
    name: "8 px outside the safe area with a 40 px font",
    fontSizePx: 40,
    measurements: measure({ content: { left: 92 } }),
    fit: "fit",
  },
  {
    name: "more than 8 px outside the safe area",
    fontSizePx: 40,
    measurements: measure({ content: { left: 91.5 } }),
    fit: "overflow",
  },
  {
    name: "22 px outside the safe area with a 140 px font",
    fontSizePx: 140,
    measurements: measure({ content: { bottom: 522 } }),
    fit: "fit",
  },
  {
    name: "a caption that is cut off",
    fontSizePx: 40,
    measurements: measure({ textBlock: { scrollHeight: 109 } }),
    fit: "overflow",
  },
  {
    name: "content wider than its element",
    measurements: measure({ content: { scrollWidth: 809 } }),
    fit: "overflow",
  },
  {
    name: "content outside the safe area during a blackout",
    mode: "blackout",
    measurements: measure({ content: { left: -900 } }),
    fit: "fit",
  },
] as const)("$name: $fit", ({ fit, ...input }) => {
  // The default mode stands before the spread, so that a row can replace it.
  expect(evaluateProjectionViewportFit({ mode: "cue", ...input })).toBe(fit);
});
