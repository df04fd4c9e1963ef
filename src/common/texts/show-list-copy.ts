import { exactTexts, type Texts, textsFor } from "@lanternquill/texts/texts";

/** Labels of the buttons that open a show. Insert the show's name with `fillText`. */
export function showEntryCopy(locale: string): Texts["showList"]["entry"] {
  return exactTexts(locale).showList.entry;
}

export function showPickerCopy(locale: string) {
  return textsFor(locale.trim()).showList.picker;
}
