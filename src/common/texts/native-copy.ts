import { leftToRight } from "@lanternquill/texts/text-direction";
import { type Texts, textsFor } from "@lanternquill/texts/texts";
import { resolveDodazezevUiLocale } from "../ui-locale";
import { isPc, nativeCopyPlatform, platformDisplayCopy } from "./platform-wording";

/** Brings the controller window to the front, in every window of the program. */
export const MAIN_WINDOW_SHORTCUT = "CommandOrControl+1";

/** The texts of message boxes, of file dialogs and of the page that ends the sign-in. */
export function nativeUiCopy(
  languageTag: string,
  platform = nativeCopyPlatform(),
): Texts["system"]["messages"] {
  return platformDisplayCopy(textsFor(resolveDodazezevUiLocale(languageTag)).system.messages, platform);
}

/** The entry of the Window menu that brings the controller window to the front. */
export function nativeMainWindowLabel(languageTag: string): string {
  return textsFor(resolveDodazezevUiLocale(languageTag)).system.menu.mainWindowLabel;
}

/** The same with its keys, for a window that covers the menu. */
export function mainWindowHint(languageTag: string, platform = nativeCopyPlatform()): string {
  const keys = MAIN_WINDOW_SHORTCUT.replace("CommandOrControl", isPc(platform) ? "Ctrl" : "Cmd");
  return `${nativeMainWindowLabel(languageTag)} · ${leftToRight(keys)}`;
}

/** The texts about taking over the data of the App Store edition. */
export function nativeMigrationCopy(languageTag: string): Texts["system"]["migration"] {
  return textsFor(resolveDodazezevUiLocale(languageTag)).system.migration;
}
