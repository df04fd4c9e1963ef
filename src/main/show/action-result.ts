import {
  type DodazezevActionCode,
  type DodazezevActionResult,
  DodazezevActionResultSchema,
} from "../../common/contract/action-result";

/** The answer to a request. The support code tells the theatre's technician more than the operator's text. */
export function actionResult(
  ok: boolean,
  code: DodazezevActionCode,
  diagnosticCode?: string,
): DodazezevActionResult {
  return DodazezevActionResultSchema.parse({ ok, code, ...(diagnosticCode ? { diagnosticCode } : {}) });
}
