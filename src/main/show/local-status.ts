import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";

/** Whether the show can be run on this computer. */
export function resolveDodazezevLocalStatus({
  activationRunning,
  hasPackage,
  cacheReady,
  admitted,
}: {
  readonly activationRunning: boolean;
  readonly hasPackage: boolean;
  readonly cacheReady: boolean;
  /** The package is valid now, or the operator was let in while it was. */
  readonly admitted: boolean;
}): DodazezevSnapshot["localStatus"] {
  if (activationRunning) return "blocked";
  if (!hasPackage) return "not_ready";
  return cacheReady && admitted ? "ready" : "blocked";
}
