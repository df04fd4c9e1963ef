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
 * The signed-in account, in one encrypted file. Whenever the program or the power ends, the file holds the old
 * account or the new one, whole. One operation at a time.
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

  /** Lets the system ask for the keyring's password in time: who types it takes longer than `save` waits. */
  async prepare(): Promise<void> {
    await this.#secrets.isAvailable().catch(() => false);
  }

  /** Without secure storage nothing is written, and an older credential goes unless it is to be preserved. */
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

  /** Null when nobody is signed in. */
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
    await rm(this.#file, { force: true }).catch(() => {
      throw new CloudCredentialStoreError("secure_storage_unavailable");
    });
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
   * The system does not say whether it is out of order or the file was sealed under a key that is gone. If it
   * opens what it has just sealed, the file is at fault, and waiting for the system would keep the operator from
   * ever signing in again.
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

/** Null when there is none. A longer file is cut: it is none of this store's and will not open. */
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
    if (error instanceof Error && "code" in error && error.code === "ENOENT") return null;
    throw new CloudCredentialStoreError("secure_storage_unavailable");
  }
}

function readRecord(text: string): StoredCloudCredential {
  try {
    const { kind, version, ...credential } = StoredCredentialSchema.parse(JSON.parse(text));
    return credential;
  } catch {
    throw new CloudCredentialStoreError("invalid", "payload");
  }
}
