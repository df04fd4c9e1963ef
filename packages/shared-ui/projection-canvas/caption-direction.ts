import { isRtlLanguageTag } from "../cue-display/text-direction";

const RIGHT_TO_LEFT = /[\p{sc=Arab}\p{sc=Hebr}\p{sc=Syrc}\p{sc=Thaa}\p{sc=Nkoo}\p{sc=Adlm}\p{sc=Rohg}]/gu;
const LETTER = /\p{L}/gu;

/**
 * A caption runs as its language does, though it may begin with a name in other letters. Only one that was found in
 * another language runs its own way.
 */
export function captionDirection(text: string, language: string): "ltr" | "rtl" {
  const rightToLeft = text.match(RIGHT_TO_LEFT)?.length ?? 0;
  if (rightToLeft === 0) return "ltr";
  if (isRtlLanguageTag(language)) return "rtl";
  return rightToLeft > (text.match(LETTER)?.length ?? 0) / 2 ? "rtl" : "ltr";
}
