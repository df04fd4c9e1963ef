import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { QlabAuthoringReadbackCue } from "../reading/readback-records";
import {
  bridgeChildrenOf,
  CUE_TIMING,
  earlierChildrenOf,
  isGroupRow,
  outputChildrenOf,
  outputIdOf,
  timingMatches,
} from "./owned-cues";
import { isDragged } from "./transfer-marker";

/** Whether the designer has changed a caption's timing in QLab, which an update would overwrite. */
export function hasProtectedTimingEdits(cue: QlabAuthoringReadbackCue, row: QlabProjectionCueRow): boolean {
  if (row.qlabCueType !== "text") return false;
  return isGroupRow(row) ? !isUntouchedGroup(cue, row) : !isUntouchedText(cue);
}

function isUntouchedGroup(cue: QlabAuthoringReadbackCue, row: QlabProjectionCueRow): boolean {
  const outputChildren = outputChildrenOf(cue);
  const earlierChildren = earlierChildrenOf(cue);
  const outputIds = row.projectionOutputs.map(({ id }) => id);
  // Ignores captions of outputs that the row doesn't have, because the update empties them.
  const ownChildren = outputChildren.filter((child) => child.text && outputIds.includes(outputIdOf(child)));
  const isExpectedCount =
    outputIds.length > 0 ? ownChildren.length <= outputIds.length : earlierChildren.length === 1;
  return (
    cue.qlabCueType === "Group" &&
    cue.groupMode === "timeline" &&
    timingMatches(cue, CUE_TIMING.caption) &&
    isExpectedCount &&
    [...outputChildren, ...earlierChildren].every((child) => timingMatches(child, CUE_TIMING.captionChild)) &&
    (row.dozSync === null || hasUntouchedBridge(cue))
  );
}

function hasUntouchedBridge(cue: QlabAuthoringReadbackCue): boolean {
  const [bridge, ...others] = bridgeChildrenOf(cue);
  // A Group that was dragged into QLab gets its Script cue in a later step.
  if (!bridge) return isDragged(cue.notes);
  return others.length === 0 && timingMatches(bridge, CUE_TIMING.bridgeChild);
}

function isUntouchedText(cue: QlabAuthoringReadbackCue): boolean {
  const outputChildren = outputChildrenOf(cue);
  const earlierChildren = earlierChildrenOf(cue);
  return (
    cue.qlabCueType === "Text" &&
    outputChildren.length <= 1 &&
    earlierChildren.length <= 1 &&
    timingMatches(outputChildren[0] ?? earlierChildren[0] ?? cue, CUE_TIMING.caption)
  );
}
