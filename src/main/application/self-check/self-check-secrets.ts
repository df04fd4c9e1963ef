/*
 * Proves that secrets can be stored here by sending a fixed text through encryption and
 * decryption. If the `legacy-storage-probe` switch is present, the same storage must also open the
 * installed program's two sealed files. Those are only read, through a file handle that is checked
 * first. Whatever fails, the caller gets one of two fixed error codes.
 */
import { constants } from "node:fs";
import { open } from "node:fs/promises";
import path from "node:path";
import type { Shell } from "../../../shell/contract";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../../program/build-profile";
import { createSecretStorage } from "../../secrets/application-secrets";
import { type SecretStorage, SecureStorageUnavailableError } from "../../secrets/secret-storage";

const PROBE = "dodazezev-packaged-storage-probe";
/**
 * This is 8,388,608 bytes. A file of exactly this size is still accepted.
 */
const MAX_SEALED_BYTES = 8 * 1024 * 1024;

/** Encrypted files of the installed program, by their name in the output. */
const INSTALLED_SECRETS = {
  CACHE: "show-package-cache-v1/active.meta",
  CREDENTIAL: "cloud-auth-v1/credentials.enc",
} as const;

type Surroundings = Pick<Shell, "secureStorage" | "facts">;

/**
 * Encrypts and decrypts a text with the system's key. With a command line switch, also decrypts the installed
 * program's files.
 */
export async function checkSecureStorage(shell: Surroundings): Promise<void> {
  const { channel, keychainNamespace } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  try {
    const secrets = createSecretStorage(keychainNamespace, shell);
    if (!(await secrets.isAvailable())) throw new SecureStorageUnavailableError();
    const { plaintext } = await secrets.decrypt(await secrets.encrypt(PROBE));
    // Decrypting without an error isn't enough: the text must come back unchanged.
    if (plaintext !== PROBE) throw new SecureStorageUnavailableError();
    console.log("DODAZEZEV_PACKAGED_STORAGE_ROUNDTRIP_OK");

    const { facts } = shell;
    if (facts.commandLineSwitch("legacy-storage-probe") === null) return;
    // Thrown inside the `try`, so it reaches the caller as one of the storage codes below.
    if (facts.isAppStoreBuild || channel !== "production") throw new SecureStorageUnavailableError();
    await openInstalledSecrets(facts.folders.applicationData, secrets);
  } catch (error) {
    // Leaves out the original error, because it may contain a part of the secret.
    const isTimeout = error instanceof SecureStorageUnavailableError && error.reason === "timeout";
    throw new Error(`DODAZEZEV_PACKAGED_STORAGE_${isTimeout ? "TIMEOUT" : "NATIVE_OPERATION_FAILED"}`);
  }
}

async function openInstalledSecrets(applicationData: string, secrets: SecretStorage): Promise<void> {
  const profile = path.join(applicationData, BUILT_IN_DODAZEZEV_BUILD_PROFILE.userDataDirectoryName);
  for (const [name, file] of Object.entries(INSTALLED_SECRETS)) {
    // The plaintext is discarded, because only the success of the decryption matters. The files
    // are opened in turn, so the printed lines show how far the check got.
    await secrets.decrypt(await readSealed(path.join(profile, file)));
    console.log(`DODAZEZEV_LEGACY_${name}_NAMESPACE_OK`);
  }
}

async function readSealed(filePath: string): Promise<Uint8Array> {
  // `O_NOFOLLOW` refuses a symbolic link as the last part of the path. `O_NONBLOCK` keeps the call
  // from hanging on a named pipe, which the file check then rejects.
  const file = await open(filePath, constants.O_RDONLY | constants.O_NOFOLLOW | constants.O_NONBLOCK);
  try {
    // Asks the open handle and not the path, so the facts belong to the same file that is read
    // next.
    const facts = await file.stat();
    if (!facts.isFile() || facts.size > MAX_SEALED_BYTES) throw new Error("This is no sealed file.");
    // The `await` matters: it keeps `finally` from closing the handle before the read has
    // finished.
    return await file.readFile();
  } finally {
    await file.close();
  }
}
