import { expect, test } from "vitest";
import { draggedOffsetPercent } from "./caption-drag";

test.each([
  { name: "follows the pointer by shares of the caption's height", travelPx: 50, offset: 60 },
  { name: "goes back to where it came from", travelPx: 0, offset: 10 },
  { name: "stays within steps of 2", travelPx: 0.9, offset: 10 },
  { name: "rounds half a step up", travelPx: 1, offset: 12 },
  { name: "ends one height below", travelPx: 500, offset: 100 },
  { name: "ends one height above", travelPx: -500, offset: -100 },
])("a dragged caption $name", ({ travelPx, offset }) => {
  const start = { screenY: 300, offsetPercent: 10, blockHeightPx: 100 };
  expect(draggedOffsetPercent(start, start.screenY + travelPx)).toBe(offset);
});
