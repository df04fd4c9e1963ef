/*
 * Tests how long an activated package may be run while time passes and the computer's clock is
 * set. The fake timers start at noon. `advanceTimersByTimeAsync` moves the wall clock and the
 * monotonic clock together, whereas `setSystemTime` moves only the wall clock, as a user would.
 * The window has to notice when the two disagree.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { importedShow } from "../../../../tests/builders/running-show";
import { PackageAdmissionWindow } from "./admission-window";

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const NOON = Date.parse("2030-03-10T12:00:00Z");

/**
 * The expiry counts from noon, even if the clock was set before the call. Two calls with the same
 * digest stand for one package that is opened twice.
 */
function packageValidFor(ms: number, archiveSha256 = "a".repeat(64)) {
  const { verified, ...imported } = importedShow();
  const notAfter = new Date(NOON + ms).toISOString();
  return {
    ...imported,
    verified: { ...verified, archiveSha256, manifest: { ...verified.manifest, notAfter } },
  };
}

/** Both clocks follow the fake timers. The wall clock can also be set. */
function openWindow() {
  const onExpired = vi.fn();
  const window = new PackageAdmissionWindow(onExpired, {
    wall: () => Date.now(),
    monotonic: () => performance.now(),
  });
  return { window, onExpired };
}

beforeEach(() => {
  vi.useFakeTimers({ now: NOON });
});
afterEach(() => {
  vi.useRealTimers();
});

test("without a package, the window is closed", () => {
  expect(openWindow().window.isValid()).toBe(false);
});

test("a package is valid until it expires, which is reported once", async () => {
  const { window, onExpired } = openWindow();
  window.activate(packageValidFor(MINUTE));
  await vi.advanceTimersByTimeAsync(MINUTE - 1);
  expect(window.isValid()).toBe(true);
  await vi.advanceTimersByTimeAsync(DAY);
  expect(window.isValid()).toBe(false);
  expect(onExpired).toHaveBeenCalledOnce();
});

test("an expiry beyond the longest timer is still reported", async () => {
  const { window, onExpired } = openWindow();
  // 60 days are 5,184,000,000 ms, but a timer can wait at most 2,147,483,647. So three timers run
  // in a row, and the first two find the window still valid.
  window.activate(packageValidFor(60 * DAY));
  await vi.advanceTimersByTimeAsync(60 * DAY - 1);
  expect(onExpired).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(onExpired).toHaveBeenCalledOnce();
});

// The tolerated step back lies between 9 and 11 minutes. Two days ahead, the monotonic clock still
// has a day left, but the wall clock is past the end.
test.each([
  { name: "9 minutes back keeps the package valid", ms: -9 * MINUTE, isValid: true },
  { name: "11 minutes back ends it", ms: -11 * MINUTE, isValid: false },
  { name: "forward beyond its expiry ends it", ms: 2 * DAY, isValid: false },
  { name: "to an invalid time ends it", ms: Number.NaN, isValid: false },
])("a wall clock set $name", ({ ms, isValid }) => {
  const { window } = openWindow();
  window.activate(packageValidFor(DAY));
  vi.setSystemTime(NOON + ms);
  expect(window.isValid()).toBe(isValid);
});

test("setting the clock back again and again doesn't extend the time", async () => {
  const { window } = openWindow();
  window.activate(packageValidFor(DAY));
  // 288 rounds of 5 minutes make a day. Each step back is small enough to be tolerated, so only
  // the monotonic deadline can end the window.
  for (let passed = 0; passed < DAY; passed += 5 * MINUTE) {
    await vi.advanceTimersByTimeAsync(5 * MINUTE);
    vi.setSystemTime(NOON);
  }
  expect(window.isValid()).toBe(false);
});

test.each([
  { name: "within its time", ms: DAY / 2 },
  { name: "beyond its expiry", ms: 2 * DAY },
])("a date that is set ahead $name for a moment doesn't end it", async ({ ms }) => {
  const { window, onExpired } = openWindow();
  window.activate(packageValidFor(DAY));
  vi.setSystemTime(NOON + ms);
  // Called for its effect: it must not remember the wrong date as the latest reliable one.
  // Otherwise the corrected clock would count as set back.
  window.isValid();
  // Nobody sets a clock to the exact time.
  vi.setSystemTime(NOON - MINUTE);
  expect(window.isValid()).toBe(true);
  // The wall clock is now still a minute before the expiry. The monotonic clock ends the window.
  await vi.advanceTimersByTimeAsync(DAY);
  expect(window.isValid()).toBe(false);
  expect(onExpired).toHaveBeenCalledOnce();
});

test.each([
  { name: "opens the package again", laterMs: 0, differenceMs: 0, isValid: true },
  { name: "opens nothing if it is a different one", laterMs: 0, differenceMs: DAY, isValid: false },
  { name: "opens no package that has expired since", laterMs: DAY, differenceMs: 0, isValid: false },
])(
  "after a clock that was 11 minutes ahead is corrected, the service's time $name",
  async ({ laterMs, differenceMs, isValid }) => {
    const { window } = openWindow();
    vi.setSystemTime(NOON + 11 * MINUTE);
    window.activate(packageValidFor(DAY));
    vi.setSystemTime(NOON);
    expect(window.isValid()).toBe(false);
    await vi.advanceTimersByTimeAsync(laterMs);
    // A service time that differs from the wall clock by a day is ignored. A day later, the window
    // is computed anew but has 0 ms left.
    window.trustServiceTime(Date.now() + differenceMs);
    expect(window.isValid()).toBe(isValid);
  },
);

test("an expired package stays expired after the clock was corrected, and when it is opened again", () => {
  const { window } = openWindow();
  window.activate(packageValidFor(DAY));
  vi.setSystemTime(NOON - 11 * MINUTE);
  expect(window.isValid()).toBe(false);
  vi.setSystemTime(NOON);
  expect(window.isValid()).toBe(false);
  // The same digest finds its earlier window and takes over the lower deadline, `-Infinity`. The
  // other digest below has no earlier window.
  window.activate(packageValidFor(DAY));
  expect(window.isValid()).toBe(false);
  window.activate(packageValidFor(DAY, "b".repeat(64)));
  expect(window.isValid()).toBe(true);
});
