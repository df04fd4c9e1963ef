import type { Rectangle } from "./contract";
import type { HeldEdges } from "./engine/window-handles";

/** Keeps the window large enough to be grabbed again. */
const SHORTEST_SIDE = 100;

/** Returns the new bounds of a window that the pointer drags by its edges. Without an edge, the window moves. */
export function dragBounds(
  { x, y, width, height }: Rectangle,
  edges: HeldEdges,
  way: { readonly x: number; readonly y: number },
  aspectRatio: number,
): Rectangle {
  if (edges.x === 0 && edges.y === 0) return { x: x + way.x, y: y + way.y, width, height };
  // At a corner, the side that was dragged further out determines the size.
  const widths = [
    ...(edges.x === 0 ? [] : [width + edges.x * way.x]),
    ...(edges.y === 0 ? [] : [(height + edges.y * way.y) * aspectRatio]),
  ];
  const newWidth = Math.round(Math.max(...widths, SHORTEST_SIDE, SHORTEST_SIDE * aspectRatio));
  const newHeight = Math.round(newWidth / aspectRatio);
  return {
    x: edges.x === -1 ? x + width - newWidth : x,
    y: edges.y === -1 ? y + height - newHeight : y,
    width: newWidth,
    height: newHeight,
  };
}
