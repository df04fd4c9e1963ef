import type {
  ProjectionCaptionFit,
  ProjectionRendererModel,
} from "@lanternquill/projection-core/display/renderer-model";
import { captionArea } from "@lanternquill/projection-core/display/style-vars";
import type { ProjectionSurfaceSize } from "@lanternquill/projection-core/display/surface-geometry";
import { PROJECTION_SETUP_LIMITS } from "@lanternquill/projection-core/settings/setup-limits";
import { SAFE_MODE_MAX_LINES } from "@lanternquill/projection-core/settings/setup-options";
import { letterWidths } from "./caption-letters";
import { findPhraseStarts, findWordStarts } from "./caption-phrases";
import { narrowestCaptionWidth, ownLineCount } from "./caption-width";
import type { CueLengths } from "./cue-lengths";

/** Size of the role's name, as a share of the caption's. It stands above the caption, with a gap. */
const NAME_HEIGHT = 0.76;

const IDEOGRAPHS = /[\u3040-\u30ff\u3400-\u9fff\uf900-\ufaff]/;
/** A caption may be reduced by this factor so that no phrase is split. */
const PHRASES_SHARE = 0.75;

/**
 * Calculates the size of a caption. It is the output's size, or a smaller one if the caption wouldn't fit or would have
 * to split a phrase. If its text contains more line breaks than the output has lines, it keeps them all.
 */
export function fitCaption(
  { text, roleLabel, visual }: Pick<ProjectionRendererModel, "text" | "roleLabel" | "visual">,
  canvas: ProjectionSurfaceSize,
): ProjectionCaptionFit {
  const { widthPx, heightPx } = captionArea(visual, canvas);
  const widths = letterWidths(visual);
  const smallest = PROJECTION_SETUP_LIMITS.fontSizePx.min;
  const ownLines = ownLineCount(text);
  const mostLines = Math.max(ownLines, PROJECTION_SETUP_LIMITS.maxLines.max);
  let best = { fontSizePx: 0, lines: ownLines };
  for (let lines = ownLines; lines <= mostLines; lines += 1) {
    // Only exceed the output's number of lines if nothing else helps.
    if (lines > visual.maxLines && best.fontSizePx >= smallest) break;
    const heightFit = heightPx / (lines * visual.lineHeight + (roleLabel ? NAME_HEIGHT : 0));
    if (heightFit <= best.fontSizePx) break;
    const fontSizePx = Math.min(widthPx / narrowestCaptionWidth(text, lines, widths), heightFit);
    if (fontSizePx > best.fontSizePx) best = { fontSizePx, lines };
    if (fontSizePx >= visual.fontSizePx) break;
  }
  const maxLines = Math.max(visual.maxLines, best.lines);
  let sizePx = Math.min(best.fontSizePx, visual.fontSizePx);
  const phraseStarts = findLineStarts(text);
  if (phraseStarts) {
    const wholePhrasesPx = widthPx / narrowestCaptionWidth(text, maxLines, widths, phraseStarts);
    if (wholePhrasesPx >= sizePx * PHRASES_SHARE) sizePx = Math.min(sizePx, wholePhrasesPx);
  }
  return { fontSizePx: sizePx === visual.fontSizePx ? sizePx : Math.max(1, Math.floor(sizePx)), maxLines };
}

/**
 * Where the lines of a caption may begin without splitting a word with a hyphen or a Japanese or Chinese phrase.
 * Undefined if it fits on a single line, or if its phrases are too long for the lines. They are split then, so that no
 * text is lost.
 */
export function findFittingPhraseStarts(
  { text, visual, captionFit }: Pick<ProjectionRendererModel, "text" | "visual" | "captionFit">,
  canvas: ProjectionSurfaceSize,
): readonly number[] | undefined {
  const phraseStarts = findLineStarts(text);
  if (!phraseStarts) return undefined;
  const { fontSizePx, maxLines } = captionFit ?? visual;
  const widths = letterWidths(visual);
  const longestLine = captionArea(visual, canvas).widthPx / fontSizePx;
  if (narrowestCaptionWidth(text, 1, widths) <= longestLine) return undefined;
  return narrowestCaptionWidth(text, maxLines, widths, phraseStarts) <= longestLine
    ? phraseStarts
    : undefined;
}

/** Returns undefined if the browser breaks the lines of the text correctly by itself. */
function findLineStarts(text: string): readonly number[] | undefined {
  return IDEOGRAPHS.test(text) ? findPhraseStarts(text) : findWordStarts(text);
}

/** Smaller differences in size aren't noticeable, so the operator needn't split the cue. */
const NOTICEABLE_SHARE = 0.95;

/**
 * Number of captions that are so long that they are hard to read or get more lines. Captions that only exceed the
 * height of a very low canvas don't count.
 */
export function countLongCues(
  { measuredUnits }: Pick<CueLengths, "measuredUnits">,
  { visual }: Pick<ProjectionRendererModel, "visual">,
  canvas: ProjectionSurfaceSize,
  readablePx: number,
): number {
  const { widthPx } = captionArea(visual, canvas);
  // The operator may have chosen a smaller size for all captions.
  const smallestPx = Math.min(visual.fontSizePx, readablePx) * NOTICEABLE_SHARE;
  const longest = (SAFE_MODE_MAX_LINES * widthPx) / smallestPx;
  return measuredUnits.reduce((count, length) => (length > longest ? count + 1 : count), 0);
}
