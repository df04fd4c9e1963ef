/*
 * Turns the sync state into the snapshot of the package library, without the `downloadPath` of its
 * rows and with null for a missing URL or revision.
 */
import type { CloudPackageLibrary } from "../../show/services/cloud-package-library";
import type { CloudPackageSyncState } from "./package-sync-record";

type Snapshot = ReturnType<CloudPackageLibrary["snapshot"]>;

export function presentCloudPackageSnapshot(
  state: CloudPackageSyncState,
  more: Pick<Snapshot, "pendingJobIds" | "cancelAvailable" | "contentUpdate">,
): Snapshot {
  // Taken out so that a missing link leaves no key in the snapshot.
  const { audienceLink, ...shown } = state;
  return {
    ...shown,
    ...(audienceLink && { audienceLink }),
    ...more,
    packages: state.packages.map(({ downloadPath: _, ...row }) => ({
      ...row,
      audienceUrl: row.audienceUrl ?? null,
      sourceRevisionId: row.sourceRevisionId ?? null,
    })),
  };
}
