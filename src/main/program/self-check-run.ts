export const PACKAGED_SMOKE_ENV = "LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE";

/** Whether the program was started to check itself, and not to run a show. */
export function isSelfCheckRun(): boolean {
  return process.env[PACKAGED_SMOKE_ENV] === "1";
}
