/*
 * Takes an already verified show archive through checks, a choice of carried state, and a staged
 * write into the cache. The stored library supplies the clock reference, the entry to be replaced
 * and the state that moves over to the new entry. When the stored entry already has the same name
 * and offline admission, the library alone may be updated; otherwise package and library go
 * through a temporary folder. The package file reaches its final place before the library that
 * refers to it, and old files are pruned after both are in place.
 */
import { mkdir, mkdtemp, rename, rm } from "node:fs/promises";
import path from "node:path";
import { writePrivateFile } from "../../disk/replace-file";
import { type OfflineAdmissionVerifier, sameOfflineAdmission } from "../offline-admission-verifier";
import { isSameDeployment } from "../verification/content-changes";
import type { VerifiedShowPackage } from "../verification/verified-show-package";
import { type ActivePackageMetadata, createPackageMetadata } from "./cached-package-record";
import { stateOfRunningShow, stateOfStoredShow, storedEntryOf } from "./carried-state";
import { createPackageFileReference, digestArchive, encryptArchive } from "./encrypted-package-file";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import { pruneInactivePackages, removeUnfinishedWrites, STAGING_PREFIX } from "./left-overs";
import { readLibraryToReplace } from "./lost-library";
import { type PackageCache, packagePath, readCandidate } from "./package-cache";
import { createLibrary, latestTrustedWallClock, type PackageLibrary, replaceEntry } from "./package-library";
import { findPreviousEntry, judgePreviousCopy, type PreviousCopy } from "./previous-copy";
import { LIBRARY_FILE_NAME } from "./sealed-library";

/**
 * The archive bytes and the verified result must belong together: a differing digest makes the
 * write throw before the library is read.
 */
export type PackageWrite = {
  readonly archive: Uint8Array;
  readonly verified: VerifiedShowPackage;
  readonly showName: string | null;
  readonly offlineAdmission: OfflineAdmissionVerifier | null;
  readonly preserveActiveRuntimeState: boolean;
  /** Doesn't change the active show, or replace a stored version that can be opened. */
  readonly isForLater: boolean;
};

/**
 * Expected refusals come back as a reason, while a mismatching, older or unverifiable package
 * throws. The second reason can occur just for writes that are for later.
 */
export type PackageWriteResult =
  | { readonly persisted: true; readonly metadata: ActivePackageMetadata }
  | { readonly persisted: false; readonly reason: "secure_storage_unavailable" | "already_stored" };

/**
 * Stores a package, and makes it the active one unless it is for later. If this is interrupted, either the old or the
 * new cache is complete.
 */
export async function persistPackage(cache: PackageCache, write: PackageWrite): Promise<PackageWriteResult> {
  const { archive, showName, offlineAdmission } = write;
  if (!(await cache.secrets.isAvailable())) return { persisted: false, reason: "secure_storage_unavailable" };
  if ((await digestArchive(archive)) !== write.verified.archiveSha256) {
    throw new EncryptedPackageStoreError(
      "cache_source_mismatch",
      "Archive does not match the already-validated package.",
    );
  }
  const { library, isLost } = await readLibraryToReplace(cache);
  const trustedWallClock = latestTrustedWallClock(library, cache.steadyNow());
  // The caller's verification isn't enough here, because this one also measures the package
  // against the latest time the library has recorded.
  const next = await cache.verify(archive, trustedWallClock);
  // Comes after the verification, so a package that is refused there leaves the unreadable library
  // where it is.
  if (isLost) await cache.library.setAside();

  await mkdir(cache.packagesDir, { recursive: true, mode: 0o700 });
  const previousEntry = findPreviousEntry(library, next.manifest);
  const previous = previousEntry && (await judgePreviousCopy(cache, previousEntry));
  const isInUse = previousEntry?.package.packageId === library?.activePackageId;
  // For a later show, the active package stays even if its copy has failed. An inactive copy stays
  // unless it has failed, so a damaged one can be repaired by syncing again.
  if (write.isForLater && previous && (isInUse || !previous.failure)) {
    return { persisted: false, reason: "already_stored" };
  }
  refuseOlderPackage(previous, next);
  await removeUnfinishedWrites(cache);

  const stored = storedEntryOf(previous, next);
  // The running show's state needs the active package ID as well, since the previous entry may
  // belong to a show that isn't active.
  const state = write.preserveActiveRuntimeState
    ? stateOfRunningShow(previous, next, library?.activePackageId ?? null, offlineAdmission)
    : stateOfStoredShow(stored, offlineAdmission);
  if (
    library &&
    stored?.package.showName === showName &&
    sameOfflineAdmission(stored.offlineAdmission, state.offlineAdmission)
  ) {
    return { persisted: true, metadata: await activateStored(cache, library, stored, trustedWallClock) };
  }

  const metadata = createPackageMetadata({
    ...createPackageFileReference(next.archiveSha256),
    ...state,
    appVersion: cache.appVersion,
    manifest: next.manifest,
    showName,
    trustedWallClock,
  });
  // Compares by identity, which works because the previous entry was found in this same array.
  // Without a previous entry nothing is dropped.
  const others = library?.packages.filter((entry) => entry !== previousEntry) ?? [];
  // Without a library there is no active show to keep, so even a package for later becomes the
  // active one.
  const activePackageId = library && write.isForLater ? library.activePackageId : metadata.package.packageId;
  const nextLibrary = createLibrary(activePackageId, [...others, metadata]);
  await commitPackage(cache, archive, metadata, nextLibrary);
  // With a lost library or a missing package file, the list of files still needed can't be relied
  // on, so nothing is pruned.
  if (!isLost && !isMissing(previous)) {
    const kept = nextLibrary.packages.map(({ packageFile }) => packageFile);
    // A copy that failed is no longer in the new library, so its file has to be named here to
    // survive the pruning.
    if (previous?.failure) kept.push(previous.entry.packageFile);
    // If this fails, a later write deletes the unused files.
    await pruneInactivePackages(cache, new Set(kept)).catch(() => undefined);
  }
  return { persisted: true, metadata };
}

