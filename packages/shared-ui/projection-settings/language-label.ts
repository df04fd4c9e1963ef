/** Returns the name of a language in the language of the interface, or its tag if the name is unknown. */
export function formatLanguageLabel(language: string, locale = "en"): string {
  try {
    return new Intl.DisplayNames([locale], { type: "language" }).of(language) ?? language;
  } catch {
    return language;
  }
}
