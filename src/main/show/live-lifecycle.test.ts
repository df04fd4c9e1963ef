/*
 * Drives `LiveLifecycle` with a simulated power service and reads the result from its snapshot or
 * from the service itself.
 */
import { expect, test } from "vitest";
import { PowerDouble } from "../../../tests/shell-double/shell-double";
import { LiveLifecycle } from "./live-lifecycle";

// The repeated `true` must not start a second blocker, because a single `false` has to release the
// displays.
test("keeps the displays awake during a show", () => {
  const power = new PowerDouble();
  const lifecycle = new LiveLifecycle(power);
  lifecycle.setLive(true);
  lifecycle.setLive(true);
  expect(power.isDisplayKeptAwake).toBe(true);
  lifecycle.setLive(false);
  expect(power.isDisplayKeptAwake).toBe(false);
});

// `setLive` ignores a value that it already has, so the show must end before another start is
// tried.
test("reports that the displays can't be kept awake, and tries again for the next show", () => {
  const power = new PowerDouble();
  const lifecycle = new LiveLifecycle(power);
  power.canBlock = false;
  lifecycle.setLive(true);
  expect(lifecycle.snapshot().sleepProtection).toBe("failed");
  power.canBlock = true;
  lifecycle.setLive(false);
  lifecycle.setLive(true);
  expect(lifecycle.snapshot().sleepProtection).toBe("active");
  // The desktop ends the blocker.
  power.stopDisplaySleepBlocker(2);
  // No call told the lifecycle about this. The snapshot asks the power service each time, so the
  // protection turns from active to failed by itself.
  expect(lifecycle.snapshot().sleepProtection).toBe("failed");
});

// A removed display is reported as such whatever was scheduled. For other reasons,
// `recoveryScheduled` decides between a reopened black output and a failed one.
test.each([
  { reason: "display_removed", recoveryScheduled: false, recovery: "display_removed" },
  { reason: "renderer_crash", recoveryScheduled: true, recovery: "output_reopened_black" },
  { reason: "load_failed", recoveryScheduled: false, recovery: "output_failed" },
] as const)("reports a lost output: $reason", ({ reason, recoveryScheduled, recovery }) => {
  const lifecycle = new LiveLifecycle(new PowerDouble());
  lifecycle.recordProjectionInterruption({ reason, recoveryScheduled, outputId: "screen-b", displayId: "2" });
  expect(lifecycle.snapshot()).toMatchObject({
    recovery,
    affectedOutputId: "screen-b",
    affectedDisplayId: "2",
  });
  lifecycle.clearRecovery();
  expect(lifecycle.snapshot()).toMatchObject({ recovery: "none", affectedOutputId: null });
});
