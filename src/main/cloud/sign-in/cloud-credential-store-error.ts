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

/** The account could not be kept, or not be read again. */
export class CloudCredentialStoreError extends Error {
  override readonly name = "CloudCredentialStoreError";

  /** "invalid": there is a credential, but none that this program could use. */
  constructor(
    readonly code: "secure_storage_unavailable" | "invalid",
    readonly stage: CredentialStage = "unspecified",
  ) {
    super("Orrivane Cue Vezevod cloud credential storage failed.");
  }
}
