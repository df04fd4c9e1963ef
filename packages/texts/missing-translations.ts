import { en } from "./locales/en";
import { missingTexts, TEXT_LOCALES, type TextLocale } from "./text-table";
import { translations } from "./translations";

/** The paths of the texts that a language still shows in English. */
export function missingTranslations(locale: Exclude<TextLocale, "en">): string[] {
  return missingTexts(en, translations[locale]);
}

export function incompleteLocales(): readonly TextLocale[] {
  return TEXT_LOCALES.filter((locale) => locale !== "en" && missingTranslations(locale).length > 0);
}
