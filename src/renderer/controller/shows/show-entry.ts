import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";

/** Whoever enters the console from the show list has to give the show's password first. */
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
