import { announce } from "@lanternquill/shared-ui/announcements/announce";
import { getDozCopy } from "@lanternquill/shared-ui/operator-console/copy/doz-copy";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import { showEntryCopy, showPickerCopy } from "../../../common/texts/show-list-copy";
import { byId } from "./page-elements";

/** Views of the controller window: show library, operator console, projection settings and QLab page. */
export type Surface = "bootstrap" | "console" | "settings" | "qlab";

export type SurfaceSelection = {
  readonly selectedSurface: Surface;
  /** Whether the operator has chosen a surface since the program started. */
  readonly surfaceSelectionExplicit: boolean;
};

/** Selects the surface for a snapshot. A live show opens the console unless the operator has chosen another one. */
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

/** Opens the console by itself after a restart during a show, until the operator chooses a surface. */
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

/** Whether there are shows to choose from. Otherwise the show library shows the sign-in card instead of the list. */
export function isShowBrowserVisible({ cloudStatus, cachedPackages }: DodazezevSnapshot): boolean {
  return cloudStatus === "connected" || cloudStatus === "offline" || cachedPackages.length > 0;
}

export function showSurface(surface: Surface, snapshot: DodazezevSnapshot): void {
  const { dataset } = document.body;
  const heading = dataset.surface === surface ? "" : surfaceHeading(surface, snapshot.locale);
  if (heading) announce(heading);
  dataset.surface = surface;
  dataset.bootstrapState = isShowBrowserVisible(snapshot) ? "shows" : "login";
  for (const element of document.querySelectorAll<HTMLElement>("[data-surfaces]")) {
    element.hidden = !element.dataset.surfaces?.split(" ").includes(surface);
  }
  byId("cloud-actions").hidden = snapshot.projection.open;
}

/** Returns the heading that a screen reader announces when the surface opens. */
function surfaceHeading(surface: Surface, locale: string): string {
  switch (surface) {
    case "bootstrap":
      return showPickerCopy(locale).title;
    case "settings":
      return getDozCopy(locale).projectionV1.projectionSetup.title;
    case "qlab":
      return showEntryCopy(locale).prepareQlab;
    case "console":
      // The console announces the state of the show instead.
      return "";
  }
}
