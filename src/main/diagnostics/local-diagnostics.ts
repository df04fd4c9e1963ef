import { randomUUID } from "node:crypto";
import { setTimeout as pause } from "node:timers/promises";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { DiagnosticsFolder } from "./diagnostics-folder";
import { fatalContext } from "./fatal-context";
import { acceptedBuildLabel, type DiagnosticContext, type DiagnosticRun, recordLine } from "./record-line";
import {
  CRITICAL_OPERATIONS,
  OPERATIONS,
  PROGRESS_RESULTS,
  RESULTS,
  type StateLane,
} from "./recordable-words";
import { requestOutcome, supportCodeOr } from "./request-outcome";

/** Lines that wait, and failures that are remembered to tell a repetition. */
const MAX_QUEUE = 128;
/** A failure that comes again within this time is not written again; a log that cannot be written rests as long. */
const REPEAT_MS = 5000;
/** After so many failed writes in a row the log is off until the next start. */
const MAX_WRITE_FAILURES = 3;
const MAX_FLUSH_MS = 1000;
/** A line that is longer was not written here. */
const MAX_LINE_LENGTH = 2048;

const OPEN_FAILED = "DODAZEZEV_DIAGNOSTICS_OPEN_FAILED";
const LEASE_ADMISSION_CODE = "DODAZEZEV_DOZ_LEASE_LEASE_ADMISSION_";

/**
 * The log of what went wrong, what recovered and how the main states changed. Recording never waits for the disk
 * and never fails; lines are written on a later turn of the event loop.
 */
export class LocalDiagnostics {
  readonly #folder: DiagnosticsFolder;
  readonly #run: DiagnosticRun;
  readonly #queue: string[] = [];
  /** When each kind of record was last accepted, the first one met first. */
  readonly #recent = new Map<string, number>();
  readonly #failedRequests = new Map<string, { readonly attempt: number; readonly supportCode: string }>();
  readonly #lastStates = new Map<string, string>();
  /** From the moment when a line waits until all are written. */
  #draining: Promise<void> | null = null;
  #writeFailures = 0;
  #retryAt = Number.NEGATIVE_INFINITY;

  constructor(userDataFolder: string, buildLabel: string) {
    this.#folder = new DiagnosticsFolder(userDataFolder);
    this.#run = { build: acceptedBuildLabel(buildLabel), runId: randomUUID() };
  }

