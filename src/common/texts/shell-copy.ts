import { exactTexts, textsFor } from "@lanternquill/texts/texts";

/** Names of the main views, texts about the local copy of a show, and the password dialog. */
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
