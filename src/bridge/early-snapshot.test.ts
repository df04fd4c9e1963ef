import { expect, test } from "vitest";
import { withEarlySnapshot } from "./early-snapshot";

/** A bridge whose snapshots are numbered in the order of the requests. */
function numberedBridge(answer = async (count: number) => count) {
  let count = 0;
  let listener: ((snapshot: number) => void) | null = null;
  return {
    getSnapshot: () => {
      count += 1;
      return answer(count);
    },
    onSnapshot: (added: (snapshot: number) => void) => {
      listener = added;
      return () => {
        listener = null;
      };
    },
    push: (snapshot: number) => listener?.(snapshot),
  };
}

test("the page's first request gets the early snapshot, and later ones a new one", async () => {
  const bridge = withEarlySnapshot(numberedBridge());
  expect([await bridge.getSnapshot(), await bridge.getSnapshot()]).toEqual([1, 2]);
});

test("a snapshot that was pushed before the page asks replaces the requested one", async () => {
  const source = numberedBridge();
  const bridge = withEarlySnapshot(source);
  source.push(10);
  source.push(11);
  const first = bridge.getSnapshot();
  source.push(12);
  expect([await first, await bridge.getSnapshot()]).toEqual([11, 2]);
});

test("if the early request has failed, the page's first one is sent", async () => {
  const bridge = withEarlySnapshot(
    numberedBridge(async (count) => {
      if (count === 1) throw new Error("The main process is busy.");
      return count;
    }),
  );
  await Promise.resolve();
  expect(await bridge.getSnapshot()).toBe(2);
});
