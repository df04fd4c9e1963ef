import { leftToRight } from "@lanternquill/texts/text-direction";
import { type Texts, textsFor } from "@lanternquill/texts/texts";
import { resolveDodazezevUiLocale } from "../ui-locale";
import { isPc, nativeCopyPlatform, platformDisplayCopy } from "./platform-wording";

/** Brings the controller window to the front from any window of the program. */
export const MAIN_WINDOW_SHORTCUT = "CommandOrControl+1";

/** Texts of message boxes, file dialogs and the page at the end of the sign-in. */
export function nativeUiCopy(
  languageTag: string,
  platform = nativeCopyPlatform(),
): Texts["system"]["messages"] {
  return platformDisplayCopy(textsFor(resolveDodazezevUiLocale(languageTag)).system.messages, platform);
}

/** Label of the menu command that brings the controller window to the front. */
export function nativeMainWindowLabel(languageTag: string): string {
  return textsFor(resolveDodazezevUiLocale(languageTag)).system.menu.mainWindowLabel;
}

/** The same label with its shortcut, for a window that covers the menu. */
export function mainWindowHint(languageTag: string, platform = nativeCopyPlatform()): string {
  const keys = MAIN_WINDOW_SHORTCUT.replace("CommandOrControl", isPc(platform) ? "Ctrl" : "Cmd");
  return `${nativeMainWindowLabel(languageTag)} · ${leftToRight(keys)}`;
}

/** Texts about importing the data of the App Store edition. */
export function nativeMigrationCopy(languageTag: string): Texts["system"]["migration"] {
  return textsFor(resolveDodazezevUiLocale(languageTag)).system.migration;
}
