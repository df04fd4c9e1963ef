import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { displayText, normalizeSearchValue } from "./cue-search-text";

/** Search data of a show's cues, calculated once. All lists are in show order. */
export type CueSearchIndex = {
  /** Normalized cue numbers, or "" for a cue without one. */
  readonly numbers: readonly string[];
  readonly texts: readonly string[];
  readonly signatures: Int32Array;
};

/**
 * Length of a text's signature in 32-bit words. Each sequence of two or three characters sets one bit. A text whose
 * signature lacks a bit of the query can't contain the query, so it needn't be read.
 */
const SIGNATURE_WORDS = 32;

/** Yields after each cue. For 100,000 cues, the whole calculation would block the program for too long. */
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
 * Indexes of the cues that match the query, at most `limit`: cues with exactly this number first, then all that contain
 * it. The query must be normalized and not empty.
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

/** Returns a function that checks whether a cue contains the query. The query must be normalized and not empty. */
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

/** Uses the upper ten bits of the hash, because they depend on its whole input. */
function setBit(signatures: Int32Array, offset: number, hash: number): void {
  const word = offset + (hash >>> 27);
  signatures[word] = (signatures[word] ?? 0) | (1 << ((hash >>> 22) & 31));
}
