import { type Translations, textTable } from "@lanternquill/projection-core/texts/text-table";
import { ar } from "./locales/ar";
import { de } from "./locales/de";
import { en, type Texts } from "./locales/en";
import { zhCN } from "./locales/zh-CN";
import { zhTW } from "./locales/zh-TW";

export const translations: Translations<Texts> = { ar, de, "zh-CN": zhCN, "zh-TW": zhTW };

/** The texts of native dialogs and of the projection windows' toolbar, by locale. */
export const texts = textTable(en, translations);
