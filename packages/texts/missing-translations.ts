import { en } from "./locales/en";
import { missingTexts, TEXT_LOCALES, type TextLocale } from "./text-table";
import { translations } from "./translations";

/** Returns the paths of the texts that are still missing in a language. */
export function missingTranslations(locale: Exclude<TextLocale, "en">): string[] {
  return missingTexts(en, translations[locale]);
}

export function incompleteLocales(): readonly TextLocale[] {
  return TEXT_LOCALES.filter((locale) => locale !== "en" && missingTranslations(locale).length > 0);
}
