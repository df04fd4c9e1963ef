import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import { type ImportedPackage, presentImportedPackage } from "../../packages/imported-package";
import type { ShowState } from "../show-state";

const listings = new WeakMap<ShowState, Promise<void>>();

/**
 * Lists all shows of the cache. Each is proven anew for it, and none ever leaves the cache: after some seasons this
 * takes many seconds. Never fails: what was listed before stays then.
 */
export function listCachedShows(show: ShowState): Promise<void> {
  const listing = readList(show).catch(() => undefined);
  listings.set(show, listing);
  return listing;
}

/** Until then some shows of the cache may be missing in the list. */
export async function cachedShowsListed(show: ShowState): Promise<void> {
  await listings.get(show);
}

async function readList(show: ShowState): Promise<void> {
  for (;;) {
    const known = show.cachedPackages;
    const listed = await show.packageImporter.listCached();
    // A show that was stored meanwhile may be missing in this list.
    if (show.cachedPackages !== known) continue;
    show.cachedPackages = listed;
    show.windows.broadcastSnapshot();
    return;
  }
}

/** The cache keeps one package of each job. */
export function listAsCached(show: ShowState, imported: ImportedPackage): void {
  const summary: CachedPackageSummary = {
    ...presentImportedPackage(imported),
    cacheStatus: "ready",
    offlinePasswordReady: Boolean(imported.offlineAdmission),
  };
  const others = show.cachedPackages.filter(
    ({ projectId, jobId }) => projectId !== summary.projectId || jobId !== summary.jobId,
  );
  show.cachedPackages = [...others, summary];
}
