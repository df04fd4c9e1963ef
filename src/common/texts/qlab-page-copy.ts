/*
 * Selects the QLab texts of a locale from the shared text table: those of the page, those of the
 * display settings and one message about the link folder. The page's texts also pass through the
 * platform wording.
 */
import { fillText } from "@lanternquill/texts/fill-text";
import { exactTexts, type Texts } from "@lanternquill/texts/texts";

import { platformDisplayCopy } from "./platform-wording";

export { fillText as formatQlabCopy };

export function qlabPageCopy(locale: string) {
  const { common, qlab, projectorSettings } = exactTexts(locale);
  return platformDisplayCopy({
    ...qlab.page,
    language: common.language,
    speakerNames: projectorSettings.shared.labels.speakerNames,
  });
}

export function qlabDisplaySettingsCopy(locale: string): Texts["qlab"]["displaySettings"] {
  const { displaySettings, page } = exactTexts(locale).qlab;
  // The help text quotes the page's own `forceApply` text, so the two can't drift apart.
  return { ...displaySettings, help: fillText(displaySettings.help, { forceApply: page.forceApply }) };
}

/** The operator has to choose a folder that QLab and this application share. */
export function qlabLinkFolderMessage(locale: string): string {
  return exactTexts(locale).qlab.linkFolder.required;
}
