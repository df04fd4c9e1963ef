export const PACKAGED_SMOKE_ENV = "LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE";

/** The program was started to check itself, not to run a show. */
export function isSelfCheckRun(): boolean {
  return process.env[PACKAGED_SMOKE_ENV] === "1";
}
