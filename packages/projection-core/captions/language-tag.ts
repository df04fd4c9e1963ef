/** The form in which language tags are compared. */
export function normalizeLanguageTag(tag: string): string {
  return tag.trim().replaceAll("_", "-").toLowerCase();
}
