import type { DodazezevActionCode } from "../../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";

type PhoneControl = DodazezevSnapshot["phoneControl"];

export type ControlCommandType =
  | "show_live"
  | "move_to_sequence"
  | "viewer_blackout"
  | "viewer_hide_character_names"
  | "viewer_show_previous_line";

/** Content of a command for the audience's phones. */
export type ControlCommandInput = {
  readonly index?: number;
  readonly lineId?: string | null;
  readonly payload?: Readonly<Record<string, unknown>>;
};

/** The show that the phones follow. */
export type ControlledShow = {
  readonly jobId: string;
  readonly packageId: string;
  readonly sourceRevisionId: string;
  readonly packageCreatedAt: string;
};

/** How the station asks the cloud for control of the phones. */
export type ControlAdmission = {
  /** The same for all attempts with one password. */
  readonly admissionId: string;
  /** May take the phones from another operator. */
  readonly replaceExisting: boolean;
  readonly allowLegacyAdmission: boolean;
  /** The phones continue a show that is live on this computer already. */
  readonly resumeLocalLive: boolean;
};

export type ControlAnswer =
  | { readonly ok: true }
  | {
      readonly ok: false;
      readonly code: Exclude<DodazezevActionCode, "ok">;
      readonly diagnosticCode?: string | undefined;
      /** The cloud can't be reached, so the password may be checked on this computer. */
      readonly offlineAdmissionAllowed?: boolean | undefined;
    };

/** Whether QLab may control the show, as reported by the cloud on this connection. */
export type QlabPermission = "unknown" | "allowed" | "refused";

/** The connection to the audience's phones. */
export interface ControlSession {
  connect(show: ControlledShow, password: string, admission: ControlAdmission): Promise<ControlAnswer>;
  /** The lease is lost for good. Only the operator can connect the phones again. */
  hasTerminalAuthorityFailure(): boolean;
  /** After a crash, the connection waits until the lease of the previous run has expired. */
  waitsForOldLease(): boolean;
  snapshot(): Omit<PhoneControl, "requiresUnlock">;
  requiresUnlock(): boolean;
  endStatus(): { readonly unconfirmed: boolean; readonly retryAvailable: boolean };
  /** End Show is in progress or can be repeated. Nothing else may change the show until then. */
  endBlocksMutation(): boolean;
  /** End of the intermission that the operator asked for last, confirmed or not. In ms since 1970. */
  intermissionEnd(): number | null;
  /** `until` is in ms since 1970. Null ends the intermission. */
  setIntermission(until: number | null): Promise<boolean>;
  /** Queues a change for the phones. Never throws. */
  publishLocalState(type: ControlCommandType, input: ControlCommandInput): void;
  /** Resolves when the phones have received all changes so far, or can't be reached. */
  whenPublished(): Promise<void>;
  /** "unknown" while the connection is lost. */
  qlabPermission(): QlabPermission;
  endShow(): Promise<boolean>;
  disconnect(): Promise<void>;
}

export const NO_PHONES: ReturnType<ControlSession["snapshot"]> = {
  status: "disconnected",
  resyncStatus: "none",
  leaseGeneration: null,
  viewerCount: 0,
  cloudAckIndex: null,
  cloudPendingIndex: null,
  cloudLive: null,
  cloudBlackout: null,
  intermissionUntil: null,
  lastCloudEvent: null,
};

/** Used without a cloud service: no phones are connected. */
export const idleControlSession: ControlSession = {
  connect: async () => ({ ok: false, code: "cloud_not_connected", offlineAdmissionAllowed: true }),
  hasTerminalAuthorityFailure: () => false,
  waitsForOldLease: () => false,
  snapshot: () => NO_PHONES,
  requiresUnlock: () => true,
  endStatus: () => ({ unconfirmed: false, retryAvailable: false }),
  endBlocksMutation: () => false,
  intermissionEnd: () => null,
  setIntermission: async () => false,
  publishLocalState: () => undefined,
  whenPublished: async () => undefined,
  qlabPermission: () => "unknown",
  endShow: async () => true,
  disconnect: async () => undefined,
};
