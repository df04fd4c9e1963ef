import { setImmediate as nextTurn } from "node:timers/promises";
import {
  DODAZEZEV_DIAGNOSTICS_MAX_BATCH,
  DODAZEZEV_DIAGNOSTICS_MAX_BYTES,
  DODAZEZEV_DIAGNOSTICS_PATH,
  DodazezevDiagnosticBatchSchema,
  type DodazezevDiagnosticReport,
} from "@lanternquill/projection-core/support/diagnostics-report";
import { exchange } from "../../cloud/exchange/exchange";
import { isExactOrigin } from "../../program/build-profile";
import type { LocalDiagnostics } from "../local-diagnostics";
import { type DeliveryReceipt, emptyReceipt, ReceiptSchema, receiptOfDelivery } from "./delivery-receipt";
import { projectDiagnosticReport } from "./diagnostic-report";
import { MAX_DEFERRAL_MS, receiptOfRefusal } from "./receipt-of-refusal";

const FIRST_RUN_MS = 10_000;
const PERIOD_MS = 60_000;
const SOON_MS = 1000;
const REQUEST_TIMEOUT_MS = 8000;
const LINES_IN_ONE_TURN = 100;

export interface DiagnosticsUploaderOptions {
  readonly store: Pick<LocalDiagnostics, "readUploadStorage" | "saveUploadReceipt">;
  readonly apiOrigin: string;
  readonly isOnline: () => boolean;
  /** Whether the projection is unchanged since the last call. */
  readonly isStageQuiet?: () => boolean;
  /** ms since 1970 */
  readonly now?: () => number;
  readonly random?: () => number;
  readonly request?: typeof fetch;
}

type UploadOutcome = "busy" | "offline" | "deferred" | "idle" | "sent" | "retry" | "storage_unavailable";

/**
 * Sends failures from the log to the service, a few at a time. The log itself is the queue: a report stays in it
 * until it was sent or is too old. Nothing waits for the upload, and its errors aren't shown.
 */
export class DiagnosticsUploader {
  readonly #options: DiagnosticsUploaderOptions;
  readonly #endpoint: URL;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isStopped = true;
  #isBusy = false;
  #wasOffline = false;
  #ending = new AbortController();

  constructor(options: DiagnosticsUploaderOptions) {
    if (!isExactOrigin(options.apiOrigin)) throw new Error("Invalid diagnostic origin");
    this.#options = options;
    this.#endpoint = new URL(DODAZEZEV_DIAGNOSTICS_PATH, options.apiOrigin);
  }

  start(): void {
    if (!this.#isStopped) return;
    this.#isStopped = false;
    this.#ending = new AbortController();
    this.schedule(FIRST_RUN_MS);
  }

  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#timer);
    this.#ending.abort();
  }

  /** Call this when the computer wakes up, because the service may be reachable again. */
  wake(): void {
    if (!this.#isStopped && !this.#isBusy) this.schedule(SOON_MS);
  }

  schedule(delayMs: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.#runWhenQuiet(), delayMs).unref();
  }

  async #runWhenQuiet(): Promise<void> {
    const { isStageQuiet = () => true } = this.#options;
    // Only read the log while no cues are changing, because it could delay one.
    const isQuiet = isStageQuiet();
    if (isQuiet) await this.runOnce();
    if (!this.#isStopped) this.schedule(isQuiet ? PERIOD_MS : SOON_MS);
  }

  async runOnce(): Promise<UploadOutcome> {
    if (this.#isBusy) return "busy";
    this.#isBusy = true;
    try {
      return await this.#upload();
    } catch {
      return "storage_unavailable";
    } finally {
      this.#isBusy = false;
    }
  }

  async #upload(): Promise<UploadOutcome> {
    const { store, isOnline, now = Date.now, random = Math.random } = this.#options;
    if (!isOnline()) {
      this.#wasOffline = true;
      return "offline";
    }
    const startedAt = now();
    const { records, receipt: stored } = await store.readUploadStorage();
    const receipt = await this.#withinLimit(ReceiptSchema.safeParse(stored).data ?? emptyReceipt, startedAt);
    // Earlier failures without a network don't matter after it is back.
    const isFreshStart = this.#wasOffline && !receipt.serverDeferred;
    this.#wasOffline = false;
    if (receipt.retryAt > startedAt && !isFreshStart) return "deferred";

    const reports = new Map<string, DodazezevDiagnosticReport>();
    for (const [index, record] of records.entries()) {
      // Pause while reading a long log, so that it doesn't delay a cue.
      if (index % LINES_IN_ONE_TURN === 0) await nextTurn();
      const report = projectDiagnosticReport(record, startedAt);
      if (report) reports.set(report.id, report);
    }
    const delivered = receipt.delivered.filter((id) => reports.has(id));
    for (const id of delivered) reports.delete(id);
    const batch = [...reports.values()].slice(0, DODAZEZEV_DIAGNOSTICS_MAX_BATCH);
    if (batch.length === 0) return "idle";

    const body = JSON.stringify(DodazezevDiagnosticBatchSchema.parse({ schemaVersion: 1, reports: batch }));
    if (Buffer.byteLength(body) > DODAZEZEV_DIAGNOSTICS_MAX_BYTES) return "storage_unavailable";
    const reply = await this.#send(body);
    if (reply?.status === 204) {
      await store.saveUploadReceipt(receiptOfDelivery([...delivered, ...batch.map(({ id }) => id)]));
      return "sent";
    }
    const answer = { retryAfter: reply?.retryAfter ?? null, now: now(), random };
    await store.saveUploadReceipt(receiptOfRefusal({ ...receipt, delivered }, answer));
    return "retry";
  }

  /** Limits the delay. Otherwise, if the clock was set back, no report might be sent for years. */
  async #withinLimit(receipt: DeliveryReceipt, now: number): Promise<DeliveryReceipt> {
    const latest = now + MAX_DEFERRAL_MS;
    if (receipt.retryAt <= latest) return receipt;
    const nearer = { ...receipt, retryAt: latest };
    await this.#options.store.saveUploadReceipt(nearer);
    return nearer;
  }

  /** Resolves to null without a reply. */
  async #send(body: string): Promise<{ readonly status: number; readonly retryAfter: string | null } | null> {
    const { request = fetch } = this.#options;
    return exchange(
      this.#endpoint,
      {
        method: "POST",
        headers: { "Content-Type": "application/json" },
        body,
        fetch: request,
        timeoutMs: REQUEST_TIMEOUT_MS,
        signal: this.#ending.signal,
      },
      ({ status, headers }) => ({ status, retryAfter: headers.get("retry-after") }),
    ).catch(() => null);
  }
}
