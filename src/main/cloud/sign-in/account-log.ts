/** Logs a support code and the step that failed. `details` must not contain tokens, credentials or addresses. */
export function warnOfAccount(supportCode: string, details = ""): void {
  console.warn(`[dodazezev-cloud-auth] ${supportCode}${details && ` ${details}`}`);
}
