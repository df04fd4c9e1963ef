import { exactTexts, type Texts, textsFor } from "@lanternquill/texts/texts";

/** Labels of the buttons that open a show. Insert the show's name with `fillText`. */
export function showEntryCopy(locale: string): Texts["navigation"]["entry"] {
  return exactTexts(locale).navigation.entry;
}

export function showPickerCopy(locale: string) {
  const { common, showList } = textsFor(locale.trim());
  return { ...showList.picker, languageLabel: common.language };
}
