import type { QlabDragState } from "../../../../common/qlab/window-contract";

type DragFacts = {
  /** Undefined until QLab's state is known. */
  readonly status: QlabDragState["status"] | undefined;
  /** A preparation is about to start. */
  readonly queued: boolean;
  readonly preparing: boolean;
  /** The visible captions can be dragged. */
  readonly mounted: boolean;
  /** The prepared captions are the selected ones. */
  readonly selectionMatches: boolean;
  /** The captions were prepared by this page. */
  readonly transferMatches: boolean;
  readonly visibleSelection: boolean;
};

/** Whether the selected captions can be dragged into QLab now, or soon. Never both. */
export function qlabDragFeedbackState(facts: DragFacts): {
  readonly ready: boolean;
  readonly preparing: boolean;
} {
  const { status, queued, preparing, mounted, selectionMatches, transferMatches, visibleSelection } = facts;
  const isPrepared = status === "ready";
  const ready = isPrepared && mounted && !queued && !preparing && selectionMatches && transferMatches;
  const isMounting = isPrepared && !mounted && visibleSelection;
  return { ready, preparing: queued || preparing || status === "preparing" || isMounting };
}
