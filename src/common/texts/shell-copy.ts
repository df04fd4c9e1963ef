import { exactTexts, textsFor } from "@lanternquill/texts/texts";

/** The names of the surfaces, what is said of the show kept on this computer, and the password dialog. */
export function dodazezevShellCopy(locale: string) {
  const { console, showList, projectorSettings } = exactTexts(locale);
  return {
    ...console.surfaces,
    projectorSettings: projectorSettings.shared.title,
    ...showList.localCopy,
    ...showList.password,
  };
}

export function previewModeCopy(locale: string) {
  return textsFor(locale.trim()).console.cueSearch;
}
