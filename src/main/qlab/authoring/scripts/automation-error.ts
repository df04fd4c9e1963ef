import type { QlabStopReason } from "../../../../common/qlab/authoring-records";

export type QlabAutomationErrorCode = "failed" | "target_changed" | "automation_denied" | "qlab_not_running";

/** A script that works with QLab has failed. */
export class QlabAutomationError extends Error {
  override readonly name = "QlabAutomationError";
  constructor(
    readonly code: QlabAutomationErrorCode,
    /** Identifies the failed step for support. */
    readonly diagnosticCode?: string,
    /** A more precise reason for the operator, if there is one. */
    readonly reason?: QlabStopReason,
    cause?: unknown,
  ) {
    super("QLab authoring operation could not be completed.", { cause });
  }
}

export type ScriptRunStage = "SPAWN" | "TIMEOUT" | "OUTPUT_LIMIT" | "EXIT";

export function failedRun(stage: ScriptRunStage, errorNumber = 0, cause?: unknown): QlabAutomationError {
  const magnitude = Math.abs(errorNumber);
  const isReportable = Number.isInteger(errorNumber) && magnitude > 0 && magnitude <= 99_999;
  const ending = isReportable ? `_N${magnitude}` : "";
  return new QlabAutomationError(
    "failed",
    `DODAZEZEV_QLAB_DISCOVER_PROCESS_${stage}${ending}`,
    undefined,
    cause,
  );
}
