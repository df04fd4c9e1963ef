import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { QlabProjectionPackError } from "@lanternquill/runtime-client/qlab/pack-error";
import type { PackageContent } from "../verification/content-changes";
import { ShowPackageArchiveError } from "../verification/show-package-archive-error";
import {
  ShowPackageVerificationError,
  type ShowPackageVerificationErrorCode,
} from "../verification/show-package-verification-error";
import { type ActivePackageMetadata, assertSignedIdentity, isSameOwner } from "./cached-package-record";
import { readArchive } from "./encrypted-package-file";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import { type PackageCache, packagePath, verifyCandidateArchive } from "./package-cache";
import type { PackageLibrary } from "./package-library";

/** The package that a newer one of the same job replaces. */
export type PreviousCopy = {
  readonly entry: ActivePackageMetadata;
  /** Null when the package can't be read. */
  readonly content: PackageContent | null;
  /** Why the package can't run any more. Null if it can. */
  readonly failure: Error | null;
};

/** Errors of a package that is undamaged and genuine, but may not run. */
const NOT_ADMITTED: readonly ShowPackageVerificationErrorCode[] = [
  "package_expired",
  "package_clock_before_creation",
  "package_clock_rollback",
  "package_dodazezev_too_old",
];

export function findPreviousEntry(
  library: PackageLibrary | null,
  { source }: ShowPackageManifestV1,
): ActivePackageMetadata | null {
  const isPrevious = ({ package: stored }: ActivePackageMetadata) =>
    stored.jobId === source.jobId && isSameOwner(source, stored);
  return library?.packages.find(isPrevious) ?? null;
}

/**
 * Reads the stored copy that a new package will replace. Damage doesn't matter, but a copy from a newer program
 * version throws.
 */
export async function judgePreviousCopy(
  cache: PackageCache,
  entry: ActivePackageMetadata,
): Promise<PreviousCopy> {
  try {
    const archive = await readArchive(entry, packagePath(cache, entry));
    try {
      const { verified } = await verifyCandidateArchive(cache, archive, entry);
      return { entry, content: verified, failure: null };
    } catch (failure) {
      if (!(failure instanceof ShowPackageVerificationError) || !NOT_ADMITTED.includes(failure.code))
        throw failure;
      const ordering = await cache.verifyOrdering(archive);
      assertSignedIdentity(ordering, entry);
      return { entry, content: ordering.comparison, failure };
    }
  } catch (failure) {
    if (!isFaultOfCopy(failure)) throw failure;
    return { entry, content: null, failure };
  }
}

function isFaultOfCopy(failure: unknown): failure is Error {
  if (failure instanceof EncryptedPackageStoreError) return failure.code !== "app_update_required";
  return (
    failure instanceof ShowPackageVerificationError ||
    failure instanceof ShowPackageArchiveError ||
    failure instanceof QlabProjectionPackError
  );
}
