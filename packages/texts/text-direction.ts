/** For sizes such as "1920 × 1080 px": in an Arabic text, their numbers would change places. */
export function leftToRight(text: string): string {
  return `\u2066${text}\u2069`;
}

/** Keeps a name in another script from changing the order of the words around it. */
export function isolate(name: string): string {
  return `\u2068${name}\u2069`;
}
