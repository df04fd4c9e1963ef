import { MAX_LOCAL_EVIDENCE_EVENTS } from "../../packages/cache/offline-event-record";
import type { PackageRecoveryStateUpdate, RecoveryStateResult, RecoveryWriter } from "../show-parts";

/** How often a failed write is tried again before the next action of the operator brings a new one. */
const MAX_RETRIES = 3;
const RETRY_DELAY_MS = 1000;

type RecoveryWriterOptions = {
  readonly persist: (update: PackageRecoveryStateUpdate) => Promise<RecoveryStateResult>;
  /** Told after each write whether the show is written down. */
  readonly onHealth: (isHealthy: boolean) => void;
  /** Before the first retry; doubled for each further one. */
  readonly retryDelayMs?: number;
};

/**
 * Writes down where the show stands, one write at a time. Of the updates that come while one is written only
 * the latest counts, but the offline events of all are kept.
 */
export class PackageRecoveryWriter implements RecoveryWriter {
  readonly #persist: RecoveryWriterOptions["persist"];
  readonly #onHealth: RecoveryWriterOptions["onHealth"];
  readonly #retryDelayMs: number;
  #pending: PackageRecoveryStateUpdate | null = null;
  #running: Promise<void> | null = null;
  /** The generation for which a write is under way. */
  #inFlight: number | null = null;
  /** Grows with every other show: what is still being written for the last one counts no more. */
  #generation = 0;
  #retries = 0;
  #retryTimer: NodeJS.Timeout | undefined;

  constructor({ persist, onHealth, retryDelayMs = RETRY_DELAY_MS }: RecoveryWriterOptions) {
    this.#persist = persist;
    this.#onHealth = onHealth;
    this.#retryDelayMs = Number.isFinite(retryDelayMs) ? Math.max(0, retryDelayMs) : RETRY_DELAY_MS;
  }

  enqueue(update: PackageRecoveryStateUpdate): void {
    this.#pending = merge(this.#pending, update);
    this.#retries = 0;
    this.#clearRetry();
    this.#start();
  }

  /** Forgets what was to be written. */
  reset(): void {
    this.#generation += 1;
    this.#pending = null;
    this.#retries = 0;
    this.#clearRetry();
  }

  async flush(limitMs?: number): Promise<boolean> {
    this.#clearRetry();
    this.#start();
    if (limitMs === undefined) {
      await this.#running;
      return !this.#hasCurrentWork();
    }

    const deadline = performance.now() + (Number.isFinite(limitMs) ? limitMs : 0);
    const leftMs = () => deadline - performance.now();
    for (let retry = 0; leftMs() > 0; retry += 1) {
      if (this.#running && !(await waitForPromiseWithin(this.#running, leftMs()))) break;
      if (!this.#hasCurrentWork()) return true;
      // The flush keeps its own time: the timer would write again beside it.
      this.#clearRetry();
      if (retry === MAX_RETRIES) return false;
      await pause(Math.min(Math.max(1, this.#retryDelayMs) * 2 ** retry, Math.ceil(leftMs())));
      if (leftMs() > 0) this.#start();
    }
    return !this.#hasCurrentWork();
  }

  #hasCurrentWork(): boolean {
    return this.#pending !== null || this.#inFlight === this.#generation;
  }

  #start(): void {
    if (!this.#running && this.#pending) this.#running = this.#drain();
  }

  async #drain(): Promise<void> {
    try {
      while (this.#pending && (await this.#write(this.#pending)));
    } finally {
      this.#running = null;
      this.#scheduleRetry();
    }
  }

  /** False when the next write has to wait. */
  async #write(update: PackageRecoveryStateUpdate): Promise<boolean> {
    const generation = this.#generation;
    this.#pending = null;
    this.#inFlight = generation;
    const result = await this.#persist(update).catch(() => null);
    this.#inFlight = null;
    if (generation !== this.#generation) return true;

    const isWritten = result?.updated ?? false;
    if (isWritten) this.#retries = 0;
    // With another package in its place in the cache, no retry could write this one down.
    const isLost = result?.updated === false && result.reason !== "secure_storage_unavailable";
    if (!isWritten && !isLost) this.#pending = this.#pending ? merge(update, this.#pending) : update;
    this.#onHealth(isWritten);
    return isWritten;
  }

  #scheduleRetry(): void {
    if (!this.#pending || this.#retries >= MAX_RETRIES) return;
    this.#retryTimer = setTimeout(() => this.#start(), this.#retryDelayMs * 2 ** this.#retries);
    this.#retryTimer.unref();
    this.#retries += 1;
  }

  #clearRetry(): void {
    clearTimeout(this.#retryTimer);
  }
}

function merge(
  older: PackageRecoveryStateUpdate | null,
  newer: PackageRecoveryStateUpdate,
): PackageRecoveryStateUpdate {
  const offlineEvents = [...(older?.offlineEvents ?? []), ...newer.offlineEvents];
  return { ...newer, offlineEvents: offlineEvents.slice(-MAX_LOCAL_EVIDENCE_EVENTS) };
}

function pause(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** False when the time is over before the promise has settled. */
export async function waitForPromiseWithin(promise: Promise<unknown>, limitMs: number): Promise<boolean> {
  const isSettled = () => true;
  let timer: NodeJS.Timeout | undefined;
  const timeOut = new Promise<boolean>((resolve) => {
    timer = setTimeout(() => resolve(false), limitMs);
  });
  try {
    return await Promise.race([promise.then(isSettled, isSettled), timeOut]);
  } finally {
    clearTimeout(timer);
  }
}
