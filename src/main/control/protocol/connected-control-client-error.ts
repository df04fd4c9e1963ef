import type {
  CONTROL_FAILURE_KINDS,
  CONTROL_STAGES,
} from "@lanternquill/projection-core/support/support-codes";
import type { TransportFailure } from "../../cloud/exchange/exchange-error";

export type ControlFailureKind =
  | (typeof CONTROL_FAILURE_KINDS)[number]
  /** The service is too old for admission ids. The log has no code for this kind. */
  | "admission_contract_unsupported";

export type ControlStage = (typeof CONTROL_STAGES)[number];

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
