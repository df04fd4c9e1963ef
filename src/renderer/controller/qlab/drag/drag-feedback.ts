import type { QlabDragState } from "../../../../common/qlab/window-contract";

type DragFacts = {
  /** Undefined until QLab's state is known. */
  readonly status: QlabDragState["status"] | undefined;
  /** The preparation is about to begin. */
  readonly queued: boolean;
  readonly preparing: boolean;
  /** The captions that are seen can be taken hold of. */
  readonly mounted: boolean;
  /** What was prepared is what is chosen now. */
  readonly selectionMatches: boolean;
  /** What was prepared was prepared by this page. */
  readonly transferMatches: boolean;
  readonly visibleSelection: boolean;
};

/** Whether the chosen captions can be dragged into QLab now, or soon; never both. */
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
