/*
 * Checks how recorded pictures and given facts become a verdict of ready, warning or blocked.
 * `draw` sends a tracker the two reports of an output, first the fit and then the picture.
 * `failedChecks` evaluates that tracker with facts that all pass, apart from the given change, so
 * a failure comes either from that change or from what was drawn.
 */
import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import { expect, test } from "vitest";
import { NativeReadinessTracker, type ReadinessFacts } from "./readiness-tracker";

const facts: ReadinessFacts = {
  configuredOutputIds: ["main"],
  mappedOutputIds: ["main"],
  packageValidated: true,
  encryptedCacheReady: true,
  selectedLanguagesMaterialized: true,
  outputsHealthy: true,
  recoveryLedgerWritable: true,
  sleepProtectionActive: true,
};

type Drawing = "blackout" | "test_card" | "cue" | "standby" | "cue without an index";

function draw(tracker: NativeReadinessTracker, drawing: Drawing, outputId: "main" | "screen-b" = "main") {
  // Only a cue with an index counts as rehearsed. "cue without an index" sends the mode `cue` with
  // null here, which the tracker ignores.
  const debug = { cueIndex: drawing === "cue" ? 4 : null, lineId: null, reason: null };
  tracker.recordViewportFit(outputId, "fit");
  tracker.recordRendererAcknowledgement(outputId, {
    mode: drawing === "cue without an index" ? "cue" : drawing,
    debug,
  });
}

function failedChecks(tracker: NativeReadinessTracker, change: Partial<ReadinessFacts> = {}) {
  const { status, checks } = tracker.evaluate({ ...facts, ...change });
  // Names keep the order in which `evaluate` builds its checks, and `toEqual` compares arrays by
  // position, so the expected lists need the same order.
  return { status, failed: Object.entries(checks).flatMap(([check, passed]) => (passed ? [] : [check])) };
}

test.each<{ name: string; drawings: Drawing[]; missing: string[] }>([
  {
    name: "nothing but black",
    drawings: ["blackout"],
    missing: ["testCardPassed", "testCuePassed", "blackoutRoundTripPassed"],
  },
  {
    name: "a cue only before the blackout",
    drawings: ["test_card", "cue", "blackout"],
    missing: ["blackoutRoundTripPassed"],
  },
  {
    name: "no real cue",
    drawings: ["blackout", "test_card", "standby", "cue without an index"],
    missing: ["testCuePassed", "blackoutRoundTripPassed"],
  },
  {
    name: "a cue after the blackout, even with other pictures in between",
    drawings: ["blackout", "test_card", "cue"],
    missing: [],
  },
])("an output that has shown $name", ({ drawings, missing }) => {
  const tracker = new NativeReadinessTracker();
  // The order decides. With test card, cue, blackout, no blackout is on record when the cue
  // arrives, so the cue counts but the round trip doesn't.
  for (const drawing of drawings) draw(tracker, drawing);
  expect(failedChecks(tracker)).toEqual({
    status: missing.length > 0 ? "warning" : "ready",
    failed: missing,
  });
});

test.each([
  "packageValidated",
  "encryptedCacheReady",
  "selectedLanguagesMaterialized",
  "outputsHealthy",
  "recoveryLedgerWritable",
  "sleepProtectionActive",
] as const)("a show without %s is blocked, with no output open too", (check) => {
  const tracker = new NativeReadinessTracker();
  const closed = { configuredOutputIds: [], mappedOutputIds: [] };
  // `every` is true for an empty list, so the checks on outputs pass with nothing drawn. Only the
  // changed fact can then block the show.
  expect(failedChecks(tracker, closed)).toEqual({ status: "ready", failed: [] });
  expect(failedChecks(tracker, { ...closed, [check]: false })).toEqual({
    status: "blocked",
    failed: [check],
  });
});

test("the latest caption must fit on every output", () => {
  const tracker = new NativeReadinessTracker();
  const outputIds: readonly ProjectionOutputId[] = ["main", "screen-b"];
  const both = { configuredOutputIds: outputIds, mappedOutputIds: new Set(outputIds) };
  for (const drawing of ["blackout", "test_card", "cue"] as const) {
    draw(tracker, drawing, "main");
    draw(tracker, drawing, "screen-b");
  }
  expect(failedChecks(tracker, both).status).toBe("ready");

  // Replaces the earlier verdict and keeps the rehearsals. The fit isn't a rehearsal check, so it
  // blocks instead of warning.
  tracker.recordViewportFit("screen-b", "overflow");
  expect(failedChecks(tracker, both)).toEqual({ status: "blocked", failed: ["viewportFitPassed"] });

  tracker.recordViewportFit("screen-b", "fit");
  tracker.invalidateViewportFit();
  expect(tracker.viewportFit("main")).toBe("pending");
  expect(failedChecks(tracker, both)).toEqual({ status: "blocked", failed: ["viewportFitPassed"] });
});

test("only a reopened output has to be rehearsed again", () => {
  const tracker = new NativeReadinessTracker();
  for (const drawing of ["blackout", "test_card", "cue"] as const) {
    draw(tracker, drawing, "main");
    draw(tracker, drawing, "screen-b");
  }
  // Deletes the earlier blackout of `main` too, so the next cue passes the cue check but can't
  // complete a round trip. `screen-b` keeps its records.
  tracker.outputOpened("main");
  draw(tracker, "cue", "main");
  expect(failedChecks(tracker).failed).toEqual(["testCardPassed", "blackoutRoundTripPassed"]);
  expect(
    failedChecks(tracker, { configuredOutputIds: ["screen-b"], mappedOutputIds: ["screen-b"] }).status,
  ).toBe("ready");
});
