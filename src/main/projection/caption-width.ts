import { LetterKind, letterKinds } from "./caption-letters";

/** em. A longer word, which no line would hold at a readable size, may be torn. */
const LONGEST_WHOLE_WORD = 24;
/** The next width to try is at least this much larger, or a text of many short lines would take long. */
const SMALLEST_STEP = 1.005;

/**
 * The pieces that the page never breaks while it has a choice, with their places in em, counted through the whole
 * text. All captions share the one list: a hundred thousand lists would cost more than the measuring.
 */
const pieces = {
  count: 0,
  starts: new Float64Array(256),
  ends: new Float64Array(256),
  /** How many line breaks of the text stand before each piece; 1 before the first. */
  breaks: new Uint32Array(256),
};

/**
 * The narrowest line, in em, at which a caption takes no more than so many lines, with the breaks that its text has
 * and those that the page makes. Infinite when the text itself has too many breaks. With `phraseStarts`, lines break
 * between ideographs only there.
 */
export function narrowestCaptionWidth(
  text: string,
  maxLines: number,
  widths: Float32Array,
  phraseStarts?: readonly number[],
): number {
  findPieces(text.trim(), widths, phraseStarts && new Set(phraseStarts));
  const { count, starts, ends, breaks } = pieces;
  let ownLines = 0;
  let total = 0;
  let widest = 0;
  for (let index = 0; index < count; index += 1) {
    const width = (ends[index] ?? 0) - (starts[index] ?? 0);
    ownLines += breaks[index] ?? 0;
    total += width;
    if (width > widest) widest = width;
  }
  if (ownLines > maxLines) return Number.POSITIVE_INFINITY;
  let width = Math.max(total / maxLines, Math.min(widest, LONGEST_WHOLE_WORD));
  for (;;) {
    const wider = widthToTryNext(maxLines, width);
    if (wider === null) return width;
    width = Math.max(wider, width * SMALLEST_STEP);
  }
}

/** How many lines a caption has by the breaks of its text alone. */
export function ownLineCount(text: string): number {
  let count = 1;
  for (let at = text.indexOf("\n"); at !== -1; at = text.indexOf("\n", at + 1)) count += 1;
  return count;
}

/** Breaks the text as the page does: each line takes as much as it holds. Null when the lines suffice. */
function widthToTryNext(maxLines: number, width: number): number | null {
  const { count, starts, ends, breaks } = pieces;
  let lines = 0;
  let lineStart = 0;
  let next = Number.POSITIVE_INFINITY;
  for (let index = 0; index < count; index += 1) {
    const end = ends[index] ?? 0;
    const ownBreaks = breaks[index] ?? 0;
    if (ownBreaks === 0) {
      if (end - lineStart <= width) continue;
      next = Math.min(next, end - lineStart);
    }
    lines += Math.max(1, ownBreaks);
    lineStart = starts[index] ?? 0;
    // A torn word fills its lines but for a part of a letter.
    while (end - lineStart > width) {
      lines += 1;
      lineStart += Math.max(1, width - 1);
      next = Math.min(next, width + 1);
    }
  }
  return lines <= maxLines ? null : next;
}

function findPieces(text: string, widths: Float32Array, phraseStarts?: ReadonlySet<number>): void {
  makeRoom(text.length);
  const { starts, ends, breaks } = pieces;
  let count = 0;
  let wordStarts: ReadonlySet<number> | null = null;
  let position = 0;
  let newBreaks = 1;
  let before: number = LetterKind.space;
  let isWordBeforeHyphen = false;
  for (let index = 0; index < text.length; index += 1) {
    const code = text.charCodeAt(index);
    const kind = letterKinds[code] ?? LetterKind.word;
    const width = widths[code] ?? 1;
    // Most letters follow another of the same word.
    if (kind === LetterKind.word && before === LetterKind.word) {
      position += width;
      continue;
    }
    if (kind === LetterKind.space || kind === LetterKind.lineBreak) {
      if (before !== LetterKind.space) {
        ends[count - 1] = position;
        // Spaces in a row are drawn as one.
        position += width;
      }
      if (kind === LetterKind.lineBreak) newBreaks += 1;
      before = LetterKind.space;
      continue;
    }
    let canBreak = before === LetterKind.space;
    if (kind === LetterKind.hyphen) isWordBeforeHyphen = before === LetterKind.word;
    else if (before === LetterKind.hyphen) canBreak = isWordBeforeHyphen && kind === LetterKind.word;
    if (before === LetterKind.ideograph || kind === LetterKind.ideograph) {
      canBreak ||= phraseStarts ? phraseStarts.has(index) : mayPart(before, kind);
    } else if (before === LetterKind.unspaced && kind === LetterKind.unspaced) {
      wordStarts ??= findWordStarts(text);
      canBreak = wordStarts.has(index);
    }
    if (canBreak) {
      if (before !== LetterKind.space) ends[count - 1] = position;
      starts[count] = position;
      breaks[count] = newBreaks;
      newBreaks = 0;
      count += 1;
    }
    position += width;
    if (kind !== LetterKind.mark) before = kind;
    else if (before === LetterKind.space) before = LetterKind.word;
  }
  if (before !== LetterKind.space) ends[count - 1] = position;
  pieces.count = count;
}

function makeRoom(count: number): void {
  if (count <= pieces.starts.length) return;
  pieces.starts = new Float64Array(count);
  pieces.ends = new Float64Array(count);
  pieces.breaks = new Uint32Array(count);
}

/** Whether a line may end between two letters without a space, one of them an ideograph. */
function mayPart(before: number, after: number): boolean {
  return before !== LetterKind.opening && after !== LetterKind.closing && after !== LetterKind.mark;
}

const words = new Intl.Segmenter("th", { granularity: "word" });

function findWordStarts(text: string): ReadonlySet<number> {
  return new Set(Array.from(words.segment(text), ({ index }) => index));
}
