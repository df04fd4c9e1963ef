import { normalizeDozCopyLocale } from "./doz-locale";
import { texts } from "./texts";

export type OperatorAuxiliaryCopy = (typeof texts.en)["auxiliary"];

/** The texts about QLab in the console's footer, and the names of keys. */
export function operatorAuxiliaryCopy(locale?: unknown): OperatorAuxiliaryCopy {
  return texts[normalizeDozCopyLocale(locale)].auxiliary;
}
