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

/** Text of the cue in the given language, otherwise in its original language, otherwise in any. */
export function displayText(
  { texts, sourceLanguage }: Pick<ShowPackageCueV1, "texts" | "sourceLanguage">,
  language: string,
): string {
  const text =
    texts[language]?.trim() ||
    texts[sourceLanguage]?.trim() ||
    Object.values(texts).find((other) => other.trim() !== "") ||
    "";
  return text.trim().replace(UNEVEN_SPACE, " ");
}

export function boundedSnippet(text: string): string {
  return text.length <= CUE_SEARCH_SNIPPET_LIMIT ? text : `${text.slice(0, CUE_SEARCH_SNIPPET_LIMIT - 1)}…`;
}
