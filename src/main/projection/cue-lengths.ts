import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import { isProjectionStageLine } from "@lanternquill/projection-core/captions/stage-direction";
import { shownCueText } from "@lanternquill/projection-core/display/display-model";
import { projectionTextVisualUnits } from "@lanternquill/projection-core/settings/auto-font-size";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import { SAFE_MODE_MAX_LINES } from "@lanternquill/projection-core/settings/setup-options";
import { type CaptionFont, captionFontKey, letterWidths } from "./caption-letters";
import { narrowestCaptionWidth } from "./caption-width";

/** Lengths of a show's cues in one language. */
export type CueLengths = {
  /** Length of each line in visual units. Infinite if it has more line breaks than safe mode has lines. */
  readonly units: readonly number[];
  /** Index of the longest line, or of the first one if several are equal. */
  readonly longestIndex: number;
  /** Length from which the automatic font size is calculated. */
  readonly automaticUnits: number;
};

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
          captionVisualUnits(shownCueText(line, language, payload.masterLanguage), widths),
        );
    lengths = summarize(units, estimateLongestCue(payload, language, skipStageDirections));
    ofPayload.set(key, lengths);
  }
  return lengths;
}

/** Number of lines times the narrowest width at which the text fits. Counting letters would ignore unused line ends. */
function captionVisualUnits(text: string, widths: Float32Array): number {
  return SAFE_MODE_MAX_LINES * narrowestCaptionWidth(text, SAFE_MODE_MAX_LINES, widths);
}

function estimateLongestCue(
  { lines, masterLanguage }: ProjectionPayload,
  language: string,
  skipStageDirections: boolean,
): number {
  let longestUnits = 0;
  for (const line of lines) {
    if (skipStageDirections && isProjectionStageLine(line)) continue;
    const text = shownCueText(line, language, masterLanguage);
    // No letter is longer than one unit, so most texts needn't be estimated.
    if (text.length > longestUnits) longestUnits = Math.max(longestUnits, projectionTextVisualUnits(text));
  }
  return longestUnits;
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

function summarize(units: readonly number[], estimatedUnits: number): CueLengths {
  let longestIndex = 0;
  let longestFittingUnits = 0;
  let longestUnits = 0;
  for (let index = 0; index < units.length; index += 1) {
    const length = units[index] ?? 0;
    if (length > longestUnits) {
      longestIndex = index;
      longestUnits = length;
    }
    if (Number.isFinite(length) && length > longestFittingUnits) longestFittingUnits = length;
  }
  // The estimate counts each mark above or below a letter as a letter. For scripts without marks, it is often too short.
  // The captions that don't fit then are made smaller, but not the whole show.
  return { units, longestIndex, automaticUnits: Math.min(estimatedUnits, longestFittingUnits) };
}
