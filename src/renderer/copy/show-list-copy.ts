import { textsFor } from "@lanternquill/projection-core/texts/text-table";
import type { Texts } from "./locales/en";
import { exactTexts, texts } from "./texts";
import { unshownTexts } from "./unshown-texts";

/** The ways into a show. Fill the place of the show's name with `fillText`. */
export function showEntryCopy(locale: string): Texts["showEntry"] {
  return exactTexts(locale).showEntry;
}

export function showPickerCopy(locale: string) {
  return { ...textsFor(texts, locale.trim()).showPicker, ...unshownTexts.showPicker };
}
