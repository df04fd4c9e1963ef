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
 * Whether the designer has replaced the notes of one of the caption's Text cues. It can't be recognised any more, and
 * the update would leave it beside the new text.
 */
export function hasUnknownText(cue: QlabAuthoringReadbackCue): boolean {
  const known = captionChildrenOf(cue);
  const languages = known.map(languageInName);
  return cue.children.some((child) => {
    if (child.qlabCueType !== "Text" || known.includes(child)) return false;
    const language = languageInName(child);
    // The designer's own cues have other names, or those of the cues that they were copied from.
    return known.length === 0 || (language !== undefined && !languages.includes(language));
  });
}

/** Our Text cues are named after their language and words, for example "EN — Who’s there?". */
function languageInName({ qName }: { readonly qName: string }): string | undefined {
  return /^([A-Z]{2,3}(?:-[A-Z0-9]+)*) — /.exec(qName)?.[1];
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
