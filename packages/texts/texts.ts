import { ar } from "./locales/ar";
import { de } from "./locales/de";
import { en, type Texts } from "./locales/en";
import { es } from "./locales/es";
import { fr } from "./locales/fr";
import { id } from "./locales/id";
import { it } from "./locales/it";
import { ja } from "./locales/ja";
import { ko } from "./locales/ko";
import { pl } from "./locales/pl";
import { pt } from "./locales/pt";
import { ru } from "./locales/ru";
import { th } from "./locales/th";
import { tr } from "./locales/tr";
import { uk } from "./locales/uk";
import { vi } from "./locales/vi";
import { zhCN } from "./locales/zh-CN";
import { zhTW } from "./locales/zh-TW";
import { mergeCopy, ownEntry, type Translations, textTable } from "./text-table";
import { unshownTexts } from "./unshown-texts";

export const translations: Translations<Texts> = {
  ar,
  de,
  es,
  fr,
  id,
  it,
  ja,
  ko,
  pl,
  pt,
  ru,
  th,
  tr,
  uk,
  vi,
  "zh-CN": zhCN,
  "zh-TW": zhTW,
};

/** Every text of the program, by locale. */
export const texts = textTable(mergeCopy(en, unshownTexts), translations);

export { en, type Texts };

/** The texts of exactly this locale, else English: "de-AT" finds no German. */
export function exactTexts(locale: string): typeof texts.en {
  return ownEntry(texts, locale) ?? texts.en;
}
