import { exactTexts, textsFor } from "@lanternquill/texts/texts";

/** Names of the main views, texts about the local copy of a show, and the password dialog. */
export function dodazezevShellCopy(locale: string) {
  const { common, navigation, showList, projectorSettings } = exactTexts(locale);
  return {
    ...navigation.surfaces,
    projectorSettings: projectorSettings.shared.title,
    ...showList.localCopy,
    ...showList.password,
    dozUnlockCancel: common.cancel,
  };
}

export function previewModeCopy(locale: string) {
  return textsFor(locale.trim()).console.cueSearch;
}
