import * as z from "zod";
import { isDodazezevSupportCode } from "./support-codes";

export const DODAZEZEV_DIAGNOSTICS_PATH = "/api/logs/public/dodazezev-diagnostics";
export const DODAZEZEV_DIAGNOSTICS_MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;
/** Maximum number of reports in one upload. */
export const DODAZEZEV_DIAGNOSTICS_MAX_BATCH = 10;
/** Maximum size of one upload. */
export const DODAZEZEV_DIAGNOSTICS_MAX_BYTES = 16_384;

/** Our own processes and pages, and the child processes with the names that the desktop shell uses. */
export const DODAZEZEV_DIAGNOSTIC_SOURCES = [
  "main",
  "controller",
  "projection",
  "GPU",
  "Utility",
  "Zygote",
  "Sandbox helper",
  "unknown",
] as const;

/** How a process ended, or the type of the error. */
export const DODAZEZEV_DIAGNOSTIC_REASONS = [
  "abnormal-exit",
  "killed",
  "crashed",
  "oom",
  "launch-failed",
  "integrity-failure",
  "memory-eviction",
  "Error",
  "TypeError",
  "RangeError",
  "SyntaxError",
  "ReferenceError",
  "URIError",
  "EvalError",
  "AggregateError",
  "unknown",
] as const;

const REPORTABLE_RESULTS: ReadonlySet<string> = new Set([
  "failed",
  "thrown",
  "internal_error",
  "preset_io_failed",
  "auth_listener_failed",
  "auth_timed_out",
  "auth_service_unavailable",
  "auth_response_invalid",
  "auth_storage_failed",
  "local_storage_failed",
  "cloud_sync_failed",
  "doz_unlock_failed",
  "update_failed",
  "unverified",
  "partial",
  "unavailable",
  "recovered",
]);

// Expected failures, such as a wrong password or an expired show, are not faults of the program.
const EXPECTED_REFUSAL = new RegExp(
  "PASSWORD_MISMATCH|INVALID_CREDENTIAL|ACCOUNT_REQUIRED|LEASE_REPLACED|CONTROL_REPLACED|CANCELLED" +
    "|RATE_LIMITED|PACKAGE_EXPIRED|CACHE_RESTORE_EXPIRED|_HTTP_(?:401|403|404|409)(?:_|$)",
);

/** Whether a record of the diagnostics log may be uploaded. */
export function isReportableDodazezevFailure(result: string, code: string): boolean {
  return REPORTABLE_RESULTS.has(result) && !EXPECTED_REFUSAL.test(code);
}

const INT32_MAX = 2 ** 31 - 1;
const CountSchema = z.int().min(0).max(INT32_MAX);

export const DodazezevDiagnosticReportSchema = z.strictObject({
  id: z.string().regex(/^[a-f0-9]{32}$/),
  occurredAt: z.iso.datetime().max(24),
  channel: z.enum(["production", "production-canary", "staging"]),
  build: z.int().min(1),
  revision: z.string().regex(/^[a-f0-9]{12}$/),
  area: z.enum([
    "login",
    "sync",
    "doz",
    "projection",
    "settings",
    "qlab",
    "cloud",
    "cache",
    "startup",
    "shutdown",
    "renderer",
    "other",
  ]),
  result: z.enum(["failed", "recovered"]),
  code: z.string().refine(isDodazezevSupportCode),
  elapsedMs: CountSchema.optional(),
  source: z.enum(DODAZEZEV_DIAGNOSTIC_SOURCES).optional(),
  reason: z.enum(DODAZEZEV_DIAGNOSTIC_REASONS).optional(),
  exitCode: z
    .int()
    .min(-INT32_MAX - 1)
    .max(INT32_MAX)
    .optional(),
  line: CountSchema.optional(),
  column: CountSchema.optional(),
});

export const DodazezevDiagnosticBatchSchema = z.strictObject({
  schemaVersion: z.literal(1),
  reports: z.array(DodazezevDiagnosticReportSchema).min(1).max(DODAZEZEV_DIAGNOSTICS_MAX_BATCH),
});

export type DodazezevDiagnosticReport = Readonly<z.infer<typeof DodazezevDiagnosticReportSchema>>;
export type DodazezevDiagnosticBatch = Readonly<z.infer<typeof DodazezevDiagnosticBatchSchema>>;
