import type { Rectangle } from "./contract";

export function isSameArea(a: Rectangle, b: Rectangle): boolean {
  return a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
}

export function overlaps(a: Rectangle, b: Rectangle): boolean {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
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
