/** Removes half a surrogate pair, which is left when a text was cut within a character. */
export function withWholeCharacters(text: string): string {
  return text.replace(/\p{Surrogate}/gu, "");
}
