import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import { comparableCueNumber } from "../../../common/cue-number";
import { displayText, normalizeSearchValue } from "./cue-search-text";

/** Search data of a show's cues, calculated once. All lists are in show order. */
export type CueSearchIndex = {
  /** Comparable cue numbers, or "" for a cue without one. */
  readonly numbers: readonly string[];
  readonly blocks: readonly TextBlock[];
};

/** Searchable text of consecutive cues, one line for each. */
type TextBlock = {
  /** In UTF-8, because strings would take twice the memory in a show with several scripts. */
  readonly text: Buffer;
  /** Offset of each line's end, which is a line break. Normalized texts contain no other. */
  readonly lineEnds: Uint32Array;
};

/** Converting a block of this size takes less than a millisecond. */
const CUES_IN_A_BLOCK = 500;

/** Yields after each cue. For 100,000 cues, the whole calculation would block the program for too long. */
export function* buildCueSearchIndex(
  cues: readonly ShowPackageCueV1[],
  language: string,
): Generator<undefined, CueSearchIndex> {
  const numbers: string[] = [];
  const blocks: TextBlock[] = [];
  for (let start = 0; start < cues.length; start += CUES_IN_A_BLOCK) {
    const lines: string[] = [];
    for (const cue of cues.slice(start, start + CUES_IN_A_BLOCK)) {
      lines.push(searchText(cue, language));
      numbers.push(comparableCueNumber(cue.cueNumber ?? ""));
      yield;
    }
    blocks.push(textBlock(lines));
  }
  return { numbers, blocks };
}

/**
 * Indexes of the cues that match the query, at most `limit`: cues with exactly this number first, then all that contain
 * it. The query must be normalized and not empty.
 */
export function findCueIndexes(index: CueSearchIndex, query: string, limit: number): readonly number[] {
  const number = comparableCueNumber(query);
  const found: number[] = [];
  for (let cue = 0; cue < index.numbers.length && found.length < limit; cue += 1) {
    if (index.numbers[cue] === number) found.push(cue);
  }
  if (found.length === limit) return found;
  for (const cue of cuesContaining(index, query)) {
    if (index.numbers[cue] !== number) found.push(cue);
    if (found.length === limit) break;
  }
  return found;
}

/** Yields the indexes of all cues that contain the query. The query must be normalized and not empty. */
export function* cuesContaining({ blocks }: CueSearchIndex, query: string): Generator<number, void> {
  const sought = Buffer.from(query);
  for (const [block, { text, lineEnds }] of blocks.entries()) {
    let line = 0;
    for (let at = text.indexOf(sought); at !== -1; at = text.indexOf(sought, lineEnds[line - 1])) {
      while ((lineEnds[line] ?? Number.POSITIVE_INFINITY) < at) line += 1;
      yield block * CUES_IN_A_BLOCK + line;
      line += 1;
    }
  }
}

function textBlock(lines: readonly string[]): TextBlock {
  let end = -1;
  const lineEnds = Uint32Array.from(lines, (line) => {
    end += Buffer.byteLength(line) + 1;
    return end;
  });
  return { text: Buffer.from(`${lines.join("\n")}\n`), lineEnds };
}

function searchText(cue: ShowPackageCueV1, language: string): string {
  const displayed = displayText(cue, language);
  let text = `${cue.cueNumber ?? ""} ${cue.roleLabel ?? ""} ${displayed}`;
  for (const translation of Object.values(cue.texts))
    if (translation !== displayed) text += ` ${translation}`;
  return normalizeSearchValue(text);
}
