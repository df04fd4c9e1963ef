import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { watchForHang } from "./hang-watch";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const answer = () => Promise.resolve();
const navigation = () => Promise.reject(new Error("Inspected target navigated or closed"));
const silence = () => new Promise<never>(() => undefined);
/** Simulates an overloaded computer. */
const lateAnswer = () => new Promise((resolve) => setTimeout(resolve, 2_400));

test.each([
  { name: "a page that answers isn't reported", page: answer, another: answer, hungAfterMs: null },
  {
    name: "a page that navigates during the call isn't reported",
    page: navigation,
    another: answer,
    hungAfterMs: null,
  },
  {
    name: "a slow page isn't reported if others are slow, too",
    page: lateAnswer,
    another: lateAnswer,
    hungAfterMs: null,
  },
  {
    name: "a silent page is reported soon if others answer",
    page: silence,
    another: answer,
    hungAfterMs: 2_500,
  },
  {
    name: "a silent page isn't reported while no other answers",
    page: silence,
    another: silence,
    hungAfterMs: null,
  },
  {
    name: "a silent page is reported later if it may be busy",
    page: silence,
    another: answer,
    mayBeBusy: true,
    hungAfterMs: 8_500,
  },
  {
    name: "a silent page is reported later if the others may be waiting for the disk",
    page: silence,
    another: () => Promise.reject(),
    hungAfterMs: 8_500,
  },
])("$name", async ({ page, another, mayBeBusy = false, hungAfterMs }) => {
  const startedAt = Date.now();
  const hungAfter: number[] = [];
  const comparison = { askAnother: another, mayBeBusy: () => mayBeBusy };
  const stop = watchForHang({ call: page as never }, comparison, {
    hung: () => hungAfter.push(Date.now() - startedAt),
    recovered: () => undefined,
    unrecoverable: () => undefined,
  });
  await vi.advanceTimersByTimeAsync(15_000);
  stop();
  expect(hungAfter).toEqual(hungAfterMs === null ? [] : [hungAfterMs]);
});
