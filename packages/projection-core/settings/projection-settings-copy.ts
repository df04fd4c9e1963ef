import { localeNamed } from "../texts/find-locale";
import type { Texts } from "../texts/locales/en";
import { baseLanguage, ownEntry } from "../texts/text-table";
import { texts } from "../texts/texts";

export type ProjectionSettingsSharedCopy = Texts["projectionSettings"];

/** What the projection settings are called in every window, and in the application's menu. */
export function projectionSettingsSharedCopy(locale?: string): ProjectionSettingsSharedCopy {
  const tag = locale?.trim().toLowerCase() || "en";
  const named = localeNamed(tag);
  // "zh" alone names Traditional Chinese, but as the base of some other tag it names nothing.
  return (named ? texts[named] : (ownEntry(texts, baseLanguage(tag)) ?? texts.en)).projectionSettings;
}
