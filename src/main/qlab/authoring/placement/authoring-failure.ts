import type { QlabAuthoringActionCode } from "@lanternquill/projection-core/support/support-codes";

/** Why captions were not placed, in one sentence for the operator. */
export class AuthoringFailure extends Error {
  override readonly name = "AuthoringFailure";
  constructor(
    readonly code: QlabAuthoringActionCode,
    message: string,
    /** What failed in the conversation with QLab. */
    cause?: unknown,
  ) {
    super(message, cause === undefined ? undefined : { cause });
  }
}
