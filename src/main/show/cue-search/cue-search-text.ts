import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";

/** UTF-16 code units, the ellipsis included. */
export const CUE_SEARCH_SNIPPET_LIMIT = 240;

// Matches what has to change only, since most texts hold single spaces alone.
const UNEVEN_SPACE = /\s{2,}|[^\S ]/g;

/** The form in which a query and the texts it is sought in are compared. */
export function normalizeSearchValue(text: string): string {
  // English has no lower-case rules of its own, so the plain and much faster conversion gives the same.
  return text.normalize("NFKC").replace(UNEVEN_SPACE, " ").trim().toLowerCase();
}

/** The cue's text in the language, else in the language it was written in, else in any. */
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
