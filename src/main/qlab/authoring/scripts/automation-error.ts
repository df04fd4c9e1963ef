import type { QlabStopReason } from "../../../../common/qlab/authoring-records";

export type QlabAutomationErrorCode = "failed" | "target_changed" | "automation_denied" | "qlab_not_running";

/** A conversation with QLab that did not come to its end. */
export class QlabAutomationError extends Error {
  override readonly name = "QlabAutomationError";
  constructor(
    readonly code: QlabAutomationErrorCode,
    /** What support is told of a failed script. */
    readonly diagnosticCode?: string,
    /** Absent when the code says it all. */
    readonly reason?: QlabStopReason,
  ) {
    super("QLab authoring operation could not be completed.");
  }
}

export type ScriptRunStage = "SPAWN" | "TIMEOUT" | "OUTPUT_LIMIT" | "EXIT";

export function failedRun(stage: ScriptRunStage, errorNumber = 0): QlabAutomationError {
  const magnitude = Math.abs(errorNumber);
  const isTellable = Number.isInteger(errorNumber) && magnitude > 0 && magnitude <= 99_999;
  const ending = isTellable ? `_N${magnitude}` : "";
  return new QlabAutomationError("failed", `DODAZEZEV_QLAB_DISCOVER_PROCESS_${stage}${ending}`);
}
