import type { ShowState } from "../show-state";

/** Saves where the show stands, so that a restart continues there. Does nothing for a show that isn't in the cache. */
export function scheduleRecoveryStateWrite(show: ShowState): void {
  const { activePackage, recoveryWriter, projectionState } = show;
  const activeCue = projectionState.localProjectionIndex;
  if (!activePackage?.cacheReady || activeCue === null) return;
  const { packageId, source } = activePackage.verified.manifest;
  recoveryWriter.enqueue({
    packageId,
    revisionId: source.revisionId,
    activeCue,
    blackoutActive: projectionState.blackoutActive,
    dozAdmitted: show.dozAccess.durableReceiptHeld(),
    offlineEvents: show.pendingOfflineEvidence,
  });
  show.pendingOfflineEvidence = [];
}
