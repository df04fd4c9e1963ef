import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";

/** Whether the operator must enter the show's password to open the console from the show list. */
export function requiresConsoleEntryUnlock({
  phase,
  dozAccess,
  cloudStatus,
  phoneControl,
}: DodazezevSnapshot): boolean {
  if (phase === "live") return false;
  if (dozAccess === "locked") return true;
  return cloudStatus === "connected" && (dozAccess === "offline_resume" || phoneControl.requiresUnlock);
}
