/** Fields of a cue that matter for stepping. Package cues and console lines have different names for the same flag. */
export type ProjectionOperatorTimelineEntry = {
  readonly isStageDirection?: unknown;
  readonly isStage?: unknown;
};

type Timeline = readonly ProjectionOperatorTimelineEntry[];

function isProjectionOperatorStageCue(entry: ProjectionOperatorTimelineEntry | undefined): boolean {
  return entry?.isStageDirection === true || entry?.isStage === true;
}

/** Returns the first available cue at or after `start`, or null. */
export function findProjectionOperatorForwardCueIndex(
  timeline: Timeline,
  start: number,
  skipStageDirections: boolean,
): number | null {
  for (let index = Math.max(0, start); index < timeline.length; index += 1) {
    if (!skipStageDirections || !isProjectionOperatorStageCue(timeline[index])) return index;
  }
  return null;
}

/** Returns the last available cue at or before `start`, or null. */
export function findProjectionOperatorBackwardCueIndex(
  timeline: Timeline,
  start: number,
  skipStageDirections: boolean,
): number | null {
  for (let index = Math.min(start, timeline.length - 1); index >= 0; index -= 1) {
    if (!skipStageDirections || !isProjectionOperatorStageCue(timeline[index])) return index;
  }
  return null;
}
