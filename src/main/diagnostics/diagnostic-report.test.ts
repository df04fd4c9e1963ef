/*
 * Checks which log lines become a report for the service and what the report then holds. One valid
 * line serves as the base, and each case replaces a single member, so a null result can be traced
 * to that member. The fixed time makes the age limits exact to the millisecond.
 */
import { createHash } from "node:crypto";
import { expect, test } from "vitest";
import { projectDiagnosticReport } from "./diagnostic-report";

const NOW = Date.parse("2026-11-01T20:00:00.000Z");
/**
 * A negative number gives a time ahead of NOW, as a clock that ran fast would have written.
 */
const timeBefore = (ms: number) => new Date(NOW - ms).toISOString();
const DAY_MS = 24 * 60 * 60_000;

const line = {
  timestamp: "2026-11-01T19:59:00.000Z",
  build: "production · 42 · 0123456789ab",
  runId: "9b2c0a52-7f0e-4d1b-9a53-1f3a5c7e9b00",
  operation: "renderer_gone",
  result: "failed",
  supportCode: "DODAZEZEV_FAILED",
  attempt: 7,
  exitCode: 9,
  source: "controller",
  reason: "killed",
};

test("a report tells what failed, and not in which run or by which request", () => {
  // The order of the members matters too, because the id is a hash of this very text. `attempt` is
  // in the line but must not appear here.
  const withId = (id: string) =>
    `{"id":"${id}","occurredAt":"2026-11-01T19:59:00.000Z","channel":"production","build":42,"revision":"0123456789ab","area":"renderer","result":"failed","code":"DODAZEZEV_FAILED","source":"controller","reason":"killed","exitCode":9}`;
  // The hash covers the run id and the report with its placeholder id. The run thus tells equal
  // failures apart without being readable in the report.
  const digest = createHash("sha256").update(line.runId + withId("0".repeat(32)));
  const id = digest.digest("hex").slice(0, 32);
  expect(JSON.stringify(projectDiagnosticReport(line, NOW))).toBe(withId(id));
});

test.each([
  { change: { result: "recovered" }, report: { result: "recovered" } },
  { change: { result: "thrown" }, report: { result: "failed" } },
  { change: { operation: undefined }, report: { area: "other" } },
  { change: { timestamp: timeBefore(7 * DAY_MS) }, report: {} },
  { change: { timestamp: timeBefore(7 * DAY_MS + 1) }, report: null },
  { change: { timestamp: timeBefore(-5 * 60_000) }, report: {} },
  { change: { timestamp: timeBefore(-5 * 60_000 - 1) }, report: null },
  { change: { timestamp: "on Sunday" }, report: null },
  { change: { result: "completed" }, report: null },
  { change: { result: "not_ready" }, report: null },
  { change: { supportCode: "DODAZEZEV_DOZ_OFFLINE_PASSWORD_MISMATCH" }, report: null },
  { change: { supportCode: "DODAZEZEV_TO_BE_OR_NOT_TO_BE" }, report: null },
  { change: { build: "production · —" }, report: null },
  { change: { build: "development · 42 · 0123456789ab" }, report: null },
  { change: { runId: "Hamlet" }, report: null },
  { change: { source: "To be, or not to be" }, report: null },
  { change: { exitCode: "To be, or not to be" }, report: null },
])("a line with $change gives $report", ({ change, report }) => {
  const projected = projectDiagnosticReport({ ...line, ...change }, NOW);
  // An empty object is truthy and matches any report, so those cases only require that the line is
  // accepted.
  if (report) expect(projected).toMatchObject(report);
  else expect(projected).toBeNull();
});

test.each([null, [line], "a line"])("a line that is %j gives no report", (value) => {
  expect(projectDiagnosticReport(value, NOW)).toBeNull();
});
