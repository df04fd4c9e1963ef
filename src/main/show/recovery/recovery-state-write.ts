import type { ShowState } from "../show-state";

/** Has written down where the show stands, so that a restart goes on there. A memory-only show cannot return. */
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
