/*
 * Checks that opening windows and running a script don't disturb each other while the page
 * navigates. A fake session stands in for the engine: its scripts take 20 ms, and a navigation
 * takes 10 ms and rejects the scripts that are running. If `UtilityPage` let the two overlap, one
 * of the awaited promises would reject and the test would fail.
 */
import { expect, test } from "vitest";
import type { DevToolsSession } from "./devtools-connection";
import type { EngineEvents } from "./engine-events";
import { UtilityPage } from "./utility-page";

/** A page whose scripts take a moment. Navigating aborts them, as in the engine. */
function slowPage(): Pick<DevToolsSession, "call" | "evaluate" | "on" | "send"> {
  const running = new Set<(error: Error) => void>();
  let onLoaded: (event: EngineEvents["Page.loadEventFired"]) => void = () => undefined;
  return {
    send: () => undefined,
    on: (name, listener) => {
      if (name === "Page.loadEventFired") onLoaded = listener as never;
      return () => undefined;
    },
    call: async <Result>(method: string): Promise<Result> => {
      if (method === "Page.navigate") {
        for (const abort of running) abort(new Error("Inspected target navigated or closed"));
        setTimeout(() => {
          // Aborts a second time just before the load event, so that a script started during the
          // navigation fails too.
          for (const abort of running) abort(new Error("Inspected target navigated or closed"));
          onLoaded({} as never);
        }, 10);
      }
      return undefined as Result;
    },
    evaluate: (script) =>
      new Promise((resolve, reject) => {
        running.add(reject);
        setTimeout(() => {
          running.delete(reject);
          resolve(script);
        }, 20);
      }),
  };
}

// The delays are shorter than the first window's 20 ms script, which the navigation waits for. The
// second window is thus requested while `run` is still pending.
test.each([0, 5, 15])(
  "opens windows while the page loads the address with permissions, %i ms after the first script",
  async (delayMs) => {
    const utilityPage = new UtilityPage(slowPage(), () => undefined);
    const before = utilityPage.openWindow(1_000);
    const script = utilityPage.run("navigator.wakeLock.request('screen')");
    await new Promise((resolve) => setTimeout(resolve, delayMs));
    await Promise.all([before, utilityPage.openWindow(1_000)]);
    expect(await script).toContain("wakeLock");
  },
);
