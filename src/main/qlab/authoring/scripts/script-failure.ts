import { createHash } from "node:crypto";
import { QLAB_STOP_REASONS, type QlabStopReason } from "../../../../common/qlab/authoring-records";
import { failedRun, QlabAutomationError } from "./automation-error";

const TARGET_CHANGED = "LNQ_TARGET_CHANGED: ";

/** AppleScript statement that stops a script because its target is gone or has changed. */
export function targetChanged(reason: string): string {
  return `error "${TARGET_CHANGED}${reason}"`;
}

const IMPORTER_STOPPED = "LNQ_STOPPED: ";

/** AppleScript statement that stops the importer for a reason that the operator is shown. */
export function importerStopped(reason: QlabStopReason): string {
  return `error "${IMPORTER_STOPPED}${reason}"`;
}

export const QLAB_NOT_RUNNING = "QLAB_NOT_RUNNING";

/** macOS error numbers: the user hasn't allowed the program to control QLab, or wasn't asked yet. */
const DENIED_NUMBERS = [-1743, -1744];

// Example: "44:48: execution error: … (-1743)". The text in between is in the system's language.
const FAILED_RANGE = /^(\d+):(\d+): /m;
const ERROR_NUMBER = /\((-?\d+)\)\s*$/;

/** Converts the error text of `osascript`. */
export function readScriptFailure(errorText: string, source: string): QlabAutomationError {
  const errorNumber = Number(ERROR_NUMBER.exec(errorText)?.[1] ?? 0);
  if (DENIED_NUMBERS.includes(errorNumber)) return new QlabAutomationError("automation_denied");
  if (errorText.includes(TARGET_CHANGED)) return new QlabAutomationError("target_changed");
  const stopReason = QLAB_STOP_REASONS.find((reason) => errorText.includes(IMPORTER_STOPPED + reason));
  if (stopReason) return new QlabAutomationError("failed", undefined, stopReason);
  if (errorText.includes(QLAB_NOT_RUNNING)) return new QlabAutomationError("qlab_not_running");
  const [, start, end] = FAILED_RANGE.exec(errorText) ?? [];
  if (start !== undefined && Number(start) <= Number(end) && Number(end) <= source.length) {
    console.warn(describePlace(source, Number(start), errorNumber));
  }
  return failedRun("EXIT", errorNumber);
}

/** Locates the failed statement without quoting the script, which may contain lines of the show. */
function describePlace(source: string, offset: number, errorNumber: number): string {
  const linesBefore = source.slice(0, offset).split("\n");
  const place = `line=${linesBefore.length} column=${(linesBefore.at(-1)?.length ?? 0) + 1}`;
  const digest = createHash("sha256").update(source).digest("hex");
  const number = Math.abs(errorNumber) <= 99_999 ? errorNumber : 0;
  return `[dodazezev-qlab] script_error sha256=${digest} ${place} number=${number}`;
}
