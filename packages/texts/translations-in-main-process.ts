import { readFileSync } from "node:fs";
import type { Texts } from "./locales/en";
import { TEXT_LOCALES, type Translations } from "./text-table";

/** Each language is read from its file when it is first needed. Loading all 18 would delay every start of the program. */
export const translations: Translations<Texts> = {};

for (const locale of TEXT_LOCALES) {
  if (locale === "en") continue;
  const get = () => {
    const value = readTranslation(locale);
    Object.defineProperty(translations, locale, { value });
    return value;
  };
  Object.defineProperty(translations, locale, { get, enumerable: true, configurable: true });
}

/** Returns undefined if the file can't be read. The texts are in English then, which is better than none. */
function readTranslation(locale: string): unknown {
  try {
    // The build puts these files beside the program's main script.
    return JSON.parse(readFileSync(new URL(`./translations/${locale}.json`, import.meta.url), "utf8"));
  } catch {
    console.warn(`[dodazezev-texts] translation-missing locale=${locale}`);
    return undefined;
  }
}