/**
 * Creation times are compared only within the same deployment. Equal times pass, so the same
 * package can be stored again. Without readable previous content there is nothing to compare, and
 * the new package is accepted.
 */
function refuseOlderPackage(previous: PreviousCopy | null, next: VerifiedShowPackage): void {
  const known = previous?.content;
  if (!known || !isSameDeployment(known, next)) return;
  if (Date.parse(next.manifest.createdAt) < Date.parse(known.manifest.createdAt)) {
    throw new EncryptedPackageStoreError(
      "cache_stale_package",
      "An older signed package cannot replace the active show cache.",
    );
  }
}

function isMissing(previous: PreviousCopy | null): boolean {
  const failure = previous?.failure;
  return failure instanceof EncryptedPackageStoreError && failure.code === "cache_payload_missing";
}

/** Makes a stored package the active one, without writing its file again. */
async function activateStored(
  cache: PackageCache,
  library: PackageLibrary,
  stored: ActivePackageMetadata,
  trustedWallClock: number,
): Promise<ActivePackageMetadata> {
  const { packageId } = stored.package;
  // Skipping the write needs all three: the library is the very object last held by the cache, the
  // package is already active, and the trusted time hasn't moved.
  const isUpToDate =
    library === cache.library.lastContent &&
    library.activePackageId === packageId &&
    Date.parse(stored.trustedWallClock) === trustedWallClock;
  if (isUpToDate) return stored;
  const metadata = { ...stored, trustedWallClock: new Date(trustedWallClock).toISOString() };
  await cache.library.write(replaceEntry(library, stored, metadata, packageId));
  return metadata;
}

/**
 * Writes a package and the new library. Both are read back from the disk and verified before they replace anything.
 */
async function commitPackage(
  cache: PackageCache,
  archive: Uint8Array,
  metadata: ActivePackageMetadata,
  library: PackageLibrary,
): Promise<void> {
  // The staging folder lies inside the cache root, so the later rename stays on one file system
  // and doesn't become a copy.
  const staging = await mkdtemp(path.join(cache.rootDir, STAGING_PREFIX));
  try {
    const stagedPackage = path.join(staging, metadata.packageFile);
    const key = Buffer.from(metadata.dataKey, "base64url");
    await writePrivateFile(stagedPackage, await encryptArchive(archive, key, metadata.archiveSha256));
    const draft = await cache.library.writeDraft(library, path.join(staging, LIBRARY_FILE_NAME));
    // Reads the staged file through the same metadata the library will hold, so a wrong key or
    // digest shows up before the rename.
    await readCandidate(cache, stagedPackage, metadata);

    // Moves the package first, because a library must never refer to a missing file.
    const promoted = packagePath(cache, metadata);
    // Undoes the rename if a later step fails. The directory is synced too, so that the removal
    // itself lasts.
    const removePromoted = async () => {
      await rm(promoted, { force: true });
      await cache.syncDirectory(cache.packagesDir);
    };
    await rename(stagedPackage, promoted);
    try {
      await cache.syncDirectory(cache.packagesDir);
    } catch (error) {
      // The first error is the one that matters.
      await removePromoted().catch(() => undefined);
      throw error;
    }
    await cache.library.commit(draft, removePromoted);
  } finally {
    // A virus scanner may keep the folder open. A later write deletes it.
    await rm(staging, { recursive: true, force: true }).catch(() => undefined);
  }
}
