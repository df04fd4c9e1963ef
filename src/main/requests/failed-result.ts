import { actionResult, type DodazezevActionResult } from "../../common/contract/action-result";
import { errorKind } from "../../common/error-kind";

/** Logs what has failed and why. Returns the reply for the page. */
export function failedResult(
  code: "internal_error" | "preset_io_failed",
  supportCode: string,
  error: unknown,
): DodazezevActionResult {
  console.warn(`[dodazezev-show] ${supportCode} error=${errorKind(error)}`);
  return actionResult(false, code, supportCode);
}
