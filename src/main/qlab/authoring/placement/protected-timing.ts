import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { QlabAuthoringReadbackCue } from "../reading/readback-records";
import { captionChildrenOf } from "./caption-text";
import {
  bridgeChildrenOf,
  CUE_TIMING,
  captionGroupTimingMatches,
  earlierChildrenOf,
  isGroupRow,
  outputChildrenOf,
  outputIdOf,
  timingMatches,
} from "./owned-cues";
import { isDragged } from "./transfer-marker";

/**
 * Whether one of the caption's Text cues is missing while its Group has a Text cue that isn't ours. That is probably the
 * missing one with other notes, and the update would put a second text over it.
 */
export function hasUnknownText(cue: QlabAuthoringReadbackCue, row: QlabProjectionCueRow): boolean {
  const known = captionChildrenOf(cue);
  const isUnknown = cue.children.some((child) => child.qlabCueType === "Text" && !known.includes(child));
  const isMissing =
    earlierChildrenOf(cue).length === 0 &&
    (row.projectionOutputs.length === 0 ||
      row.projectionOutputs.some(({ id }) => known.every((child) => outputIdOf(child) !== id)));
  return isUnknown && isMissing;
}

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
  const ownIds = outputChildren.map(outputIdOf).filter((id) => outputIds.includes(id));
  const isExpectedCount =
    outputIds.length > 0 ? new Set(ownIds).size === ownIds.length : earlierChildren.length === 1;
  return (
    cue.qlabCueType === "Group" &&
    cue.groupMode === "timeline" &&
    captionGroupTimingMatches(cue) &&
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
