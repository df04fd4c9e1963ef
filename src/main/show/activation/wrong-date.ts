import type { EncryptedPackageStore } from "../../packages/cache/encrypted-package-store";
import type { ShowState } from "../show-state";
import { restoreCachedPackage } from "./cached-show";

/**
 * Opens the cached shows that were refused because this computer's clock once showed a later date. The service's time,
 * in ms since 1970, shows whether today's date is right.
 */
export async function reopenAfterWrongDate(
  show: ShowState,
  store: Pick<EncryptedPackageStore, "correctTrustedClock">,
  serviceTimeMs: number,
): Promise<void> {
  if (!(await store.correctTrustedClock(serviceTimeMs).catch(() => false))) return;
  if (!show.activePackage && (await restoreCachedPackage(show)).ok) return;
  // Another show is open or being opened.
  show.cachedPackages = await show.packageImporter.listCached();
  show.windows.broadcastSnapshot();
}
