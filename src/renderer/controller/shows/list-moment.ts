import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../../common/contract/package-summary";
import { dodazezevCopy } from "../../../common/texts/dodazezev-copy";
import { showEntryCopy } from "../../../common/texts/show-list-copy";
import { showInUse } from "./show-in-use";

/** Values that all rows of the show list derive from the snapshot. */
export function listMoment(snapshot: DodazezevSnapshot, isQlabSupported: boolean) {
  const { locale, phase, projection, cloudPackages, cloudEnd, cacheRestoreStatus, cloudStatus } = snapshot;
  const { status } = cloudPackages;
  const copy = dodazezevCopy(locale);
  const entry = showEntryCopy(locale);
  const isLive = phase === "live";
  const isActive = (cached: CachedPackageSummary | null) =>
    cached !== null && cached.packageId === snapshot.package?.packageId;
  return {
    snapshot,
    copy,
    isQlabSupported,
    isLive,
    /** A show is live or an output is open, so no other show can be opened. */
    isOnView: isLive || projection.open,
    isOutputOpen: projection.open,
    isConnected: cloudStatus === "connected",
    isDownloading: status === "downloading",
    isListBusy: status === "loading" || status === "downloading",
    isRestoring: cacheRestoreStatus === "restoring",
    isEndUnfinished: cloudEnd.retryAvailable,
    /** Why no other show can be opened, or null. */
    inUse: showInUse(snapshot),
    isActive,
    /** Whether the show is already open, so that its console only has to be shown. */
    isOpen: (cached: CachedPackageSummary | null) => isActive(cached) && snapshot.localStatus === "ready",
    /** Label of the button that opens the show's console. */
    openLabel: (cached: CachedPackageSummary | null) =>
      isLive && isActive(cached) ? entry.continueShow : entry.openLiveConsole,
    prepareQlabLabel: entry.prepareQlab,
  };
}

export type ListMoment = ReturnType<typeof listMoment>;
