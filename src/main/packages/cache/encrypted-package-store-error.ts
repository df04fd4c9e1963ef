export type EncryptedPackageStoreErrorCode =
  | "app_update_required"
  | "cache_envelope_invalid"
  | "cache_authentication_failed"
  | "cache_key_invalid"
  | "cache_payload_missing"
  | "cache_digest_invalid"
  | "cache_metadata_invalid"
  | "cache_identity_invalid"
  | "cache_source_mismatch"
  | "cache_stale_package"
  | "cache_content_update_structure_changed"
  | "secure_storage_unavailable";

/** An error of the package cache. */
export class EncryptedPackageStoreError extends Error {
  override readonly name = "EncryptedPackageStoreError";

  constructor(
    readonly code: EncryptedPackageStoreErrorCode,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}
