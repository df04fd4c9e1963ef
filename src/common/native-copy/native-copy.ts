import { nativeCopyPlatform, platformDisplayCopy } from "../platform-wording";
import type { Texts } from "../texts/locales/en";
import { texts } from "../texts/texts";
import { resolveDodazezevUiLocale } from "../ui-locale";

/** The texts of message boxes, of file dialogs and of the page that ends the sign-in. */
export function nativeUiCopy(languageTag: string, platform = nativeCopyPlatform()): Texts["nativeUi"] {
  return platformDisplayCopy(texts[resolveDodazezevUiLocale(languageTag)].nativeUi, platform);
}

/** The entry of the Window menu that brings the controller window to the front. */
export function nativeMainWindowLabel(languageTag: string): string {
  return texts[resolveDodazezevUiLocale(languageTag)].mainWindowLabel;
}

/** The texts about taking over the data of the App Store edition. */
export function nativeMigrationCopy(languageTag: string): Texts["migration"] {
  return texts[resolveDodazezevUiLocale(languageTag)].migration;
}
