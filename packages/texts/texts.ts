// Imported by its package name, because the build replaces this module in the pages.
import { translations } from "@lanternquill/texts/translations";
import { en } from "./locales/en";
import { lookUp, mergeCopy, ownEntry, textTable } from "./text-table";
import { unshownTexts } from "./unshown-texts";

const texts = textTable(mergeCopy(en, unshownTexts), translations);

/** All texts of the program in one language. */
export type Texts = typeof texts.en;

/**
 * Returns the texts for a language tag, or in English. "pt-BR" finds Portuguese. Snapshots contain an existing locale.
 * Resolve other tags first, because they may use an alternative name.
 */
export function textsFor(tag: string): Texts {
  return lookUp(texts, tag);
}

/** For the few texts that need an exact tag: "pt-BR" returns English. */
export function exactTexts(locale: string): Texts {
  return ownEntry(texts, locale) ?? texts.en;
}
