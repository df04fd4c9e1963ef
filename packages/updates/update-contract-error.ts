/**
 * Lists the reasons for refusing an update target, version or feed, which UpdateContractError
 * carries as its code.
 */
export type UpdateContractErrorCode =
  | "update_target_unsupported"
  | "update_version_invalid"
  | "update_feed_size_invalid"
  | "update_feed_json_invalid"
  | "update_feed_schema_invalid"
  | "update_target_mismatch"
  | "update_key_untrusted"
  | "update_signature_invalid"
  | "update_key_invalid"
  | "update_feed_window_invalid"
  | "update_archive_url_invalid"
  | "update_feed_replayed"
  | "update_rollback_invalid";

export class UpdateContractError extends Error {
  override readonly name = "UpdateContractError";
  constructor(readonly code: UpdateContractErrorCode) {
    // The message is the same for each reason, so callers have to tell failures apart by `code`.
    super("Orrivane Cue Vezevod update feed is invalid.");
  }
}
