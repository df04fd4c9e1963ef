/*
 * Turns whatever a sign-in step has thrown into a failed action result. Cancellations are picked
 * out first and get no support code. After that the error's class decides, and for errors of no
 * known class the stage does.
 */
import {
  actionResult,
  type DodazezevActionCode,
  type DodazezevActionResult,
} from "../../../common/contract/action-result";
import { CloudAuthClientError } from "../cloud-auth-client-error";
import { CloudCredentialStoreError } from "./cloud-credential-store-error";
import { LoopbackAuthError } from "./loopback-auth-listener";
import { CloudAuthPresentationError } from "./native-web-authentication";

/** The step that a sign-in has reached. */
export type SignInStage = "listener" | "browser" | "callback" | "grant" | "storage";

/** Converts the failure of a sign-in to a result for the operator, with a support code. */
export function classifySignInFailure(error: unknown, stage: SignInStage): DodazezevActionResult {
  // Joins the parts with underscores in upper case: `callback` and `TIMEOUT` become
  // `DODAZEZEV_LOGIN_CALLBACK_TIMEOUT`.
  const failure = (code: DodazezevActionCode, ...parts: readonly string[]) =>
    actionResult(false, code, ["DODAZEZEV_LOGIN", ...parts].join("_").toUpperCase());

  // Has to precede the class checks, which would report a closed sheet as `external_open_failed`
  // and an aborted attempt as `auth_listener_failed`.
  if (isCancelled(error)) return actionResult(false, "cancelled");
  if (error instanceof CloudAuthPresentationError)
    return failure("external_open_failed", "BROWSER_OPEN_FAILED");
  if (error instanceof LoopbackAuthError) {
    return error.code === "timeout"
      ? failure("auth_timed_out", stage, "TIMEOUT")
      : failure("auth_listener_failed", stage, "LISTEN_FAILED");
  }
  if (error instanceof CloudAuthClientError) {
    const { kind, httpStatus, transportFailure } = error;
    // The most specific cause wins: a transport failure, then the HTTP status, then the kind.
    const detail = transportFailure ?? (httpStatus === null ? kind : `HTTP_${httpStatus}`);
    return failure(codeOf(error), error.stage === "unknown" ? stage : error.stage, detail);
  }
  if (error instanceof CloudCredentialStoreError)
    return failure("auth_storage_failed", "STORAGE", error.code);
  // Reached only by errors of no known class, so the stage is the only hint left.
  if (stage === "storage") return failure("auth_storage_failed", "STORAGE_WRITE_FAILED");
  if (stage === "browser") return failure("external_open_failed", "BROWSER_OPEN_FAILED");
  return failure("internal_error", stage, "INTERNAL_ERROR");
}

function isCancelled(error: unknown): boolean {
  return (
    (error instanceof CloudAuthPresentationError && error.code === "cancelled") ||
    (error instanceof LoopbackAuthError && error.code === "aborted")
  );
}

function codeOf({ kind, stage }: CloudAuthClientError): DodazezevActionCode {
  // Comes before the stage check, so a passing failure while the grant is redeemed isn't reported
  // as a rejected grant.
  if (kind === "transient") return "auth_service_unavailable";
  return kind === "invalid_credential" && stage === "grant_redeem"
    ? "auth_grant_rejected"
    : "auth_response_invalid";
}
