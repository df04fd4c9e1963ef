/*
 * Defines the languages that the console offers and reduces any requested language to one of them.
 * Both the choice of texts and the text direction go through the same normalization, so they can't
 * disagree about which locale a tag stands for.
 */
import { findLocale } from "@lanternquill/texts/find-locale";
import type { TextLocale } from "@lanternquill/texts/text-table";

export type DozLocale = TextLocale;
export type DozTextDirection = "ltr" | "rtl";

type DozLocaleOption = {
  readonly locale: DozLocale;
  /**
   * The language's name in that language itself, so that users can find theirs whatever the
   * console is set to.
   */
  readonly nativeName: string;
  readonly dir: DozTextDirection;
};

/** Languages of the console, in the order of the menu. */
export const DOZ_LOCALE_OPTIONS: readonly DozLocaleOption[] = [
  { locale: "ar", nativeName: "العربية", dir: "rtl" },
  { locale: "de", nativeName: "Deutsch", dir: "ltr" },
  { locale: "en", nativeName: "English", dir: "ltr" },
  { locale: "es", nativeName: "Español", dir: "ltr" },
  { locale: "fr", nativeName: "Français", dir: "ltr" },
  { locale: "id", nativeName: "Bahasa Indonesia", dir: "ltr" },
  { locale: "it", nativeName: "Italiano", dir: "ltr" },
  { locale: "ja", nativeName: "日本語", dir: "ltr" },
  { locale: "ko", nativeName: "한국어", dir: "ltr" },
  { locale: "pl", nativeName: "Polski", dir: "ltr" },
  { locale: "pt", nativeName: "Português", dir: "ltr" },
  { locale: "ru", nativeName: "Русский", dir: "ltr" },
  { locale: "th", nativeName: "ไทย", dir: "ltr" },
  { locale: "tr", nativeName: "Türkçe", dir: "ltr" },
  { locale: "uk", nativeName: "Українська", dir: "ltr" },
  { locale: "vi", nativeName: "Tiếng Việt", dir: "ltr" },
  { locale: "zh-CN", nativeName: "简体中文", dir: "ltr" },
  { locale: "zh-TW", nativeName: "繁體中文", dir: "ltr" },
];

/** Returns the console's locale for a language, or English if there is none. */
export function normalizeDozCopyLocale(language: unknown): DozLocale {
  // Anything that isn't a string is treated like a blank tag and ends up as English.
  const tag = typeof language === "string" ? language.trim() : "";
  return findLocale(tag) ?? "en";
}

export function getDozTextDirection(locale: unknown): DozTextDirection {
  // Arabic is the only right-to-left locale in the list, so "ar-EG" gives "rtl". An unsupported
  // language such as "he" gives "ltr", which fits the English texts shown for it. Another
  // right-to-left locale would have to be added both here and in the options.
  return normalizeDozCopyLocale(locale) === "ar" ? "rtl" : "ltr";
}
