import { textsFor } from "@lanternquill/projection-core/texts/text-table";
import { platformDisplayText } from "../../common/platform-wording";
import type { Texts } from "./locales/en";
import { exactTexts, texts } from "./texts";

export type CloudFailureCategory = keyof Texts["cloudFailure"];

export function cloudFailureMessage(locale: string, category: CloudFailureCategory): string {
  return platformDisplayText(exactTexts(locale).cloudFailure[category]);
}

export function offlineAdmissionFailureMessage(locale: string): string {
  return exactTexts(locale).offlineAdmission.preparationFailed;
}

export function offlineAdmissionSetupMessage(locale: string): string {
  return exactTexts(locale).offlineAdmission.passwordNotSetUp;
}

export function offlinePasswordSyncMessage(locale: string): string {
  return exactTexts(locale).offlineAdmission.syncNeeded;
}

/** Takes the browser's own language tag: no snapshot has told the application's locale yet. */
export function initialSnapshotFailureMessage(languageTag: string): string {
  return textsFor(texts, languageTag.trim()).failures.initialSnapshot;
}

export function cacheWriteFailureMessage(locale: string): string {
  return platformDisplayText(exactTexts(locale).failures.cacheWrite);
}

export function externalOpenFailureMessage(locale: string): string {
  return platformDisplayText(exactTexts(locale).failures.externalOpen);
}

/** The local copy of a show has expired. */
export function packageAdmissionMessage(locale: string): string {
  return platformDisplayText(exactTexts(locale).failures.packageAdmission);
}

/** Why an output cannot be opened or moved to another display. */
export function projectionOutputAvailabilityCopy(locale: string): Texts["outputAvailability"] {
  return textsFor(texts, locale).outputAvailability;
}

export type ExpiredCopyAction = keyof Texts["expiredCopy"];

/** What to do about a show whose local copy has expired. */
export function expiredCacheRecoveryMessage(locale: string, action: ExpiredCopyAction): string {
  const ownTexts = locale === "zh-TW" || locale === "zh-CN" ? texts[locale] : texts.en;
  return ownTexts.expiredCopy[action];
}
