/** Without the half of a character that a text was cut through. */
export function withWholeCharacters(text: string): string {
  return text.replace(/\p{Surrogate}/gu, "");
}
