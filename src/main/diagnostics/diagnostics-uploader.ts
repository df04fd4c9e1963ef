import { setImmediate } from "node:timers/promises";
import {
  DODAZEZEV_DIAGNOSTICS_MAX_BATCH,
  DODAZEZEV_DIAGNOSTICS_MAX_BYTES,
  DODAZEZEV_DIAGNOSTICS_PATH,
  DodazezevDiagnosticBatchSchema,
  type DodazezevDiagnosticReport,
} from "@lanternquill/projection-core/support/diagnostics-report";
import { exchange } from "../cloud/exchange/exchange";
import { isExactOrigin } from "../program/build-profile";
import {
  readReceipt,
  receiptAfterFailure,
  receiptAfterSuccess,
  withinLongestDeferral,
} from "./delivery-receipt";
import { projectDiagnosticReport } from "./diagnostic-report";
import type { LocalDiagnostics } from "./local-diagnostics";

const FIRST_RUN_MS = 10_000;
const PERIOD_MS = 60_000;
const WAKE_DELAY_MS = 1000;
const REQUEST_TIMEOUT_MS = 8000;
/** A full log has some two thousand lines, and a cue that comes meanwhile waits for no more than these. */
const LINES_AT_ONCE = 50;

export type UploadStorage = Pick<LocalDiagnostics, "readUploadStorage" | "saveUploadReceipt">;

interface DiagnosticsUploaderOptions {
  readonly store: UploadStorage;
  readonly apiOrigin: string;
  readonly isOnline: () => boolean;
  /** While the audience gets a new picture, the computer belongs to the show. */
  readonly isShowMoving?: () => boolean;
  /** In ms since 1970. */
  readonly now?: () => number;
  /** From 0 to below 1. */
  readonly random?: () => number;
  readonly request?: typeof fetch;
}

type UploadOutcome = "busy" | "offline" | "deferred" | "idle" | "sent" | "retry" | "storage_unavailable";

/**
 * Brings the failures that the log holds to the service. The log is the queue: a report leaves it when the service
 * has taken it, or when its line goes out of the log.
 */
export class DiagnosticsUploader {
  readonly #options: Required<DiagnosticsUploaderOptions>;
  readonly #endpoint: URL;
  #timer: NodeJS.Timeout | undefined;
  #isStopped = true;
  #isBusy = false;
  #wasOffline = false;
  #ending = new AbortController();

  constructor(options: DiagnosticsUploaderOptions) {
    if (!isExactOrigin(options.apiOrigin)) throw new Error("Invalid diagnostic origin");
    this.#endpoint = new URL(DODAZEZEV_DIAGNOSTICS_PATH, options.apiOrigin);
    this.#options = {
      isShowMoving: () => false,
      now: Date.now,
      random: Math.random,
      request: fetch,
      ...options,
    };
  }

  start(): void {
    if (!this.#isStopped) return;
    this.#isStopped = false;
    this.#schedule(FIRST_RUN_MS);
  }

  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#timer);
    this.#ending.abort();
  }

  /** The computer has slept: what waits need not wait a whole period more. */
  wake(): void {
    if (!this.#isStopped && !this.#isBusy) this.#schedule(WAKE_DELAY_MS);
  }

  async runOnce(): Promise<UploadOutcome> {
    if (this.#isBusy) return "busy";
    this.#isBusy = true;
    this.#ending = new AbortController();
    try {
      return await this.#upload();
    } catch {
      return "storage_unavailable";
    } finally {
      this.#isBusy = false;
    }
  }

  #schedule(delayMs: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(async () => {
      if (this.#options.isShowMoving()) return this.#schedule(WAKE_DELAY_MS);
      await this.runOnce();
      if (!this.#isStopped) this.#schedule(PERIOD_MS);
    }, delayMs).unref();
  }

  async #upload(): Promise<UploadOutcome> {
    const { store, isOnline, random } = this.#options;
    if (!isOnline()) {
      this.#wasOffline = true;
      return "offline";
    }
    const now = this.#options.now();
    const { records, receipt: stored } = await store.readUploadStorage();
    const storedReceipt = readReceipt(stored);
    const receipt = withinLongestDeferral(storedReceipt, now);
    if (receipt !== storedReceipt) await store.saveUploadReceipt(receipt);
    // The failures were those of the network that is back now. What the service asked for still holds.
    const isFreed = this.#wasOffline && !receipt.serverDeferred;
    this.#wasOffline = false;
    if (receipt.retryAt > now && !isFreed) return "deferred";

    const waiting = await reportsOf(records, now);
    // Forgets those whose line has left the log.
    const delivered = receipt.delivered.filter((id) => waiting.delete(id));
    const reports = [...waiting.values()].slice(0, DODAZEZEV_DIAGNOSTICS_MAX_BATCH);
    if (reports.length === 0) return "idle";
    const body = JSON.stringify(DodazezevDiagnosticBatchSchema.parse({ schemaVersion: 1, reports }));
    if (Buffer.byteLength(body) > DODAZEZEV_DIAGNOSTICS_MAX_BYTES) return "storage_unavailable";

    const reply = await this.#send(body);
    if (reply.status === 204) {
      await store.saveUploadReceipt(receiptAfterSuccess([...delivered, ...reports.map(({ id }) => id)]));
      return "sent";
    }
    const { retryAfter } = reply;
    await store.saveUploadReceipt(
      receiptAfterFailure({ ...receipt, delivered }, { now, retryAfter, chance: random() }),
    );
    return "retry";
  }

  /** Says nothing of who sends: neither an account nor a station. The status is null when no reply came. */
  async #send(body: string): Promise<{ readonly status: number | null; readonly retryAfter: string }> {
    const request = {
      fetch: this.#options.request,
      timeoutMs: REQUEST_TIMEOUT_MS,
      signal: this.#ending.signal,
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body,
    };
    try {
      return await exchange(this.#endpoint, request, ({ status, headers }) => ({
        status,
        retryAfter: headers.get("retry-after") ?? "",
      }));
    } catch {
      return { status: null, retryAfter: "" };
    }
  }
}

/** By their ids, the oldest first. */
async function reportsOf(
  logLines: readonly unknown[],
  now: number,
): Promise<Map<string, DodazezevDiagnosticReport>> {
  const reports = new Map<string, DodazezevDiagnosticReport>();
  for (const [index, logLine] of logLines.entries()) {
    if (index % LINES_AT_ONCE === 0) await setImmediate();
    const report = projectDiagnosticReport(logLine, now);
    if (report) reports.set(report.id, report);
  }
  return reports;
}
