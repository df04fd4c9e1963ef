/** By locale. To make one takes far longer than to use it. */
const formats = new Map<string, Intl.DateTimeFormat>();

/** A date and time as the locale writes it; the value as it is when it is none. */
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
