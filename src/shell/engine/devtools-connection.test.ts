import { PassThrough } from "node:stream";
import { expect, test, vi } from "vitest";
import { DevToolsConnection } from "./devtools-connection";

test("an error in handling one message doesn't lose the following ones", async () => {
  const reported: unknown[] = [];
  vi.stubGlobal("queueMicrotask", (report: () => void) => {
    try {
      report();
    } catch (error) {
      reported.push(error);
    }
  });
  const input = new PassThrough();
  const { browser } = new DevToolsConnection(new PassThrough(), input);
  const destroyed = vi.fn();
  browser.on("Target.targetCrashed", () => {
    throw new Error("A fault of ours.");
  });
  browser.on("Target.targetDestroyed", destroyed);
  const event = (method: string) => JSON.stringify({ method, params: { targetId: "1" } });
  input.write([event("Target.targetCrashed"), "not JSON", event("Target.targetDestroyed"), ""].join("\0"));
  await vi.waitFor(() => expect(destroyed).toHaveBeenCalledWith({ targetId: "1" }));
  expect(reported).toHaveLength(2);
  vi.unstubAllGlobals();
});
