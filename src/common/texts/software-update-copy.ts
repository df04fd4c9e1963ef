import { textsFor } from "@lanternquill/texts/texts";

/**
 * Texts of the update panel and of its dialog. Both have a text for a failed update, and the dialog's takes precedence.
 */
export function softwareUpdateCopy(locale: string) {
  const { common, updates } = textsFor(locale);
  return { ...updates.panel, ...updates.prompts, updateLater: common.later };
}
