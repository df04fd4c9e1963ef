import type { SealedPart } from "../../shell/contract";
import type { TextPiece } from "./secret-namespace";

export type OpenedSecret = {
  readonly plaintext: string;
  /** The value has an outdated encryption. Encrypt it again and store the result. */
  readonly shouldReEncrypt: boolean;
};

/**
 * Encrypts secrets with a key that the system stores. All functions may reject with a SecureStorageUnavailableError.
 */
export type SecretStorage = {
  /** Whether values can be encrypted and decrypted now. */
  isAvailable(): Promise<boolean>;
  encrypt(plaintext: string): Promise<Uint8Array>;
  decrypt(sealed: Uint8Array): Promise<OpenedSecret>;
  /** Encrypts a long text in parts, so that a live show isn't interrupted. The parts may come in any order. */
  encryptInParts(plaintext: Iterable<TextPiece>): AsyncIterable<SealedPart>;
  /** Rejects if the value can't be decrypted. */
  assertOpens(sealed: AsyncIterable<Uint8Array>): Promise<void>;
};

/** The system's secure storage failed. A later attempt may succeed. */
export class SecureStorageUnavailableError extends Error {
  override readonly name = "SecureStorageUnavailableError";

  constructor(readonly reason: "timeout" | "native_operation_failed" = "native_operation_failed") {
    super("Orrivane Cue Vezevod secure storage is temporarily unavailable.");
  }
}
