import type { ProjectionPayload } from "@lanternquill/projection-core/captions/payload";
import { isProjectionStageLine } from "@lanternquill/projection-core/captions/stage-direction";
import { shownCueText } from "@lanternquill/projection-core/display/display-model";
import { projectionTextVisualUnits } from "@lanternquill/projection-core/settings/auto-font-size";
import { DEFAULT_PROJECTION_PRESET } from "@lanternquill/projection-core/settings/preset";
import { SAFE_MODE_MAX_LINES } from "@lanternquill/projection-core/settings/setup-options";
import { type CaptionFont, captionFontKey, letterWidths } from "./caption-letters";
import { narrowestCaptionWidth } from "./caption-width";

/** Measured lengths of a show's cues in one language, in widths of a CJK letter. */
export type CueLengths = {
  /** Decides whether a cue is too long for safe mode. Infinite if it has more line breaks than safe mode has lines. */
  readonly measuredUnits: readonly number[];
  /** Index of the longest cue, or of the first one if several are equal. */
  readonly longestIndex: number;
};

/** Only previews need the length of each cue. Measuring all of them would delay the first picture on the outputs. */
export const measureCueLengths = cachedByPayload((captions, widths): CueLengths => {
  const measuredUnits = captions.map((text) => measuredLength(text, widths));
  let longestIndex = 0;
  for (const [index, units] of measuredUnits.entries()) {
    if (units > (measuredUnits[longestIndex] ?? 0)) longestIndex = index;
  }
  return { measuredUnits, longestIndex };
});

/** Estimated length of the longest cue, from which the automatic font size is calculated. */
export const estimateLongestCue = cachedByPayload((captions, widths) => {
  let longestUnits = 0;
  for (const text of captions) {
    // The estimate is at most one unit for each letter, so a text with fewer letters can't be the longest.
    if (text.length <= longestUnits) continue;
    const units = projectionTextVisualUnits(text);
    if (units <= longestUnits) continue;
    // The estimate counts each mark above or below a letter as a letter, so it can be longer than the caption.
    longestUnits = Math.max(longestUnits, Math.min(units, measuredLength(text, widths)));
  }
  return longestUnits;
});

/** Adding up the letters would ignore the unused ends of lines. */
function measuredLength(text: string, widths: Float32Array): number {
  return SAFE_MODE_MAX_LINES * narrowestCaptionWidth(text, SAFE_MODE_MAX_LINES, widths);
}

/** Caches each result as long as its show is open, because every update needs it, and a show can have 100,000 cues. */
function cachedByPayload<Result>(measure: (captions: readonly string[], widths: Float32Array) => Result) {
  const known = new WeakMap<ProjectionPayload, Map<string, Result>>();
  return (
    payload: ProjectionPayload,
    language: string,
    skipStageDirections: boolean,
    font: CaptionFont = DEFAULT_PROJECTION_PRESET,
  ): Result => {
    const ofPayload = known.get(payload) ?? new Map<string, Result>();
    known.set(payload, ofPayload);
    const key = `${language}|${skipStageDirections ? 1 : 0}|${captionFontKey(font)}`;
    const lengths =
      ofPayload.get(key) ??
      measure(shownCaptions(payload, language, skipStageDirections), letterWidths(font));
    ofPayload.set(key, lengths);
    return lengths;
  };
}

/** The complete text of each cue, or an empty one for stage directions that are skipped. */
function shownCaptions(
  { lines, masterLanguage }: ProjectionPayload,
  language: string,
  skipStageDirections: boolean,
): readonly string[] {
  return lines.map((line) =>
    skipStageDirections && isProjectionStageLine(line) ? "" : shownCueText(line, language, masterLanguage),
  );
}
