/*
 * Checks how long a failed upload is put off and which stored receipts are accepted. The time and
 * the random share are passed in as values, so the expected pauses can be stated exactly. A base
 * receipt with one delivered id is varied by one or two members per case.
 */
import { expect, test } from "vitest";
import { readReceipt, receiptAfterFailure, withinLongestDeferral } from "./delivery-receipt";

const NOW = Date.parse("2026-11-01T20:00:00Z");
const DAY = 24 * 60 * 60;
const receipt = { delivered: ["0".repeat(32)], retryAt: 0, failures: 0, serverDeferred: false };

test.each([
  { name: "a first failure", seconds: [60, 72] },
  { name: "a fourth failure", failures: 3, seconds: [480, 576] },
  { name: "a fifth failure", failures: 4, seconds: [900, 900] },
  { name: "the twentieth failure", failures: 10, seconds: [900, 900] },
  { name: "a wish in seconds", retryAfter: "120", seconds: [120, 120], isAsked: true },
  { name: "a wish shorter than the own pause", retryAfter: "1", seconds: [60, 72], isAsked: true },
  {
    name: "a wish as a date",
    retryAfter: "Sun, 01 Nov 2026 21:00:00 GMT",
    seconds: [3600, 3600],
    isAsked: true,
  },
  { name: "a date that is over", retryAfter: "Sun, 01 Nov 2026 19:00:00 GMT", seconds: [60, 72] },
  { name: "an endless wish", retryAfter: "99999999", seconds: [DAY, DAY], isAsked: true },
  { name: "a wish that is no time", retryAfter: "after the show", seconds: [60, 72] },
])(
  "$name puts the next upload off by $seconds s",
  ({ failures = 0, retryAfter = "", seconds, isAsked = false }) => {
    const after = (chance: number) =>
      receiptAfterFailure({ ...receipt, failures }, { now: NOW, retryAfter, chance });
    // Chance 0 and 1 give the two ends of the pause. After three failures the fourth waits 60 *
    // 2^3 = 480 s, or 480 * 1.2 = 576 s. The fifth would wait 960 s, so the limit of 900 s holds
    // at both ends.
    expect([0, 1].map((chance) => (after(chance).retryAt - NOW) / 1000)).toEqual(seconds);
    expect(after(0)).toMatchObject({
      delivered: receipt.delivered,
      failures: Math.min(failures + 1, 10),
      serverDeferred: isAsked,
    });
  },
);

test("a clock that was set back puts uploads off for a day at most", () => {
  const withRetryIn = (ms: number) => ({ ...receipt, retryAt: NOW + ms });
  const day = DAY * 1000;
  expect(withinLongestDeferral(withRetryIn(2 * day), NOW)).toEqual(withRetryIn(day));
  // Exactly one day is still allowed, because only a later time is cut back.
  expect(withinLongestDeferral(withRetryIn(day), NOW)).toEqual(withRetryIn(day));
});

test.each([
  { name: "none", stored: null },
  { name: "one with an id of another form", stored: { ...receipt, delivered: ["To be"] } },
  { name: "one with a member too many", stored: { ...receipt, account: "hamlet" } },
])("instead of $name an empty receipt is read", ({ stored }) => {
  // The unchanged receipt must pass first. Otherwise a base that is itself invalid would make the
  // cases below succeed for the wrong reason.
  expect(readReceipt(receipt)).toEqual(receipt);
  expect(readReceipt(stored)).toEqual({ ...receipt, delivered: [] });
});
