import type { DodazezevActionCode, DodazezevActionResult } from "../contract/action-result";
import type { CueSearchResponse } from "../contract/cue-search";
import type { ProjectionSettingsPreviewResult } from "../contract/settings-preview";
import { type DodazezevCopy, dodazezevCopy } from "./dodazezev-copy";
import { offlineAdmissionFailureMessage, packageAdmissionMessage } from "./failure-messages";

type Failure = { readonly code: string; readonly diagnosticCode?: string | undefined };

/** The message for a result code, without the support code that follows it. */
export function presentDodazezevActionFailure(code: DodazezevActionCode, copy: DodazezevCopy): string {
  switch (code) {
    case "display_missing":
      return copy.displayRemoved;
    case "display_in_use":
      return copy.displayInUse;
    case "not_ready":
      return copy.notReady;
    case "cloud_not_connected":
    case "control_unavailable":
      return copy.phoneOffline;
    case "control_replaced":
      return copy.phoneReplaced;
    default:
      return copy.actionFailed;
  }
}

export function presentDodazezevActionFailureWithCode(
  result: DodazezevActionResult,
  copy: DodazezevCopy,
  operation: string,
): string {
  if (result.code === "control_unavailable" && result.diagnosticCode === "DODAZEZEV_QLAB_FOLLOWING") {
    return copy.qlabConsoleLocked;
  }
  const endShowMessage = operation === "end_show" ? endShowFailure(result.code, copy) : undefined;
  const message = endShowMessage ?? presentDodazezevActionFailure(result.code, copy);
  return withCode(message, supportCode(result, operation));
}

function endShowFailure(code: DodazezevActionCode, copy: DodazezevCopy): string | undefined {
  if (code === "cloud_not_connected" || code === "control_unavailable") return copy.endShowRecoveryWarning;
  return code === "local_storage_failed" ? copy.endShowLocalRecoveryWarning : undefined;
}

/** Replaces the result of a request that never reached the main process. */
export function liveActionIpcFailure(operation: string): DodazezevActionResult {
  return {
    ok: false,
    code: "internal_error",
    diagnosticCode: supportCode(null, operation),
  };
}

export function presentSettingsFailure(message: string, result: Failure, operation: string): string {
  return withCode(message, supportCode(result, `settings_${operation}`));
}

/** Returns the support code of a failed preview. Null means that the request itself failed. */
export function projectionPreviewFailureCode(
  result: ProjectionSettingsPreviewResult | null,
  surface: string,
): string {
  return supportCode(result?.ok === false ? result : null, `${surface}_preview`);
}

/** Returns "" after a successful search. Null means that the request itself failed. */
export function presentCueSearchFailure(
  result: CueSearchResponse | null,
  copy: DodazezevCopy,
  operation: string,
): string {
  if (result?.ok) return "";
  const message = result?.code === "not_ready" ? copy.notReady : copy.actionFailed;
  return withCode(message, supportCode(result, `cue_${operation}`));
}

/** The message for a show that could not be unlocked, without the support code that follows it. */
export function presentDozUnlockFailure(result: DodazezevActionResult, locale: string): string {
  const copy = dodazezevCopy(locale);
  // Checked before the support code, because too many wrong passwords have a support code of their own.
  if (result.code === "app_update_required") return copy.localCacheUpdateRequired;
  if (result.code === "doz_unlock_failed") return copy.dozPasswordRejected;
  if (result.code === "package_expired") return packageAdmissionMessage(locale);
  if (result.diagnosticCode === "DODAZEZEV_DOZ_ACTIVATE_TARGET_ACTIVATE_TRANSIENT_TIMEOUT") {
    return copy.dozActivationTimeout;
  }
  if (result.diagnosticCode === "DODAZEZEV_DOZ_OFFLINE_ADMISSION_UNAVAILABLE") {
    return offlineAdmissionFailureMessage(locale);
  }
  if (result.code === "cloud_not_connected") return copy.signIn;
  if (result.code === "control_replaced") return copy.phoneReplaced;
  return copy.dozUnlockUnavailable;
}

/**
 * Returns the failure's support code, or creates one from the operation, so that the operator can always report a code.
 */
export function supportCode(failure: Failure | null, operation: string): string {
  return failure?.diagnosticCode ?? `DODAZEZEV_${operation}_${failure?.code ?? "ipc_failed"}`.toUpperCase();
}

function withCode(message: string, code: string): string {
  return `${message} · ${code}`;
}
