import { mkdir, mkdtemp, open, rename, rm } from "node:fs/promises";
import path from "node:path";
import * as z from "zod";
import { flushFolder, writePrivateFile } from "../../disk/replace-file";
import { type SecretStorage, SecureStorageUnavailableError } from "../../secrets/secret-storage";
import {
  ApiKeySchema,
  ProjectIdSchema,
  RefreshTokenSchema,
  type StoredCloudCredential,
  UserIdSchema,
} from "../client/identity-exchange";
import { CloudCredentialStoreError, type CredentialStage } from "./cloud-credential-store-error";

export const CREDENTIAL_FILE = "credentials.enc";
export const MAX_CREDENTIAL_FILE_BYTES = 64 * 1024;

export const StoredCredentialSchema = z.strictObject({
  kind: z.literal("lanternquill.projector_dodazezev.cloud_credential"),
  version: z.literal(1),
  refreshToken: RefreshTokenSchema,
  apiKey: ApiKeySchema,
  projectId: ProjectIdSchema,
  userId: UserIdSchema,
});

/**
 * Saves the signed-in account in one encrypted file. After a crash or a power cut, the file contains either the old or
 * the new account. Callers run one operation at a time.
 */
export class CloudCredentialStore {
  readonly #folder: string;
  readonly #file: string;
  readonly #secrets: Pick<SecretStorage, "isAvailable" | "encrypt" | "decrypt">;

  constructor(folder: string, secrets: Pick<SecretStorage, "isAvailable" | "encrypt" | "decrypt">) {
    this.#folder = folder;
    this.#file = path.join(folder, CREDENTIAL_FILE);
    this.#secrets = secrets;
  }

  /**
   * Makes the system ask for the keyring's password now, because typing it takes longer than `save` waits. Resolves when
   * the user has answered.
   */
  async prepare(): Promise<void> {
    const isStillAsking = (error: unknown) =>
      error instanceof SecureStorageUnavailableError && error.reason === "timeout";
    while (await this.#secrets.isAvailable().then(() => false, isStillAsking));
  }

  /**
   * Without secure storage nothing is written. An older credential is deleted then, unless
   * `preserveExistingOnUnavailable` is set.
   */
  async save(
    { refreshToken, apiKey, projectId, userId }: StoredCloudCredential,
    { preserveExistingOnUnavailable = false } = {},
  ): Promise<{ readonly persisted: boolean }> {
    const isAvailable = await this.#secrets.isAvailable().catch(() => {
      throw new CloudCredentialStoreError("secure_storage_unavailable", "availability");
    });
    if (!isAvailable) {
      if (!preserveExistingOnUnavailable) await this.clear();
      return { persisted: false };
    }
    const record = StoredCredentialSchema.safeParse({
      kind: StoredCredentialSchema.shape.kind.value,
      version: StoredCredentialSchema.shape.version.value,
      refreshToken,
      apiKey,
      projectId,
      userId,
    });
    if (!record.success) throw new CloudCredentialStoreError("invalid");
    await this.#replaceFile(JSON.stringify(record.data));
    return { persisted: true };
  }

  /** Resolves to null if no account is saved. */
  async load(): Promise<StoredCloudCredential | null> {
    const sealed = await readSmallFile(this.#file);
    if (!sealed) return null;
    if (!(await this.#secrets.isAvailable().catch(() => false))) {
      throw new CloudCredentialStoreError("secure_storage_unavailable");
    }
    const { plaintext, shouldReEncrypt } = await this.#secrets
      .decrypt(sealed)
      .catch((error) => this.#failDecryption(error));
    const credential = readRecord(plaintext);
    if (shouldReEncrypt) await this.#sealAgain(credential);
    return credential;
  }

  async clear(): Promise<void> {
    try {
      await rm(this.#file, { force: true });
      // Otherwise a power cut could undo the sign-out.
      await flushFolder(this.#folder);
    } catch (error) {
      // Before the first sign-in there is no folder.
      if (!isMissing(error)) throw new CloudCredentialStoreError("secure_storage_unavailable");
    }
  }

  async #replaceFile(content: string): Promise<void> {
    let stage: CredentialStage = "directory";
    let staging: string | null = null;
    try {
      await mkdir(this.#folder, { recursive: true, mode: 0o700 });
      stage = "staging";
      staging = await mkdtemp(path.join(this.#folder, ".staging-"));
      stage = "encryption";
      const sealed = await this.#secrets.encrypt(content);
      stage = "write";
      const staged = path.join(staging, CREDENTIAL_FILE);
      await writePrivateFile(staged, sealed);
      stage = "commit";
      await rename(staged, this.#file);
      await flushFolder(this.#folder);
    } catch {
      throw new CloudCredentialStoreError("secure_storage_unavailable", stage);
    } finally {
      if (staging) await rm(staging, { recursive: true, force: true }).catch(() => undefined);
    }
  }

  async #sealAgain(credential: StoredCloudCredential): Promise<void> {
    const { persisted } = await this.save(credential, { preserveExistingOnUnavailable: true });
    if (!persisted) throw new CloudCredentialStoreError("secure_storage_unavailable");
  }

  /**
   * The system doesn't report whether it is unavailable or the file was encrypted with a lost key. If it can decrypt a
   * new text, the file is at fault. Waiting for the system would then prevent the operator from ever signing in again.
   */
  async #failDecryption(error: unknown): Promise<never> {
    const isSystemAtFault =
      error instanceof SecureStorageUnavailableError &&
      (error.reason === "timeout" || !(await this.#opensWhatItSeals()));
    throw new CloudCredentialStoreError(
      isSystemAtFault ? "secure_storage_unavailable" : "invalid",
      "decryption",
    );
  }

  async #opensWhatItSeals(): Promise<boolean> {
    try {
      await this.#secrets.decrypt(await this.#secrets.encrypt("probe"));
      return true;
    } catch {
      return false;
    }
  }
}

/**
 * Resolves to null if the file is missing. Reads no more than a valid file can contain; a longer one fails to decrypt.
 */
async function readSmallFile(file: string): Promise<Uint8Array | null> {
  try {
    const handle = await open(file);
    try {
      const { bytesRead, buffer } = await handle.read(
        Buffer.alloc(MAX_CREDENTIAL_FILE_BYTES),
        0,
        MAX_CREDENTIAL_FILE_BYTES,
        0,
      );
      return buffer.subarray(0, bytesRead);
    } finally {
      await handle.close();
    }
  } catch (error) {
    if (isMissing(error)) return null;
    throw new CloudCredentialStoreError("secure_storage_unavailable");
  }
}

function isMissing(error: unknown): boolean {
  return error instanceof Error && "code" in error && error.code === "ENOENT";
}

function readRecord(text: string): StoredCloudCredential {
  try {
    const { kind, version, ...credential } = StoredCredentialSchema.parse(JSON.parse(text));
    return credential;
  } catch {
    throw new CloudCredentialStoreError("invalid", "payload");
  }
}
