import { baseLanguage, ownEntry, TEXT_LOCALES, type TextLocale } from "./text-table";

/** Alternative tags for locales, in lower case. */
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

/** Finds the locale for a complete tag, ignoring case. */
export function localeNamed(tag: string): TextLocale | undefined {
  const name = tag.toLowerCase();
  return TEXT_LOCALES.find((locale) => locale.toLowerCase() === name) ?? ownEntry(LOCALE_ALIASES, name);
}

/** Finds the locale for a complete tag, or for its base language. */
export function findLocale(tag: string): TextLocale | undefined {
  return localeNamed(tag) ?? localeNamed(baseLanguage(tag));
}
