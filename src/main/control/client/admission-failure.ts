import { CloudAuthClientError } from "../../cloud/cloud-auth-client-error";
import type { ControlAnswer } from "../../show/services/control-session";
import {
  ConnectedControlClientError,
  type ControlFailureKind,
} from "../protocol/connected-control-client-error";

/** The step in which the connection to the phones failed: the account's token, the admission, the activation. */
export type ConnectStage = "account" | "lease" | "activate";

type RefusedConnect = Extract<ControlAnswer, { readonly ok: false }>;

/** The result for the operator, and whether the password may be checked on this computer instead. */
export function describeConnectedControlAdmissionFailure(
  error: unknown,
  connectStage: ConnectStage,
): Omit<RefusedConnect, "ok"> {
  const source =
    error instanceof ConnectedControlClientError || error instanceof CloudAuthClientError
      ? error
      : { kind: "unexpected", stage: "unknown", httpStatus: null, transportFailure: null };
  const { kind, stage, httpStatus, transportFailure } = source;
  const words = [
    "DODAZEZEV_DOZ",
    connectStage,
    stage,
    kind,
    httpStatus !== null && httpStatus >= 100 && httpStatus <= 599 && `HTTP_${httpStatus}`,
    transportFailure,
  ];
  // The service has neither accepted nor refused the password.
  const isTokenUnreadable = connectStage === "account" && kind === "invalid_response";
  const isServiceDown = (kind === "transient" && transportFailure !== "cancelled") || isTokenUnreadable;
  return {
    code: codeFor(error, connectStage),
    diagnosticCode: words.filter(Boolean).join("_").toUpperCase(),
    ...(isServiceDown && { offlineAdmissionAllowed: true }),
  };
}

const RESULTS: Readonly<Record<ControlFailureKind, RefusedConnect["code"]>> = {
  account_required: "cloud_not_connected",
  app_update_required: "app_update_required",
  invalid_credential: "control_unavailable",
  lease_replaced: "control_replaced",
  invalid_response: "control_unavailable",
  command_conflict: "control_unavailable",
  transient: "control_unavailable",
  admission_contract_unsupported: "control_unavailable",
};

function codeFor(error: unknown, connectStage: ConnectStage): RefusedConnect["code"] {
  if (error instanceof CloudAuthClientError && error.kind === "invalid_credential") {
    return "cloud_not_connected";
  }
  if (!(error instanceof ConnectedControlClientError)) return "control_unavailable";
  // Only the admission checks the password.
  const isPasswordWrong = error.kind === "invalid_credential" && connectStage === "lease";
  return isPasswordWrong ? "doz_unlock_failed" : RESULTS[error.kind];
}
