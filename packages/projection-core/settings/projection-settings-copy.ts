import { localeNamed } from "@lanternquill/texts/find-locale";
import { type Texts, textsFor } from "@lanternquill/texts/texts";

export type ProjectionSettingsSharedCopy = Texts["projectorSettings"]["shared"];

/** What the projection settings are called in every window, and in the application's menu. */
export function projectionSettingsSharedCopy(locale?: string): ProjectionSettingsSharedCopy {
  const tag = locale?.trim().toLowerCase() || "en";
  // "zh" alone names Traditional Chinese, but as the base of some other tag it names nothing.
  return textsFor(localeNamed(tag) ?? tag).projectorSettings.shared;
}
