import { baseLanguage } from "./text-table";

/** Returns the colon after a label. In French, it has a no-break space before it. */
export function colon(locale: string): string {
  return baseLanguage(locale) === "fr" ? "\u00a0:" : ":";
}
