import { spawn } from "node:child_process";

export interface Outcome {
  readonly status: number;
  readonly output: string;
  readonly errors: string;
}

/** Runs a program of the desktop until it ends. Rejects if it isn't installed, or if `signal` ends it. */
export function runProgram(
  command: string,
  parameters: readonly string[],
  {
    onStarted = () => undefined,
    environment = {},
    signal,
  }: {
    readonly onStarted?: (processId: number) => void;
    readonly environment?: Readonly<Record<string, string>>;
    readonly signal?: AbortSignal | undefined;
  } = {},
): Promise<Outcome> {
  return new Promise((resolve, reject) => {
    const env = { ...process.env, ...environment };
    const child = spawn(command, parameters, { stdio: ["ignore", "pipe", "pipe"], env, signal });
    let [output, errors] = ["", ""];
    child.stdout.setEncoding("utf8").on("data", (text: string) => {
      output += text;
    });
    child.stderr.setEncoding("utf8").on("data", (text: string) => {
      errors += text;
    });
    child.once("spawn", () => onStarted(child.pid ?? 0));
    child.once("error", reject);
    child.once("close", (status) => resolve({ status: status ?? 1, output, errors }));
  });
}
