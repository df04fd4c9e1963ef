import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import { isProjectionStageLine } from "@lanternquill/projection-core/captions/stage-direction";
import { shownCueText } from "@lanternquill/projection-core/display/display-model";
import { projectionTextVisualUnits } from "@lanternquill/projection-core/settings/auto-font-size";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import { SAFE_MODE_MAX_LINES } from "@lanternquill/projection-core/settings/setup-options";
import { type CaptionFont, captionFontKey, letterWidths } from "./caption-letters";
import { narrowestCaptionWidth } from "./caption-width";

/** Lengths of a show's cues in one language, in widths of a CJK letter. */
export type CueLengths = {
  /**
   * Measured length of each cue, which decides whether it is too long for safe mode. Infinite if it has more line breaks
   * than safe mode has lines.
   */
  readonly measuredUnits: readonly number[];
  /** Index of the cue with the longest measured length, or of the first one if several are equal. */
  readonly longestIndex: number;
  /** Estimated length of the longest cue, from which the automatic font size is calculated. */
  readonly estimatedUnits: number;
};

/** Cached by payload, and then by everything else that affects the lengths. */
const known = new WeakMap<ProjectionPayload, Map<string, CueLengths>>();

/** Cached, because every update needs the longest cue, and a show can have 100,000. */
export function measureCueLengths(
  payload: ProjectionPayload,
  language: string,
  skipStageDirections: boolean,
  font: CaptionFont = DEFAULT_PROJECTION_PRESET,
): CueLengths {
  const ofPayload = known.get(payload) ?? new Map<string, CueLengths>();
  known.set(payload, ofPayload);
  const key = `${language}|${skipStageDirections ? 1 : 0}|${captionFontKey(font)}`;
  const lengths =
    ofPayload.get(key) ?? measureCues(payload, language, skipStageDirections, letterWidths(font));
  ofPayload.set(key, lengths);
  return lengths;
}

function measureCues(
  { lines, masterLanguage }: ProjectionPayload,
  language: string,
  skipStageDirections: boolean,
  widths: Float32Array,
): CueLengths {
  const measuredUnits: number[] = [];
  let longestIndex = 0;
  let longestUnits = 0;
  let estimatedUnits = 0;
  for (const line of lines) {
    const isSkipped = skipStageDirections && isProjectionStageLine(line);
    const text = isSkipped ? "" : shownCueText(line, language, masterLanguage);
    // Adding up the letters would ignore the unused ends of lines.
    const units = SAFE_MODE_MAX_LINES * narrowestCaptionWidth(text, SAFE_MODE_MAX_LINES, widths);
    if (units > longestUnits) {
      longestIndex = measuredUnits.length;
      longestUnits = units;
    }
    measuredUnits.push(units);
    // The estimate is at most one unit for each letter, so a text with fewer letters can't be the longest.
    if (text.length > estimatedUnits) {
      // The estimate counts each mark above or below a letter as a letter, so it can be longer than the caption.
      estimatedUnits = Math.max(estimatedUnits, Math.min(projectionTextVisualUnits(text), units));
    }
  }
  return { measuredUnits, longestIndex, estimatedUnits };
}
