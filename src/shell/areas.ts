import type { Rectangle, Size } from "./contract";

/** Largest frame that a window manager adds around a window's content. */
const FRAME = { titleBar: 40, border: 8 } as const;

export function isSameArea(a: Rectangle, b: Rectangle): boolean {
  return a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
}

/** Ignores an overlap of one unit, because rounding makes neighbours overlap that much on a scaled desktop. */
export function overlaps(a: Rectangle, b: Rectangle): boolean {
  const width = Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x);
  const height = Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y);
  return width > 1 && height > 1;
}

/** Moves the area into the outer one. An area that is too large starts at the outer one's top left corner. */
export function movedInto(outer: Rectangle, { x, y, width, height }: Rectangle): Rectangle {
  return {
    x: Math.max(outer.x, Math.min(x, outer.x + outer.width - width)),
    y: Math.max(outer.y, Math.min(y, outer.y + outer.height - height)),
    width,
    height,
  };
}

/** Reduces the content size so that the window fits into the area with its frame. */
export function fittingSize(area: Size, { width, height }: Size): Size {
  return {
    width: Math.min(width, area.width - 2 * FRAME.border),
    height: Math.min(height, area.height - FRAME.titleBar - FRAME.border),
  };
}

/** Bounds of a new window's content. */
export function inTheMiddleOf(area: Rectangle, wanted: Size): Rectangle {
  const { width, height } = fittingSize(area, wanted);
  return {
    x: Math.round(area.x + (area.width - width) / 2),
    y: Math.round(area.y + Math.max(FRAME.titleBar, (area.height - height) / 2)),
    width,
    height,
  };
}
