import type { CloudPackages } from "../../../common/contract/cloud-packages";

/** The shows that the account may download. */
export interface CloudPackageLibrary {
  /** State for the controller window. */
  snapshot(): Omit<CloudPackages, "operatorUpdate">;
  /** Stores a new version of the open show that was downloaded. Only call this before quitting: the next start opens it. */
  storeNewVersion(openJobId: string): Promise<void>;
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
  storeNewVersion: async () => undefined,
};
