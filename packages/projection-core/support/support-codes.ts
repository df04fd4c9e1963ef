import * as z from "zod";
import { NAMED_SUPPORT_CODES } from "./named-codes";

// Every failure has a support code that the operator can report on the phone. Only codes in this catalogue are valid,
// so that none can contain a name, a password or a caption.

const MAX_CODE_LENGTH = 160;

export const AUTH_STAGES = [
  "unknown",
  "firebase_config",
  "grant_redeem",
  "firebase_exchange_request",
  "firebase_exchange_response",
  "firebase_refresh",
  "package_list",
  "package_download",
  "offline_admission",
  "native_session_revoke",
] as const;
export const CONTROL_STAGES = [
  "lease_admission",
  "lease_renewal",
  "target_activate",
  "target_release",
  "publish",
  "subscribe",
  "unknown",
] as const;
export const CONTROL_FAILURE_KINDS = [
  /** Nobody is signed in any more. */
  "account_required",
  "app_update_required",
  /** The lease is no longer valid. During admission: the password is wrong. */
  "invalid_credential",
  /** Another operator holds the show. */
  "lease_replaced",
  /** The service refuses the request for another reason, or names an address that cannot be trusted. */
  "invalid_response",
  /** One command was refused. The lease is still valid. */
  "command_conflict",
  /** The service can't be reached, or the answer makes no sense. The next one may. */
  "transient",
] as const;
export const AUTH_FAILURE_KINDS = ["invalid_credential", "invalid_response", "transient"] as const;

/** Reasons why a cached show could not be read. All others are reported as "FAILED". */
export const cacheCauses = [
  "ENOENT",
  "EACCES",
  "EPERM",
  "ENOSPC",
  "EIO",
  "EMFILE",
  "ENFILE",
  "EBUSY",
  "SECURE_STORAGE_UNAVAILABLE",
  "PACKAGE_EXPIRED",
  "FAILED",
] as const;

/** Result of an action in QLab. */
export const QlabAuthoringActionCodeSchema = z.enum([
  "ok",
  "invalid_request",
  "not_ready",
  "cloud_not_connected",
  "sync_required",
  "export_not_authorized",
  "rate_limited",
  "source_changed",
  "target_unavailable",
  "target_changed",
  "conflict",
  "automation_denied",
  "partial",
  "cancelled",
  "failed",
]);

export type QlabAuthoringActionCode = z.infer<typeof QlabAuthoringActionCodeSchema>;

/** Steps of the check after cues were dragged into QLab. */
export const QLAB_NATIVE_RECEIPT_PHASES = [
  "source_or_workspace",
  "selection_schema",
  "workspace_readback",
  "source_row",
  "duplicate_or_missing",
  "cue_identity",
  "cue_content",
  "projection_child",
  "routing_admission",
  "routing_readback",
  "exception",
] as const;

/** Creates a pattern that matches any of the words in upper case. */
function oneOf(...lists: readonly (readonly string[])[]): string {
  return `(?:${lists.flat().join("|").toUpperCase()})`;
}

function grammar(pattern: string): RegExp {
  return new RegExp(`^DODAZEZEV_${pattern}$`);
}

const HTTP_STATUS = "HTTP_[1-5][0-9]{2}";
const TRANSPORT = "(?:TIMEOUT|NETWORK|CANCELLED)";
// Absolute value of an AppleScript error number.
const SCRIPT_ERROR = "(?:_N[0-9]{1,5})?";

export const QlabDiscoveryDiagnosticCodeSchema = z
  .string()
  .regex(
    grammar(
      `QLAB_DISCOVER_(?:PROCESS_(?:SPAWN|TIMEOUT|OUTPUT_LIMIT|EXIT)${SCRIPT_ERROR}` +
        `|SCRIPT_(?:WORKSPACES|WORKSPACE|CUE_LISTS|CUES|ENCODE)${SCRIPT_ERROR}` +
        "|RESPONSE_JSON|RESPONSE_SCHEMA|UNAVAILABLE|IPC)",
    ),
  );

export const QlabActionDiagnosticCodeSchema = z.union([
  z.string().regex(grammar(`QLAB_NATIVE_RECEIPT_${oneOf(QLAB_NATIVE_RECEIPT_PHASES)}`)),
  z.string().regex(grammar("QLAB_SOURCE_(?:SCHEMA|JOB|SHOW|REVISION|CHECKSUM)_MISMATCH")),
  QlabDiscoveryDiagnosticCodeSchema,
  z
    .string()
    .max(MAX_CODE_LENGTH)
    .regex(grammar(`QLAB_ACTION_${oneOf(QlabAuthoringActionCodeSchema.options)}(?:_${HTTP_STATUS})?`)),
]);

const SIGN_IN_STEPS = ["LISTENER", "BROWSER", "CALLBACK", "GRANT", "STORAGE", "REFRESH"];
const SIGN_IN_DETAILS = [
  "INVALID",
  "SECURE_STORAGE_UNAVAILABLE",
  "WRITE_FAILED",
  "ABORTED",
  "INVALID_CALLBACK",
  "LISTEN_FAILED",
  "INTERNAL_ERROR",
  "OPEN_FAILED",
];

const GRAMMARS = [
  grammar(
    `LOGIN_${oneOf(AUTH_STAGES, SIGN_IN_STEPS)}` +
      `_(?:${HTTP_STATUS}|${TRANSPORT}|${oneOf(AUTH_FAILURE_KINDS, SIGN_IN_DETAILS)})`,
  ),
  grammar(
    `DOZ_(?:ACCOUNT|LEASE|ACTIVATE|BACKGROUND)_${oneOf(AUTH_STAGES, CONTROL_STAGES)}` +
      `_${oneOf(CONTROL_FAILURE_KINDS, ["UNEXPECTED"])}(?:_${HTTP_STATUS})?(?:_${TRANSPORT})?`,
  ),
  grammar(
    "PACKAGE_(?:LIST|DOWNLOAD|OFFLINE_ADMISSION|VERIFY|CACHE|ACTIVATE)" +
      `_${oneOf(AUTH_FAILURE_KINDS, ["VERIFICATION", "LOCAL_STORAGE"])}` +
      `(?:_${HTTP_STATUS})?(?:_${oneOf(AUTH_STAGES)})?(?:_${TRANSPORT})?`,
  ),
  grammar(`CACHE_(?:METADATA_READ|KEYCHAIN_DECRYPT|CANDIDATE_VERIFICATION)_${oneOf(cacheCauses)}`),
  grammar("CACHE_RESTORE_(?:EXPIRED|UNAVAILABLE|INVALID|APP_UPDATE_REQUIRED)"),
];

export type DodazezevSupportCode = `DODAZEZEV_${string}`;

/** Whether the code is in the catalogue. Only such codes are logged and uploaded. */
export function isDodazezevSupportCode(value: unknown): value is DodazezevSupportCode {
  if (typeof value !== "string" || value.length > MAX_CODE_LENGTH) return false;
  return (
    NAMED_SUPPORT_CODES.has(value) ||
    GRAMMARS.some((pattern) => pattern.test(value)) ||
    QlabActionDiagnosticCodeSchema.safeParse(value).success
  );
}
