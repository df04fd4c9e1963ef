import type { CloudPackageLibrary } from "../../show/services/cloud-package-library";
import type { CloudPackageSyncState } from "./package-sync-record";

type Snapshot = ReturnType<CloudPackageLibrary["snapshot"]>;

export function presentCloudPackageSnapshot(
  state: CloudPackageSyncState,
  { pendingJobIds, cancelAvailable }: Pick<Snapshot, "pendingJobIds" | "cancelAvailable">,
): Snapshot {
  const { audienceLink, ...shown } = state;
  return {
    ...shown,
    ...(audienceLink && { audienceLink }),
    pendingJobIds,
    cancelAvailable,
    packages: state.packages.map(({ downloadPath: _, ...row }) => ({
      ...row,
      audienceUrl: row.audienceUrl ?? null,
      sourceRevisionId: row.sourceRevisionId ?? null,
    })),
  };
}
