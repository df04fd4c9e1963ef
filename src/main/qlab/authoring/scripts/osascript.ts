import { spawn } from "node:child_process";

/** The result of an `osascript` process. */
export type OsascriptEnd = {
  readonly exitCode: number | null;
  readonly output: string;
  readonly errorText: string;
  /** The process was stopped because it wrote more than `maxOutputBytes`. */
  readonly isOutputTooLong: boolean;
};

/** Runs a script that is passed through standard input. Rejects when the process can't be started. */
export type Osascript = (run: {
  readonly arguments: readonly string[];
  readonly input: string;
  /** In bytes of UTF-8. */
  readonly maxOutputBytes: number;
  readonly signal: AbortSignal;
}) => Promise<OsascriptEnd>;

const MAX_ERROR_BYTES = 64 * 1024;
/** Time for a stopped process to exit by itself before it is killed. */
const KILL_AFTER_MS = 2000;

/** Runs scripts in a separate process, so that a script of two minutes never blocks the projection. */
export function osascriptProgram(executable = "/usr/bin/osascript"): Osascript {
  return ({ arguments: values, input, maxOutputBytes, signal }) =>
    new Promise((resolve, reject) => {
      const child = spawn(executable, values, { stdio: ["pipe", "pipe", "pipe"] });
      const output: Buffer[] = [];
      const errorText: Buffer[] = [];
      let outputBytes = 0;
      let errorBytes = 0;
      let isOutputTooLong = false;
      let killTimer: NodeJS.Timeout | undefined;

      const stop = () => {
        child.kill("SIGTERM");
        killTimer ??= setTimeout(() => child.kill("SIGKILL"), KILL_AFTER_MS).unref();
      };
      child.stdout.on("data", (part: Buffer) => {
        outputBytes += part.length;
        // `osascript` adds a line feed to the result.
        isOutputTooLong ||= outputBytes > maxOutputBytes + 1;
        if (isOutputTooLong) stop();
        else output.push(part);
      });
      child.stderr.on("data", (part: Buffer) => {
        errorBytes += part.length;
        if (errorBytes <= MAX_ERROR_BYTES) errorText.push(part);
      });
      // A process that exits before it has read the script closes the pipe. Its exit code reports the failure.
      child.stdin.on("error", () => undefined);
      child.stdin.end(input);

      const finish = () => {
        clearTimeout(killTimer);
        signal.removeEventListener("abort", stop);
      };
      child.on("error", (error) => {
        finish();
        reject(error);
      });
      child.on("exit", () => {
        if (killTimer === undefined) return;
        // Shell commands that the stopped script has started may still hold the pipes open.
        child.stdout.destroy();
        child.stderr.destroy();
      });
      child.on("close", (exitCode) => {
        finish();
        resolve({
          exitCode,
          output: Buffer.concat(output).toString("utf8").replace(/\n$/, ""),
          errorText: Buffer.concat(errorText).toString("utf8"),
          isOutputTooLong,
        });
      });
      signal.addEventListener("abort", stop, { once: true });
      if (signal.aborted) stop();
    });
}
