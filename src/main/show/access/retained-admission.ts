import { randomUUID } from "node:crypto";
import type { ControlAnswer, ControlledShow, ControlSession } from "../services/control-session";

const MAX_RETRY_DELAY_MS = 36_000;

/**
 * The password that the operator gave for a show, kept to connect the phones again without asking. It stays in memory,
 * in a private field, so that printing or storing the object doesn't reveal it.
 */
export class RetainedAdmission {
  /** The only show for which the password is used. */
  readonly show: string | null;
  /** The only account with which it is used. Null until the first one has signed in. */
  account: string | null;
  /** Attempts to connect the phones in the background. */
  attempts = 0;
  isRetryAllowed = false;
  readonly #password: string;
  #admissionId = randomUUID();
  #timer: NodeJS.Timeout | null = null;

  constructor(password: string, show: string | null, account: string | null) {
    this.#password = password;
    this.show = show;
    this.account = account;
  }

  get isRetryScheduled(): boolean {
    return this.#timer !== null;
  }

  /** Only an operator who has just given the password may take the phones from another one. */
  connect(control: ControlSession, show: ControlledShow, isOperatorAsking: boolean): Promise<ControlAnswer> {
    return control.connect(show, this.#password, {
      admissionId: this.#admissionId,
      replaceExisting: isOperatorAsking,
      allowLegacyAdmission: isOperatorAsking,
      resumeLocalLive: true,
    });
  }

  /** Prepares a new request to the cloud, because the operator starts another performance. */
  renew(): void {
    this.#admissionId = randomUUID();
    this.attempts = 0;
    this.isRetryAllowed = true;
  }

  scheduleRetry(delayMs: number, retry: () => void): void {
    this.cancelRetry();
    this.#timer = setTimeout(
      () => {
        this.#timer = null;
        retry();
      },
      Math.min(Math.max(1, delayMs), MAX_RETRY_DELAY_MS),
    );
    this.#timer.unref();
  }

  cancelRetry(): void {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = null;
  }

  stopRetries(): void {
    this.isRetryAllowed = false;
    this.cancelRetry();
  }
}

/** Doubles after each attempt. The random share keeps all stations of a network from asking at the same moment. */
export function admissionRetryDelayMs(attempts: number, random = Math.random): number {
  return Math.min(1000 * 2 ** attempts, 30_000) * (1 + 0.2 * random());
}
