import { missingTexts, type TextLocale } from "./text-table";
import { en, translations } from "./texts";

/** The paths of the texts that a language still shows in English. */
export function missingTranslations(locale: Exclude<TextLocale, "en">): string[] {
  return missingTexts(en, translations[locale]);
}
