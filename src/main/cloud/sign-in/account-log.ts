/** A support code and, behind it, where it happened: never a token, a credential or an address. */
export function warnOfAccount(supportCode: string, details = ""): void {
  console.warn(`[dodazezev-cloud-auth] ${supportCode}${details && ` ${details}`}`);
}
