import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import { isProjectionStageLine } from "@lanternquill/projection-core/captions/stage-direction";
import { projectionTextVisualUnits } from "@lanternquill/projection-core/settings/output-setup";

/** How wide the cues of a show look in one language. */
export type CueLengths = {
  /** One length for each line, in visual units. */
  readonly units: readonly number[];
  /** The first of the longest lines. */
  readonly longestIndex: number;
};

/** By payload, then by language and whether stage directions count. Lengths go when their payload goes. */
const known = new WeakMap<ProjectionPayload, Map<string, CueLengths>>();

/** Measured once for each show and language: every push needs the longest cue, and a show may have 100,000. */
export function measureCueLengths(
  payload: ProjectionPayload,
  language: string,
  skipStageDirections: boolean,
): CueLengths {
  const ofPayload = known.get(payload) ?? new Map<string, CueLengths>();
  known.set(payload, ofPayload);
  const key = `${language}|${skipStageDirections ? 1 : 0}`;
  let lengths = ofPayload.get(key);
  if (!lengths) {
    const units = skipStageDirections
      ? withoutStageDirections(payload, measureCueLengths(payload, language, false).units)
      : payload.lines.map(({ translations }) =>
          projectionTextVisualUnits(translations[language] ?? translations[payload.masterLanguage] ?? ""),
        );
    lengths = { units, longestIndex: findLongest(units) };
    ofPayload.set(key, lengths);
  }
  return lengths;
}

export function cueVisualUnits(
  payload: ProjectionPayload,
  language: string,
  skipStageDirections: boolean,
): readonly number[] {
  return measureCueLengths(payload, language, skipStageDirections).units;
}

function withoutStageDirections({ lines }: ProjectionPayload, units: readonly number[]): readonly number[] {
  return units.map((length, index) => (isProjectionStageLine(lines[index]) ? 0 : length));
}

function findLongest(units: readonly number[]): number {
  let longest = 0;
  for (const [index, length] of units.entries()) if (length > (units[longest] ?? 0)) longest = index;
  return longest;
}
