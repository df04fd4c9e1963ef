import { readFile } from "node:fs/promises";
import type { ShellPlatform } from "../../../../shell/contract";
import { SerialQueue } from "../../../disk/serial-queue";
import { askAutomationConsent } from "./automation-consent";
import { failedRun, QlabAutomationError } from "./automation-error";
import type { Osascript, OsascriptEnd } from "./osascript";
import { readScriptFailure } from "./script-failure";

export const AUTHORING_TIMEOUT_MS = 120_000;
export const MAX_APPLESCRIPT_OUTPUT_BYTES = 16 * 1024 * 1024;

const MAX_SOURCE_BYTES = 512 * 1024;
const MAX_ARGUMENTS = 16;
const MAX_ARGUMENT_BYTES = 8192;
const DEFAULT_TIMEOUT_MS = 15_000;
/** Time for a script to stop at a safe point before its process is stopped. */
const SAFE_END_MS = 10_000;
/** After this time, a stopped process that doesn't exit is ignored, so that the next script can run. */
const ABANDON_AFTER_MS = 5000;

export type AppleScriptOptions = {
  readonly timeoutMs?: number;
  readonly maxOutputBytes?: number;
  /** False prevents macOS from showing its permission dialog. */
  readonly allowPermissionPrompt?: boolean;
  readonly signal?: AbortSignal | undefined;
  /** Asks a writing script to stop at a safe point. Its process is only stopped if it doesn't. */
  readonly requestEnd?: () => void;
};

/** "-e" and a script, or the path of a script file; the script's own arguments follow. */
export type AppleScriptArguments = readonly string[];

/** Resolves to the script's trimmed result. Rejects with a `QlabAutomationError`. */
export type RunQlabAppleScript = (
  scriptArguments: AppleScriptArguments,
  options?: AppleScriptOptions,
) => Promise<string>;

type PreparedRun = {
  readonly source: string;
  readonly values: readonly string[];
  readonly timeoutMs: number;
  readonly maxOutputBytes: number;
  readonly mayPrompt: boolean;
  readonly signal: AbortSignal | undefined;
  readonly requestEnd: (() => void) | undefined;
};

/** Runs all scripts for QLab, one after the other. */
export class QlabScriptRunner {
  readonly #queue = new SerialQueue();
  #isConsentGiven = false;

  constructor(
    readonly platform: ShellPlatform,
    readonly osascript: Osascript,
  ) {}

  readonly runQlabAppleScript: RunQlabAppleScript = async (scriptArguments, options = {}) => {
    throwIfCancelled(options.signal);
    const run = await prepareRun(scriptArguments, options);
    return this.#queue.run(async () => {
      if (this.platform !== "darwin") throw failedRun("SPAWN");
      await this.#askConsent(run);
      const end = await this.#runLimited(run, (signal) =>
        this.osascript({
          arguments: ["-", ...run.values],
          input: run.source,
          maxOutputBytes: run.maxOutputBytes,
          signal,
        }),
      );
      return this.#read(end, run);
    });
  };

  /**
   * Asks for permission before the script starts, so that the script's time limit doesn't run while the user decides.
   */
  async #askConsent({ mayPrompt, signal }: PreparedRun): Promise<void> {
    if (this.#isConsentGiven) return;
    const consent = await this.#runLimited({ timeoutMs: AUTHORING_TIMEOUT_MS, signal }, (stop) =>
      askAutomationConsent(this.osascript, { mayPrompt, signal: stop }),
    );
    if (consent === "refused") throw new QlabAutomationError("automation_denied");
    this.#isConsentGiven = consent === "granted";
  }

  #read({ exitCode, output, errorText, isOutputTooLong }: OsascriptEnd, run: PreparedRun): string {
    if (isOutputTooLong || Buffer.byteLength(output) > run.maxOutputBytes) throw failedRun("OUTPUT_LIMIT");
    if (exitCode === 0) return output.trim();
    const failure = readScriptFailure(errorText, run.source);
    if (failure.code === "automation_denied") this.#isConsentGiven = false;
    throw failure;
  }

  async #runLimited<Result>(
    { timeoutMs, signal, requestEnd }: Pick<PreparedRun, "timeoutMs" | "signal"> & Partial<PreparedRun>,
    work: (stop: AbortSignal) => Promise<Result>,
  ): Promise<Result> {
    throwIfCancelled(signal);
    const stop = new AbortController();
    const timers: NodeJS.Timeout[] = [];
    const after = (ms: number, act: () => void) => timers.push(setTimeout(act, ms).unref());
    let isEnding = false;
    const end = () => {
      if (isEnding) return;
      isEnding = true;
      requestEnd?.();
      if (requestEnd) after(SAFE_END_MS, () => stop.abort());
      else stop.abort();
    };
    const abandoned = new Promise<never>((_, reject) => {
      stop.signal.addEventListener("abort", () => after(ABANDON_AFTER_MS, reject));
    });
    signal?.addEventListener("abort", end, { once: true });
    after(timeoutMs, end);
    try {
      const result = await Promise.race([work(stop.signal), abandoned]);
      if (!isEnding) return result;
    } catch (error) {
      // A script that was stopped may fail in any way. What stopped it is reported below.
      if (!isEnding) throw failedRun("SPAWN", 0, error);
    } finally {
      for (const timer of timers) clearTimeout(timer);
      signal?.removeEventListener("abort", end);
    }
    throwIfCancelled(signal);
    throw failedRun("TIMEOUT");
  }
}

function throwIfCancelled(signal: AbortSignal | undefined): void {
  if (signal?.aborted) throw new QlabAutomationError("target_changed");
}

async function prepareRun(
  [first = "", ...rest]: AppleScriptArguments,
  options: AppleScriptOptions,
): Promise<PreparedRun> {
  const isInline = first === "-e";
  const source = isInline ? (rest[0] ?? "") : await readFile(first, "utf8");
  const values = isInline ? rest.slice(1) : rest;
  const { timeoutMs = DEFAULT_TIMEOUT_MS, maxOutputBytes = MAX_APPLESCRIPT_OUTPUT_BYTES } = options;
  const isWithinLimits =
    Buffer.byteLength(source) <= MAX_SOURCE_BYTES &&
    values.length <= MAX_ARGUMENTS &&
    values.every((value) => Buffer.byteLength(value) <= MAX_ARGUMENT_BYTES) &&
    isWholeWithin(timeoutMs, AUTHORING_TIMEOUT_MS) &&
    isWholeWithin(maxOutputBytes, MAX_APPLESCRIPT_OUTPUT_BYTES);
  if (!isWithinLimits) throw new QlabAutomationError("failed");
  const mayPrompt = options.allowPermissionPrompt !== false;
  return {
    source,
    values,
    timeoutMs,
    maxOutputBytes,
    mayPrompt,
    signal: options.signal,
    requestEnd: options.requestEnd,
  };
}

function isWholeWithin(value: number, limit: number): boolean {
  return Number.isInteger(value) && value >= 1 && value <= limit;
}
