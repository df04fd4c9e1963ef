import { textsFor } from "@lanternquill/projection-core/texts/text-table";
import type { DodazezevActionCode } from "../../common/contract/action-result";
import { isWindows, nativeCopyPlatform, platformDisplayText } from "../../common/platform-wording";
import type { Texts } from "./locales/en";
import { exactTexts, texts } from "./texts";

/** What is said of the secure storage on Windows, which has no Keychain. Elsewhere nothing. */
export function windowsAuthCopy(
  locale: string,
  platform = nativeCopyPlatform(),
): Texts["windowsAuth"] | null {
  return isWindows(platform) ? textsFor(texts, locale).windowsAuth : null;
}

export function loginFailureMessage(
  locale: string,
  code: DodazezevActionCode,
  platform = nativeCopyPlatform(),
): string {
  const windows = windowsAuthCopy(locale, platform);
  if (windows && code === "auth_storage_failed") return windows.saveFailed;
  const messages = exactTexts(locale).loginFailure;
  return platformDisplayText(isSignInCode(code, messages) ? messages[code] : messages.other, platform);
}

function isSignInCode<Code extends string>(code: string, messages: Record<Code, string>): code is Code {
  return Object.hasOwn(messages, code);
}

/** The saved sign-in could not be read at start-up. */
export function restoreFailureMessage(locale: string, platform = nativeCopyPlatform()): string {
  return windowsAuthCopy(locale, platform)?.readFailed ?? exactTexts(locale).failures.signInRestore;
}

/** A sign-in was cancelled, and the account from before could not be brought back. */
export function rollbackFailureMessage(locale: string): string {
  return exactTexts(locale).failures.signInRollback;
}
