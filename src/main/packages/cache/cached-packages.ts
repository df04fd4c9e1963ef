import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { compareExactSemver } from "@lanternquill/updates/exact-version";
import { ShowPackageVerificationError } from "../verification/show-package-verification-error";
import { type ActivePackageMetadata, assertSignedIdentity } from "./cached-package-record";
import { readArchive } from "./encrypted-package-file";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import {
  type CachedCandidate,
  type PackageCache,
  packagePath,
  readOrdering,
  readStoredCandidate,
} from "./package-cache";
import { findEntry, latestTrustedWallClock, replaceEntry } from "./package-library";
import { readLibraryWithLatestPlace } from "./recovery-state";
import { warnAndRethrow } from "./sealed-library";
import { withSetAsideShows } from "./set-aside-shows";

/** Limit for all archives in memory while several cached shows are verified at the same time. */
const MAX_BYTES_BEING_PROVEN = 128 * 1024 * 1024;

export type CachedPackage = {
  readonly metadata: ActivePackageMetadata;
  /** Null when the package can't be run. */
  readonly manifest: ShowPackageManifestV1 | null;
  readonly status: "ready" | "expired" | "invalid" | "unavailable";
};

export async function loadActivePackage(cache: PackageCache): Promise<CachedCandidate | null> {
  const library = await readLibraryWithLatestPlace(cache);
  const entry = library && findEntry(library, library.activePackageId);
  if (!entry) return null;
  const candidate = await readStoredCandidate(cache, library, entry).catch(
    warnAndRethrow("candidate_verification"),
  );
  // The show can be opened even if this write fails.
  if (cache.library.shouldReEncrypt || library !== cache.library.lastContent) {
    await cache.library.write(library).catch(() => undefined);
  }
  return candidate;
}

export async function listCachedPackages(cache: PackageCache): Promise<readonly CachedPackage[]> {
  const stored = await cache.library.read();
  if (!stored) return [];
  const library = await withSetAsideShows(cache, stored);
  const trustedWallClock = latestTrustedWallClock(library, cache.steadyNow());
  const listed = new Map<ActivePackageMetadata, CachedPackage>();
  const beingProven = new Set<Promise<unknown>>();
  let bytesBeingProven = 0;
  // Starts with the active show, because it is opened next.
  const isActive = (entry: ActivePackageMetadata) => entry.package.packageId === library.activePackageId;
  for (const entry of library.packages.toSorted((a, b) => Number(isActive(b)) - Number(isActive(a)))) {
    const archive = readArchive(entry, packagePath(cache, entry));
    const bytes = await archive.then(({ byteLength }) => byteLength).catch(() => 0);
    while (beingProven.size > 0 && bytesBeingProven + bytes > MAX_BYTES_BEING_PROVEN) {
      await Promise.race(beingProven);
    }
    bytesBeingProven += bytes;
    const proof = proveForList(cache, archive, entry, trustedWallClock).then((result) => {
      listed.set(entry, result);
      bytesBeingProven -= bytes;
      beingProven.delete(proof);
    });
    beingProven.add(proof);
  }
  await Promise.all(beingProven);
  return library.packages.flatMap((entry) => listed.get(entry) ?? []);
}

async function proveForList(
  cache: PackageCache,
  archive: Promise<Uint8Array>,
  metadata: ActivePackageMetadata,
  trustedWallClock: number,
): Promise<CachedPackage> {
  try {
    const manifest = await cache.verifyManifest(await archive, trustedWallClock);
    assertSignedIdentity(manifest, metadata);
    return { metadata, manifest, status: "ready" };
  } catch (error) {
    return { metadata, manifest: null, status: statusAfter(error) };
  }
}

function statusAfter(error: unknown): CachedPackage["status"] {
  if (error instanceof ShowPackageVerificationError) {
    return error.code === "package_expired" ? "expired" : "invalid";
  }
  return error instanceof EncryptedPackageStoreError ? "invalid" : "unavailable";
}

export async function selectCachedPackage(
  cache: PackageCache,
  packageId: string,
  prepare?: (candidate: CachedCandidate) => Promise<void>,
): Promise<CachedCandidate | null> {
  const library = await readLibraryWithLatestPlace(cache);
  const entry = library && findEntry(library, packageId);
  if (!entry) return null;
  const candidate = await readStoredCandidate(cache, library, entry);
  await prepare?.(candidate);
  // Verifies again, because the package may have expired during a long preparation.
  const verified = await cache.verify(candidate.archive, Date.parse(candidate.metadata.trustedWallClock));
  const trustedWallClock = new Date(latestTrustedWallClock(library, cache.steadyNow())).toISOString();
  const metadata = { ...entry, trustedWallClock };
  await cache.library.write(replaceEntry(library, entry, metadata, packageId));
  return { ...candidate, verified, metadata };
}

/** Encrypts the library in the current format after a profile was imported. Includes expired packages. */
export async function rewrapForMigration(cache: PackageCache): Promise<void> {
  const library = await cache.library.read();
  if (!library) return;
  for (const entry of library.packages) await readOrdering(cache, entry);
  if (cache.library.shouldReEncrypt) await cache.library.write(library);
}

/** Whether an older version of the program could use this cache. Writes nothing. */
export async function compatibleWithReader(cache: PackageCache, version: string): Promise<boolean> {
  const library = await cache.library.read();
  if (cache.library.shouldReEncrypt) return false;
  for (const entry of library?.packages ?? []) {
    const { comparison } = await readOrdering(cache, entry);
    if (compareExactSemver(version, comparison.manifest.minimumDodazezevVersion) < 0) return false;
  }
  return true;
}
