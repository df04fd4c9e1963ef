/**
 * Picks the current cue and its neighbours out of a list for display to the operator. The index is
 * validated once, and then the same helper presents all three cues as copies with their numbering
 * added. A neighbour beyond either end of the list becomes null.
 */
export type PresentedProjectionOperatorCue<Cue> = Cue & {
  /** From 0. */
  readonly index: number;
  /** From 1, as shown to the operator. */
  readonly position: number;
};

export type ProjectionOperatorCueContext<Cue> = {
  readonly count: number;
  readonly currentIndex: number | null;
  readonly previous: PresentedProjectionOperatorCue<Cue> | null;
  readonly current: PresentedProjectionOperatorCue<Cue> | null;
  readonly next: PresentedProjectionOperatorCue<Cue> | null;
};

function presentCue<Cue extends object>(
  cues: readonly Cue[],
  index: number,
): PresentedProjectionOperatorCue<Cue> | null {
  const cue = cues[index];
  // The numbering comes after the spread, so it replaces fields of the same name in the cue.
  return cue === undefined ? null : { ...cue, index, position: index + 1 };
}

/** Returns the current cue with its neighbours. An index outside the show means that there is no current cue. */
export function buildProjectionOperatorCueContext<Cue extends object>({
  currentIndex,
  cues,
}: {
  readonly currentIndex: number | null;
  readonly cues: readonly Cue[];
}): ProjectionOperatorCueContext<Cue> {
  const count = cues.length;
  // The integer check also rejects NaN and 1.5. With an empty list, 0 already fails the last
  // comparison.
  if (currentIndex === null || !Number.isInteger(currentIndex) || currentIndex < 0 || currentIndex >= count) {
    return { count, currentIndex: null, previous: null, current: null, next: null };
  }
  return {
    count,
    currentIndex,
    previous: presentCue(cues, currentIndex - 1),
    current: presentCue(cues, currentIndex),
    next: presentCue(cues, currentIndex + 1),
  };
}
