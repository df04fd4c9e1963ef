/*
 * Tests the script runner mostly with real processes, but with a small shell program in place of
 * `osascript`, so neither macOS nor QLab is needed. A script's source arrives through standard
 * input and its values as `$1`, `$2` and so on. The tests share one runner, and so its queue and
 * remembered permission, unless they need a stuck or missing program.
 */
import { readFile, writeFile } from "node:fs/promises";
import path from "node:path";
import { afterEach, beforeAll, describe, expect, test, vi } from "vitest";
import { temporaryFolder } from "../../../../../tests/builders/temporary-folder";
import { osascriptProgram } from "./osascript";
import { type AppleScriptOptions, QlabScriptRunner } from "./script-runner";

// Replaces `osascript`: runs its standard input as a shell script, and always has the user's permission.
const STAND_IN = `#!/bin/sh
if [ "$1" = "-l" ]; then echo 0; exit; fi
shift
exec /bin/sh -s -- "$@"
`;

const folder = temporaryFolder();
let runner: QlabScriptRunner;

beforeAll(async () => {
  const program = path.join(folder, "osascript");
  await writeFile(program, STAND_IN, { mode: 0o700 });
  // The platform is fixed, because the runner refuses to start a script on any other, wherever the
  // tests run.
  runner = new QlabScriptRunner("darwin", osascriptProgram(program));
});
// Fake timers left over from one test would keep the time limits of later ones from firing.
afterEach(() => vi.useRealTimers());

const run = (source: string, values: readonly string[] = [], options?: AppleScriptOptions) =>
  runner.runQlabAppleScript(["-e", source, ...values], options);
const failure = (ending: string) => ({
  code: "failed",
  diagnosticCode: `DODAZEZEV_QLAB_DISCOVER_PROCESS_${ending}`,
});

test("passes the arguments unchanged and trims the result", async () => {
  expect(await run('printf "  %s|%s\\n" "$1" "$2"', ["-n “quoted” $HOME", ""])).toBe("-n “quoted” $HOME|");
});

test("runs one script after the other, even after a failed one", async () => {
  const log = path.join(folder, "log");
  // Logs the name before and after a pause, so overlapping scripts would mix the pairs, as in a,
  // b, a, b.
  const step = (name: string, end = "") => `echo ${name} >> "$1"; sleep 0.05; echo ${name} >> "$1"; ${end}`;
  const runs = [run(step("a", "exit 1"), [log]), run(step("b"), [log]), run(step("c"), [log])];
  const ends = await Promise.allSettled(runs);
  expect(ends.map(({ status }) => status)).toEqual(["rejected", "fulfilled", "fulfilled"]);
  expect(await readFile(log, "utf8")).toBe("a\na\nb\nb\nc\nc\n");
});

test("ends the process of a script that takes too long", async () => {
  const processId = path.join(folder, "process-id");
  // `exec` lets `sleep` take over the shell's process, so the saved id is that of the process to
  // be stopped.
  const slow = run('echo $$ > "$1"; exec sleep 60', [processId], { timeoutMs: 500 });
  await expect(slow).rejects.toMatchObject(failure("TIMEOUT"));
  const id = Number(await readFile(processId, "utf8"));
  // Signal 0 only checks whether the process exists, and throws once it is gone.
  expect(() => process.kill(id, 0)).toThrow();
});

test("cancelling ends the running script, and a waiting one never starts", async () => {
  const cancellation = new AbortController();
  const { signal } = cancellation;
  const runs = [run("exec sleep 60", [], { signal }), run("echo no", [], { signal }), run("echo next")];
  setTimeout(() => cancellation.abort(), 50);
  const cancelled = { status: "rejected", reason: expect.objectContaining({ code: "target_changed" }) };
  expect(await Promise.allSettled(runs)).toEqual([
    cancelled,
    cancelled,
    { status: "fulfilled", value: "next" },
  ]);
});

test("a process that cannot be stopped does not block later scripts for ever", async () => {
  vi.useFakeTimers();
  let isStuck = true;
  const stubborn = new QlabScriptRunner("darwin", async ({ arguments: [first] }) => {
    if (first !== "-l" && isStuck) await new Promise(() => undefined);
    return { exitCode: 0, output: first === "-l" ? "0" : "done", errorText: "", isOutputTooLong: false };
  });
  const stuck = expect(stubborn.runQlabAppleScript(["-e", ""])).rejects.toMatchObject(failure("TIMEOUT"));
  const next = stubborn.runQlabAppleScript(["-e", ""]);
  await vi.advanceTimersByTimeAsync(15_000);
  // At 15 s the default limit has stopped the first script, but it is given up only 5 s later. The
  // second one then starts and reads this flag.
  isStuck = false;
  await vi.advanceTimersByTimeAsync(5000);
  await stuck;
  expect(await next).toBe("done");
});

