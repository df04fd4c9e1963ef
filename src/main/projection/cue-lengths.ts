import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import { isProjectionStageLine } from "@lanternquill/projection-core/captions/stage-direction";
import { shownCueText } from "@lanternquill/projection-core/display/display-model";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import { type CaptionFont, captionFontKey, letterWidths } from "./caption-letters";
import { narrowestCaptionWidth } from "./caption-width";

/** Lengths of a show's cues in one language. */
export type CueLengths = {
  /** Length of each line in visual units. */
  readonly units: readonly number[];
  /** Index of the longest line, or of the first one if several are equal. */
  readonly longestIndex: number;
  /** Longest length that fits at some size. */
  readonly longestFittingUnits: number;
};

/** Number of lines of a caption in safe mode. */
export const SAFE_MODE_LINES = 2;

/** Stands for a caption that fits at no size. Finite, so that it can be sent to the windows. */
const NEVER_FITS = 1_000_000;

/** Cached by payload, and then by everything else that affects the lengths. */
const known = new WeakMap<ProjectionPayload, Map<string, CueLengths>>();

/**
 * Measures all cues of a show in one language. Cached, because every update needs the longest cue, and a show can have
 * 100,000.
 */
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
 * Length from which the automatic size is calculated: that of a text which fills all lines completely, when the widest
 * line of this one just fits. The number of letters wouldn't include the empty ends of lines.
 */
export function captionVisualUnits(text: string, lines: number, widths: Float32Array): number {
  return Math.min(NEVER_FITS, lines * narrowestCaptionWidth(text, lines, widths));
}

/** Length of each line. The array is cached, so it must not be changed. */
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
  let longestUnits = 0;
  for (let index = 0; index < units.length; index += 1) {
    const length = units[index] ?? 0;
    if (length > longestUnits) {
      longestIndex = index;
      longestUnits = length;
    }
    if (length < NEVER_FITS && length > longestFittingUnits) longestFittingUnits = length;
  }
  return { units, longestIndex, longestFittingUnits };
}
