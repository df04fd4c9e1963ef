import { syncBuiltinESMExports } from "node:module";
import os from "node:os";
import type { TimerOptions } from "node:timers";
import timers, { setImmediate } from "node:timers/promises";
import { vi } from "vitest";

/**
 * Lets whole evenings pass within a moment: the clock jumps from one timer to the next. In between, everything that takes
 * no time here happens, which includes the work of the disk.
 */
export const VIRTUAL_TIME = {
  toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "Date", "performance"],
} as const satisfies Parameters<typeof vi.useFakeTimers>[0];

/** Completes `vi.useFakeTimers(VIRTUAL_TIME)`, which doesn't replace all clocks. */
export function replaceClocks(): void {
  vi.spyOn(os, "uptime").mockImplementation(() => performance.now() / 1000);
  vi.spyOn(timers, "setTimeout").mockImplementation(pause);
  // Modules import these functions by name.
  syncBuiltinESMExports();
}

/** Names that Node.js gives to unfinished work. */
const UNFINISHED: ReadonlySet<string> = new Set(["FSReqPromise", "FSReqCallback", "CloseReq", "Immediate"]);

async function settle(): Promise<void> {
  do {
    await setImmediate();
    await setImmediate();
  } while (process.getActiveResourcesInfo().some((resource) => UNFINISHED.has(resource)));
}

/** Jumps from one timer to the next until the promise is settled. */
export async function until<Result>(promise: Promise<Result>): Promise<Result> {
  let isSettled = false;
  const settled = () => {
    isSettled = true;
  };
  promise.then(settled, settled);
  await settle();
  while (!isSettled) {
    vi.advanceTimersToNextTimer();
    await settle();
  }
  return promise;
}

export const pass = (ms: number) => until(pause(ms));

function pause<Value>(ms?: number, value?: Value, { signal }: TimerOptions = {}): Promise<Value> {
  return new Promise((resolve, reject) => {
    signal?.throwIfAborted();
    const timer = setTimeout(resolve, ms, value);
    signal?.addEventListener("abort", () => {
      clearTimeout(timer);
      reject(signal.reason);
    });
  });
}
