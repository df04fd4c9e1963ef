import {
  QlabActionDiagnosticCodeSchema,
  type QlabAuthoringActionCode,
} from "@lanternquill/projection-core/support/support-codes";
import { printForDevelopers } from "../../../../common/error-kind";
import {
  type QlabAuthoringActionResult,
  QlabAuthoringActionResultSchema,
} from "../../../../common/qlab/window-contract";
import { AuthoringFailure } from "../placement/authoring-failure";
import { QlabAutomationError } from "../scripts/automation-error";

/** The result of an operation for the window. Undefined members are left out. */
export function actionResult(
  ok: boolean,
  code: QlabAuthoringActionCode,
  { preview, result, message }: Pick<QlabAuthoringActionResult, "preview" | "result" | "message"> = {},
): QlabAuthoringActionResult {
  return QlabAuthoringActionResultSchema.parse({
    ok,
    code,
    ...(preview !== undefined && { preview }),
    ...(result !== undefined && { result }),
    ...(message !== undefined && { message }),
  });
}

export function refused(code: QlabAuthoringActionCode, message: string): QlabAuthoringActionResult {
  return actionResult(false, code, { message });
}

/** A result without a support code, because the operator can solve the problem. */
export function refusedFor({ code, message, reason }: AuthoringFailure): QlabAuthoringActionResult {
  return { ...refused(code, message), ...(reason && { reason }) };
}

export function classifyFailure(failure: unknown): QlabAuthoringActionResult {
  if (failure instanceof AuthoringFailure) return refusedFor(failure);
  if (failure instanceof QlabAutomationError)
    return refused(codeOf(failure, "target_unavailable"), failure.message);
  printForDevelopers(failure);
  return refused("failed", "The current QLab export could not be validated.");
}

/** Only these two codes help the operator. All others are reported as `otherwise`. */
export function codeOf<Other extends QlabAuthoringActionCode>(
  { code }: QlabAutomationError,
  otherwise: Other,
): "automation_denied" | "target_changed" | Other {
  return code === "automation_denied" || code === "target_changed" ? code : otherwise;
}

/** Converts a caught error into a result with a support code: that of the failed script, if there is one. */
export function failureResult(failure: unknown): QlabAuthoringActionResult {
  const classified = classifyFailure(failure);
  return { ...classified, diagnosticCode: supportCodeOf(failure, classified.code) };
}

export function supportCodeOf(failure: unknown, code: QlabAuthoringActionCode): string {
  const automation = [failure, failure instanceof Error ? failure.cause : null].find(
    (error) => error instanceof QlabAutomationError,
  );
  const { success, data } = QlabActionDiagnosticCodeSchema.safeParse(automation?.diagnosticCode);
  return success ? data : `DODAZEZEV_QLAB_ACTION_${code.toUpperCase()}`;
}
