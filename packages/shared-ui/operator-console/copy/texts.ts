import { mergeCopy, type Translations, textTable } from "@lanternquill/projection-core/texts/text-table";
import { en, type Texts } from "./locales/en";
import { unshownTexts } from "./unshown-texts";

export const translations: Translations<Texts> = {};

/** Every text of the operator console that no other window shares, by locale. */
export const texts = textTable(mergeCopy(en, unshownTexts), translations);
