import { expect, test } from "vitest";
import { inTheMiddleOf } from "./areas";

test.each([
  { name: "in the middle of a large display", area: [1920, 1080], content: [370, 164, 1180, 752] },
  {
    name: "within a scaled display that is lower than the window",
    area: [1280, 692],
    content: [50, 40, 1180, 644],
  },
])("a new window opens $name", ({ area: [width = 0, height = 0], content }) => {
  const place = inTheMiddleOf({ x: 0, y: 0, width, height }, { width: 1180, height: 752 });
  expect([place.x, place.y, place.width, place.height]).toEqual(content);
});
