import { segmenterFor } from "@lanternquill/projection-core/captions/segmenter";
import { LetterKind, letterKinds } from "./caption-letters";

const KANA = /[\u3040-\u30ff]/;
const HIRAGANA = /[\u3041-\u309f]/;
/** A line may begin after these. The middle dot is excluded, because it occurs inside names. */
const PUNCTUATION = /[^\P{P}・]|\s/u;

/** One-letter words that belong to the next word. All others, like 国 in 联合国, belong to the previous one. */
const CHINESE_STARTERS = new Set(
  "在和与與而但不也都就要會会能可把被讓让給给對对從从向為为以並并或這这那請请很想沒没有又再還还才只將将如若因所當当到去來来誰谁",
);

/** A word with a hyphen, or French punctuation after its space. A browser breaks a line inside of both. */
const PARTED_BY_BROWSERS = /\p{L}[-‐]\p{L}| [?!:;»]/u;
/** Each word, with the spaces before it that may become a line break. */
const NEXT_WORDS = /[^\S\u00a0\u2007\u202f]+(?![\s?!:;»])/g;
/** More letters than a line may hold. Such a word has to break somewhere. */
const VERY_LONG_WORD = /\S{24}/;

const PARTICLE = /^[はがをにでともへのか]$/;
const POLITE_PREFIX = /^[おご]$/;
/** The first half of a compound word, like in 申し上げる and 持ち手. */
const VERB_STEM = /\p{sc=Han}[きしちみりぎじびえけせめれげべ]$/u;
/** Longer words that also belong to the previous one. */
const LEANING = /^(です|でし|だっ|よう|とって|ついて|よって|ありま|しょ)/;

/** Cache of the latest captions, because all windows and previews need the same ones. */
const known = new Map<string, readonly number[]>();
const MOST_KNOWN = 100;

/**
 * Where a line of a Japanese or Chinese caption may begin without splitting a phrase. These scripts have no spaces, so
 * a browser breaks their lines anywhere.
 */
export function findPhraseStarts(text: string): readonly number[] {
  const starts = known.get(text) ?? segment(text);
  if (known.size >= MOST_KNOWN) known.clear();
  known.set(text, starts);
  return starts;
}

/**
 * Returns the positions at which a line of a caption with spaces may begin. Returns undefined if the browser breaks the
 * lines correctly by itself, as it does for nearly all texts.
 */
export function findWordStarts(text: string): readonly number[] | undefined {
  if (!PARTED_BY_BROWSERS.test(text) || VERY_LONG_WORD.test(text)) return undefined;
  return Array.from(text.matchAll(NEXT_WORDS), ({ index, 0: spaces }) => index + spaces.length);
}

function segment(text: string): readonly number[] {
  const beginsPhrase = KANA.test(text) ? beginsJapanesePhrase : beginsChinesePhrase;
  const starts: number[] = [];
  let previousWord = "";
  for (const { segment: word, index } of segmenterFor("ja", "word").segment(text)) {
    const before = text.slice(Math.max(0, index - 2), index);
    const last = before.slice(-1);
    if (last && mayPart(last, word) && (PUNCTUATION.test(last) || beginsPhrase(word, previousWord, before))) {
      starts.push(index);
    }
    previousWord = word;
  }
  return starts;
}

function mayPart(last: string, word: string): boolean {
  const next = letterKinds[word.charCodeAt(0)];
  return (
    letterKinds[last.charCodeAt(0)] !== LetterKind.opening &&
    next !== LetterKind.closing &&
    next !== LetterKind.mark &&
    next !== LetterKind.space &&
    next !== LetterKind.lineBreak
  );
}

function beginsChinesePhrase(word: string, previousWord: string): boolean {
  return !CHINESE_STARTERS.has(previousWord) && (word.length > 1 || CHINESE_STARTERS.has(word));
}

/** A phrase consists of a word, or of several that aren't written in hiragana, and the hiragana after them. */
function beginsJapanesePhrase(word: string, previousWord: string, before: string): boolean {
  if (!HIRAGANA.test(before.slice(-1))) return false;
  if (POLITE_PREFIX.test(previousWord) || VERB_STEM.test(before)) return false;
  if (!HIRAGANA.test(word.charAt(0))) return true;
  return POLITE_PREFIX.test(word) || (PARTICLE.test(previousWord) && word.length > 2 && !LEANING.test(word));
}
