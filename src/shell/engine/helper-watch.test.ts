import { type ChildProcess, spawn } from "node:child_process";
import { afterEach, expect, test } from "vitest";
import { watchHelpers } from "./helper-watch";

/** Says "told" whenever it is told to go on, and "at work" all the time. */
const script = `trap 'echo told' CONT; while :; do echo at work; sleep 0.02; done`;

let engine: ChildProcess;
let stopWatching: () => void = () => undefined;
afterEach(() => {
  stopWatching();
  process.kill(-(engine.pid ?? 0), "SIGKILL");
});

test("only a process that was stopped is told to go on", async () => {
  // The inner one stands for a page.
  engine = spawn("sh", ["-c", `sh -c "$1" & echo $!; wait`, "sh", script], { detached: true });
  let output = "";
  engine.stdout?.on("data", (data: Buffer) => {
    output += data.toString();
  });
  await expect.poll(() => output).toContain("at work");
  stopWatching = watchHelpers(engine.pid ?? 0, () => undefined);
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(output).not.toContain("told");

  process.kill(Number(/\d+/.exec(output)), "SIGSTOP");
  await expect.poll(() => output).toMatch(/told\n(at work\n)+/);
});
