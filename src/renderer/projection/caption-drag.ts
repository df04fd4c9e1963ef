/*
 * Turns a pointer drag on the caption block into requests for a new vertical offset. Pressing
 * records the starting point, each move computes the offset from that point, and releasing or
 * cancelling forgets it. The block isn't moved here: the new position shows when a later snapshot
 * is drawn.
 */
import type { DrawnSnapshot } from "./drawn-snapshot";
import type { ToolbarVisibility } from "./toolbar-visibility";
import type { WindowRequests } from "./window-requests";

const OFFSET_STEP_PERCENT = 2;

interface DragStart {
  readonly pointerId: number;
  readonly screenY: number;
  readonly offsetPercent: number;
  readonly blockHeightPx: number;
}

/** Offsets are percentages of the caption block's height, so the caption stays under the pointer. */
export function draggedOffsetPercent(
  start: Pick<DragStart, "screenY" | "offsetPercent" | "blockHeightPx">,
  screenY: number,
): number {
  const offset = start.offsetPercent + ((screenY - start.screenY) / start.blockHeightPx) * 100;
  const limited = Math.min(100, Math.max(-100, offset));
  // Limiting comes first, and 100 is a multiple of the step, so rounding can't leave the range. An
  // offset of 10.9 becomes 10, and 11 becomes 12.
  return Math.round(limited / OFFSET_STEP_PERCENT) * OFFSET_STEP_PERCENT;
}

export function enableCaptionDrag(
  block: HTMLElement,
  drawn: DrawnSnapshot,
  requests: WindowRequests,
  visibility: ToolbarVisibility,
): void {
  let dragStart: DragStart | null = null;
  let lastRequestedOffset: number | null = null;

  block.addEventListener("pointerdown", ({ pointerId, screenY }) => {
    const snapshot = drawn.latestSnapshot;
    if (!snapshot?.quickControls.enabled || snapshot.quickControls.fullscreen) return;
    if (snapshot.model.mode !== "cue") return;
    // Keeps the moves coming to the block when the pointer leaves it.
    block.setPointerCapture(pointerId);
    const offsetPercent = snapshot.quickControls.offsetYPercent;
    // At least 1, because the height is a divisor and an empty block has none.
    const blockHeightPx = Math.max(1, block.getBoundingClientRect().height);
    dragStart = { pointerId, screenY, offsetPercent, blockHeightPx };
    // Starting from the current offset avoids a request before the pointer has moved a whole step.
    lastRequestedOffset = offsetPercent;
    visibility.revealWindowControls();
  });
  block.addEventListener("pointermove", ({ pointerId, screenY }) => {
    if (dragStart?.pointerId !== pointerId) return;
    const value = draggedOffsetPercent(dragStart, screenY);
    // Many moves fall within one step, and only a changed value is worth a request.
    if (value === lastRequestedOffset) return;
    lastRequestedOffset = value;
    requests.queueQuickAction({ type: "set_vertical_offset", value });
  });
  const end = ({ pointerId }: PointerEvent) => {
    if (dragStart?.pointerId !== pointerId) return;
    dragStart = null;
    lastRequestedOffset = null;
    if (block.hasPointerCapture(pointerId)) block.releasePointerCapture(pointerId);
  };
  block.addEventListener("pointerup", end);
  block.addEventListener("pointercancel", end);
}
