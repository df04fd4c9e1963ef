/** The edges that the pointer drags: -1 for left or top, 1 for right or bottom, 0 for neither. */
export interface HeldEdges {
  readonly x: -1 | 0 | 1;
  readonly y: -1 | 0 | 1;
}

/** Messages of a page while the user moves or resizes its window. */
export type HandleMessage =
  | { readonly kind: "held"; readonly edges: HeldEdges }
  /** Distance of the pointer from where the drag started. */
  | { readonly kind: "dragged"; readonly x: number; readonly y: number };

/**
 * Makes a window without a frame movable and resizable, which the browser doesn't support for ordinary pages. Sent to
 * the page as source text, so it can't use anything outside of this function. Returns a function that enables or
 * disables resizing.
 */
export function watchWindowHandles(
  sendMessage: (message: HandleMessage) => void,
): (isResizable: boolean) => void {
  const [edgePx, cornerPx] = [8, 24];
  let isResizable = false;
  let held: HeldEdges | null = null;
  let shownCursor = "";

  const side = (position: number, length: number, depth: number): -1 | 0 | 1 => {
    if (position < depth) return -1;
    return position >= length - depth ? 1 : 0;
  };
  const edgesAt = ({ clientX, clientY }: PointerEvent): HeldEdges => {
    const [x, y] = [side(clientX, innerWidth, edgePx), side(clientY, innerHeight, edgePx)];
    if (!isResizable || (x === 0 && y === 0)) return { x: 0, y: 0 };
    return { x: x || side(clientX, innerWidth, cornerPx), y: y || side(clientY, innerHeight, cornerPx) };
  };
  const cursorFor = ({ x, y }: HeldEdges) => {
    if (x === 0) return y === 0 ? "" : "ns-resize";
    if (y === 0) return "ew-resize";
    return x === y ? "nwse-resize" : "nesw-resize";
  };

  addEventListener(
    "pointermove",
    (event) => {
      const cursor = cursorFor(held ?? edgesAt(event));
      if (cursor === shownCursor) return;
      shownCursor = cursor;
      document.documentElement.style.setProperty("cursor", cursor, "important");
    },
    { capture: true },
  );
  addEventListener(
    "pointerdown",
    (event) => {
      const { target, button, pointerId, screenX, screenY } = event;
      if (button !== 0 || !(target instanceof Element)) return;
      const edges = edgesAt(event);
      // A press on the edge must not also activate a control there.
      if (edges.x !== 0 || edges.y !== 0) event.stopImmediatePropagation();
      else if (getComputedStyle(target).getPropertyValue("-webkit-app-region") !== "drag") return;
      held = edges;
      target.setPointerCapture(pointerId);
      sendMessage({ kind: "held", edges });
      const drag = (moved: Event) => {
        const { screenX: x, screenY: y } = moved as PointerEvent;
        sendMessage({ kind: "dragged", x: x - screenX, y: y - screenY });
      };
      const release = () => {
        held = null;
        target.removeEventListener("pointermove", drag);
      };
      target.addEventListener("pointermove", drag);
      target.addEventListener("lostpointercapture", release, { once: true });
    },
    { capture: true },
  );
  return (isNowResizable) => {
    isResizable = isNowResizable;
  };
}
