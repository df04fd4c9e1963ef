import { exactTexts, type Texts, textsFor } from "@lanternquill/texts/texts";
import { platformDisplayText } from "./platform-wording";

type CloudFailureCategory = keyof Texts["showList"]["cloudFailures"];

export function cloudFailureMessage(locale: string, category: CloudFailureCategory): string {
  return platformDisplayText(exactTexts(locale).showList.cloudFailures[category]);
}

export function offlineAdmissionFailureMessage(locale: string): string {
  return exactTexts(locale).showList.offlineAdmission.preparationFailed;
}

export function offlineAdmissionSetupMessage(locale: string): string {
  return exactTexts(locale).showList.offlineAdmission.passwordNotSetUp;
}

export function offlinePasswordSyncMessage(locale: string): string {
  return exactTexts(locale).showList.offlineAdmission.syncNeeded;
}

/** Takes the browser's own language tag: no snapshot has told the application's locale yet. */
export function initialSnapshotFailureMessage(languageTag: string): string {
  return textsFor(languageTag.trim()).showList.failures.initialSnapshot;
}

export function cacheWriteFailureMessage(locale: string): string {
  return platformDisplayText(exactTexts(locale).showList.failures.cacheWrite);
}

export function externalOpenFailureMessage(locale: string): string {
  return platformDisplayText(exactTexts(locale).showList.failures.externalOpen);
}

/** The local copy of a show has expired. */
export function packageAdmissionMessage(locale: string): string {
  return platformDisplayText(exactTexts(locale).showList.failures.packageAdmission);
}

/** Why an output cannot be opened or moved to another display. */
export function projectionOutputAvailabilityCopy(
  locale: string,
): Texts["projectorSettings"]["outputAvailability"] {
  return textsFor(locale).projectorSettings.outputAvailability;
}

export type ExpiredCopyAction = keyof Texts["showList"]["expiredCopy"];

/** What to do about a show whose local copy has expired. */
export function expiredCacheRecoveryMessage(locale: string, action: ExpiredCopyAction): string {
  return platformDisplayText(exactTexts(locale).showList.expiredCopy[action]);
}
