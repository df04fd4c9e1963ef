import { textsFor } from "@lanternquill/projection-core/texts/text-table";
import { exactTexts, texts } from "./texts";

/** The names of the surfaces, what is said of the show kept on this computer, and the password dialog. */
export function dodazezevShellCopy(locale: string) {
  const { shell, localCache, dozAccess } = exactTexts(locale);
  return { ...shell, ...localCache, ...dozAccess };
}

export function previewModeCopy(locale: string) {
  return textsFor(texts, locale.trim()).previewMode;
}
