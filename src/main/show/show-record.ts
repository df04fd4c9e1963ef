import type { LocalProjectionOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import {
  createInitialProjectionV1State,
  type ProjectionV1State,
} from "@lanternquill/projection-core/session/state";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../common/contract/package-summary";
import type { ImportedPackage } from "../packages/imported-package";

/** What is true of the show at this moment. Whoever changes it pushes new snapshots afterwards. */
export interface ShowRecord {
  activePackage: ImportedPackage | null;
  cachedPackages: readonly CachedPackageSummary[];
  projectionState: ProjectionV1State;
  /** Of what the projection windows show. Only grows: a window's word about an older picture counts no more. */
  projectionRenderRevision: number;
  showLive: boolean;
  /** Taken while the phones were out of reach and not yet handed to the recovery writer. */
  pendingOfflineEvidence: readonly LocalProjectionOfflineEvent[];

  /** Never cleared: from then on the show is only written down. */
  quitDraining: boolean;
  /** The next quit request goes through. */
  quitReady: boolean;
  packageActivationRunning: boolean;
  cacheRestoreStatus: DodazezevSnapshot["cacheRestoreStatus"];
  recoveryPersistenceHealthy: boolean;
  cloudIntegrationAvailable: boolean;
}

export function createShowRecord(): ShowRecord {
  return {
    activePackage: null,
    cachedPackages: [],
    projectionState: createInitialProjectionV1State(),
    projectionRenderRevision: 0,
    showLive: false,
    pendingOfflineEvidence: [],
    quitDraining: false,
    quitReady: false,
    packageActivationRunning: false,
    cacheRestoreStatus: "idle",
    recoveryPersistenceHealthy: true,
    cloudIntegrationAvailable: false,
  };
}
