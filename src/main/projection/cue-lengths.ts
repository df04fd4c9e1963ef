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
          captionVisualUnits(translations[language] ?? translations[payload.masterLanguage] ?? ""),
        );
    lengths = { units, longestIndex: findLongest(units) };
    ofPayload.set(key, lengths);
  }
  return lengths;
}

/**
 * What a wide character needs: its full width, and its share of what a line leaves empty, since it holds whole
 * characters only and must not begin with a comma.
 */
const WIDE_UNITS = 1.07;
const IDEOGRAPHS = /[\u3400-\u9fff\uf900-\ufaff]/g;
const OTHER_WIDE_CHARACTERS =
  /[\u1100-\u115f\u2e80-\u33ff\ua000-\ua4cf\uac00-\ud7a3\uff01-\uff60\uffe0-\uffe6]|[\ud800-\udbff][\udc00-\udfff]/g;

/** The general estimate takes kana and Hangul for half as wide as they are, and their captions were cut off. */
export function captionVisualUnits(text: string): number {
  const ideographs = text.match(IDEOGRAPHS)?.length ?? 0;
  const others = text.match(OTHER_WIDE_CHARACTERS)?.length ?? 0;
  return projectionTextVisualUnits(text) + ideographs * (WIDE_UNITS - 1) + others * (WIDE_UNITS - 0.55);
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
