/** For sizes such as "1920 × 1080 px": in an Arabic text, their numbers would change places. */
export function leftToRight(text: string): string {
  return `\u2066${text}\u2069`;
}
