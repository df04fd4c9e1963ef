/*
 * Checks how the end of an intermission is computed and how the time left is shown. The first
 * table passes an action and the previous end to the resolver and compares the new end. The second
 * gives the presenter an end relative to a fixed time and compares its four view fields. Neither
 * function reads a clock, so no timers need faking.
 */
import { expect, test } from "vitest";
import {
  presentProjectionOperatorIntermission,
  resolveProjectionOperatorIntermissionUntil,
} from "./intermission";

/**
 * Whole milliseconds, because the presenter treats a fractional end as no intermission.
 */
const now = Date.UTC(2026, 4, 8, 19);
const minutes = (count: number) => count * 60_000;

test.each([
  {
    name: "a start sets twenty minutes, whatever was set before",
    action: "start",
    until: now + minutes(40),
    end: now + minutes(20),
  },
  {
    name: "an extension adds five minutes to a running intermission",
    action: "extend",
    until: now + 30_000,
    end: now + 30_000 + minutes(5),
  },
  {
    name: "an extension after the end counts from now",
    action: "extend",
    until: now - minutes(2),
    end: now + minutes(5),
  },
  {
    name: "an extension without an intermission counts from now",
    action: "extend",
    until: null,
    end: now + minutes(5),
  },
  { name: "an end removes the intermission", action: "end", until: now + minutes(3), end: null },
] as const)("$name", ({ action, until, end }) => {
  expect(resolveProjectionOperatorIntermissionUntil({ action, until, now })).toBe(end);
});

// `shown` lists visible, active, remaining seconds and countdown. For example, 61,900 ms floor to
// 61 seconds, shown as "1:01". At 400 ms the seconds are already 0, but the end is still later
// than `now`, so it stays active.
test.each([
  {
    name: "is hidden while the show is not live",
    showLive: false,
    leftMs: 60_000,
    shown: [false, false, 0, "0:00"],
  },
  { name: "rounds seconds down", showLive: true, leftMs: 61_900, shown: [true, true, 61, "1:01"] },
  {
    name: "stays active through its last second",
    showLive: true,
    leftMs: 400,
    shown: [true, true, 0, "0:00"],
  },
  {
    name: "doesn't switch to hours",
    showLive: true,
    leftMs: minutes(75),
    shown: [true, true, 4500, "75:00"],
  },
  { name: "disappears exactly at the end", showLive: true, leftMs: 0, shown: [true, false, 0, "0:00"] },
  {
    name: "ignores an end that is not an integer",
    showLive: true,
    leftMs: 60_000.5,
    shown: [true, false, 0, "0:00"],
  },
])("the countdown $name", ({ showLive, leftMs, shown }) => {
  const view = presentProjectionOperatorIntermission({ showLive, until: now + leftMs, now });
  expect([view.visible, view.active, view.remainingSeconds, view.countdown]).toEqual(shown);
});
