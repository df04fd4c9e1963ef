import type { QlabAuthoringTargetSummary } from "../../../../common/qlab/authoring-records";
import type { QlabAuthoringTargetReadback } from "../reading/readback-records";

/**
 * Why captions may not go to the place now; null when they may. QLab does not tell of Demo mode: the operator has
 * confirmed that it is none.
 */
export function findTargetHazard({
  workspaceRunning,
  isEditMode,
  isShowMode,
  isDemoMode,
}: Pick<QlabAuthoringTargetSummary, "workspaceRunning" | "isEditMode" | "isShowMode" | "isDemoMode">):
  | string
  | null {
  if (workspaceRunning !== false) return "Stop all QLab cues before authoring captions.";
  if (isEditMode !== true || isShowMode !== false) {
    return "Switch this QLab workspace to Edit mode before authoring captions.";
  }
  return isDemoMode
    ? "QLab reports Demo mode. Use a normal, non-Demo workspace before authoring captions."
    : null;
}

/** In Edit mode and at rest. */
export function isEditable({
  workspaceRunning,
  isEditMode,
  isShowMode,
}: Pick<QlabAuthoringTargetReadback, "workspaceRunning" | "isEditMode" | "isShowMode">): boolean {
  return workspaceRunning === false && isEditMode === true && isShowMode === false;
}
