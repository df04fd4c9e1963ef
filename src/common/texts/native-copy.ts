import { type Texts, texts } from "@lanternquill/texts/texts";
import { resolveDodazezevUiLocale } from "../ui-locale";
import { nativeCopyPlatform, platformDisplayCopy } from "./platform-wording";

/** The texts of message boxes, of file dialogs and of the page that ends the sign-in. */
export function nativeUiCopy(
  languageTag: string,
  platform = nativeCopyPlatform(),
): Texts["system"]["messages"] {
  return platformDisplayCopy(texts[resolveDodazezevUiLocale(languageTag)].system.messages, platform);
}

/** The entry of the Window menu that brings the controller window to the front. */
export function nativeMainWindowLabel(languageTag: string): string {
  return texts[resolveDodazezevUiLocale(languageTag)].system.menu.mainWindowLabel;
}

/** The texts about taking over the data of the App Store edition. */
export function nativeMigrationCopy(languageTag: string): Texts["system"]["migration"] {
  return texts[resolveDodazezevUiLocale(languageTag)].system.migration;
}
