import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import { isProjectionStageLine } from "@lanternquill/projection-core/captions/stage-direction";
import { shownCueText } from "@lanternquill/projection-core/display/display-model";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import { type CaptionFont, captionFontKey, letterWidths } from "./caption-letters";
import { narrowestCaptionWidth } from "./caption-width";

/** How much room the cues of a show need in one language. */
export type CueLengths = {
  /** One length for each line, in visual units. */
  readonly units: readonly number[];
  /** The first of the longest lines. */
  readonly longestIndex: number;
  /** The greatest length that a smaller size helps. */
  readonly longestFittingUnits: number;
};

/** The lines of a caption in safe mode. */
export const SAFE_MODE_LINES = 2;

/** More than any size makes room for, yet a number that the windows can be sent. */
const NEVER_FITS = 1_000_000;

/** By payload, then by what else decides. Lengths go when their payload goes. */
const known = new WeakMap<ProjectionPayload, Map<string, CueLengths>>();

/** Measured once for each show and language: every push needs the longest cue, and a show may have 100,000. */
export function measureCueLengths(
  payload: ProjectionPayload,
  language: string,
  skipStageDirections: boolean,
  font: CaptionFont = DEFAULT_PROJECTION_PRESET,
): CueLengths {
  const ofPayload = known.get(payload) ?? new Map<string, CueLengths>();
  known.set(payload, ofPayload);
  const key = `${language}|${skipStageDirections ? 1 : 0}|${captionFontKey(font)}`;
  let lengths = ofPayload.get(key);
  if (!lengths) {
    const widths = letterWidths(font);
    const units = skipStageDirections
      ? withoutStageDirections(payload, cueVisualUnits(payload, language, false, font))
      : payload.lines.map((line) =>
          captionVisualUnits(shownCueText(line, language, payload.masterLanguage), SAFE_MODE_LINES, widths),
        );
    lengths = summarize(units);
    ofPayload.set(key, lengths);
  }
  return lengths;
}

/**
 * The length that makes the automatic size right: that of a text which fills all of its lines when the widest line
 * of this one just fits. A sum of letters would take no account of what lines leave empty.
 */
export function captionVisualUnits(text: string, lines: number, widths: Float32Array): number {
  return Math.min(NEVER_FITS, lines * narrowestCaptionWidth(text, lines, widths));
}

/** One length for each line. The list is shared: nobody may change it. */
export function cueVisualUnits(
  payload: ProjectionPayload,
  language: string,
  skipStageDirections: boolean,
  font?: CaptionFont,
): readonly number[] {
  return measureCueLengths(payload, language, skipStageDirections, font).units;
}

function withoutStageDirections({ lines }: ProjectionPayload, units: readonly number[]): readonly number[] {
  return units.map((length, index) => (isProjectionStageLine(lines[index]) ? 0 : length));
}

function summarize(units: readonly number[]): CueLengths {
  let longestIndex = 0;
  let longestFittingUnits = 0;
  for (const [index, length] of units.entries()) {
    if (length > (units[longestIndex] ?? 0)) longestIndex = index;
    if (length < NEVER_FITS && length > longestFittingUnits) longestFittingUnits = length;
  }
  return { units, longestIndex, longestFittingUnits };
}
