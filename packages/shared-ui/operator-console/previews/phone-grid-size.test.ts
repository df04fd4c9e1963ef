/*
 * Checks the full size of the phone grid and the scale that fits it into an area.
 */
import { expect, test } from "vitest";
import { naturalGridSize, phoneGridScale } from "./phone-grid-size";

// Five horizontal phones take two columns and rows: 2 × 476.35 + 24 = 976.7 wide. A count of 0 is
// sized like one phone.
test.each([
  ["horizontal", 1, 476.35, 218.86],
  ["horizontal", 2, 476.35, 461.72],
  ["horizontal", 5, 976.7, 461.72],
  ["vertical", 0, 218.86, 476.35],
  ["vertical", 3, 704.58, 476.35],
] as const)("the grid size for %s phones and a count of %i", (orientation, count, width, height) => {
  const size = naturalGridSize(orientation, count);
  expect(size.width).toBeCloseTo(width);
  expect(size.height).toBeCloseTo(height);
});

// The smaller quotient wins: 500 / 1000 = 0.5 against 400 / 400 = 1. A side of 0 is ignored.
test.each([
  { area: [500, 400], scale: 0.5, why: "its width" },
  { area: [2000, 100], scale: 0.25, why: "its height" },
  { area: [2000, 800], scale: 1, why: "its own size, which it never exceeds" },
  { area: [0, 200], scale: 0.5, why: "the side that has a length" },
  { area: [0, 0], scale: 1, why: "nothing while the console is hidden" },
] as const)("a grid of 1000 by 400 px in $area px is limited by $why", ({ area: [width, height], scale }) => {
  expect(phoneGridScale({ width: 1000, height: 400 }, { width, height })).toBe(scale);
});
