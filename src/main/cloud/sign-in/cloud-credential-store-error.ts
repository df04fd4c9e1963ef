export type CredentialStage =
  | "unspecified"
  | "availability"
  | "directory"
  | "staging"
  | "encryption"
  | "write"
  | "commit"
  | "decryption"
  | "payload";

/** The account's credential couldn't be saved or read. */
export class CloudCredentialStoreError extends Error {
  override readonly name = "CloudCredentialStoreError";

  /** "invalid": the file exists, but this program can't use it. */
  constructor(
    readonly code: "secure_storage_unavailable" | "invalid",
    readonly stage: CredentialStage = "unspecified",
  ) {
    super("Orrivane Cue Vezevod cloud credential storage failed.");
  }
}
