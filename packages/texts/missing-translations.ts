import { missingTexts, type TextLocale } from "./text-table";
import { en, translations } from "./texts";

/** The sections that only these languages say themselves. All others show them in English. */
const ONLY_IN: { readonly [path: string]: readonly TextLocale[] } = {
  "showList/expiredCopy/": ["zh-CN", "zh-TW"],
};

/** The paths of the texts that a language still shows in English, though it should say them itself. */
export function missingTranslations(locale: Exclude<TextLocale, "en">): string[] {
  const leftInEnglish = Object.keys(ONLY_IN).filter((section) => !ONLY_IN[section]?.includes(locale));
  return missingTexts(en, translations[locale]).filter(
    (path) => !leftInEnglish.some((section) => path.startsWith(section)),
  );
}
