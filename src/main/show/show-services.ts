import type { LocalProjectionOfflineEvent } from "@lanternquill/projection-core/session/offline-ledger";
import type { DodazezevActionCode, DodazezevActionResult } from "../../common/contract/action-result";
import type { CloudPackages } from "../../common/contract/cloud-packages";
import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import type { CachedPackageSummary } from "../../common/contract/package-summary";
import type { ImportedPackage } from "../packages/imported-package";

// What the running show asks of the services beside it: no more than that, so that each can be built and
// tested on its own.

/** Who may run the active show. */
export interface ShowAccess {
  snapshot(): DodazezevSnapshot["dozAccess"];
  /** Cues may be stepped and outputs opened. */
  allowsLocal(): boolean;
  unlockPending(): boolean;
  /** An End is running, or could not be written down. */
  endCleanupPending(): boolean;
  endRecoveryFailed(): boolean;
  /** The admission outlives a restart. */
  durableReceiptHeld(): boolean;
  unlock(password: string): Promise<DodazezevActionResult>;
  /** Gives up an unlock that is under way. */
  cancel(): Promise<void>;
  /** Whether the phones are ready, else what is missing. */
  prepareGoLive(): "ready" | "offline" | "password" | "connecting";
  /** Lets the phones go. False when show, account or access changed meanwhile. */
  startLocalOnly(): Promise<boolean>;
  /** True when the End is written down here and confirmed by the cloud. */
  end(): Promise<boolean>;
  /** True when the lost admission is written down. */
  leave(): Promise<boolean>;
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

type PhoneControl = DodazezevSnapshot["phoneControl"];

export type ControlCommandType =
  | "show_live"
  | "move_to_sequence"
  | "viewer_blackout"
  | "viewer_hide_character_names"
  | "viewer_show_previous_line";

/** What a command for the audience's phones carries. */
export type ControlCommandInput = {
  readonly index?: number;
  readonly lineId?: string | null;
  readonly payload?: Readonly<Record<string, unknown>>;
};

/** The show whose phones are to follow. */
export type ControlledShow = {
  readonly jobId: string;
  readonly packageId: string;
  readonly sourceRevisionId: string;
  readonly packageCreatedAt: string;
};

export type ControlAdmission = {
  /** The same for every try with one password. */
  readonly admissionId: string;
  /** Takes the phones over from another operator. */
  readonly replaceExisting: boolean;
  readonly allowLegacyAdmission: boolean;
  /** A show that is live already goes on for the phones. */
  readonly resumeLocalLive: boolean;
};

export type ControlAnswer =
  | { readonly ok: true }
  | {
      readonly ok: false;
      readonly code: Exclude<DodazezevActionCode, "ok">;
      readonly diagnosticCode?: string | undefined;
      /** The cloud could not be asked, so the password may be checked here. */
      readonly offlineAdmissionAllowed?: boolean | undefined;
    };

/** The connection to the audience's phones. */
export interface ControlSession {
  connect(show: ControlledShow, password: string, admission: ControlAdmission): Promise<ControlAnswer>;
  /** The cloud has taken the phones away: only the operator can ask for them again. */
  hasTerminalAuthorityFailure(): boolean;
  snapshot(): Omit<PhoneControl, "requiresUnlock">;
  requiresUnlock(): boolean;
  endStatus(): { readonly unconfirmed: boolean; readonly retryAvailable: boolean };
  /** An End is running or may be tried again: nothing else may change the show. */
  endBlocksMutation(): boolean;
  /** Until a moment in milliseconds since 1970; null ends the intermission. */
  setIntermission(until: number | null): Promise<boolean>;
  /** Queues a change; never fails. */
  publishLocalState(type: ControlCommandType, input: ControlCommandInput): void;
  endShow(): Promise<boolean>;
  disconnect(): Promise<void>;
}

export interface CloudAccount {
  snapshot(): {
    readonly status: DodazezevSnapshot["cloudStatus"];
    readonly persistence: DodazezevSnapshot["cloudPersistence"];
    readonly restoreFailure?: DodazezevSnapshot["cloudAuthRestoreFailure"] | undefined;
  };
  accountEmail(): string | null;
  /** Never shown to a window. */
  accountIdentity(): string | null;
}

export interface CloudPackageLibrary {
  /** As the controller window shows it. */
  snapshot(): Omit<CloudPackages, "operatorUpdate">;
}

/** Corrections of the text that reach a show while it runs. */
export interface SubtitleUpdates {
  readonly busy: boolean;
  snapshot(): CloudPackages["operatorUpdate"];
}

export interface SoftwareUpdates {
  installationBusy(): boolean;
  /** Fields that have a default in the snapshot may be missing. */
  snapshot(): Omit<DodazezevSnapshot["update"], "candidateId" | "canInstall" | "rollbackCandidateId"> &
    Partial<Pick<DodazezevSnapshot["update"], "candidateId" | "canInstall" | "rollbackCandidateId">>;
}

export interface QlabWorkspace {
  readonly input: {
    /** A GO in QLab steps the show. */
    readonly armed: boolean;
    disarm(reason: "manual_takeover"): void;
  };
  isAuthoringBusy(): boolean;
  invalidate(reason: "source_changed"): void;
  reconcile(): void;
  dispose(): Promise<void>;
}

export interface DiagnosticsLog {
  record(operation: string, result: string, supportCode?: string): void;
  observeState(snapshot: DodazezevSnapshot): void;
  flush(): Promise<void>;
}
