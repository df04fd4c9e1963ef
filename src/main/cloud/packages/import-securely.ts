import { EncryptedPackageStoreError } from "../../packages/cache/encrypted-package-store-error";
import type { ImportedPackage } from "../../packages/imported-package";
import type { PackageImportContext } from "../../packages/package-import";
import type { SyncedPackages } from "../../show/activation/synced-packages";

/** Imports a show. Throws if it couldn't be saved, because it would be gone after a restart. */
export async function importSecurely(
  shows: Pick<SyncedPackages, "importArchive">,
  archive: Uint8Array,
  context: PackageImportContext,
): Promise<ImportedPackage> {
  const imported = await shows.importArchive(archive, context);
  if (imported.cacheReady) return imported;
  throw new EncryptedPackageStoreError(
    "secure_storage_unavailable",
    "The downloaded show was not saved securely.",
  );
}
