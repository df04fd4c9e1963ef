/*
 * Tests the rehearsal evaluations through their exported functions, from the readiness facts up to
 * the exit evidence. One set of passing facts is the base, and the cases of the gate change at
 * most one field of it, so a different level or count can be traced to that field. The later tests
 * put confirmations, cache and controller results, and evidence flags on top of the same facts.
 * Nothing is mocked, so the expected messages must change along with those in the modules.
 */
import { expect, test } from "vitest";
import type { ProjectionReadinessInput } from "./readiness-checks";
import { evaluateProjectionRehearsalExitEvidence } from "./rehearsal-exit-evidence";
import { evaluateProjectionRehearsalGate } from "./rehearsal-gate";
import { evaluateProjectionRehearsalSession } from "./rehearsal-session";

/**
 * Sits on the limits that still pass: a heartbeat exactly as old as the default threshold, and 3
 * of 3 cues loaded. The threshold is left out so that the default applies.
 */
const readiness: ProjectionReadinessInput = {
  projectionWindowConnected: true,
  heartbeatAgeMs: 30_000,
  languageMaterialized: true,
  cueCount: 3,
  loadedCueCount: 3,
  presetValid: true,
  cacheEnvelopeValid: true,
  ledgerWritable: true,
  testCardPassed: true,
  testCuePassed: true,
  blackoutPassed: true,
  storageAvailable: true,
};

// `counts` holds the ready required checks, the warnings and the blocked checks, in that order.
// They add up to ten because no confirmations are passed.
test.each([
  { name: "all facts", input: {}, level: "Ready", counts: [10, 0, 0] },
  { name: "no test card", input: { testCardPassed: false }, level: "Warning", counts: [9, 1, 0] },
  {
    name: "an old heartbeat",
    input: { heartbeatAgeMs: 30_001 },
    level: "Blocked",
    counts: [9, 0, 1],
    message: "Projection Window heartbeat is stale (30001ms ago, threshold 30000ms).",
  },
  {
    name: "a cue that is not loaded",
    input: { loadedCueCount: 2 },
    level: "Blocked",
    counts: [9, 0, 1],
    message: "Selected language is not fully materialized (2/3 cues loaded).",
  },
  {
    name: "no cues",
    input: { cueCount: 0 },
    level: "Blocked",
    counts: [9, 0, 1],
    message: "Selected language is not fully materialized.",
  },
])("$name: $level", ({ input, level, counts, message }) => {
  const report = evaluateProjectionRehearsalGate({ readiness: { ...readiness, ...input } });
  expect(report.overallLevel).toBe(level);
  expect([report.requiredReadyCount, report.warningCount, report.blockedCount]).toEqual(counts);
  if (message) expect(report.checks.map((check) => check.message)).toContain(message);
});

test("a refused confirmation causes a warning, and one that isn't requested is left out", () => {
  const report = evaluateProjectionRehearsalGate({ readiness, operatorWindowFocused: false });
  expect(report).toMatchObject({ canProceedWithWarnings: true, isReady: false, requiredTotalCount: 10 });
  // The required checks take positions 0 to 9, so the slice holds only advisory ones.
  // `toMatchObject` also compares the length of arrays, so a check for a confirmation that wasn't
  // requested would fail the test.
  expect(report.checks.slice(10)).toMatchObject([{ id: "operator_window_focused", level: "Warning" }]);
});

test("the session combines the messages of the gate, the cache and the operator's actions without repeats", () => {
  const report = evaluateProjectionRehearsalSession({
    rehearsalGate: { readiness },
    cacheReadiness: { cacheRecordCandidate: null },
    sessionControllerSnapshots: [
      { warnings: ["late"], errors: [] },
      { warnings: ["late"], errors: ["lost"] },
    ],
  });
  expect(report).toMatchObject({ overallStatus: "blocked", warnings: ["late"] });
  // The gate is Ready here, so the first two errors both come from the cache. They precede "lost"
  // because the cache is evaluated before the snapshots.
  expect(report.errors).toEqual(["Projection cache record is missing.", expect.any(String), "lost"]);
  // The second snapshot has a warning and an error, and the error decides its status and message.
  expect(report.checklist.slice(10)).toMatchObject([
    { id: "cache_readiness_summary", status: "blocked" },
    { id: "session_controller_snapshot_1", status: "warning", message: "late" },
    { id: "session_controller_snapshot_2", status: "blocked", message: "lost" },
  ]);
});

test("a review requires an unblocked session and all evidence", () => {
  // No cache input is given, which alone adds a warning. That is why the complete evidence below
  // leads to "warning" and not "ready".
  const rehearsalSession = evaluateProjectionRehearsalSession({ rehearsalGate: { readiness } });
  const evidence = {
    previewRouteGateCovered: true,
    projectionShellSmokeCovered: true,
    catalogRouteSmokeCovered: true,
    localTransportPreviewCovered: true,
    offlineContinuityPreviewCovered: true,
    storageCacheRoundTripPreviewCovered: true,
    viewportMatrixCovered: true,
    manualCloudResyncCovered: true,
    productionImportGuardClean: true,
  };
  expect(evaluateProjectionRehearsalExitEvidence({ rehearsalSession, evidence })).toMatchObject({
    status: "warning",
    canRequestIntegrationReview: true,
  });
  // One false flag is enough to block, and its message is the only error because the session has
  // none.
  const incomplete = { ...evidence, viewportMatrixCovered: false };
  expect(evaluateProjectionRehearsalExitEvidence({ rehearsalSession, evidence: incomplete })).toMatchObject({
    status: "blocked",
    missingEvidenceIds: ["viewport_matrix_covered"],
    errors: ["Viewport matrix coverage is missing."],
    canRequestIntegrationReview: false,
  });
});
