import type { QlabAuthoringTargetSummary } from "../../../../common/qlab/authoring-records";
import type { QlabView } from "../page-view";
import { qlabDragFeedbackState } from "./drag-feedback";

type DragChoice = {
  /** Changes when other captions have to be prepared. */
  readonly key: string;
  /** Changes when other rows become visible. */
  readonly mountKey: string;
  /**
   * The cue list for which the captions are prepared. They actually go where they are dropped. Null when no drag is
   * possible.
   */
  readonly target: QlabAuthoringTargetSummary | null;
  readonly ready: boolean;
  readonly preparing: boolean;
};

/** Determines from the selection whether and how captions can be dragged. */
export function dragChoiceOf(view: QlabView): DragChoice {
  const { drag, qlab, newKeys, placedKeys, selection, checkContext, chosenWorkspace } = view;
  const { status, transferId = null } = qlab?.drag ?? {};
  const key = JSON.stringify([checkContext, newKeys, placedKeys]);
  const visible = view.page?.rows.filter((row) => row.exportable && selection.has(row.key)) ?? [];
  const mountKey = JSON.stringify([checkContext, transferId, view.offset, visible.map((row) => row.key)]);
  const isWanted = view.active && view.dialog !== "display" && !view.prepareLocked && newKeys.length > 0;
  const place = view.discovery?.targets.find(
    ({ workspaceUniqueId, parentCueUniqueId }) =>
      workspaceUniqueId === chosenWorkspace?.id && parentCueUniqueId === null,
  );
  const target = (isWanted && !drag.isUnsupported && place) || null;
  const feedback = qlabDragFeedbackState({
    status,
    queued: target !== null && drag.attempted !== key,
    preparing: drag.isPreparing,
    mounted: drag.mounted === mountKey,
    selectionMatches: drag.attempted === key,
    transferMatches: drag.prepared !== null && drag.prepared.transferId === transferId,
    visibleSelection: visible.length > 0,
  });
  return { key, mountKey, target, ...feedback };
}
