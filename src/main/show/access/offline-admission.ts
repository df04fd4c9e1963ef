import { createHash, timingSafeEqual } from "node:crypto";
import { actionResult, type DodazezevActionResult } from "../../../common/contract/action-result";
import { MAX_PASSWORD_LENGTH } from "../../../common/contract/requests/phone-requests";
import type { OfflineAdmissionVerifier } from "../../packages/offline-admission-verifier";

export function matchesOfflineAdmission({ salt, hash }: OfflineAdmissionVerifier, password: string): boolean {
  if (password.length === 0 || password.length > MAX_PASSWORD_LENGTH) return false;
  const inner = createHash("sha256").update(password.trim()).digest("hex");
  const outer = createHash("sha256").update(`${salt}${inner}`).digest();
  return timingSafeEqual(outer, Buffer.from(hash, "hex"));
}

type AttemptOptions = {
  /** In ms since 1970. */
  readonly now?: () => number;
  readonly limit?: number;
  readonly windowMs?: number;
};

/** Limits how many passwords can be tried without the cloud. */
export class OfflineAdmissionAttempts {
  readonly #now: () => number;
  readonly #limit: number;
  readonly #windowMs: number;
  /** Times of the failed attempts in ms since 1970, oldest first. */
  #failures: readonly number[] = [];

  constructor({ now = Date.now, limit = 5, windowMs = 60_000 }: AttemptOptions = {}) {
    this.#now = now;
    this.#limit = limit;
    this.#windowMs = windowMs;
  }

  blocked(): boolean {
    const now = this.#now();
    const cutoff = now - this.#windowMs;
    // A time in the future is from before the clock was corrected, so it no longer counts.
    this.#failures = this.#failures.filter((failedAt) => failedAt > cutoff && failedAt <= now);
    return this.#failures.length >= this.#limit;
  }

  recordFailure(): void {
    this.#failures = [...this.#failures, this.#now()];
  }

  reset(): void {
    this.#failures = [];
  }
}

/** Checks the show's password without the cloud. Returns null if it is right, otherwise why the show stays locked. */
export function checkOfflinePassword(
  password: string,
  verifier: OfflineAdmissionVerifier | null,
  attempts: OfflineAdmissionAttempts,
): DodazezevActionResult | null {
  if (!verifier) {
    return actionResult(false, "cloud_not_connected", "DODAZEZEV_DOZ_OFFLINE_ADMISSION_UNAVAILABLE");
  }
  if (attempts.blocked()) {
    return actionResult(false, "doz_unlock_failed", "DODAZEZEV_DOZ_OFFLINE_ATTEMPTS_LIMITED");
  }
  if (!matchesOfflineAdmission(verifier, password)) {
    attempts.recordFailure();
    console.warn("[dodazezev-control] DODAZEZEV_DOZ_OFFLINE_PASSWORD_MISMATCH");
    return actionResult(false, "doz_unlock_failed", "DODAZEZEV_DOZ_OFFLINE_PASSWORD_MISMATCH");
  }
  attempts.reset();
  return null;
}
