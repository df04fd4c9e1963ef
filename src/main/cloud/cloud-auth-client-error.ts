import type { TransportFailure } from "./exchange/exchange-error";

type CloudAuthFailureKind = "invalid_response" | "invalid_credential" | "transient";

export type CloudAuthStage =
  | "unknown"
  | "firebase_config"
  | "grant_redeem"
  | "firebase_exchange_request"
  | "firebase_exchange_response"
  | "firebase_refresh"
  | "package_list"
  | "offline_admission"
  | "native_session_revoke"
  | "package_download";

interface CloudAuthFailure {
  readonly stage?: CloudAuthStage;
  readonly httpStatus?: number | null;
  /** Dotted paths of known fields, without their values. At most 8. */
  readonly invalidFields?: readonly string[];
  readonly transportFailure?: TransportFailure | null;
}

/** A request to the cloud service has failed, or its reply can't be trusted. */
export class CloudAuthClientError extends Error {
  override readonly name = "CloudAuthClientError";
  readonly stage: CloudAuthStage;
  readonly httpStatus: number | null;
  readonly invalidFields: readonly string[];
  readonly transportFailure: TransportFailure | null;

  constructor(
    readonly kind: CloudAuthFailureKind,
    {
      stage = "unknown",
      httpStatus = null,
      invalidFields = [],
      transportFailure = null,
    }: CloudAuthFailure = {},
  ) {
    super("Orrivane Cue Vezevod cloud authentication failed.");
    this.stage = stage;
    this.httpStatus = httpStatus;
    this.invalidFields = invalidFields;
    this.transportFailure = transportFailure;
  }
}
