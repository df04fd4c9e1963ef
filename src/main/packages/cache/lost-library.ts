import { type SecretStorage, SecureStorageUnavailableError } from "../../secrets/secret-storage";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import type { PackageCache } from "./package-cache";
import type { PackageLibrary } from "./package-library";

/**
 * Reads the library for a write. One that can never be opened again counts as lost, or it would keep every later
 * show out for good.
 */
export async function readLibraryToReplace({
  library,
  secrets,
}: PackageCache): Promise<{ readonly library: PackageLibrary | null; readonly isLost: boolean }> {
  try {
    return { library: await library.readAgain(), isLost: false };
  } catch (error) {
    if (!isUnreadable(error) || !(await canSealAndReopen(secrets))) throw error;
  }
  // Once more, now that the system's storage is known to work: a passing fault must not cost every cached show.
  try {
    return { library: await library.read(), isLost: false };
  } catch (error) {
    if (!isUnreadable(error)) throw error;
    return { library: null, isLost: true };
  }
}

function isUnreadable(error: unknown): boolean {
  return error instanceof SecureStorageUnavailableError
    ? error.reason === "native_operation_failed"
    : error instanceof EncryptedPackageStoreError && error.code === "cache_metadata_invalid";
}

async function canSealAndReopen(secrets: SecretStorage): Promise<boolean> {
  const probe = "probe";
  try {
    return (
      (await secrets.isAvailable()) &&
      (await secrets.decrypt(await secrets.encrypt(probe))).plaintext === probe
    );
  } catch {
    return false;
  }
}
