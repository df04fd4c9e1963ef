import type { QlabProjectionCueRow } from "@lanternquill/runtime-client/qlab/pack-manifest";
import type { QlabAuthoringReadbackChild, QlabAuthoringReadbackCue } from "../reading/readback-records";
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
 * Whether one of the caption's Text cues is missing while its Group has a similar one without our notes. That is probably
 * the missing one, and the update would put a second text over it.
 */
export function hasUnknownText(cue: QlabAuthoringReadbackCue, row: QlabProjectionCueRow): boolean {
  const known = captionChildrenOf(cue);
  const isMissing =
    earlierChildrenOf(cue).length === 0 &&
    (row.projectionOutputs.length === 0 ||
      row.projectionOutputs.some(({ id }) => known.every((child) => outputIdOf(child) !== id)));
  // The designer's own Text cues have another duration, and copies have the language of their original in their names.
  const isSimilar = ({ qName, duration }: QlabAuthoringReadbackChild) =>
    known.length === 0 ||
    (duration === CUE_TIMING.captionChild.duration &&
      known.every((child) => languageInName(child.qName) !== languageInName(qName)));
  return (
    isMissing &&
    cue.children.some((child) => child.qlabCueType === "Text" && !known.includes(child) && isSimilar(child))
  );
}

/** Our Text cues are named after their language and words, for example "EN — Who’s there?". */
function languageInName(qName: string): string | undefined {
  return qName.split(" — ", 1)[0];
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
