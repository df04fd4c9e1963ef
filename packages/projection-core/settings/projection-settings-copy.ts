import { localeNamed } from "@lanternquill/texts/find-locale";
import { baseLanguage, ownEntry } from "@lanternquill/texts/text-table";
import { type Texts, texts } from "@lanternquill/texts/texts";

export type ProjectionSettingsSharedCopy = Texts["projectorSettings"]["shared"];

/** What the projection settings are called in every window, and in the application's menu. */
export function projectionSettingsSharedCopy(locale?: string): ProjectionSettingsSharedCopy {
  const tag = locale?.trim().toLowerCase() || "en";
  const named = localeNamed(tag);
  // "zh" alone names Traditional Chinese, but as the base of some other tag it names nothing.
  return (named ? texts[named] : (ownEntry(texts, baseLanguage(tag)) ?? texts.en)).projectorSettings.shared;
}
