import type { QlabAuthoringTargetSummary } from "../../../../common/qlab/authoring-records";
import type { QlabAuthoringTargetReadback } from "../reading/readback-records";

/**
 * Returns why captions can't be written to the target now, or null. QLab doesn't report Demo mode, so the operator
 * has to confirm that it is off.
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

/** Whether the workspace is in Edit mode and no cue is running. */
export function isEditable({
  workspaceRunning,
  isEditMode,
  isShowMode,
}: Pick<QlabAuthoringTargetReadback, "workspaceRunning" | "isEditMode" | "isShowMode">): boolean {
  return workspaceRunning === false && isEditMode === true && isShowMode === false;
}
