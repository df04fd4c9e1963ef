/** Keeps the order of texts such as "1920 × 1080 px". In an Arabic text, their numbers would be swapped. */
export function leftToRight(text: string): string {
  return `\u2066${text}\u2069`;
}

/** Prevents a name in another script from changing the order of the words around it. */
export function isolate(name: string): string {
  return `\u2068${name}\u2069`;
}
