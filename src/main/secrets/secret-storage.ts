import type { SealedPart } from "../../shell/contract";
import type { TextPiece } from "./secret-namespace";

export type OpenedSecret = {
  readonly plaintext: string;
  /** The value was sealed in an older way: seal it again and store that. */
  readonly shouldReEncrypt: boolean;
};

/** Seals secrets under a key that the system holds. May fail with SecureStorageUnavailableError. */
export type SecretStorage = {
  /** Whether values can be sealed and opened now. */
  isAvailable(): Promise<boolean>;
  encrypt(plaintext: string): Promise<Uint8Array>;
  decrypt(sealed: Uint8Array): Promise<OpenedSecret>;
  /** For a text so long that sealing it in one go would hold up the show. The parts come in any order. */
  encryptInParts(plaintext: Iterable<TextPiece>): AsyncIterable<SealedPart>;
  /** Fails when the value does not open. */
  assertOpens(sealed: AsyncIterable<Uint8Array>): Promise<void>;
};

/** The system did not do its part. It may do so later. */
export class SecureStorageUnavailableError extends Error {
  override readonly name = "SecureStorageUnavailableError";

  constructor(readonly reason: "timeout" | "native_operation_failed" = "native_operation_failed") {
    super("Orrivane Cue Vezevod secure storage is temporarily unavailable.");
  }
}
