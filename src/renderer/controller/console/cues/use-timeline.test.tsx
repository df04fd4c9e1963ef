// @vitest-environment happy-dom
import { renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import type { ControllerBridge } from "../../../../common/contract/controller-bridge";
import type { DodazezevSnapshot } from "../../../../common/contract/controller-snapshot";
import { settle } from "../../controller-page.test-data";
import { changed, cuesFrom, preparedShow } from "../../prepared-show.test-data";
import { useTimeline } from "./use-timeline";

type Shown = { readonly snapshot: DodazezevSnapshot; readonly currentIndex: number | null };

/**
 * Runs the hook against a fake `searchCues` that notes each requested offset in `reads` before it
 * answers, so failed and pending reads count too. Without `answer` it replies at once from
 * `cuesFrom`.
 */
function timelineOf(first: Shown, answer?: ControllerBridge["searchCues"]) {
  const reads: number[] = [];
  const bridge: Pick<ControllerBridge, "searchCues"> = {
    searchCues: async (query, window = { offset: 0, limit: 0 }) => {
      reads.push(window.offset);
      return answer ? answer(query, window) : { ok: true, results: cuesFrom(window.offset, window.limit) };
    },
  };
  const { result, rerender } = renderHook(
    ({ snapshot, currentIndex }: Shown) => useTimeline(bridge, snapshot, currentIndex),
    { initialProps: first },
  );
  return {
    reads,
    // A getter, because each render replaces `result.current`. A value taken once would keep
    // showing the old page.
    timeline: () => result.current,
    indexes: () => result.current.entries.map(({ targetIndex }) => targetIndex),
    show: (next: Shown) => settle(() => rerender(next)),
  };
}

const snapshot = preparedShow();

// The page offset is the index minus its remainder by 100. 99 stays on page 0, 100 and 150 share
// page 100, and 205 needs page 200. Hence five positions cause three reads. The last page holds 50
// cues, which ends the list, so `hasLater` is false.
test("loads the page with the current cue only if it isn't shown yet", async () => {
  const { reads, timeline, indexes, show } = timelineOf({ snapshot, currentIndex: 0 });
  await settle();
  expect([timeline().hasEarlier, timeline().hasLater]).toEqual([false, true]);
  for (const currentIndex of [99, 100, 150, 205]) await show({ snapshot, currentIndex });
  expect(reads).toEqual([0, 100, 200]);
  expect([indexes()[0], indexes().length]).toEqual([200, 50]);
  expect([timeline().hasEarlier, timeline().hasLater]).toEqual([true, false]);
});

test("a page that the operator turned to stays until the current cue moves", async () => {
  const { timeline, indexes, show } = timelineOf({ snapshot, currentIndex: 5 });
  await settle();
  for (const offset of [100, 200]) await settle(() => timeline().load(offset, true));
  // A new snapshot object with the same package ids and index must not count as a move. The hook
  // compares the ids as a string, so the manual page stays.
  await show({ snapshot: { ...snapshot }, currentIndex: 5 });
  expect(indexes()[0]).toBe(200);
  // Cue 5 isn't among the entries of page 200. The hook remembers its line from page 0.
  expect(timeline().current?.targetIndex).toBe(5);
  await show({ snapshot, currentIndex: 6 });
  expect(indexes()[0]).toBe(0);
});

// Index 99 is the last line of page 0. A correction changes the package id but keeps the show id,
// so the old line may stay. Another show id drops it at once, although the index is again 99.
test.each([
  { name: "on the next page", next: { snapshot, currentIndex: 100 }, meanwhile: 99 },
  {
    name: "in a corrected script",
    next: { snapshot: changed(snapshot, { package: { packageId: "corrected" } }), currentIndex: 98 },
    meanwhile: 99,
  },
  {
    name: "in another show",
    next: {
      snapshot: changed(snapshot, { package: { packageId: "other", showId: "other" } }),
      currentIndex: 99,
    },
    meanwhile: undefined,
  },
])("the previous line stays until the current one $name is loaded", async ({ next, meanwhile }) => {
  let answer = () => {};
  let loaded = Promise.resolve();
  const { timeline, show } = timelineOf({ snapshot, currentIndex: 99 }, async (_query, window) => {
    await loaded;
    return { ok: true, results: cuesFrom(window?.offset ?? 0, window?.limit ?? 0) };
  });
  await settle();
  // The fake awaits `loaded` when it is called. The first page got a resolved promise, and reads
  // from here on wait for `answer`.
  loaded = new Promise((resolve) => {
    answer = resolve;
  });
  await show(next);
  expect(timeline().current?.targetIndex).toBe(meanwhile);
  await settle(answer);
  expect(timeline().current?.targetIndex).toBe(next.currentIndex);
});

test.each([
  { name: "another show", change: { package: { packageId: "other" } } },
  { name: "corrected script of the same show", change: { package: { revisionId: "corrected" } } },
])("$name is loaded again", async ({ change }) => {
  // Index 5 needs offset 0 before and after the change, so the second read can come only from the
  // changed package or revision id.
  const { reads, show } = timelineOf({ snapshot, currentIndex: 5 });
  await settle();
  await show({ snapshot: changed(snapshot, change), currentIndex: 5 });
  expect(reads).toEqual([0, 0]);
});

test("a late answer doesn't restore the lines of a closed show", async () => {
  let answer = () => {};
  const wait = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const { indexes, show } = timelineOf({ snapshot, currentIndex: 0 }, async (_query, window) => {
    await wait;
    return { ok: true, results: cuesFrom(window?.offset ?? 0, window?.limit ?? 0) };
  });
  // Closing the show raises the hook's read counter, so the pending answer no longer matches and
  // is dropped.
  await show({ snapshot: preparedShow({ package: null, phase: "no_package" }), currentIndex: null });
  await settle(answer);
  expect(indexes()).toEqual([]);
});

test("a page that fails to load shows the failure, and isn't retried automatically", async () => {
  const { reads, timeline, show } = timelineOf({ snapshot, currentIndex: 0 }, () =>
    Promise.reject(new Error("The request was lost.")),
  );
  await settle();
  expect(timeline().error).toContain("DODAZEZEV_CUE_LIST_IPC_FAILED");
  // The failed page keeps its show and offset. Index 1 needs the same offset 0, so nothing is read
  // until `load` is called.
  await show({ snapshot, currentIndex: 1 });
  expect(reads).toEqual([0]);
});
