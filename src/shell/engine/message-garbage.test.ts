import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MessageGarbage } from "./message-garbage";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

test("a page's garbage is collected once in a pause after many cues, and never between two cues", () => {
  const collect = vi.fn();
  const garbage = new MessageGarbage(collect);
  for (let cue = 0; cue < 500; cue += 1) {
    garbage.messageSent();
    vi.advanceTimersByTime(6000);
  }
  expect(collect).not.toHaveBeenCalled();
  vi.advanceTimersByTime(60_000);
  expect(collect).toHaveBeenCalledOnce();
  garbage.messageSent();
  vi.advanceTimersByTime(60_000);
  expect(collect).toHaveBeenCalledOnce();
});
