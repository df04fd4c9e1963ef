import { expect, test } from "vitest";
import { dragBounds } from "./drag-bounds";

const bounds = { x: 100, y: 200, width: 1600, height: 900 };

test.each([
  { name: "the middle, which moves it", edges: [0, 0], way: [-30, 40], expected: [70, 240, 1600, 900] },
  { name: "the right edge", edges: [1, 0], way: [160, 999], expected: [100, 200, 1760, 990] },
  { name: "the left edge", edges: [-1, 0], way: [160, 0], expected: [260, 200, 1440, 810] },
  { name: "the upper edge", edges: [0, -1], way: [0, -90], expected: [100, 110, 1760, 990] },
  { name: "the lower right corner", edges: [1, 1], way: [-160, -450], expected: [100, 200, 1440, 810] },
  { name: "the upper left corner", edges: [-1, -1], way: [0, -90], expected: [-60, 110, 1760, 990] },
  {
    name: "an edge that passes the opposite one",
    edges: [-1, 0],
    way: [5000, 0],
    expected: [1522, 200, 178, 100],
  },
] as const)("a window with a fixed aspect ratio, dragged by $name", ({ edges: [x, y], way, expected }) => {
  const [left, top, width, height] = expected;
  expect(dragBounds(bounds, { x, y }, { x: way[0], y: way[1] }, 16 / 9)).toEqual({
    x: left,
    y: top,
    width,
    height,
  });
});
