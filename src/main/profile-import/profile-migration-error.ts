/**
 * Gives each failure of an import a fixed code, which the error carries as a field and in its
 * message. Validation codes are combined from a step, an optional middle part and a fault, while
 * the others are listed singly.
 */
export type ValidationStep = "SETTINGS" | "CREDENTIALS" | "ACTIVE_CACHE" | "PENDING_CACHE";
export type ValidationFault = "PERMISSION" | "STORAGE_UNAVAILABLE" | "INVALID" | "UNAVAILABLE";

/**
 * CREDENTIALS, _DECRYPTION and INVALID give CREDENTIALS_DECRYPTION_INVALID, for example.
 */
export type ProfileMigrationErrorCode =
  | `${ValidationStep}${"" | "_DECRYPTION" | "_PAYLOAD"}_${ValidationFault}`
  | "SESSION_TOO_LATE"
  | "SESSION_OPEN"
  | "SOURCE_RUNNING"
  | "WRONG_FOLDER"
  | "CREDENTIAL_INVALID"
  | "INVALID_ROOT"
  | "UNSAFE_ANCESTOR"
  | "UNSAFE_DIRECTORY"
  | "NOT_DIRECTORY"
  | "UNSAFE_FILE"
  | "FILE_CHANGED"
  | "UNSAFE_ENTRY"
  | "LIMIT"
  | "JOURNAL_LIMIT"
  | "JOURNAL_SEQUENCE"
  | "JOURNAL_INVALID"
  | "RENAME_DESTINATION_EXISTS"
  | "PREVIOUS_ATTEMPT"
  | "UNKNOWN_ATTEMPT"
  | "POSSIBLE_MUTATION"
  | "RETAINED_ATTEMPT_LIMIT"
  | "SOURCE_EMPTY"
  | "DESTINATION_CONFLICT"
  | "SOURCE_CHANGED"
  | "VALIDATOR_CHANGED_STORE_SET"
  | "INPUT_CHANGED"
  | "INSTALLED_CHANGED"
  | "INSTALL_ROLLED_BACK"
  | "ROLLBACK_UNKNOWN_STATE"
  | "ROLLBACK_DUPLICATE"
  | "ROLLBACK_CHANGED";

/** An error of the import. The operator can report its message to support. */
export class ProfileMigrationError extends Error {
  override readonly name = "ProfileMigrationError";
  constructor(
    readonly code: ProfileMigrationErrorCode,
    options?: ErrorOptions,
  ) {
    super(`PROFILE_MIGRATION_${code}`, options);
  }
}

/**
 * Narrows the condition for the compiler after the call. It passes no cause, so code that has
 * caught an error constructs ProfileMigrationError itself.
 */
export function demand(isMet: boolean, code: ProfileMigrationErrorCode): asserts isMet {
  if (!isMet) throw new ProfileMigrationError(code);
}
