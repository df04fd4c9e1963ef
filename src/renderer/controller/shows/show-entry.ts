import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { Surface } from "../surfaces";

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

/** After a restart in mid-show the console comes by itself, once, as long as the operator has chosen nothing. */
export function resolveAutomaticDodazezevSurface(view: {
  readonly dozAccess: DodazezevSnapshot["dozAccess"];
  readonly currentSurface: Surface;
  readonly hasVerifiedCache: boolean;
  readonly surfaceSelectionExplicit: boolean;
}): Surface {
  const isAwaited = !view.surfaceSelectionExplicit && view.currentSurface === "bootstrap";
  return isAwaited && view.hasVerifiedCache && view.dozAccess === "offline_resume"
    ? "console"
    : view.currentSurface;
}
