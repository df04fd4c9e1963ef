import { type Texts, textsFor } from "@lanternquill/texts/texts";
import { normalizeDozCopyLocale } from "./doz-locale";

export type OperatorAuxiliaryCopy = Texts["console"]["footer"];

/** The texts about QLab in the console's footer, and the names of keys. */
export function operatorAuxiliaryCopy(locale?: unknown): OperatorAuxiliaryCopy {
  return textsFor(normalizeDozCopyLocale(locale)).console.footer;
}
