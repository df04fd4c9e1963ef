import type { TransportFailure } from "../../cloud/exchange/exchange-error";

export type ControlFailureKind =
  /** The service refuses the request for another reason, or names an address that cannot be trusted. */
  | "invalid_response"
  /** The lease is no longer valid. During admission: the password is wrong. */
  | "invalid_credential"
  /** Another operator holds the show. */
  | "lease_replaced"
  /** The service can't be reached, or the answer makes no sense. The next one may. */
  | "transient"
  /** One command was refused. The lease is still valid. */
  | "command_conflict"
  /** The service is too old for admission ids. */
  | "admission_contract_unsupported"
  | "app_update_required"
  /** Nobody is signed in any more. */
  | "account_required";

export type ControlStage =
  | "lease_admission"
  | "lease_renewal"
  | "target_activate"
  | "target_release"
  | "publish"
  | "subscribe"
  | "unknown";

export interface ControlFailure {
  readonly stage?: ControlStage;
  readonly httpStatus?: number | null;
  readonly transportFailure?: TransportFailure | null;
  readonly retryAfterMs?: number | null;
  /** Why a command was refused. */
  readonly commandCode?: string | null;
  /** Revision of the script on the phones, if that was the reason. */
  readonly currentContentRevision?: number | null;
}

/** A request to the control channel has failed. */
export class ConnectedControlClientError extends Error {
  override readonly name = "ConnectedControlClientError";
  readonly stage: ControlStage;
  readonly httpStatus: number | null;
  readonly transportFailure: TransportFailure | null;
  /** Delay that the service asks for before the next request. */
  readonly retryAfterMs: number | null;
  readonly commandCode: string | null;
  readonly currentContentRevision: number | null;

  constructor(
    readonly kind: ControlFailureKind,
    {
      stage = "unknown",
      httpStatus = null,
      transportFailure = null,
      retryAfterMs = null,
      commandCode = null,
      currentContentRevision = null,
    }: ControlFailure = {},
  ) {
    super("Orrivane Cue Vezevod connected control failed.");
    this.stage = stage;
    this.httpStatus = httpStatus;
    this.transportFailure = transportFailure;
    this.retryAfterMs = retryAfterMs;
    this.commandCode = commandCode;
    this.currentContentRevision = currentContentRevision;
  }
}
