import { setTimeout as sleep } from "node:timers/promises";
import {
  actionResult,
  type DodazezevActionCode,
  type DodazezevActionResult,
} from "../../common/contract/action-result";
import { SecureStorageUnavailableError } from "../secrets/secret-storage";
import { EncryptedPackageStoreError } from "./cache/encrypted-package-store-error";
import { ShowPackageVerificationError } from "./verification/show-package-verification-error";

export type CacheRestoreFailure = "app_update_required" | "expired" | "invalid" | "unavailable";

const ACTION_CODES: Readonly<Record<CacheRestoreFailure, DodazezevActionCode>> = {
  app_update_required: "app_update_required",
  expired: "package_expired",
  invalid: "package_invalid",
  unavailable: "local_storage_failed",
};

/**
 * Classifies an error. Everything that isn't clearly a fault of the package counts as "unavailable", which can be
 * retried.
 */
export function classifyCacheRestoreFailure(error: unknown): CacheRestoreFailure {
  if (error instanceof EncryptedPackageStoreError) {
    if (error.code === "app_update_required") return "app_update_required";
    return error.code === "secure_storage_unavailable" ? "unavailable" : "invalid";
  }
  if (error instanceof ShowPackageVerificationError) {
    return error.code === "package_expired" ? "expired" : "invalid";
  }
  return "unavailable";
}

export function cacheRestoreFailureResult(error: unknown): DodazezevActionResult {
  const isKnown =
    error instanceof EncryptedPackageStoreError || error instanceof ShowPackageVerificationError;
  console.warn(`[dodazezev-cache] restore failed code=${isKnown ? error.code : "unclassified"}`);
  const failure = classifyCacheRestoreFailure(error);
  return actionResult(false, ACTION_CODES[failure], `DODAZEZEV_CACHE_RESTORE_${failure.toUpperCase()}`);
}

type Wait = (ms: number) => Promise<unknown>;

const MAX_RETRIES_AT_START = 2;

/** Retries at program start, because the system's secure storage may not be ready right after a log-in. */
export async function restoreWithUnavailableRetry<Result>(
  restore: () => Promise<Result>,
  wait: Wait = sleep,
): Promise<Result> {
  for (let retry = 0; ; retry += 1) {
    try {
      return await restore();
    } catch (error) {
      const mayPass = classifyCacheRestoreFailure(error) === "unavailable" && !isTimeout(error);
      if (retry === MAX_RETRIES_AT_START || !mayPass) throw error;
    }
    await wait(300 * 2 ** retry);
  }
}

/** After a time-out, the system is waiting for the keyring's password. Don't keep the window waiting, too. */
function isTimeout(error: unknown): boolean {
  return error instanceof SecureStorageUnavailableError && error.reason === "timeout";
}

const BACKGROUND_ATTEMPTS = 6;

/** Keeps retrying in the background while the operator can already use the program. */
export async function recoverUnavailableCacheInBackground(
  stillUnavailable: () => boolean,
  restore: () => Promise<unknown>,
  wait: Wait = (ms) => sleep(ms, undefined, { ref: false }),
): Promise<void> {
  for (let attempt = 1; attempt <= BACKGROUND_ATTEMPTS && stillUnavailable(); attempt += 1) {
    await wait(Math.min(2000 * attempt, 5000));
    if (!stillUnavailable()) return;
    await restore();
  }
}
