import { createCipheriv, createDecipheriv, type DecipherGCM, randomBytes } from "node:crypto";
import type { SealedPart } from "./contract";

// Format of an encrypted value: version, nonce, authentication tag, encrypted text.

const CIPHER = "aes-256-gcm";
const VERSION = 1;
const NONCE_START = 1;
const TAG_START = NONCE_START + 12;
const TEXT_START = TAG_START + 16;

const NOT_SEALED_HERE = "This value was not sealed by this program.";

/** Encrypts a text in pieces of any length, as strings or UTF-8. */
export function* sealInParts(
  key: Uint8Array,
  plaintext: Iterable<string | Uint8Array>,
): Generator<SealedPart> {
  const nonce = randomBytes(TAG_START - NONCE_START);
  const cipher = createCipheriv(CIPHER, key, nonce);
  let position = TEXT_START;
  for (const piece of plaintext) {
    const bytes = typeof piece === "string" ? cipher.update(piece, "utf8") : cipher.update(piece);
    yield { position, bytes };
    position += bytes.length;
  }
  cipher.final();
  // The tag is only known at the end, but is stored before the text.
  yield { position: 0, bytes: Buffer.concat([Buffer.of(VERSION), nonce, cipher.getAuthTag()]) };
}

export function seal(key: Uint8Array, plaintext: string): Uint8Array {
  const parts = [...sealInParts(key, [plaintext])].sort((a, b) => a.position - b.position);
  return Buffer.concat(parts.map(({ bytes }) => bytes));
}

export function open(key: Uint8Array, sealed: Uint8Array): string {
  const decipher = startOpening(key, sealed);
  return Buffer.concat([decipher.update(sealed.subarray(TEXT_START)), decipher.final()]).toString("utf8");
}

/** Rejects if the value can't be decrypted. The first part must contain the whole header before the text. */
export async function assertOpens(key: Uint8Array, sealed: AsyncIterable<Uint8Array>): Promise<void> {
  let decipher: DecipherGCM | null = null;
  for await (const part of sealed) {
    const text = decipher ? part : part.subarray(TEXT_START);
    decipher ??= startOpening(key, part);
    decipher.update(text);
  }
  if (!decipher) throw new Error(NOT_SEALED_HERE);
  decipher.final();
}

function startOpening(key: Uint8Array, start: Uint8Array): DecipherGCM {
  if (start[0] !== VERSION || start.length < TEXT_START) {
    throw new Error(NOT_SEALED_HERE);
  }
  const decipher = createDecipheriv(CIPHER, key, start.subarray(NONCE_START, TAG_START));
  decipher.setAuthTag(start.subarray(TAG_START, TEXT_START));
  return decipher;
}
