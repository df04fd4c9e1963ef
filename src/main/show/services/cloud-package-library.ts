import type { CloudPackages } from "../../../common/contract/cloud-packages";

/** The shows that the account may download. */
export interface CloudPackageLibrary {
  /** State for the controller window. */
  snapshot(): Omit<CloudPackages, "operatorUpdate">;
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
};
