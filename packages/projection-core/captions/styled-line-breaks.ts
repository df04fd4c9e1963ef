import { segmenterFor } from "./segmenter";

/** The same on every station, so that line breaks don't depend on the system's language. */
const SEGMENTED_AS = "en";

const NO_WIDTH = /^(?:\p{M}|\u200d)+$/u;
const ASCII = /^\p{ASCII}+$/u;
const WIDE_ASCII = /[MW@%]/;
const OPENING_END = /[\p{Ps}\p{Pi}]$/u;
const CLOSING_START = /^[\p{Pe}\p{Pf}、。，．！？：；…,.!?:;%]/u;
const SENTENCE_END = /[。！？.!?][\p{Pe}\p{Pf}]*$/u;
const WORD_END = /[\p{L}\p{M}\p{N}]$/u;
/** Joins the parts of a word or number, such as "l'homme" or "10:30". */
const JOINER = /^['’.,:]$/;
/** Scripts without spaces between the words, with their punctuation. Their lines may end anywhere. */
const UNSPACED = /^[\u3000-\u30ff\uff00-\uffef\p{sc=Han}\p{sc=Thai}\p{sc=Lao}\p{sc=Khmr}\p{sc=Mymr}]/u;
const PHRASE_END = /[、，：；,;:][\p{Pe}\p{Pf}]*$/u;

// Costs are relative to the square of the maximum width. The unused width of a line never costs more than 1. So fewer
// lines are better than more even ones, and also better than a break at the end of a sentence.
const LINE_COST = 4;
/** Cost of splitting a word in a script without spaces, such as Japanese. */
const UNSPACED_SPLIT_COST = 3;
/** Higher than the cost of any number of lines, so that a word is only split if no line is long enough for it. */
const SPLIT_COST = 1000;
const SENTENCE_BONUS = 0.3;
const PHRASE_BONUS = 0.12;

/** A position in the line, with the cheapest way to break the text before it. */
type Place = {
  /** Total width of the letters before this position. */
  readonly width: number;
  readonly cost: number;
  /** Start of the line that ends here. */
  readonly lineStart: number;
};

/**
 * Breaks a text into few lines of similar length. Prefers breaks between words and after sentences and phrases. No line
 * starts with closing punctuation or ends with an opening bracket. The limit is in units of half the font size.
 */
export function wrapStyledLine(line: string, limit: number): readonly string[] {
  const letters = Array.from(segmenterFor(SEGMENTED_AS, "grapheme").segment(line), ({ segment }) => segment);
  const width = letters.reduce((sum, letter) => sum + styledWidth(letter), 0);
  if (width <= limit) return [line];
  const places = findCheapestBreaks(line, letters, limit);
  // For example, a row of full stops can't be broken.
  if (places.at(-1)?.cost === Number.POSITIVE_INFINITY) return [line];
  const lines: string[] = [];
  for (let end = letters.length; end > 0; ) {
    const start = places[end]?.lineStart ?? 0;
    lines.push(letters.slice(start, end).join("").trim());
    end = start;
  }
  return lines.reverse().filter((text) => text !== "");
}

function findCheapestBreaks(line: string, letters: readonly string[], limit: number): readonly Place[] {
  const square = limit * limit;
  const forbidden = findForbiddenBreaks(letters);
  const wordEdges = findWordEdges(line);
  const places: Place[] = [{ width: 0, cost: 0, lineStart: 0 }];
  let width = 0;
  let offset = 0;
  for (const [index, letter] of letters.entries()) {
    const end = index + 1;
    width += styledWidth(letter);
    offset += letter.length;
    let cost = Number.POSITIVE_INFINITY;
    let lineStart = 0;
    if (!forbidden.has(end)) {
      const isInSpacedWord = splitsSpacedWord(letters, end);
      const isInUnspacedWord = !wordEdges.has(offset);
      const splitCost = (isInSpacedWord ? SPLIT_COST : isInUnspacedWord ? UNSPACED_SPLIT_COST : 0) * square;
      const bonus = breakBonus(letter) * square;
      for (let start = index; start >= 0; start -= 1) {
        const from = places[start];
        if (!from || width - from.width > limit) break;
        const slack = limit - (width - from.width);
        const candidate = from.cost + LINE_COST * square + slack * slack + splitCost - bonus;
        // If several breaks are equally good, the latest start is kept.
        if (candidate < cost) {
          cost = candidate;
          lineStart = start;
        }
      }
    }
    places.push({ width, cost, lineStart });
  }
  return places;
}

/** Finds positions where no line may break. Ignores white space and checks the nearest visible letter. */
function findForbiddenBreaks(letters: readonly string[]): ReadonlySet<number> {
  const forbidden = new Set<number>();
  let isAfterOpening = false;
  for (const [index, letter] of letters.entries()) {
    if (letter.trim() !== "") isAfterOpening = OPENING_END.test(letter);
    if (isAfterOpening) forbidden.add(index + 1);
  }
  let isBeforeClosing = false;
  for (const [index, letter] of [...letters.entries()].reverse()) {
    if (letter.trim() !== "") isBeforeClosing = CLOSING_START.test(letter);
    if (isBeforeClosing) forbidden.add(index);
  }
  forbidden.delete(letters.length);
  return forbidden;
}

function findWordEdges(line: string): ReadonlySet<number> {
  const edges = new Set([0, line.length]);
  const words = segmenterFor(SEGMENTED_AS, "word").segment(line);
  for (const { index, segment } of words) edges.add(index).add(index + segment.length);
  return edges;
}

/** Whether a break at this position would split a word. A hyphen or a dash belongs to the word before it. */
function splitsSpacedWord(letters: readonly string[], position: number): boolean {
  const [last = "", next = ""] = letters.slice(position - 1, position + 1);
  const isAfterJoiner = JOINER.test(last) && WORD_END.test(next);
  const wordEnd = isAfterJoiner ? (letters[position - 2] ?? "") : last;
  return next.trim() !== "" && WORD_END.test(wordEnd) && !UNSPACED.test(wordEnd) && !UNSPACED.test(next);
}

function breakBonus(lastLetter: string): number {
  if (SENTENCE_END.test(lastLetter)) return SENTENCE_BONUS;
  return PHRASE_END.test(lastLetter) ? PHRASE_BONUS : 0;
}

/** In units of half the font size. */
function styledWidth(letter: string): number {
  if (NO_WIDTH.test(letter)) return 0;
  if (!ASCII.test(letter)) return 2;
  return WIDE_ASCII.test(letter) ? 1.8 : 1;
}
