import { baseLanguage } from "./text-table";

/** The colon after a label. In French a no-break space stands before it. */
export function colon(locale: string): string {
  return baseLanguage(locale) === "fr" ? "\u00a0:" : ":";
}
