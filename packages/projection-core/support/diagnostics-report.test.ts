/*
 * Tests which failures may be uploaded and which forms of a report and a batch are accepted. The
 * schema tests start from one valid report and change or repeat it, so that a refusal comes from
 * the change alone.
 */
import { expect, test } from "vitest";
import {
  DodazezevDiagnosticBatchSchema,
  DodazezevDiagnosticReportSchema,
  isReportableDodazezevFailure,
} from "./diagnostics-report";

// The HTTP cases show that 404 is refused both at the end of a code and before a further "_" part,
// while 500 passes. The last case is refused for its result, not for its code.
test.each([
  { result: "recovered", code: "CLOUD_SYNC_FAILED", isReportable: true },
  { result: "failed", code: "PACKAGE_LIST_TRANSIENT_HTTP_500", isReportable: true },
  { result: "failed", code: "PACKAGE_LIST_TRANSIENT_HTTP_404", isReportable: false },
  { result: "failed", code: "PACKAGE_LIST_TRANSIENT_HTTP_404_TIMEOUT", isReportable: false },
  { result: "failed", code: "DOZ_OFFLINE_PASSWORD_MISMATCH", isReportable: false },
  { result: "failed", code: "QLAB_ACTION_CANCELLED", isReportable: false },
  { result: "not_ready", code: "FAILED", isReportable: false },
])("a record with $result and $code may be uploaded: $isReportable", ({ result, code, isReportable }) => {
  expect(isReportableDodazezevFailure(result, `DODAZEZEV_${code}`)).toBe(isReportable);
});

const report = {
  id: "0123456789abcdef0123456789abcdef",
  occurredAt: "2030-03-01T19:30:00.000Z",
  channel: "production",
  build: 1,
  revision: "0123456789ab",
  area: "renderer",
  result: "failed",
  code: "DODAZEZEV_UNCAUGHT_EXCEPTION",
};

test("a report may contain how and where a process ended", () => {
  // Uses the lowest permitted values: -2^31 for the exit code and 0 for the line.
  const detailed = { ...report, source: "Sandbox helper", reason: "oom", exitCode: -2147483648, line: 0 };
  expect(DodazezevDiagnosticReportSchema.parse(detailed)).toEqual(detailed);
});

// The fraction with four digits makes the time 25 characters long, one above the limit. The
// message is refused because the schema is strict.
test.each([
  { occurredAt: "2030-03-01T19:30:00+01:00" },
  { occurredAt: "2030-03-01T19:30:00.0000Z" },
  { channel: "development" },
  { build: 0 },
  { revision: "0123456789AB" },
  { code: "DODAZEZEV_HAMLET" },
  { line: -1 },
  { message: "Who's there?" },
])("a report with %j is refused", (change) => {
  expect(DodazezevDiagnosticReportSchema.safeParse({ ...report, ...change }).success).toBe(false);
});

test.each([
  { reports: 0, isAccepted: false },
  { reports: 10, isAccepted: true },
  { reports: 11, isAccepted: false },
])("a batch of $reports reports is accepted: $isAccepted", ({ reports, isAccepted }) => {
  const batch = { schemaVersion: 1, reports: new Array(reports).fill(report) };
  expect(DodazezevDiagnosticBatchSchema.safeParse(batch).success).toBe(isAccepted);
});
