import { exactTexts, type Texts, textsFor } from "@lanternquill/texts/texts";
import type { DodazezevActionCode } from "../contract/action-result";
import { isPc, nativeCopyPlatform, platformDisplayText } from "./platform-wording";

/** Messages about secure storage on a computer without Keychain. Null on a Mac. */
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

/** Message for a saved sign-in that could not be read at start-up. */
export function restoreFailureMessage(locale: string, platform = nativeCopyPlatform()): string {
  return windowsAuthCopy(locale, platform)?.readFailed ?? exactTexts(locale).showList.failures.signInRestore;
}

/** Message for a cancelled sign-in after which the previous account could not be restored. */
export function rollbackFailureMessage(locale: string): string {
  return exactTexts(locale).showList.failures.signInRollback;
}
