/*
 * Checks the arithmetic that sizes, restores and moves projection windows, using plain rectangles
 * and no window. Each table feeds its rows to one pure function and compares whole rectangles or
 * exact ratios. The expected values are literal numbers, so a changed default coverage or move
 * step makes cases here fail.
 */
import { expect, test } from "vitest";
import {
  fitProjectionWindowBounds,
  nudgeProjectionWindowBounds,
  resolveProjectionWindowAspectRatio,
  restoreProjectionWindowBounds,
  type WindowBounds,
} from "./window-layout";

const bounds = (x: number, y: number, width: number, height: number): WindowBounds => ({
  x,
  y,
  width,
  height,
});
const fullHd = bounds(0, 0, 1920, 1080);
/**
 * Equals the module's default ratio, so rows with an unusable ratio must give the same rectangle
 * as a correct one.
 */
const wide = 16 / 9;

// In the first row, 82% of the area is 1574 by 885 after rounding down. At 16:9, a width of 1574
// needs a height of 885.4, so the height decides and the width becomes 1573.
test.each([
  {
    name: "is limited by the height",
    area: fullHd,
    ratio: wide,
    coverage: undefined,
    fitted: bounds(173, 97, 1573, 885),
  },
  {
    name: "is limited by the width",
    area: bounds(100, 50, 1000, 1000),
    ratio: 2,
    coverage: 0.5,
    fitted: bounds(350, 425, 500, 250),
  },
  { name: "can fill the area", area: fullHd, ratio: wide, coverage: 1, fitted: fullHd },
  { name: "uses 16:9 if the ratio is 0", area: fullHd, ratio: 0, coverage: 1, fitted: fullHd },
  {
    name: "uses 16:9 if the ratio isn't a number",
    area: fullHd,
    ratio: Number.NaN,
    coverage: 1,
    fitted: fullHd,
  },
  {
    name: "can't cover none of the area",
    area: fullHd,
    ratio: wide,
    coverage: 0,
    fitted: bounds(173, 97, 1573, 885),
  },
  {
    name: "can't cover more than the area",
    area: fullHd,
    ratio: wide,
    coverage: 1.5,
    fitted: bounds(173, 97, 1573, 885),
  },
])("a fitted window $name", ({ area, ratio, coverage, fitted }) => {
  expect(fitProjectionWindowBounds(area, ratio, coverage)).toEqual(fitted);
});

// In the first row both sides scale by 0.75: the width 1600 becomes 1200, and y = 270 becomes
// 202.5, which rounds to 203.
test.each([
  {
    name: "shrinks if the work area is smaller",
    remembered: { bounds: bounds(480, 270, 1600, 900), workArea: bounds(0, 0, 2560, 1440) },
    workArea: fullHd,
    restored: bounds(360, 203, 1200, 675),
  },
  {
    name: "keeps its width on a larger work area, and gets its height from the ratio",
    remembered: { bounds: bounds(20, 10, 800, 800), workArea: bounds(0, 0, 1000, 1000) },
    workArea: fullHd,
    restored: bounds(20, 10, 800, 450),
  },
  {
    name: "moves with its display",
    remembered: { bounds: bounds(2020, 50, 800, 450), workArea: bounds(1920, 0, 1920, 1080) },
    workArea: bounds(-1920, 0, 1920, 1080),
    restored: bounds(-1820, 50, 800, 450),
  },
  {
    name: "is moved back into the work area",
    remembered: { bounds: bounds(1800, -200, 800, 450), workArea: fullHd },
    workArea: fullHd,
    restored: bounds(1120, 0, 800, 450),
  },
])("a restored window $name", ({ remembered, workArea, restored }) => {
  expect(restoreProjectionWindowBounds(remembered, workArea, wide)).toEqual(restored);
});

test.each([
  { name: "one step", from: [100, 100], direction: "right", to: [148, 100] },
  { name: "up", from: [100, 100], direction: "up", to: [100, 52] },
  { name: "not past the edge", from: [1120, 100], direction: "right", to: [1120, 100] },
  {
    name: "back into the display that it was partly outside of",
    from: [1500, 100],
    direction: "left",
    to: [1072, 100],
  },
] as const)("a window moves $name", ({ from: [x, y], direction, to }) => {
  // From x = 1500 the window is first clamped to 1920 - 800 = 1120, and then steps to 1072.
  // Clamping only after the step would leave it at 1120.
  const moved = nudgeProjectionWindowBounds(bounds(x, y, 800, 450), fullHd, direction);
  expect(moved).toEqual(bounds(to[0], to[1], 800, 450));
});

test("a window larger than its display is aligned to the top left", () => {
  // No position fits 4000 by 3000 into the area, so the clamp returns the area's own start and
  // both moves change nothing.
  const huge = bounds(0, 0, 4000, 3000);
  expect(nudgeProjectionWindowBounds(huge, fullHd, "left")).toEqual(huge);
  expect(nudgeProjectionWindowBounds(huge, fullHd, "down")).toEqual(huge);
});

test.each([
  { canvas: { width: 1024, height: 768 }, ratio: 4 / 3 },
  { canvas: { width: 1024, height: 0 }, ratio: wide },
  { canvas: { width: Number.POSITIVE_INFINITY, height: 768 }, ratio: wide },
])("a canvas of $canvas.width by $canvas.height has the ratio $ratio", ({ canvas, ratio }) => {
  expect(resolveProjectionWindowAspectRatio(canvas)).toBe(ratio);
});
