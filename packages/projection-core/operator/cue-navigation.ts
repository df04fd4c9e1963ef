/** One cue as far as stepping is concerned. Package cues and console lines name the same flag differently. */
export type ProjectionOperatorTimelineEntry = {
  readonly isStageDirection?: unknown;
  readonly isStage?: unknown;
};

type Timeline = readonly ProjectionOperatorTimelineEntry[];

function isProjectionOperatorStageCue(entry: ProjectionOperatorTimelineEntry | undefined): boolean {
  return entry?.isStageDirection === true || entry?.isStage === true;
}

/** The first cue to land on at or after `start`, or null when none is left. */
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

/** The first cue to land on at or before `start`, or null when none is left. */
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
