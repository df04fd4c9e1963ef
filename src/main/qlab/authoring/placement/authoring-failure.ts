import type { QlabAuthoringActionCode } from "@lanternquill/projection-core/support/support-codes";
import type { QlabStopReason } from "../../../../common/qlab/authoring-records";

/** Captions could not be written. The message is one sentence for the operator. */
export class AuthoringFailure extends Error {
  override readonly name = "AuthoringFailure";
  constructor(
    readonly code: QlabAuthoringActionCode,
    message: string,
    cause?: unknown,
    readonly reason?: QlabStopReason,
  ) {
    super(message, cause === undefined ? undefined : { cause });
  }
}
