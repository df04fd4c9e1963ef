/*
 * Checks the arithmetic of a caption drag: percent of the height, steps of 2 and the limits at 100
 * and -100.
 */
import { expect, test } from "vitest";
import { draggedOffsetPercent } from "./caption-drag";

test.each([
  { name: "follows the pointer in percent of the caption's height", travelPx: 50, offset: 60 },
  { name: "stays if the pointer returns to the start", travelPx: 0, offset: 10 },
  { name: "moves in steps of 2 percent", travelPx: 0.9, offset: 10 },
  { name: "rounds half a step up", travelPx: 1, offset: 12 },
  { name: "stops one caption height below", travelPx: 500, offset: 100 },
  { name: "stops one caption height above", travelPx: -500, offset: -100 },
])("a dragged caption $name", ({ travelPx, offset }) => {
  // With a height of 100 px, each pixel is one percent, so 50 px from offset 10 gives 60.
  const start = { screenY: 300, offsetPercent: 10, blockHeightPx: 100 };
  expect(draggedOffsetPercent(start, start.screenY + travelPx)).toBe(offset);
});
