import type { QlabAuthoringTargetReadback } from "../reading/readback-records";

/** Why captions may not go to the place now; null when they may. */
export function findTargetHazard(
  readback: Pick<
    QlabAuthoringTargetReadback,
    "workspaceRunning" | "isEditMode" | "isShowMode" | "isDemoMode"
  >,
  normalWorkspaceConfirmed: boolean,
): string | null {
  const { workspaceRunning, isEditMode, isShowMode, isDemoMode } = readback;
  if (workspaceRunning !== false) return "Stop all QLab cues before authoring captions.";
  if (isEditMode !== true || isShowMode !== false) {
    return "Switch this QLab workspace to Edit mode before authoring captions.";
  }
  if (isDemoMode) {
    return "QLab reports Demo mode. Use a normal, non-Demo workspace before authoring captions.";
  }
  if (isDemoMode === null && !normalWorkspaceConfirmed) {
    return "QLab does not report Demo mode. Confirm that this is a normal, non-Demo workspace before continuing.";
  }
  return null;
}

/** In Edit mode and at rest. */
export function isEditable({
  workspaceRunning,
  isEditMode,
  isShowMode,
}: Pick<QlabAuthoringTargetReadback, "workspaceRunning" | "isEditMode" | "isShowMode">): boolean {
  return workspaceRunning === false && isEditMode === true && isShowMode === false;
}
