import type { ProjectionPreset } from "@lanternquill/projection-core/settings/preset-schema";
import { LETTER_WIDTHS, PARTS_OF_EM, WIDTH_DIGITS } from "./letter-widths";

export type CaptionFont = Pick<ProjectionPreset, "fontFamily" | "fontWeight">;

// Lookup tables with an entry for each UTF-16 code unit, because hundreds of thousands of captions have to be measured.
const CODES = 0x10000;
// In em. These are the widest letters of the fonts in use. Letters that aren't listed count as 1 em.
const HANGUL = 0.96;
const EMOJI = 1.25;
const MONOSPACED = 0.61;
/** Width of regular Latin, Greek and Cyrillic letters, compared with bold ones. */
const REGULAR_SHARE = 0.95;
const LAST_OF_TWO_WEIGHTS = 0x052f;

const known = new Map<string, Float32Array>();

/** Fonts with the same key have letters of the same widths. */
export function captionFontKey({ fontFamily, fontWeight }: CaptionFont): string {
  return `${/mono|consolas|courier/i.test(fontFamily) ? "monospaced" : "proportional"} ${fontWeight >= 600 ? "bold" : "regular"}`;
}

/** Width of each letter in em. Marks above or below a letter have no width. */
export function letterWidths(font: CaptionFont): Float32Array {
  const key = captionFontKey(font);
  const widths = known.get(key) ?? buildWidths(key.startsWith("monospaced"), key.endsWith("bold"));
  known.set(key, widths);
  return widths;
}

function buildWidths(isMonospaced: boolean, isBold: boolean): Float32Array {
  const widths = new Float32Array(CODES).fill(1);
  for (const [firstCode, digits] of LETTER_WIDTHS) {
    for (const [index, digit] of [...digits].entries()) {
      const em = WIDTH_DIGITS.indexOf(digit) / PARTS_OF_EM;
      widths[firstCode + index] = isMonospaced && em > 0 ? Math.max(em, MONOSPACED) : em;
    }
  }
  if (!isBold && !isMonospaced) {
    for (let code = 0; code <= LAST_OF_TWO_WEIGHTS; code += 1)
      widths[code] = (widths[code] ?? 0) * REGULAR_SHARE;
  }
  widths.fill(HANGUL, 0xac00, 0xd7a4);
  // In decomposed Korean syllables, only the first consonant has a width.
  widths.fill(HANGUL, 0x1100, 0x1160).fill(0, 0x1160, 0x1200);
  widths.fill(EMOJI, 0xd800, 0xdc00).fill(0, 0xdc00, 0xe000);
  widths.fill(0.5, 0xff61, 0xffa0);
  for (const [from, to] of [
    [0x3099, 0x309b],
    [0xfe00, 0xfe10],
    [0xfe20, 0xfe30],
  ] as const) {
    widths.fill(0, from, to);
  }
  return widths;
}

/** Role of a letter in the search for line breaks. */
export const LetterKind = {
  word: 0,
  space: 1,
  lineBreak: 2,
  hyphen: 3,
  /** A line may break before and after it. */
  ideograph: 4,
  /** A line can't begin with it. */
  closing: 5,
  /** A line can't end with it. */
  opening: 6,
  /** Part of the letter before it. */
  mark: 7,
  /** From a script without spaces. Its words have to be looked up in a dictionary. */
  unspaced: 8,
} as const;

/** Rare letters are missing. That only makes some captions a little smaller. */
export const letterKinds: Uint8Array = buildKinds();

function buildKinds(): Uint8Array {
  const kinds = new Uint8Array(CODES);
  const ranges: readonly (readonly [from: number, to: number, kind: number])[] = [
    [0x0e00, 0x0eff, LetterKind.unspaced],
    [0x1000, 0x109f, LetterKind.unspaced],
    [0x1780, 0x17ff, LetterKind.unspaced],
    [0x2e80, 0xa4cf, LetterKind.ideograph],
    [0xd800, 0xdbff, LetterKind.ideograph],
    [0xdc00, 0xdfff, LetterKind.mark],
    [0xf900, 0xfaff, LetterKind.ideograph],
    [0xfe00, 0xfe2f, LetterKind.mark],
    [0xff00, 0xffef, LetterKind.ideograph],
  ];
  for (const [from, to, kind] of ranges) kinds.fill(kind, from, to + 1);
  const setAll = (letters: string, kind: number) => {
    for (const letter of letters) kinds[letter.charCodeAt(0)] = kind;
  };
  setAll(
    " \t\r\v\f\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2008\u2009\u200a\u200b\u205f",
    LetterKind.space,
  );
  setAll("\n", LetterKind.lineBreak);
  setAll("-‐–", LetterKind.hyphen);
  setAll(
    "、。，．・：；？！‥…ー—～〜％%,.:;?!)]}」』）】］｝〕〉》〗〟’”\"'々〻ゝゞヽヾ゛゜ๆฯໆ។៕៖ៗ၊။",
    LetterKind.closing,
  );
  setAll("ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶ", LetterKind.closing);
  setAll("([{「『（【［｛〔〈《〖〝‘“¿¡$£¥€\u200d", LetterKind.opening);
  setAll("\u3099\u309a", LetterKind.mark);
  return kinds;
}
