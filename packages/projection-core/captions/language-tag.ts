/** Normalizes a language tag for comparisons. */
export function normalizeLanguageTag(tag: string): string {
  return tag.trim().replaceAll("_", "-").toLowerCase();
}
