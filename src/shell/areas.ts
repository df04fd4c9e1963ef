import type { Rectangle } from "./contract";

export function isSameArea(a: Rectangle, b: Rectangle): boolean {
  return a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
}

/** By more than one unit. On a scaled desktop, rounding makes neighbours overlap by that much. */
export function overlaps(a: Rectangle, b: Rectangle): boolean {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x);
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y);
  return width > 1 && height > 1;
}

/** The area moved into the outer one. What is larger than that starts at its top left corner. */
export function movedInto(outer: Rectangle, { x, y, width, height }: Rectangle): Rectangle {
  return {
    x: Math.max(outer.x, Math.min(x, outer.x + outer.width - width)),
    y: Math.max(outer.y, Math.min(y, outer.y + outer.height - height)),
    width,
    height,
  };
}
