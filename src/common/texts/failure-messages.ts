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

/**
 * Takes the browser's language tag, because the application's locale is part of the snapshot that could not be loaded.
 */
export function initialSnapshotFailureMessage(languageTag: string): string {
  return textsFor(languageTag.trim()).showList.failures.initialSnapshot;
}

export function cacheWriteFailureMessage(locale: string): string {
  return platformDisplayText(exactTexts(locale).showList.failures.cacheWrite);
}

export function externalOpenFailureMessage(locale: string): string {
  return platformDisplayText(exactTexts(locale).showList.failures.externalOpen);
}

/** Message for a show whose local copy has expired. */
export function packageAdmissionMessage(locale: string): string {
  return platformDisplayText(exactTexts(locale).showList.failures.packageAdmission);
}

/** Messages that explain why an output can't be opened or moved to another display. */
export function projectionOutputAvailabilityCopy(locale: string): Texts["outputs"]["availability"] {
  return textsFor(locale).outputs.availability;
}

export type ExpiredCopyAction = keyof Texts["showList"]["expiredCopy"];

/** Explains what to do about a show whose local copy has expired. */
export function expiredCacheRecoveryMessage(locale: string, action: ExpiredCopyAction): string {
  return platformDisplayText(exactTexts(locale).showList.expiredCopy[action]);
}
