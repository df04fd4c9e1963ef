import { createHash } from "node:crypto";
import {
  DODAZEZEV_DIAGNOSTICS_MAX_AGE_MS,
  type DodazezevDiagnosticReport,
  DodazezevDiagnosticReportSchema,
  isReportableDodazezevFailure,
} from "@lanternquill/projection-core/support/diagnostics-report";
import * as z from "zod";
import { diagnosticArea } from "../operation-area";

/** Accepts reports from a computer whose clock is slightly ahead. */
const MAX_AHEAD_MS = 5 * 60_000;

// Only reports builds with a known source, because others can't be fixed.
const BUILD_LABEL = /^(production|production-canary|staging) · ([1-9]\d{0,15}) · ([0-9a-f]{12})$/;

/** Copied from the line. The schema of the report validates it. */
const unchecked = z.unknown().optional();

const LineSchema = z.object({
  timestamp: z.string(),
  build: z.string(),
  runId: z.string().regex(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/),
  operation: z.string().catch(""),
  result: z.string(),
  supportCode: z.string(),
  elapsedMs: unchecked,
  source: unchecked,
  reason: unchecked,
  exitCode: unchecked,
  line: unchecked,
  column: unchecked,
});

const ID_LENGTH = 32;

/** Converts a line of the log into a report. Returns null if it must not be sent. `now` is in ms since 1970. */
export function projectDiagnosticReport(line: unknown, now: number): DodazezevDiagnosticReport | null {
  const { data } = LineSchema.safeParse(line);
  if (!data || !isReportableDodazezevFailure(data.result, data.supportCode)) return null;
  const { timestamp, build: label, runId, operation, result, supportCode, ...context } = data;
  const [, channel, build, revision] = BUILD_LABEL.exec(label) ?? [];
  const ageMs = now - Date.parse(timestamp);
  const isRecent = ageMs <= DODAZEZEV_DIAGNOSTICS_MAX_AGE_MS && ageMs >= -MAX_AHEAD_MS;
  if (!channel || !isRecent) return null;

  const { data: report } = DodazezevDiagnosticReportSchema.safeParse({
    id: "0".repeat(ID_LENGTH),
    occurredAt: timestamp,
    channel,
    build: Number(build),
    revision,
    area: diagnosticArea(operation),
    result: result === "recovered" ? "recovered" : "failed",
    code: supportCode,
    ...context,
  });
  // The id is a hash of the run and the report, so that the same line always has the same id.
  return report ? { ...report, id: digest(runId + JSON.stringify(report)).slice(0, ID_LENGTH) } : null;
}

function digest(text: string): string {
  return createHash("sha256").update(text).digest("hex");
}
