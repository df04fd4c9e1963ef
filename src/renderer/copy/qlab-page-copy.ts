/*
 * Looks up the QLab texts of a locale through `exactTexts` and completes them for the page, the
 * display settings and the folder message.
 */
import { fillText } from "@lanternquill/projection-core/texts/fill-text";
import type { Texts } from "./locales/en";
import { exactTexts } from "./texts";
import { unshownTexts } from "./unshown-texts";

export { fillText as formatQlabCopy };

export function qlabPageCopy(locale: string) {
  // The later spread wins if both records have the same key.
  return { ...exactTexts(locale).qlabPage, ...unshownTexts.qlabPage };
}

export function qlabDisplaySettingsCopy(locale: string): Texts["qlabDisplaySettings"] {
  const { qlabDisplaySettings, qlabPage } = exactTexts(locale);
  const { forceApply } = qlabPage;
  // The help quotes the `forceApply` text of the page, so the two can't drift apart.
  return { ...qlabDisplaySettings, help: fillText(qlabDisplaySettings.help, { forceApply }) };
}

/** QLab and this application meet in a folder that the operator has to choose. */
export function qlabLinkFolderMessage(locale: string): string {
  return exactTexts(locale).qlabLinkFolder.required;
}
