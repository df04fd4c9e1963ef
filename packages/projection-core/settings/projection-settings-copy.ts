import { localeNamed } from "@lanternquill/texts/find-locale";
import { type Texts, textsFor } from "@lanternquill/texts/texts";

export type ProjectionSettingsSharedCopy = Texts["projectorSettings"]["shared"];

/** Names of the projection settings, as used in every window and in the menu. */
export function projectionSettingsSharedCopy(locale?: string): ProjectionSettingsSharedCopy {
  const tag = locale?.trim().toLowerCase() || "en";
  // "zh" alone means Traditional Chinese, but unknown tags such as "zh-xx" must not fall back to it.
  return textsFor(localeNamed(tag) ?? tag).projectorSettings.shared;
}
