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

/** Maximum number of waiting lines, and of failures that are remembered to detect repetitions. */
const MAX_QUEUE = 128;
/**
 * A failure that is repeated within this time isn't recorded again. After a failed write, the log also pauses for
 * this time.
 */
const REPEAT_MS = 5000;
/** After this number of consecutive failed writes, the log is off until the next start. */
const MAX_WRITE_FAILURES = 3;
const MAX_FLUSH_MS = 1000;
/** The program never writes a line longer than this. A longer one is damaged and skipped. */
const MAX_LINE_LENGTH = 2048;

const OPEN_FAILED = "DODAZEZEV_DIAGNOSTICS_OPEN_FAILED";
const LEASE_ADMISSION_CODE = "DODAZEZEV_DOZ_LEASE_LEASE_ADMISSION_";

/**
 * The log of failures, recoveries and changes of the main states. Recording never waits for the disk and never
 * throws. Lines are written later.
 */
export class LocalDiagnostics {
  readonly #folder: DiagnosticsFolder;
  readonly #run: DiagnosticRun;
  readonly #queue: string[] = [];
  /** Time of the last record of each kind, in the order of the first one. */
  readonly #recent = new Map<string, number>();
  readonly #failedRequests = new Map<string, { readonly attempt: number; readonly supportCode: string }>();
  readonly #lastStates = new Map<string, string>();
  /** Pending while lines are waiting or being written. */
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
    // Uses a monotonic clock, because the wall clock may change during a show.
    const now = performance.now();
    if (this.#writeFailures >= MAX_WRITE_FAILURES || now < this.#retryAt) return;

    const isProgress = PROGRESS_RESULTS.has(result);
    const code = supportCodeOr(supportCode, result);
    // Several operations report the same refused admission, which is only recorded once.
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

  /** Records which main states have changed since the last snapshot. */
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

  /** Records the result of a window request, if it is relevant. */
  observeResult(operation: string, reply: unknown, context: DiagnosticContext = {}): void {
    const outcome = OPERATIONS.has(operation) ? requestOutcome(reply) : null;
    if (outcome === null) return;
    if (outcome.kind === "cancelled") {
      this.record(operation, "cancelled", undefined, context);
      return;
    }

    const { attempt = 0 } = context;
    const failed = this.#failedRequests.get(operation);
    // A slow older request must not replace or clear the result of a newer one.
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

  /** Records a fatal error immediately, because the process may be about to end. */
  recordFatal(operation: "uncaught_exception" | "unhandled_rejection", thrown: unknown): void {
    if (this.#writeFailures >= MAX_WRITE_FAILURES) return;
    try {
      const context = fatalContext(thrown, new URL(".", import.meta.url).href);
      const supportCode = `DODAZEZEV_${operation.toUpperCase()}`;
      this.#folder.appendAtOnce(recordLine(this.#run, { operation, result: "failed", supportCode, context }));
    } catch {
      // Nothing can be done without a log. The process continues or ends as it would anyway.
    }
  }

  /** Resolves when all lines are written, or after the time-out. */
  async flush(timeoutMs = 500): Promise<void> {
    if (!this.#draining) return;
    const timeout = new AbortController();
    const limitMs = Math.min(Math.max(timeoutMs, 0), MAX_FLUSH_MS);
    // The pause rejects when it is aborted below.
    await Promise.race([this.#draining, pause(limitMs, undefined, timeout).catch(() => undefined)]);
    timeout.abort();
  }

  /** Opens the log's folder for the user. `openFolder` resolves to an error text, or "" on success. */
  async openLocation(openFolder: (folder: string) => Promise<string>): Promise<void> {
    try {
      await this.#folder.prepare();
      await this.flush();
      await this.#folder.checkLogs();
      const failure = await openFolder(this.#folder.path);
      if (failure !== "") throw new Error(failure);
    } catch (cause) {
      this.record("diagnostics_open", "failed", OPEN_FAILED);
      throw new Error(OPEN_FAILED, { cause });
    }
  }

  /** Reads the data for an upload. The caller has to validate each record, because the files can be edited. */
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
      // The disk may be full. Drop the waiting lines and pause, because the show is more important than its log.
      this.#queue.length = 0;
      this.#writeFailures += 1;
      this.#retryAt = performance.now() + REPEAT_MS;
    }
    // Must be in the same turn as the last check of the queue, so that a new line starts a new drain.
    this.#draining = null;
  }
}

/** Parses a JSON text into a list with one value. Returns an empty list if it is invalid. */
function parsed(text: string): readonly unknown[] {
  try {
    return [JSON.parse(text)];
  } catch {
    return [];
  }
}
