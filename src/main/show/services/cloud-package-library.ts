import type { CloudPackages } from "../../../common/contract/cloud-packages";

/** The shows that the account may download. */
export interface CloudPackageLibrary {
  /** State for the controller window. */
  snapshot(): Omit<CloudPackages, "operatorUpdate">;
  /**
   * Stores the downloads that are only in memory. Call this before quitting: the next start opens the new version of the
   * open show, unless that may not be replaced.
   */
  storeDownloads(mayReplaceOpenShow: boolean): Promise<void>;
}

export const idleCloudPackageLibrary: CloudPackageLibrary = {
  snapshot: () => ({
    status: "idle",
    generatedAt: null,
    downloadingJobId: null,
    downloadedShare: null,
    pendingJobIds: [],
    contentUpdate: null,
    cancelAvailable: false,
    packages: [],
    unavailableProjects: [],
  }),
  storeDownloads: async () => undefined,
};
