import type { DodazezevActionCode } from "../../../common/contract/action-result";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";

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

/** Whether the show lets QLab lead it, as the cloud has told on this connection. */
export type QlabPermission = "unknown" | "allowed" | "refused";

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
  /** End that the operator asked for last, whether or not the phones have confirmed it. In ms since 1970. */
  intermissionEnd(): number | null;
  /** Until a moment in milliseconds since 1970; null ends the intermission. */
  setIntermission(until: number | null): Promise<boolean>;
  /** Queues a change; never fails. */
  publishLocalState(type: ControlCommandType, input: ControlCommandInput): void;
  /** "unknown" again as soon as the connection is lost. */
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

/** No phone follows, so none has to be told of an end. */
export const idleControlSession: ControlSession = {
  connect: async () => ({ ok: false, code: "cloud_not_connected", offlineAdmissionAllowed: true }),
  hasTerminalAuthorityFailure: () => false,
  snapshot: () => NO_PHONES,
  requiresUnlock: () => true,
  endStatus: () => ({ unconfirmed: false, retryAvailable: false }),
  endBlocksMutation: () => false,
  intermissionEnd: () => null,
  setIntermission: async () => false,
  publishLocalState: () => undefined,
  qlabPermission: () => "unknown",
  endShow: async () => true,
  disconnect: async () => undefined,
};
