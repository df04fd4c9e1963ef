/*
 * Provokes five kinds of error in one running program and checks that the log has one record of
 * each, without the private text. A script loaded before the program's own turns two signals into
 * errors of the main process. The other errors are a rejected password, a crash of the GPU process
 * and a crash of the console's page.
 */
import { readFile } from "node:fs/promises";
import path from "node:path";
import { afterAll, expect, test } from "vitest";
import { eventually, RunningProgram } from "./running-program";

/** Included in every error, like a line of the show might be. */
const SECRET = "To be, or not to be";

// Makes the main process throw when it receives a signal, as a bug in its own script would.
const failOnSignal = `
  const fail = (error) => {
    error.stack += "\\n    at step (" + new URL(process.argv[1], "file://") + ":120:7)";
    throw error;
  };
  process.on("SIGUSR2", () => fail(new RangeError("${SECRET}")));
  process.on("SIGWINCH", async () => fail(new TypeError("${SECRET}")));
`;

const program = await RunningProgram.start({
  environment: { NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(failOnSignal)}` },
});
afterAll(() => program.remove());

const readLog = () => readFile(path.join(program.userDataFolder, "diagnostics-v1/current.jsonl"), "utf8");

test("each error in the running program creates one record without private data", async () => {
  const controller = await program.page("controller");
  // The private text is sent as the password, so the failed attempt could leak it too.
  await controller.evaluate(`lanternquillDodazezev.openProjection("main", ${JSON.stringify(SECRET)})`);
  process.kill(program.processId, "SIGUSR2");
  process.kill(program.processId, "SIGWINCH");
  const browser = await controller.context().browser()?.newBrowserCDPSession();
  await browser?.send("Browser.crashGpuProcess");
  const engine = await controller.context().newCDPSession(controller);
  // Not awaited, because a crashed page may never answer. The catch keeps a late rejection from
  // failing the test run.
  engine.send("Page.crash").catch(() => undefined);

  const log = await eventually("the ends of both processes in the log", async () => {
    const text = await readLog();
    return text.includes("renderer_gone") && text.includes("child_gone") ? text : null;
  });
  const records = log
    .trimEnd()
    .split("\n")
    .map((line) => JSON.parse(line));
  const faults = [
    "show:open-projection",
    "uncaught_exception",
    "unhandled_rejection",
    "renderer_gone",
    "child_gone",
  ];
  const place = { source: "main", line: 120, column: 7 };
  // The two signals may arrive in any order.
  const recordsOf = (fault: string) => records.filter(({ operation }) => operation === fault);
  // The lengths are compared too, so a second record of any of these errors would fail. Records of
  // other operations are ignored.
  expect(faults.flatMap(recordsOf)).toMatchObject([
    { operation: "show:open-projection", result: "doz_unlock_failed", attempt: expect.any(Number) },
    { operation: "uncaught_exception", result: "failed", reason: "RangeError", ...place },
    { operation: "unhandled_rejection", result: "failed", reason: "TypeError", ...place },
    { operation: "renderer_gone", result: "failed", reason: "crashed", source: "controller" },
    {
      operation: "child_gone",
      result: "failed",
      reason: "crashed",
      source: "GPU",
      exitCode: expect.any(Number),
    },
  ]);
  expect(log).not.toContain(SECRET);
});
