import type { AUTH_FAILURE_KINDS, AUTH_STAGES } from "@lanternquill/projection-core/support/support-codes";
import type { TransportFailure } from "./exchange/exchange-error";

export type CloudAuthStage = (typeof AUTH_STAGES)[number];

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
    readonly kind: (typeof AUTH_FAILURE_KINDS)[number],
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
