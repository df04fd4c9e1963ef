import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { displayText, normalizeSearchValue } from "./cue-search-text";

/** What a search needs of a show's cues, worked out once. All lists run in show order. */
export type CueSearchIndex = {
  /** Cue numbers in search form, empty where there is none. */
  readonly numbers: readonly string[];
  readonly texts: readonly string[];
  readonly signatures: Int32Array;
};

/**
 * 32-bit words of one text's signature. Every two and every three neighbouring characters set one of its
 * bits, so a text that lacks a bit of the query cannot hold the query and need not be read.
 */
const SIGNATURE_WORDS = 32;

/** Stops after each cue: in a show of 100,000 cues the whole work would hold up everything else. */
export function* buildCueSearchIndex(
  cues: readonly ShowPackageCueV1[],
  language: string,
): Generator<undefined, CueSearchIndex> {
  const numbers: string[] = [];
  const texts: string[] = [];
  const signatures = new Int32Array(cues.length * SIGNATURE_WORDS);
  for (const cue of cues) {
    const text = searchText(cue, language);
    sign(text, signatures, texts.length * SIGNATURE_WORDS);
    texts.push(text);
    numbers.push(normalizeSearchValue(cue.cueNumber ?? ""));
    yield;
  }
  return { numbers, texts, signatures };
}

/**
 * The indexes of the cues that a query finds, at most `limit`: those with this very number first, then those
 * that hold it anywhere. The query is in search form and not empty.
 */
export function findCueIndexes(index: CueSearchIndex, query: string, limit: number): readonly number[] {
  const found: number[] = [];
  for (let cue = 0; cue < index.numbers.length && found.length < limit; cue += 1) {
    if (index.numbers[cue] === query) found.push(cue);
  }

  const holdsQuery = cueHolder(index, query);
  for (let cue = 0; cue < index.texts.length && found.length < limit; cue += 1) {
    if (holdsQuery(cue) && index.numbers[cue] !== query) found.push(cue);
  }
  return found;
}

/** Whether a cue holds a query that is in search form and not empty: asked for one cue after the other. */
export function cueHolder({ signatures, texts }: CueSearchIndex, query: string): (cue: number) => boolean {
  const wanted = new Int32Array(SIGNATURE_WORDS);
  sign(query, wanted, 0);
  return (cue) =>
    holdsBits(signatures, cue * SIGNATURE_WORDS, wanted) && (texts[cue]?.includes(query) ?? false);
}

function searchText(cue: ShowPackageCueV1, language: string): string {
  const displayed = displayText(cue, language);
  let text = `${cue.cueNumber ?? ""} ${cue.roleLabel ?? ""} ${displayed}`;
  for (const translation of Object.values(cue.texts))
    if (translation !== displayed) text += ` ${translation}`;
  return normalizeSearchValue(text);
}

function holdsBits(signatures: Int32Array, offset: number, wanted: Int32Array): boolean {
  for (let word = 0; word < SIGNATURE_WORDS; word += 1) {
    const bits = wanted[word] ?? 0;
    if (((signatures[offset + word] ?? 0) & bits) !== bits) return false;
  }
  return true;
}

function sign(text: string, signatures: Int32Array, offset: number): void {
  let beforeLast = 0;
  let last = text.charCodeAt(0);
  for (let position = 1; position < text.length; position += 1) {
    const char = text.charCodeAt(position);
    setBit(signatures, offset, Math.imul(last * 31 + char, 0x9e3779b1));
    if (position > 1) setBit(signatures, offset, Math.imul((beforeLast * 31 + last) * 31 + char, 0x85ebca6b));
    beforeLast = last;
    last = char;
  }
}

/** Takes the bit from the hash's upper ten places, which depend on all of its input. */
function setBit(signatures: Int32Array, offset: number, hash: number): void {
  const word = offset + (hash >>> 27);
  signatures[word] = (signatures[word] ?? 0) | (1 << ((hash >>> 22) & 31));
}
