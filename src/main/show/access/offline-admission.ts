import { createHash, timingSafeEqual } from "node:crypto";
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

/** Slows down whoever tries out passwords where no cloud counts the attempts. */
export class OfflineAdmissionAttempts {
  readonly #now: () => number;
  readonly #limit: number;
  readonly #windowMs: number;
  /** When each failed, oldest first. */
  #failures: readonly number[] = [];

  constructor({ now = Date.now, limit = 5, windowMs = 60_000 }: AttemptOptions = {}) {
    this.#now = now;
    this.#limit = limit;
    this.#windowMs = windowMs;
  }

  blocked(): boolean {
    const now = this.#now();
    const cutoff = now - this.#windowMs;
    // A failure in the future is from before the clock was set right. Nobody waits until that time has come.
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
