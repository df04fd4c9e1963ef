import { isRtlLanguageTag } from "../cue-display/text-direction";

const RIGHT_TO_LEFT = /[\p{sc=Arab}\p{sc=Hebr}\p{sc=Syrc}\p{sc=Thaa}\p{sc=Nkoo}\p{sc=Adlm}\p{sc=Rohg}]/gu;
const LETTER = /\p{L}/gu;

/**
 * Returns the direction of the caption's language, even if the text begins with a name in another script. Only a text
 * that is a fallback in another language gets the direction of its letters.
 */
export function captionDirection(text: string, language: string): "ltr" | "rtl" {
  const rightToLeft = text.match(RIGHT_TO_LEFT)?.length ?? 0;
  if (rightToLeft === 0) return "ltr";
  if (isRtlLanguageTag(language)) return "rtl";
  return rightToLeft > (text.match(LETTER)?.length ?? 0) / 2 ? "rtl" : "ltr";
}
