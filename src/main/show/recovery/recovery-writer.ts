import { errorKind } from "../../../common/error-kind";
import { waitForPromiseWithin } from "../../../common/wait-for-promise-within";
import { MAX_LOCAL_EVIDENCE_EVENTS } from "../../packages/cache/offline-event-record";
import type { PackageRecoveryStateUpdate, RecoveryStateResult, RecoveryWriter } from "../show-parts";

/** Most failures pass quickly. */
const QUICK_RETRIES = 3;
const RETRY_DELAY_MS = 1000;
/** Delay after the quick retries. The show can't go live until a write succeeds, and maybe nothing else starts one. */
const SLOW_RETRY_DELAY_MS = 15_000;

/**
 * Each write replaces the whole library, which has tens of MB after years without phones. So the writer rests for a
 * hundred times as long as the write has taken, but not longer than the maximum. After a crash in that time, a restart
 * reads the latest update from a small file.
 */
const REST_PER_WRITE = 100;
const MAX_REST_MS = 30_000;

type RecoveryWriterOptions = {
  /** Saves the update for a restart at once. `persist` may follow much later. */
  readonly note: (update: PackageRecoveryStateUpdate) => void;
  readonly persist: (update: PackageRecoveryStateUpdate) => Promise<RecoveryStateResult>;
  /** Called after each write. */
  readonly onHealth: (isHealthy: boolean) => void;
  /** Delay before the first retry. Doubles with each further one. */
  readonly retryDelayMs?: number;
};

/**
 * Saves where the show stands, one write at a time. Of several updates that arrive during a write, only the latest is
 * written, but with the offline events of all.
 */
export class PackageRecoveryWriter implements RecoveryWriter {
  readonly #note: RecoveryWriterOptions["note"];
  readonly #persist: RecoveryWriterOptions["persist"];
  readonly #onHealth: RecoveryWriterOptions["onHealth"];
  readonly #retryDelayMs: number;
  #pending: PackageRecoveryStateUpdate | null = null;
  #running: Promise<void> | null = null;
  /** The write in progress. */
  #inFlight: { readonly generation: number; readonly update: PackageRecoveryStateUpdate } | null = null;
  /** Increases when another show is opened. Results of earlier writes are ignored then. */
  #generation = 0;
  /** Failed writes since the last update. */
  #failures = 0;
  #restsUntilMs = 0;
  /** Starts the next write, after a failure or a rest. */
  #timer: NodeJS.Timeout | undefined;
  #flushes = 0;

  constructor({ note, persist, onHealth, retryDelayMs = RETRY_DELAY_MS }: RecoveryWriterOptions) {
    this.#note = note;
    this.#persist = persist;
    this.#onHealth = onHealth;
    this.#retryDelayMs = Number.isFinite(retryDelayMs) ? Math.max(0, retryDelayMs) : RETRY_DELAY_MS;
  }

  enqueue(update: PackageRecoveryStateUpdate): void {
    this.#pending = merge(this.#pending, update);
    const unwritten = this.#inFlight?.generation === this.#generation ? this.#inFlight.update : null;
    this.#note(merge(unwritten, this.#pending));
    this.#failures = 0;
    this.#scheduleWrite();
  }

  /** Discards all pending updates. */
  reset(): void {
    this.#generation += 1;
    this.#pending = null;
    this.#failures = 0;
    this.#restsUntilMs = 0;
    clearTimeout(this.#timer);
  }

  async flush(limitMs?: number): Promise<boolean> {
    this.#flushes += 1;
    try {
      this.#start();
      if (limitMs !== undefined) return await this.#flushWithin(Number.isFinite(limitMs) ? limitMs : 0);
      await this.#running;
      return !this.#hasCurrentWork();
    } finally {
      this.#flushes -= 1;
      if (!this.#running) this.#scheduleWrite();
    }
  }

  async #flushWithin(limitMs: number): Promise<boolean> {
    const deadline = performance.now() + limitMs;
    const leftMs = () => deadline - performance.now();
    for (let retry = 0; leftMs() > 0; retry += 1) {
      if (this.#running && !(await waitForPromiseWithin(this.#running, leftMs()))) break;
      if (!this.#hasCurrentWork()) return true;
      // The flush has its own retries. The timer would add more.
      clearTimeout(this.#timer);
      if (retry === QUICK_RETRIES) return false;
      await pause(Math.min(Math.max(1, this.#retryDelayMs) * 2 ** retry, Math.ceil(leftMs())));
      if (leftMs() > 0) this.#start();
    }
    return !this.#hasCurrentWork();
  }

  #hasCurrentWork(): boolean {
    return this.#pending !== null || this.#inFlight?.generation === this.#generation;
  }

  #start(): void {
    clearTimeout(this.#timer);
    if (!this.#running && this.#pending) this.#running = this.#drain();
  }

  async #drain(): Promise<void> {
    try {
      while (this.#pending && (await this.#write(this.#pending)) && this.#restMs() === 0);
    } finally {
      this.#running = null;
      this.#scheduleWrite();
    }
  }

  /** Resolves to false if the next write has to wait. */
  async #write(update: PackageRecoveryStateUpdate): Promise<boolean> {
    const generation = this.#generation;
    const startedAt = performance.now();
    this.#pending = null;
    this.#inFlight = { generation, update };
    const result = await this.#persist(update).catch((error) => {
      // Retries would log the same every few seconds.
      if (this.#failures === 0) console.warn(`[dodazezev-show] show-not-saved error=${errorKind(error)}`);
      return null;
    });
    this.#inFlight = null;
    if (generation !== this.#generation) return true;

    const isWritten = result?.updated ?? false;
    const endedAt = performance.now();
    this.#failures = isWritten ? 0 : this.#failures + 1;
    this.#restsUntilMs = isWritten
      ? endedAt + Math.min(REST_PER_WRITE * (endedAt - startedAt), MAX_REST_MS)
      : 0;
    // If another package has replaced this one in the cache, a retry can't succeed either.
    const isLost = result?.updated === false && result.reason !== "secure_storage_unavailable";
    if (!isWritten && !isLost) this.#pending = this.#pending ? merge(update, this.#pending) : update;
    this.#onHealth(isWritten);
    return isWritten;
  }

  #scheduleWrite(): void {
    clearTimeout(this.#timer);
    if (!this.#pending) return;
    const delayMs = this.#failures > 0 ? this.#retryAfterMs() : this.#restMs();
    if (delayMs === 0) this.#start();
    else this.#timer = setTimeout(() => this.#start(), delayMs).unref();
  }

  #retryAfterMs(): number {
    return this.#failures > QUICK_RETRIES
      ? SLOW_RETRY_DELAY_MS
      : this.#retryDelayMs * 2 ** (this.#failures - 1);
  }

  /** Remaining time before the next write. A flush doesn't wait. */
  #restMs(): number {
    return this.#flushes > 0 ? 0 : Math.max(0, this.#restsUntilMs - performance.now());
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
