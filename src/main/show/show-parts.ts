import type { LocalProjectionOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import type { DodazezevActionResult } from "../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../common/contract/package-summary";
import type { ImportedPackage } from "../packages/imported-package";

// What the running show asks of its parts on this computer: no more than that, so that each can be built and
// tested on its own.

/** Who may run the active show. */
export interface ShowAccess {
  snapshot(): DodazezevSnapshot["dozAccess"];
  /** Cues may be stepped and outputs opened. */
  allowsLocal(): boolean;
  unlockPending(): boolean;
  /** The end of the show is not saved on this computer yet. The phones may hear of it later. */
  endCleanupPending(): boolean;
  endRecoveryFailed(): boolean;
  /** Resolves when no end of a show is being saved, whether that has succeeded or not. */
  whenEndSaved(): Promise<void>;
  /** The admission outlives a restart. */
  durableReceiptHeld(): boolean;
  unlock(password: string): Promise<DodazezevActionResult>;
  /** Gives up an unlock that is under way. */
  cancel(): Promise<void>;
  /** The phones will be asked for as soon as the account can be reached again. */
  waitsForCloud(): boolean;
  /** Wins the phones back with the password that the operator has given. */
  recoverCloudAdmission(): Promise<boolean>;
  /** Whether the phones are ready, else what is missing. */
  prepareGoLive(): "ready" | "offline" | "password" | "connecting";
  /** Lets the phones go. False when show, account or access changed meanwhile. */
  startLocalOnly(): Promise<boolean>;
  /** True when the End is written down here and confirmed by the cloud. */
  end(): Promise<boolean>;
  /** True when the lost admission is written down. */
  leave(): Promise<boolean>;
  /** Lets the phones go. The projection runs on. */
  disconnectCloud(): Promise<void>;
  /** To be called after every change of the account and of the connection to the phones. */
  reconcileCloudRecovery(): void;
  /** Throws while an End is being cleaned up. */
  activate(imported: ImportedPackage): void;
  /** The running show has got corrected texts: whoever may run it goes on. */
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

/** The encrypted cache, as far as the running show is written down in it. */
export interface RecoveryStateStore {
  noteRecoveryState(update: PackageRecoveryStateUpdate): void;
  updateRecoveryState(update: PackageRecoveryStateUpdate): Promise<RecoveryStateResult>;
}

/** The way back to the packages in the cache. */
export interface CachedPackages {
  listCached(): Promise<readonly CachedPackageSummary[]>;
  /** Null when the cache is empty. */
  restoreActive(): Promise<ImportedPackage | null>;
  /** Null when the cache lacks the package. `prepare` runs before the cache switches to it. */
  restoreCached(
    packageId: string,
    prepare?: (candidate: ImportedPackage) => Promise<void>,
  ): Promise<ImportedPackage | null>;
}

/** Writes down where the show stands. */
export interface RecoveryWriter {
  enqueue(update: PackageRecoveryStateUpdate): void;
  /** True when nothing is left to write. */
  flush(limitMs?: number): Promise<boolean>;
  reset(): void;
}

/** The time in which the active package may be run. */
export interface AdmissionWindow {
  activate(imported: ImportedPackage): void;
  isValid(): boolean;
}

export interface DiagnosticsLog {
  record(operation: string, result: string, supportCode?: string): void;
  observeState(snapshot: DodazezevSnapshot): void;
  flush(): Promise<void>;
}