test("accepts output up to the limit and not a byte more", async () => {
  expect(await run("printf 12345", [], { maxOutputBytes: 5 })).toBe("12345");
  // These are 6 bytes, because é takes two. The process may write one byte above the limit for a
  // line feed, so it is the runner's check of the result that refuses them.
  await expect(run("printf 123é5", [], { maxOutputBytes: 5 })).rejects.toMatchObject(failure("OUTPUT_LIMIT"));
  await expect(run("yes", [], { maxOutputBytes: 5 })).rejects.toMatchObject(failure("OUTPUT_LIMIT"));
});

describe("limits", () => {
  const many = (length: number) => Array.from({ length }, () => "");

  test("are part of what is allowed", async () => {
    // 1 byte for `#` and 262,143 × 2 for é; the line feed added below makes exactly 512 KiB. The
    // refused source below has as many characters, so only a count of bytes tells them apart.
    const comment = `#${"é".repeat(262_143)}\n`.slice(0, -1);
    expect(Buffer.byteLength(comment)).toBe(524_287);
    await expect(run(`${comment}\n`, ["x".repeat(8192), ...many(15)])).resolves.toBe("");
  });

  test.each<[string, string, readonly string[], AppleScriptOptions]>([
    ["a source of 524,289 bytes", `#${"é".repeat(262_144)}`, [], {}],
    ["17 arguments", "", many(17), {}],
    ["an argument of 8,193 bytes", "", ["x".repeat(8193)], {}],
    ["no time", "", [], { timeoutMs: 0 }],
    ["part of a millisecond", "", [], { timeoutMs: 1.5 }],
    ["more than two minutes", "", [], { timeoutMs: 120_001 }],
    ["more than 16 MiB of output", "", [], { maxOutputBytes: 16_777_217 }],
  ])("refuse %s", async (_name, source, values, options) => {
    // The missing diagnostic code shows that the run was refused before it was queued, not by a
    // failed process.
    await expect(run(source, values, options)).rejects.toMatchObject({
      code: "failed",
      diagnosticCode: undefined,
    });
  });
});

describe("an error of the script", () => {
  const raise = (text: string) => run(`echo '${text}' >&2; exit 1`);

  // A permission number decides before any marker in the text. Other numbers lose their sign in
  // the code, and one above 99,999 or none at all adds no ending.
  test.each([
    [
      "0:4: execution error: Nicht berechtigt, Apple-Events zu senden. (-1743)",
      "automation_denied",
      undefined,
    ],
    ["0:4: execution error: QLAB_NOT_RUNNING (-2700)", "qlab_not_running", undefined],
    ["0:4: execution error: LNQ_TARGET_CHANGED: gone (-2700)", "target_changed", undefined],
    ["0:4: execution error: Can’t get cue id 5. (-1728)", "failed", "EXIT_N1728"],
    ["0:4: execution error: Odd. (-100000)", "failed", "EXIT"],
    ["Killed", "failed", "EXIT"],
  ])("%s means %s", async (text, code, ending) => {
    vi.spyOn(console, "warn").mockReturnValue();
    const diagnosticCode = ending && failure(ending).diagnosticCode;
    await expect(raise(text)).rejects.toMatchObject({ code, diagnosticCode });
  });

  test("is logged with its position, without quoting the script", async () => {
    const warn = vi.spyOn(console, "warn").mockReturnValue();
    const source = 'echo "12:15: execution error: secret (-1700)" >&2\nexit 1';
    await expect(run(`:\n:\n  ${source}`)).rejects.toThrow();
    expect(warn.mock.lastCall).toEqual([
      expect.stringMatching(
        /^\[dodazezev-qlab\] script_error sha256=[0-9a-f]{64} line=3 column=9 number=-1700$/,
      ),
    ]);
  });
});

test("fails when osascript does not exist", async () => {
  // A missing program is reported by an `error` event of the process, which rejects the run.
  const missing = new QlabScriptRunner("darwin", osascriptProgram(path.join(folder, "missing")));
  await expect(missing.runQlabAppleScript(["-e", ""])).rejects.toMatchObject(failure("SPAWN"));
});
