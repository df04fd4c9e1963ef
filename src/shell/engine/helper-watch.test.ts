import { type ChildProcess, spawn } from "node:child_process";
import { afterEach, expect, test } from "vitest";
import { watchHelpers } from "./helper-watch";

/** Prints "told" on each SIGCONT, and "at work" continuously. */
const script = `trap 'echo told' CONT; while :; do echo at work; sleep 0.02; done`;

const ignored = { onDead: () => undefined, onDiskWait: () => undefined };

let engine: ChildProcess;
let stopWatching: () => void = () => undefined;
afterEach(() => {
  stopWatching();
  process.kill(-(engine.pid ?? 0), "SIGKILL");
});

test("only a process that was stopped is continued", async () => {
  // The inner shell stands for a page's process.
  engine = spawn("sh", ["-c", `sh -c "$1" & echo $!; wait`, "sh", script], { detached: true });
  let output = "";
  engine.stdout?.on("data", (data: Buffer) => {
    output += data.toString();
  });
  await expect.poll(() => output).toContain("at work");
  stopWatching = watchHelpers(engine.pid ?? 0, ignored);
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(output).not.toContain("told");

  process.kill(Number(/\d+/.exec(output)), "SIGSTOP");
  await expect.poll(() => output).toMatch(/told\n(at work\n)+/);
});

test("a process that waits for the disk is reported", async () => {
  // A process in vfork waits in the same state as one that waits for the disk. The flags 0x4111 request a vfork.
  const clone = process.arch === "arm64" ? 220 : 56;
  const wait = `$| = 1; print "busy"; sleep 1; syscall(${clone}, 0x4111, 0, 0, 0, 0) or sleep 60`;
  engine = spawn("perl", ["-e", wait], { detached: true });
  await new Promise((resolve) => engine.stdout?.once("data", resolve));
  let waits = 0;
  const onDiskWait = () => {
    waits += 1;
  };
  stopWatching = watchHelpers(engine.pid ?? 0, { ...ignored, onDiskWait });
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(waits).toBe(0);
  await expect.poll(() => waits, { timeout: 5_000 }).toBeGreaterThan(1);
});
