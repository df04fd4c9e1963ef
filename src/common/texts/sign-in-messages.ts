import { exactTexts, type Texts, textsFor } from "@lanternquill/texts/texts";
import type { DodazezevActionCode } from "../contract/action-result";
import { isPc, nativeCopyPlatform, platformDisplayText } from "./platform-wording";

/** What is said of the secure storage of a computer without Keychain; null on a Mac. */
export function windowsAuthCopy(
  locale: string,
  platform = nativeCopyPlatform(),
): Texts["showList"]["windowsStorage"] | null {
  return isPc(platform) ? textsFor(locale).showList.windowsStorage : null;
}

export function loginFailureMessage(
  locale: string,
  code: DodazezevActionCode,
  platform = nativeCopyPlatform(),
): string {
  const windows = windowsAuthCopy(locale, platform);
  if (windows && code === "auth_storage_failed") return windows.saveFailed;
  const messages = exactTexts(locale).showList.signInFailures;
  return platformDisplayText(isSignInCode(code, messages) ? messages[code] : messages.other, platform);
}

function isSignInCode<Code extends string>(code: string, messages: Record<Code, string>): code is Code {
  return Object.hasOwn(messages, code);
}

/** The saved sign-in could not be read at start-up. */
export function restoreFailureMessage(locale: string, platform = nativeCopyPlatform()): string {
  return windowsAuthCopy(locale, platform)?.readFailed ?? exactTexts(locale).showList.failures.signInRestore;
}

/** A sign-in was cancelled, and the account from before could not be brought back. */
export function rollbackFailureMessage(locale: string): string {
  return exactTexts(locale).showList.failures.signInRollback;
}
