import { texts } from "@lanternquill/texts/texts";
import { normalizeDozCopyLocale } from "./doz-locale";

export type OperatorAuxiliaryCopy = (typeof texts.en)["console"]["footer"];

/** The texts about QLab in the console's footer, and the names of keys. */
export function operatorAuxiliaryCopy(locale?: unknown): OperatorAuxiliaryCopy {
  return texts[normalizeDozCopyLocale(locale)].console.footer;
}
