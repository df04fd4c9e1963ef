// Tells how many texts are still shown in English, and for a locale that is named, which:
// npm run missing-translations [-- LOCALE …]
import { missingTexts, TEXT_LOCALES, type TextLocale } from "@lanternquill/texts/text-table";
import { en, translations } from "@lanternquill/texts/texts";

/** The sections that only these languages say themselves. All others show them in English. */
const ONLY_IN: { readonly [path: string]: readonly TextLocale[] } = {
  "showList/expiredCopy/": ["zh-CN", "zh-TW"],
};

const asked = process.argv.slice(2);
const unknown = asked.filter((locale) => !TEXT_LOCALES.some((known) => known === locale));
if (unknown.length > 0) {
  console.error(`No such locale: ${unknown.join(", ")}. There are ${TEXT_LOCALES.join(", ")}.`);
  process.exit(2);
}

for (const locale of TEXT_LOCALES) {
  if (locale === "en" || (asked.length > 0 && !asked.includes(locale))) continue;
  const leftInEnglish = Object.keys(ONLY_IN).filter((section) => !ONLY_IN[section]?.includes(locale));
  const missing = missingTexts(en, translations[locale]).filter(
    (path) => !leftInEnglish.some((section) => path.startsWith(section)),
  );
  console.log(`${locale}: ${missing.length === 0 ? "complete" : `${missing.length} texts missing`}`);
  if (asked.length > 0) for (const path of missing) console.log(`  ${path}`);
}
