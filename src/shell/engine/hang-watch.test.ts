import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { watchForHang } from "./hang-watch";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const answer = () => Promise.resolve();
const silence = () => new Promise<never>(() => undefined);
/** Simulates an overloaded computer. */
const lateAnswer = () => new Promise((resolve) => setTimeout(resolve, 2_400));

test.each([
  { name: "a page that answers never hangs", page: answer, another: answer, hungAfterMs: null },
  {
    name: "one that answers late does not, when others do, too",
    page: lateAnswer,
    another: lateAnswer,
    hungAfterMs: null,
  },
  {
    name: "a silent one is noticed soon when others answer",
    page: silence,
    another: answer,
    hungAfterMs: 2_500,
  },
  { name: "later when nothing answers", page: silence, another: silence, hungAfterMs: 8_500 },
  { name: "and when it is given time", page: silence, another: () => Promise.reject(), hungAfterMs: 8_500 },
])("$name", async ({ page, another, hungAfterMs }) => {
  const startedAt = Date.now();
  const hungAfter: number[] = [];
  const stop = watchForHang({ call: page as never }, another, {
    hung: () => hungAfter.push(Date.now() - startedAt),
    recovered: () => undefined,
    hopeless: () => undefined,
  });
  await vi.advanceTimersByTimeAsync(15_000);
  stop();
  expect(hungAfter).toEqual(hungAfterMs === null ? [] : [hungAfterMs]);
});