  record(operation: string, result: string, supportCode?: string, context: DiagnosticContext = {}): void {
    if (!OPERATIONS.has(operation) || !RESULTS.has(result)) return;
    if (result === "cancelled" && !CRITICAL_OPERATIONS.has(operation)) return;
    // The wall clock may be set back in mid-show.
    const now = performance.now();
    if (this.#writeFailures >= MAX_WRITE_FAILURES || now < this.#retryAt) return;

    const isProgress = PROGRESS_RESULTS.has(result);
    const code = supportCodeOr(supportCode, result);
    // One refused admission is told by several operations.
    const isAdmission = code.startsWith(LEASE_ADMISSION_CODE) && !isProgress;
    const { source = "", reason = "" } = context;
    const key = isAdmission ? `admission:${code}` : [operation, result, code, source, reason].join(":");
    const last = this.#recent.get(key) ?? Number.NEGATIVE_INFINITY;
    if ((!isProgress && now - last < REPEAT_MS) || this.#queue.length >= MAX_QUEUE) return;

    const [oldest] = this.#recent.keys();
    if (this.#recent.size >= MAX_QUEUE && oldest !== undefined) this.#recent.delete(oldest);
    this.#recent.set(key, now);
    this.#queue.push(recordLine(this.#run, { operation, result, supportCode: code, context }));
    this.#draining ??= new Promise((resolve) => setImmediate(resolve)).then(() => this.#drain());
  }

  /** Records the main states that have changed since the last snapshot. */
  observeState({ cloudStatus, phoneControl, localStatus, phase }: DodazezevSnapshot): void {
    const states: Readonly<Record<StateLane, string>> = {
      cloud: cloudStatus,
      phone: phoneControl.status,
      local: localStatus,
      performance: phase,
    };
    for (const [lane, state] of Object.entries(states)) {
      if (this.#lastStates.get(lane) === state) continue;
      this.#lastStates.set(lane, state);
      this.record(`state:${lane}`, "changed", undefined, { state });
    }
  }

  /** Records how a window request ended, as far as that is worth a record. */
  observeResult(operation: string, reply: unknown, context: DiagnosticContext = {}): void {
    const outcome = OPERATIONS.has(operation) ? requestOutcome(reply) : null;
    if (outcome === null) return;
    if (outcome.kind === "cancelled") {
      this.record(operation, "cancelled", undefined, context);
      return;
    }

    const { attempt = 0 } = context;
    const failed = this.#failedRequests.get(operation);
    // A slow old request neither replaces nor clears the outcome of a newer one.
    const isNewest = attempt >= (failed?.attempt ?? 0);
    if (outcome.kind === "failed") {
      const { result, supportCode } = outcome;
      this.record(operation, result, supportCode, context);
      if (isNewest) this.#failedRequests.set(operation, { attempt, supportCode });
    } else if (failed && isNewest) {
      this.#failedRequests.delete(operation);
      this.record(operation, "recovered", failed.supportCode, context);
    } else if (CRITICAL_OPERATIONS.has(operation)) {
      this.record(operation, "completed", undefined, context);
    }
  }

  /** For the moment before the process may end: writes at once, past everything that waits. */
  recordFatal(operation: "uncaught_exception" | "unhandled_rejection", thrown: unknown): void {
    if (this.#writeFailures >= MAX_WRITE_FAILURES) return;
    try {
      const context = fatalContext(thrown, import.meta.url);
      const supportCode = `DODAZEZEV_${operation.toUpperCase()}`;
      this.#folder.appendAtOnce(recordLine(this.#run, { operation, result: "failed", supportCode, context }));
    } catch {
      // The process ends, or goes on, as it would without a log.
    }
  }

  /** Done when every line is written, and in any case after the time-out. */
  async flush(timeoutMs = 500): Promise<void> {
    if (!this.#draining) return;
    const timeout = new AbortController();
    const limitMs = Math.min(Math.max(timeoutMs, 0), MAX_FLUSH_MS);
    await Promise.race([this.#draining, pause(limitMs, undefined, timeout).catch(() => undefined)]);
    timeout.abort();
  }

  /** `openFolder` gives an error text, "" when the folder came up. */
  async openLocation(openFolder: (folder: string) => Promise<string>): Promise<void> {
    try {
      await this.#folder.prepare();
      await this.flush();
      await this.#folder.checkLogs();
      const failure = await openFolder(this.#folder.path);
      if (failure !== "") throw new Error(failure);
    } catch {
      this.record("diagnostics_open", "failed", OPEN_FAILED);
      throw new Error(OPEN_FAILED);
    }
  }

  /** What the upload starts from. Every record needs its own check: the files can have been edited. */
  async readUploadStorage(): Promise<{ readonly records: readonly unknown[]; readonly receipt: unknown }> {
    const { logs, receipt } = await this.#folder.read();
    const lines = logs.split("\n").filter((line) => line !== "" && line.length <= MAX_LINE_LENGTH);
    return { records: lines.flatMap(parsed), receipt: parsed(receipt)[0] ?? null };
  }

  async saveUploadReceipt(receipt: object): Promise<void> {
    await this.#folder.saveReceipt(JSON.stringify(receipt));
  }

  async #drain(): Promise<void> {
    try {
      for (let line = this.#queue.shift(); line !== undefined; line = this.#queue.shift()) {
        await this.#folder.append(line);
      }
      this.#writeFailures = 0;
    } catch {
      this.#queue.length = 0;
      this.#writeFailures += 1;
      this.#retryAt = performance.now() + REPEAT_MS;
    }
    // In the turn of the last look at the queue, so that a new line starts a new drain.
    this.#draining = null;
  }
}

/** The value of a JSON text, or nothing. */
function parsed(text: string): readonly unknown[] {
  try {
    return [JSON.parse(text)];
  } catch {
    return [];
  }
}
