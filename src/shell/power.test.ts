import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DesktopPower } from "./power";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test("a screen saver or an engine that starts during the show is also asked to keep the displays awake", async () => {
  let requests = 0;
  let loseEngine = () => undefined;
  const utilityPage = {
    run: async (script: string) => {
      if (script.includes("wakeLock.request")) requests += 1;
      return true;
    },
  };
  const browser = {
    on: (_: "utilityPageLost", listener: () => undefined) => {
      loseEngine = listener;
    },
    utilityPage: async () => utilityPage,
  };
  let resets = 0;
  const idleTime = {
    canSuspend: true,
    suspend: () => undefined,
    reset: () => {
      resets += 1;
    },
  };
  const power = new DesktopPower(browser as never, idleTime);

  /** Returns the requests that a screen saver gets within a minute. */
  const heardWithinAMinute = async () => {
    [requests, resets] = [0, 0];
    await vi.advanceTimersByTimeAsync(60_000);
    return { hasRequest: requests > 0, countsAsIdle: resets === 0 };
  };
  expect(await heardWithinAMinute()).toEqual({ hasRequest: false, countsAsIdle: true });
  const blocker = power.startDisplaySleepBlocker();
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(await heardWithinAMinute()).toEqual({ hasRequest: true, countsAsIdle: false });
  requests = 0;
  loseEngine();
  await vi.advanceTimersByTimeAsync(0);
  expect(requests).toBe(1);
  power.stopDisplaySleepBlocker(blocker);
  expect(await heardWithinAMinute()).toEqual({ hasRequest: false, countsAsIdle: true });
});
