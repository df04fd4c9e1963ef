// Not by its relative path: the build replaces this module in the pages.
import { translations } from "@lanternquill/texts/translations";
import { en } from "./locales/en";
import { lookUp, mergeCopy, ownEntry, textTable } from "./text-table";
import { unshownTexts } from "./unshown-texts";

const texts = textTable(mergeCopy(en, unshownTexts), translations);

/** Every text of the program in one language. */
export type Texts = typeof texts.en;

/**
 * The texts in the language of this tag: "pt-BR" finds Portuguese. English is the fallback. Snapshots carry a
 * locale that exists; resolve any other tag first if it may name a language in another way.
 */
export function textsFor(tag: string): Texts {
  return lookUp(texts, tag);
}

/** For the few texts that a regional tag must not find: "pt-BR" gives English. */
export function exactTexts(locale: string): Texts {
  return ownEntry(texts, locale) ?? texts.en;
}
