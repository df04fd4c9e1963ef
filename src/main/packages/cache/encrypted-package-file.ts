import { createCipheriv, createDecipheriv, createHash, randomBytes, randomUUID } from "node:crypto";
import { open, readFile } from "node:fs/promises";
import { setImmediate } from "node:timers/promises";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";

// Format of a package file: magic, nonce, authentication tag, encrypted archive.

const ENCRYPTED_PACKAGE_MAGIC = "LNQCACHE1";
const MAGIC_OF_LATER_FORMAT = /^LNQCACHE[2-9]$/;
const MAGIC_BYTES = ENCRYPTED_PACKAGE_MAGIC.length;
const NONCE_BYTES = 12;
const AUTH_TAG_BYTES = 16;
const HEADER_BYTES = MAGIC_BYTES + NONCE_BYTES + AUTH_TAG_BYTES;
const KEY_BYTES = 32;
const CIPHER = "aes-256-gcm";
/** Part of the authenticated data of every file. If it changed, no existing file could be opened. */
const AUTHENTICATION_LABEL = "lnq-pkg";

/** Large archives are processed in steps, so that the program responds during a live show. */
const STEP_BYTES = 1024 * 1024;

export const PACKAGE_FILE_EXTENSION = ".lnqcache";

/** The id is missing in files of older versions. */
export const PACKAGE_FILE_NAME =
  /^[a-f0-9]{64}(?:\.[a-f0-9]{8}-[a-f0-9]{4}-4[a-f0-9]{3}-[89ab][a-f0-9]{3}-[a-f0-9]{12})?\.lnqcache$/;

/** The name, checksum and key of a package file. */
export type PackageFileReference = {
  readonly packageFile: string;
  /** In hexadecimal. */
  readonly archiveSha256: string;
  /** In base64url. */
  readonly dataKey: string;
};

/** Creates a new name and key every time, even if the same archive is already stored. */
export function createPackageFileReference(archiveSha256: string): PackageFileReference {
  return {
    packageFile: `${archiveSha256}.${randomUUID()}${PACKAGE_FILE_EXTENSION}`,
    archiveSha256,
    dataKey: randomBytes(KEY_BYTES).toString("base64url"),
  };
}

export async function encryptArchive(
  archive: Uint8Array,
  key: Uint8Array,
  archiveSha256: string,
): Promise<Uint8Array> {
  const nonce = randomBytes(NONCE_BYTES);
  const cipher = createCipheriv(CIPHER, key, nonce, { authTagLength: AUTH_TAG_BYTES });
  cipher.setAAD(authenticatedData(archiveSha256));
  const file = Buffer.allocUnsafe(HEADER_BYTES + archive.length);
  await inSteps(archive, (step, start) => file.set(cipher.update(step), HEADER_BYTES + start));
  cipher.final();
  file.write(ENCRYPTED_PACKAGE_MAGIC, "latin1");
  file.set(nonce, MAGIC_BYTES);
  file.set(cipher.getAuthTag(), MAGIC_BYTES + NONCE_BYTES);
  return file;
}

/** Returns the archive in shared memory, where the verification thread can read it without a copy. */
export async function decryptArchive(
  file: Uint8Array,
  key: Uint8Array,
  archiveSha256: string,
): Promise<Uint8Array> {
  assertReadableEnvelope(file);
  if (file.length < HEADER_BYTES || !hasCurrentMagic(file)) {
    throw new EncryptedPackageStoreError("cache_envelope_invalid", "Encrypted package envelope is invalid.");
  }
  const tagStart = MAGIC_BYTES + NONCE_BYTES;
  const decipher = createDecipheriv(CIPHER, key, file.subarray(MAGIC_BYTES, tagStart), {
    authTagLength: AUTH_TAG_BYTES,
  });
  decipher.setAAD(authenticatedData(archiveSha256));
  decipher.setAuthTag(file.subarray(tagStart, HEADER_BYTES));
  const archive = new Uint8Array(new SharedArrayBuffer(file.length - HEADER_BYTES));
  await inSteps(file.subarray(HEADER_BYTES), (step, start) => archive.set(decipher.update(step), start));
  try {
    decipher.final();
  } catch (cause) {
    throw new EncryptedPackageStoreError(
      "cache_authentication_failed",
      "Encrypted package authentication failed.",
      { cause },
    );
  }
  return archive;
}

/** Throws for a file of a later version. Only needs the first bytes of the file. */
export function assertReadableEnvelope(file: Uint8Array): void {
  if (MAGIC_OF_LATER_FORMAT.test(magicOf(file))) {
    throw new EncryptedPackageStoreError(
      "app_update_required",
      "Update Orrivane Cue Vezevod to read this newer encrypted cache.",
    );
  }
}

export function hasCurrentMagic(file: Uint8Array): boolean {
  return magicOf(file) === ENCRYPTED_PACKAGE_MAGIC;
}

/** Reads the first bytes of a package file, which contain its format. */
export async function readFormatMark(path: string): Promise<Uint8Array> {
  const file = await open(path, "r");
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(MAGIC_BYTES), 0, MAGIC_BYTES, 0);
    return buffer.subarray(0, bytesRead);
  } finally {
    await file.close();
  }
}

export async function readArchive(
  { archiveSha256, dataKey }: PackageFileReference,
  path: string,
): Promise<Uint8Array> {
  const key = Buffer.from(dataKey, "base64url");
  if (key.length !== KEY_BYTES) {
    throw new EncryptedPackageStoreError("cache_key_invalid", "Encrypted package key is invalid.");
  }
  const archive = await decryptArchive(await readPackageFile(path), key, archiveSha256);
  if ((await digestArchive(archive)) !== archiveSha256) {
    throw new EncryptedPackageStoreError("cache_digest_invalid", "Decrypted package digest is invalid.");
  }
  return archive;
}

/** SHA-256 in hexadecimal. */
export async function digestArchive(archive: Uint8Array): Promise<string> {
  const hash = createHash("sha256");
  await inSteps(archive, (step) => hash.update(step));
  return hash.digest("hex");
}

async function readPackageFile(path: string): Promise<Uint8Array> {
  try {
    return await readFile(path);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "ENOENT") throw error;
    throw new EncryptedPackageStoreError("cache_payload_missing", "Encrypted package payload is missing.", {
      cause: error,
    });
  }
}

async function inSteps(bytes: Uint8Array, take: (step: Uint8Array, start: number) => void): Promise<void> {
  for (let start = 0; start < bytes.length; start += STEP_BYTES) {
    if (start > 0) await setImmediate();
    take(bytes.subarray(start, start + STEP_BYTES), start);
  }
}

// Contains the digest, so that a file can only be opened as the archive that the library expects.
function authenticatedData(archiveSha256: string): Buffer {
  return Buffer.from(`${AUTHENTICATION_LABEL}:${archiveSha256}`);
}

function magicOf(file: Uint8Array): string {
  return Buffer.from(file.subarray(0, MAGIC_BYTES)).toString("latin1");
}
