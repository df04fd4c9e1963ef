/**
 * Refusals to build a pack share one error class, whose `code` tells the causes apart without
 * reading the message.
 */
export type QlabProjectionPackErrorCode =
  | "qlab_projection_pack_options_invalid"
  | "qlab_projection_pack_payload_invalid"
  | "qlab_projection_pack_no_lines"
  | "qlab_projection_pack_no_exportable_rows";

export class QlabProjectionPackError extends Error {
  override readonly name = "QlabProjectionPackError";

  constructor(
    readonly code: QlabProjectionPackErrorCode,
    message: string,
  ) {
    super(message);
  }
}
