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

/**
 * Caches the record that `build` creates for each locale. Builds it again once the locale's translation has loaded,
 * because a page may have read its texts before that.
 */
export function cachedTexts<Copy>(build: (locale: string) => Copy): (locale: string) => Copy {
  const known = new Map<string, { readonly source: Texts; readonly copy: Copy }>();
  return (locale) => {
    const source = textsFor(locale);
    const last = known.get(locale);
    if (last?.source === source) return last.copy;
    const copy = build(locale);
    known.set(locale, { source, copy });
    return copy;
  };
}
