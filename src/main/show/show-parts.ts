import type { LocalProjectionOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import type { DodazezevActionResult } from "../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../common/contract/package-summary";
import type { ImportedPackage } from "../packages/imported-package";

// What the running show needs from its parts on this computer. Each interface is as small as possible, so that the
// parts can be built and tested separately.

/** Decides who may run the active show. */
export interface ShowAccess {
  snapshot(): DodazezevSnapshot["dozAccess"];
  /** Set if the cloud has refused the last password after the show had been unlocked with it. */
  lateRefusal(): DodazezevSnapshot["dozRefusal"];
  /** Whether the operator may step through the cues and open outputs. */
  allowsLocal(): boolean;
  unlockPending(): boolean;
  /** The end of the show isn't saved on this computer yet. The phones may receive it later. */
  endCleanupPending(): boolean;
  endRecoveryFailed(): boolean;
  /**
   * Resolves when the next show can begin: the last one has ended on this computer and, unless that takes too long, for
   * the audience of the next one. Also resolves if that has failed.
   */
  whenEnded(audience: "phones" | "local"): Promise<void>;
  /** Whether a restart needs no password. */
  durableReceiptHeld(): boolean;
  unlock(password: string): Promise<DodazezevActionResult>;
  /** Cancels the unlock in progress. */
  cancel(): Promise<void>;
  /** The phones will be connected as soon as the account is online again. */
  waitsForCloud(): boolean;
  /** Connects the phones again with the password that the operator gave last. */
  recoverCloudAdmission(): Promise<boolean>;
  /** "ready" if the phones are connected, otherwise what is missing. */
  prepareGoLive(): "ready" | "offline" | "password" | "connecting";
  /** Disconnects the phones. Resolves to false if the show, the account or the access has changed meanwhile. */
  startLocalOnly(): Promise<boolean>;
  /** Resolves to true when the end of the show is saved here and confirmed by the cloud. */
  end(): Promise<boolean>;
  /** Locks the show. Resolves to true when that is saved. */
  leave(): Promise<boolean>;
  /** Disconnects the phones. The projection continues. */
  disconnectCloud(): Promise<void>;
  /** Call this after every change of the account and of the connection to the phones. */
  reconcileCloudRecovery(): void;
  /** Throws while the end of a show is being saved. */
  activate(imported: ImportedPackage): void;
  /** Call this when the script was corrected. The operator stays admitted. */
  rebindTextOnlyPackage(imported: ImportedPackage): void;
}

export type PackageRecoveryStateUpdate = {
  readonly packageId: string;
  readonly revisionId: string;
  readonly activeCue: number;
  readonly blackoutActive: boolean;
  readonly dozAdmitted: boolean;
  /** Oldest first. */
  readonly offlineEvents: readonly LocalProjectionOfflineEvent[];
};

export type RecoveryStateResult =
  | { readonly updated: true }
  | {
      readonly updated: false;
      readonly reason: "secure_storage_unavailable" | "active_package_missing" | "package_replaced";
    };

/** The part of the encrypted cache that contains the state of the running show. */
export interface RecoveryStateStore {
  noteRecoveryState(update: PackageRecoveryStateUpdate): void;
  updateRecoveryState(update: PackageRecoveryStateUpdate): Promise<RecoveryStateResult>;
}

/** Opens packages from the cache. */
export interface CachedPackages {
  listCached(): Promise<readonly CachedPackageSummary[]>;
  /** Resolves to null if the cache is empty. */
  restoreActive(): Promise<ImportedPackage | null>;
  /** Resolves to null if the package isn't in the cache. `prepare` runs before the cache marks it as the open one. */
  restoreCached(
    packageId: string,
    prepare?: (candidate: ImportedPackage) => Promise<void>,
  ): Promise<ImportedPackage | null>;
}

/** Saves where the show stands. */
export interface RecoveryWriter {
  enqueue(update: PackageRecoveryStateUpdate): void;
  /** Resolves to true if nothing is left to write. */
  flush(limitMs?: number): Promise<boolean>;
  reset(): void;
}

/** The time in which the active package may be run. */
export interface AdmissionWindow {
  activate(imported: ImportedPackage): void;
  isValid(): boolean;
  /**
   * Ignores all earlier dates if this computer's clock agrees with the cloud service's time, which is in ms since 1970.
   */
  trustServiceTime(serviceTimeMs: number): void;
}

export interface DiagnosticsLog {
  record(operation: string, result: string, supportCode?: string): void;
  observeState(snapshot: DodazezevSnapshot): void;
  flush(): Promise<void>;
}
