import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { byId } from "./page-elements";

/** What the window can show: the show library, the operator console, the projection settings or the QLab page. */
export type Surface = "bootstrap" | "console" | "settings" | "qlab";

export type SurfaceSelection = {
  readonly selectedSurface: Surface;
  /** The operator has chosen a surface at least once. */
  readonly surfaceSelectionExplicit: boolean;
};

/** A live show belongs on the console, unless the operator has gone elsewhere on purpose. */
export function chooseSurface(
  { phase, package: activePackage, dozAccess, localStatus }: DodazezevSnapshot,
  { selectedSurface, surfaceSelectionExplicit }: SurfaceSelection,
): Surface {
  if (phase === "live" && selectedSurface === "bootstrap") {
    return surfaceSelectionExplicit ? "bootstrap" : "console";
  }
  if (phase === "live" && selectedSurface !== "qlab") return selectedSurface;
  if (!activePackage) return "bootstrap";
  return resolveAutomaticDodazezevSurface({
    dozAccess,
    currentSurface: selectedSurface,
    hasVerifiedCache: localStatus === "ready",
    surfaceSelectionExplicit,
  });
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

/** There are shows to choose from, so the first surface is a list and not a sign-in card. */
export function isShowBrowserVisible({ cloudStatus, cachedPackages }: DodazezevSnapshot): boolean {
  return cloudStatus === "connected" || cloudStatus === "offline" || cachedPackages.length > 0;
}

export function showSurface(surface: Surface, snapshot: DodazezevSnapshot): void {
  document.body.dataset.surface = surface;
  document.body.dataset.bootstrapState = isShowBrowserVisible(snapshot) ? "shows" : "login";
  for (const element of document.querySelectorAll<HTMLElement>("[data-surfaces]")) {
    element.hidden = !element.dataset.surfaces?.split(" ").includes(surface);
  }
  byId("cloud-actions").hidden = snapshot.projection.open;
}
