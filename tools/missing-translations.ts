// Counts the texts that are still shown in English. For the locales named, it also lists them:
// npm run missing-translations [-- LOCALE …]
import { missingTranslations } from "@lanternquill/texts/missing-translations";
import { TEXT_LOCALES } from "@lanternquill/texts/text-table";

const asked = process.argv.slice(2);
const unknown = asked.filter((locale) => !TEXT_LOCALES.some((known) => known === locale));
if (unknown.length > 0) {
  console.error(`No such locale: ${unknown.join(", ")}. There are ${TEXT_LOCALES.join(", ")}.`);
  process.exit(2);
}

for (const locale of TEXT_LOCALES) {
  if (locale === "en" || (asked.length > 0 && !asked.includes(locale))) continue;
  const missing = missingTranslations(locale);
  console.log(`${locale}: ${missing.length === 0 ? "complete" : `${missing.length} texts missing`}`);
  if (asked.length > 0) for (const path of missing) console.log(`  ${path}`);
}
