import type { QlabAuthoringTargetSummary } from "../../../../common/qlab/authoring-records";
import type { QlabView } from "../page-view";
import { qlabDragFeedbackState } from "./drag-feedback";

type DragChoice = {
  /** Names what is to be prepared. */
  readonly key: string;
  /** Names what is seen of it. */
  readonly mountKey: string;
  /** Where QLab is asked whether it takes the captions. They go where they are dropped. Null for no drag now. */
  readonly target: QlabAuthoringTargetSummary | null;
  readonly ready: boolean;
  readonly preparing: boolean;
};

/** What the operator's choice means for a drag. */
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
