import { type SecretStorage, SecureStorageUnavailableError } from "../../secrets/secret-storage";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import type { PackageCache } from "./package-cache";
import type { PackageLibrary } from "./package-library";
import { readLibraryWithLatestPlace } from "./recovery-state";

/**
 * Reads the library before a write. If it can never be opened again, it counts as lost. Otherwise no show could ever
 * be stored again.
 */
export async function readLibraryToReplace(
  cache: PackageCache,
): Promise<{ readonly library: PackageLibrary | null; readonly isLost: boolean }> {
  try {
    return { library: await readLibraryWithLatestPlace(cache), isLost: false };
  } catch (error) {
    if (!isUnreadable(error) || !(await canSealAndReopen(cache.secrets))) throw error;
  }
  // Tries again, because secure storage works now. A temporary failure must not cost all cached shows.
  try {
    return { library: await readLibraryWithLatestPlace(cache), isLost: false };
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
