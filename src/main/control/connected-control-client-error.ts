import type { TransportFailure } from "../cloud/exchange/exchange-error";

export type ControlFailureKind =
  /** A reply or an address that cannot be trusted. */
  | "invalid_response"
  /** The lease is not good any more; at the admission: a wrong password. */
  | "invalid_credential"
  /** Another operator holds the show. */
  | "lease_replaced"
  | "transient"
  /** One command was refused; the lease stays. */
  | "command_conflict"
  /** A service from before admissions had ids. */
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

interface ControlFailure {
  readonly stage?: ControlStage;
  readonly httpStatus?: number | null;
  readonly transportFailure?: TransportFailure | null;
  readonly retryAfterMs?: number | null;
  /** Why a command was refused. */
  readonly commandCode?: string | null;
  /** Of the texts that the phones show, where that was the reason. */
  readonly currentContentRevision?: number | null;
}

/** The control channel did not do what was asked of it, or cannot be trusted to. */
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
