import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";

/** In UTF-16 code units, including the ellipsis. */
export const CUE_SEARCH_SNIPPET_LIMIT = 240;

// Only matches white space that has to be replaced. Most texts contain nothing but single spaces.
const UNEVEN_SPACE = /\s{2,}|[^\S ]/g;

/** Normalizes a query, or a text to be searched. */
export function normalizeSearchValue(text: string): string {
  // The query and the texts are converted in the same way, so the faster conversion without a locale is enough.
  return text.normalize("NFKC").replace(UNEVEN_SPACE, " ").trim().toLowerCase();
}

type CueTexts = Pick<ShowPackageCueV1, "texts" | "sourceLanguage">;

/** The given language if the cue has a text in it, otherwise its original language, otherwise any. */
export function displayLanguage({ texts, sourceLanguage }: CueTexts, language: string): string {
  if (texts[language]?.trim()) return language;
  if (texts[sourceLanguage]?.trim()) return sourceLanguage;
  return Object.keys(texts).find((other) => texts[other]?.trim()) ?? language;
}

export function displayText(cue: CueTexts, language: string): string {
  const text = cue.texts[displayLanguage(cue, language)] ?? "";
  return text.trim().replace(UNEVEN_SPACE, " ");
}

export function boundedSnippet(text: string): string {
  return text.length <= CUE_SEARCH_SNIPPET_LIMIT ? text : `${text.slice(0, CUE_SEARCH_SNIPPET_LIMIT - 1)}…`;
}
