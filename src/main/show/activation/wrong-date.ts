import type { EncryptedPackageStore } from "../../packages/cache/encrypted-package-store";
import type { ShowState } from "../show-state";
import { restoreCachedPackage } from "./cached-show";

/**
 * Opens the cached shows again that were refused only because this computer once had a date ahead of today's. The time
 * comes from the cloud service, in ms since 1970.
 */
export async function reopenAfterWrongDate(
  show: ShowState,
  store: Pick<EncryptedPackageStore, "correctTrustedClock">,
  serviceTimeMs: number,
): Promise<void> {
  if (!(await store.correctTrustedClock(serviceTimeMs).catch(() => false))) return;
  if (!show.activePackage && (await restoreCachedPackage(show)).ok) return;
  // Another show is open, or just being opened.
  show.cachedPackages = await show.packageImporter.listCached();
  show.windows.broadcastSnapshot();
}
