import { en, type Texts } from "./locales/en";
import { type Translations, textTable } from "./text-table";

export const translations: Translations<Texts> = {};

/** The texts that every window shares, by locale. */
export const texts = textTable(en, translations);
