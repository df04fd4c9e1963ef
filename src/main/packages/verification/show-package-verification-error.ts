export type ShowPackageVerificationErrorCode =
  | "package_entry_missing"
  | "package_json_invalid"
  | "package_contract_invalid"
  | "package_manifest_noncanonical"
  | "package_manifest_digest"
  | "package_signing_key_untrusted"
  | "package_signing_key_invalid"
  | "package_signature_invalid"
  | "dodazezev_version_invalid"
  | "package_dodazezev_too_old"
  | "package_expired"
  | "package_clock_before_creation"
  | "package_clock_rollback"
  | "package_entry_unlisted"
  | "package_entry_digest"
  | "package_source_language";

/** The archive is readable, but isn't a show that this computer may run now. */
export class ShowPackageVerificationError extends Error {
  override readonly name = "ShowPackageVerificationError";

  constructor(
    readonly code: ShowPackageVerificationErrorCode,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

const WRONG_DATE_CODES = ["package_clock_rollback", "package_clock_before_creation"];

/** Whether the package was refused because this computer's clock is behind, or has gone back. */
export function isWrongDate(error: unknown): boolean {
  return error instanceof ShowPackageVerificationError && WRONG_DATE_CODES.includes(error.code);
}
