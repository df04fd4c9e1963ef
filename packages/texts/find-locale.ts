import { baseLanguage, ownEntry, TEXT_LOCALES, type TextLocale } from "./text-table";

/** Other names of the locales, in lower case. */
const LOCALE_ALIASES: { readonly [tag: string]: TextLocale } = {
  zh: "zh-TW",
  "zh-hant": "zh-TW",
  yue: "zh-TW",
  "yue-hant": "zh-TW",
  "zh-hans": "zh-CN",
  "yue-hans": "zh-CN",
  "pt-br": "pt",
  "pt-pt": "pt",
};

/** The locale that the whole tag names, in any letter case. */
export function localeNamed(tag: string): TextLocale | undefined {
  const name = tag.toLowerCase();
  return TEXT_LOCALES.find((locale) => locale.toLowerCase() === name) ?? ownEntry(LOCALE_ALIASES, name);
}

/** The locale that the tag names, else the one that its base language names. */
export function findLocale(tag: string): TextLocale | undefined {
  return localeNamed(tag) ?? localeNamed(baseLanguage(tag));
}
