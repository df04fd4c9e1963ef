import type { LocalProjectionOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import {
  createInitialProjectionV1State,
  type ProjectionV1State,
} from "@lanternquill/projection-core/session/state";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../common/contract/package-summary";
import type { ImportedPackage } from "../packages/imported-package";

/** Current state of the show. Whoever changes it must update the windows afterwards. */
export interface ShowRecord {
  activePackage: ImportedPackage | null;
  cachedPackages: readonly CachedPackageSummary[];
  /** Changed by `applyProjection` and `applyConsoleOption` only. */
  readonly projectionState: ProjectionV1State;
  /**
   * Revision of the picture in the projection windows. It only increases, so that reports about an older picture can be
   * ignored. Changed by `applyProjection` and `outputChanged` only.
   */
  readonly projectionRenderRevision: number;
  /** Actions that the phones couldn't receive and that the recovery writer hasn't taken yet. */
  pendingOfflineEvidence: readonly LocalProjectionOfflineEvent[];

  /** The program is quitting. Never reset. */
  quitDraining: boolean;
  /** The next quit request is granted. */
  quitReady: boolean;
  packageActivationRunning: boolean;
  /** Settles as soon as the stage has the corrected script that is being saved. Never rejects. */
  scriptReplacement: Promise<unknown> | null;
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
    pendingOfflineEvidence: [],
    quitDraining: false,
    quitReady: false,
    packageActivationRunning: false,
    scriptReplacement: null,
    cacheRestoreStatus: "idle",
    recoveryPersistenceHealthy: true,
    cloudIntegrationAvailable: false,
  };
}
