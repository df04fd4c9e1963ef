export type ProfileMigrationErrorCode =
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

/** The message is what the operator can tell support: "PROFILE_MIGRATION_" and the code. */
export class ProfileMigrationError extends Error {
  override readonly name = "ProfileMigrationError";
  constructor(readonly code: ProfileMigrationErrorCode) {
    super(`PROFILE_MIGRATION_${code}`);
  }
}

export function demand(isMet: boolean, code: ProfileMigrationErrorCode): asserts isMet {
  if (!isMet) throw new ProfileMigrationError(code);
}
