import { type Texts, textsFor } from "@lanternquill/texts/texts";
import { normalizeDozCopyLocale } from "./doz-locale";

export type OperatorAuxiliaryCopy = Texts["console"]["footer"];

/** Translations for QLab in the console's footer, and for the names of keys. */
export function operatorAuxiliaryCopy(locale?: unknown): OperatorAuxiliaryCopy {
  return textsFor(normalizeDozCopyLocale(locale)).console.footer;
}
