/*
 * Checks how the registry limits automatic reopening, keeps displays exclusive and clears recovery
 * marks. Each test drives a fresh registry through its public calls and reads the outcome from
 * return values and the snapshot, which leaves out the internal flag for an attempted recovery.
 */
import { expect, test } from "vitest";
import { OutputRuntimeRegistry } from "./output-runtime-registry";

test("a crashed window is reopened once, and again only after the operator has opened it", () => {
  const registry = new OutputRuntimeRegistry();
  const crash = () =>
    registry.interrupt({ outputId: "main", reason: "renderer_crash", displayStillPresent: true });
  const open = (recovering: boolean) => registry.open("main", "1", recovering);
  // The steps share one registry, so their order matters. Clearing the recovery resets only the
  // visible mark, not the used-up attempt: the third crash still fails. Opening with recovering
  // set to true keeps the attempt as used; only opening with false gives the output a new one.
  const steps: readonly [step: string, act: () => unknown, recovery: string, scheduled?: boolean][] = [
    ["open", () => open(false), "none"],
    ["first crash", crash, "output_reopened_black", true],
    ["automatic reopen", () => open(true), "output_reopened_black"],
    ["second crash", crash, "output_failed", false],
    ["operator opens the marked output", () => open(true), "output_reopened_black"],
    ["Go Live", () => registry.clearRecovery(), "none"],
    ["third crash", crash, "output_failed", false],
    ["Go Live again", () => registry.clearRecovery(), "none"],
    ["operator opens the unmarked output", () => open(false), "none"],
    ["fourth crash", crash, "output_reopened_black", true],
  ];

  for (const [step, act, recovery, scheduled] of steps) {
    const result = act();
    expect(registry.snapshot()[0]?.recovery, step).toBe(recovery);
    // Only crashes return a scheduling result, so the other steps leave it out.
    if (scheduled !== undefined) expect(result, step).toEqual({ recoveryScheduled: scheduled });
  }
});

test.each([
  { reason: "renderer_crash", displayStillPresent: false, recovery: "output_failed" },
  { reason: "display_removed", displayStillPresent: true, recovery: "display_removed" },
] as const)("$reason with display present $displayStillPresent is never reopened", (loss) => {
  const registry = new OutputRuntimeRegistry();
  registry.open("main", "1", false);
  // No attempt has been used yet, so the refusal comes from the reason or the missing display
  // alone.
  expect(registry.interrupt({ outputId: "main", ...loss })).toEqual({ recoveryScheduled: false });
  expect(registry.snapshot()).toEqual([
    { outputId: "main", open: false, displayId: null, recovery: loss.recovery },
  ]);
});

test("only one output can open on a display", () => {
  const registry = new OutputRuntimeRegistry();
  registry.open("main", "2", false);
  expect(registry.open("screen-b", "2", false)).toBe(false);
  // An output doesn't block itself, so opening it again on its own display succeeds and replaces
  // its entry.
  expect(registry.open("main", "2", false)).toBe(true);
  expect(registry.snapshot()).toHaveLength(1);

  // Closing keeps the entry with a null display, which frees the display and leaves "main" first
  // in the snapshot.
  registry.close("main");
  expect(registry.open("screen-b", "2", false)).toBe(true);
  expect(registry.snapshot().map(({ outputId, displayId }) => [outputId, displayId])).toEqual([
    ["main", null],
    ["screen-b", "2"],
  ]);
});

test("the recovery of a single output can be cleared", () => {
  const registry = new OutputRuntimeRegistry();
  registry.open("main", "1", true);
  registry.open("screen-b", "2", true);
  registry.clearRecovery("screen-b");
  // An output that was never opened matches no entry, and none is created for it.
  registry.clearRecovery("screen-c");
  expect(registry.snapshot().map(({ recovery }) => recovery)).toEqual(["output_reopened_black", "none"]);
});
