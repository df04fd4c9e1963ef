import { createHash } from "node:crypto";
import {
  DODAZEZEV_DIAGNOSTICS_MAX_AGE_MS,
  type DodazezevDiagnosticReport,
  DodazezevDiagnosticReportSchema,
  isReportableDodazezevFailure,
} from "@lanternquill/projection-core/support/diagnostics-report";
import * as z from "zod";
import { diagnosticArea } from "./operation-area";

/** A clock that was set right in between may have run ahead by this much. */
const MAX_AHEAD_MS = 5 * 60_000;

/** Takes the place of a report's id until the id can be computed. */
const NO_ID = "0".repeat(32);

/** A development build has nobody to report to, and one without an identity cannot be told from another. */
const REPORTING_BUILD = /^(production|production-canary|staging) · ([1-9]\d{0,15}) · ([0-9a-f]{12})$/;

/** What a line of the log must have. Whether its values may leave the computer, the report's own schema decides. */
const LineSchema = z.object({
  timestamp: z.string(),
  build: z.string().regex(REPORTING_BUILD),
  runId: z.string().regex(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/),
  operation: z.string().catch(""),
  result: z.string(),
  supportCode: z.string(),
  elapsedMs: z.unknown().optional(),
  source: z.unknown().optional(),
  reason: z.unknown().optional(),
  exitCode: z.unknown().optional(),
  line: z.unknown().optional(),
  column: z.unknown().optional(),
});

/** What the service is told of a line of the diagnostics log; null when that is nothing. */
export function projectDiagnosticReport(logLine: unknown, now: number): DodazezevDiagnosticReport | null {
  const parsed = LineSchema.safeParse(logLine);
  if (!parsed.success) return null;
  const { timestamp, build, runId, operation, result, supportCode, ...context } = parsed.data;
  const age = now - Date.parse(timestamp);
  const isOfThisWeek = age <= DODAZEZEV_DIAGNOSTICS_MAX_AGE_MS && age >= -MAX_AHEAD_MS;
  if (!isOfThisWeek || !isReportableDodazezevFailure(result, supportCode)) return null;

  const [, channel, buildNumber, revision] = REPORTING_BUILD.exec(build) ?? [];
  const report = DodazezevDiagnosticReportSchema.safeParse({
    id: NO_ID,
    occurredAt: timestamp,
    channel,
    build: Number(buildNumber),
    revision,
    area: diagnosticArea(operation),
    result: result === "recovered" ? "recovered" : "failed",
    code: supportCode,
    ...context,
  }).data;
  return report ? { ...report, id: idOf(runId, report) } : null;
}

/** The same at every reading of the line, so that the service notices what it is sent twice. */
function idOf(runId: string, reportWithoutId: DodazezevDiagnosticReport): string {
  const digest = createHash("sha256").update(runId + JSON.stringify(reportWithoutId));
  return digest.digest("hex").slice(0, NO_ID.length);
}
