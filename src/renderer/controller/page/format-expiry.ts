/** Cached by locale, because creating a format takes far longer than using it. */
const formats = new Map<string, Intl.DateTimeFormat>();

/** Formats a date and time for the locale. Returns an invalid value unchanged. */
export function formatExpiry(value: string, locale: string): string {
  try {
    const format =
      formats.get(locale) ?? new Intl.DateTimeFormat(locale, { dateStyle: "medium", timeStyle: "short" });
    formats.set(locale, format);
    return format.format(new Date(value));
  } catch {
    return value;
  }
}
