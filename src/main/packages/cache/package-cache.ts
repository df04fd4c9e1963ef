import path from "node:path";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { flushFolder } from "../../disk/replace-file";
import type { SecretStorage } from "../../secrets/secret-storage";
import type { ShowPackageOrdering, VerifiedShowPackage } from "../verification/verified-show-package";
import { type ActivePackageMetadata, assertSignedIdentity } from "./cached-package-record";
import { readArchive } from "./encrypted-package-file";
import { LatestPlace } from "./latest-place";
import { latestTrustedWallClock, type PackageLibrary } from "./package-library";
import { SealedLibrary } from "./sealed-library";
import { createSteadyClock } from "./steady-clock";

export type PackageStoreOptions = {
  readonly rootDir: string;
  readonly appVersion: string;
  readonly secrets: SecretStorage;
  /**
   * Verifies a package that should run. `trustedWallClock` is the latest time this computer has reliably seen, in ms
   * since 1970.
   */
  readonly verify: (archive: Uint8Array, trustedWallClock: number) => Promise<VerifiedShowPackage>;
  /** The same verification if only the manifest is needed. May be called several times at once. */
  readonly verifyManifest: (archive: Uint8Array, trustedWallClock: number) => Promise<ShowPackageManifestV1>;
  /** Verifies a package that may have expired. */
  readonly verifyOrdering: (archive: Uint8Array) => Promise<ShowPackageOrdering>;
  /** In ms since 1970. */
  readonly now?: () => number;
  /** Flushes a folder, so that renamed files survive a power cut. */
  readonly syncDirectory?: (folder: string) => Promise<void>;
};

/** A cache folder. Only one operation may use it at a time. */
export type PackageCache = Required<PackageStoreOptions> & {
  /** Clock for all times that are stored, in ms since 1970. Tolerates a date that is set ahead by mistake. */
  readonly steadyNow: () => number;
  readonly packagesDir: string;
  readonly library: SealedLibrary;
  readonly latestPlace: LatestPlace;
};

/** A stored package that was verified again. */
export type CachedCandidate = {
  /** In shared memory. */
  readonly archive: Uint8Array;
  readonly verified: VerifiedShowPackage;
  readonly metadata: ActivePackageMetadata;
};

export function openPackageCache(options: PackageStoreOptions): PackageCache {
  const { rootDir, now, syncDirectory = flushFolder } = options;
  return {
    ...options,
    now: now ?? (() => Date.now()),
    steadyNow: now ?? createSteadyClock(),
    syncDirectory,
    packagesDir: path.join(rootDir, "packages"),
    library: new SealedLibrary({ ...options, syncDirectory }),
    latestPlace: new LatestPlace(options),
  };
}

export function packagePath({ packagesDir }: PackageCache, { packageFile }: ActivePackageMetadata): string {
  return path.join(packagesDir, packageFile);
}

/** Reads a stored package and checks that it may run now. */
export async function readStoredCandidate(
  cache: PackageCache,
  library: PackageLibrary,
  entry: ActivePackageMetadata,
): Promise<CachedCandidate> {
  const trustedWallClock = new Date(latestTrustedWallClock(library, cache.steadyNow())).toISOString();
  return readCandidate(cache, packagePath(cache, entry), { ...entry, trustedWallClock });
}

export async function readCandidate(
  cache: PackageCache,
  file: string,
  metadata: ActivePackageMetadata,
): Promise<CachedCandidate> {
  return verifyCandidateArchive(cache, await readArchive(metadata, file), metadata);
}

export async function verifyCandidateArchive(
  cache: PackageCache,
  archive: Uint8Array,
  metadata: ActivePackageMetadata,
): Promise<CachedCandidate> {
  const verified = await cache.verify(archive, Date.parse(metadata.trustedWallClock));
  assertSignedIdentity(verified.manifest, metadata);
  return { archive, verified, metadata };
}

/** Reads a stored package for comparison with others. It may have expired. */
export async function readOrdering(
  cache: PackageCache,
  entry: ActivePackageMetadata,
): Promise<ShowPackageOrdering> {
  const ordering = await cache.verifyOrdering(await readArchive(entry, packagePath(cache, entry)));
  assertSignedIdentity(ordering, entry);
  return ordering;
}
