/** What a language is called in the language of the interface; its tag where nobody knows a name. */
export function formatLanguageLabel(language: string, locale = "en"): string {
  try {
    return new Intl.DisplayNames([locale], { type: "language" }).of(language) ?? language;
  } catch {
    return language;
  }
}
