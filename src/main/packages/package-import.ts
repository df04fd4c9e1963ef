import { ARCHIVE_LIMITS_V1 } from "@lanternquill/projection-core/show-package/archive-limits";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import { shortLanguageTag } from "../../common/contract/field-rules";
import type { CachedPackageSummary } from "../../common/contract/package-summary";
import type { CachedPackage } from "./cache/cached-packages";
import type { EncryptedPackageStore } from "./cache/encrypted-package-store";
import { EncryptedPackageStoreError } from "./cache/encrypted-package-store-error";
import type { CachedCandidate } from "./cache/package-cache";
import type { PackageWriteResult } from "./cache/package-write";
import { safeFailureCode } from "./cache/safe-failure-code";
import type { ImportedPackage } from "./imported-package";
import type { OfflineAdmissionVerifier } from "./offline-admission-verifier";
import type { ShowPackageTrustSet } from "./verification/package-verifier";
import { ShowPackageVerificationError } from "./verification/show-package-verification-error";
import type { ShowPackageVerifier } from "./verification/verification-threads";
import type { VerifiedShowPackage } from "./verification/verified-show-package";

/** The cloud's information about the show that was downloaded. */
export type PackageImportContext = {
  readonly projectId: string;
  readonly jobId: string;
  readonly showName?: string | null | undefined;
  /** Null accepts any revision. */
  readonly sourceRevisionId?: string | null | undefined;
  readonly notAfter?: string | undefined;
  readonly offlineAdmission?: OfflineAdmissionVerifier | null | undefined;
  /** The package is a correction of the active show, which continues at the same line. */
  readonly preserveActiveRuntimeState?: boolean | undefined;
};

type PackageImportOptions = {
  readonly dodazezevVersion: string;
  readonly trustSet: ShowPackageTrustSet;
  readonly verifier: ShowPackageVerifier;
  readonly store: Pick<
    EncryptedPackageStore,
    "persist" | "persistForLater" | "listCached" | "selectCached" | "loadActive"
  >;
  /** In ms since 1970. */
  readonly now?: () => number;
};

/** Verifies and stores show packages. No package can be opened without it. */
export class PackageImportService {
  readonly #options: PackageImportOptions;

  constructor(options: PackageImportOptions) {
    this.#options = options;
  }

  /** Verifies that the archive is genuine and contains the requested show. */
  async verifyArchive(archive: Uint8Array, context: PackageImportContext): Promise<VerifiedShowPackage> {
    if (archive.byteLength > ARCHIVE_LIMITS_V1.maxCompressedBytes) {
      throw new Error("Prepared show package exceeds the accepted file limit.");
    }
    const verified = await this.#options.verifier.verifyShowPackage(archive, this.#options);
    if (!isSelectedShow(verified.manifest, context)) {
      throw new Error("Downloaded show identity did not match the selected cloud show.");
    }
    return verified;
  }

  /** Verifies and stores a package. `prepare` runs in between. If it fails, nothing is stored. */
  async importArchive(
    archive: Uint8Array,
    context: PackageImportContext,
    prepare?: (verified: VerifiedShowPackage) => Promise<void>,
  ): Promise<ImportedPackage> {
    const verified = await this.verifyArchive(archive, context);
    const showName = context.showName?.trim() || null;
    await prepare?.(verified);
    const written = await this.#persist(archive, verified, showName, context);
    if (written.persisted) return importRestored({ verified, metadata: written.metadata });
    return {
      verified,
      showName,
      cacheReady: false,
      recoveryState: { activeCue: 0, blackoutActive: true },
    };
  }

  /**
   * Stores a package that `verifyArchive` has accepted, without opening it. Resolves to null if that isn't possible now.
   */
  async storeForLater(
    archive: Uint8Array,
    verified: VerifiedShowPackage,
    { showName, offlineAdmission }: PackageImportContext,
  ): Promise<ImportedPackage | null> {
    const name = showName?.trim() || null;
    const { store } = this.#options;
    const written = await store.persistForLater(archive, verified, name, offlineAdmission ?? null);
    return written.persisted ? importRestored({ verified, metadata: written.metadata }) : null;
  }

  async listCached(): Promise<readonly CachedPackageSummary[]> {
    return (await this.#options.store.listCached()).map(summarizeCachedPackage);
  }

  async restoreCached(
    packageId: string,
    prepare?: (candidate: ImportedPackage) => Promise<void>,
  ): Promise<ImportedPackage | null> {
    const restored = await this.#options.store.selectCached(packageId, async (candidate) =>
      prepare?.(importRestored(candidate)),
    );
    return restored && importRestored(restored);
  }

  async restoreActive(): Promise<ImportedPackage | null> {
    const restored = await this.#options.store.loadActive();
    return restored && importRestored(restored);
  }

  async #persist(
    archive: Uint8Array,
    verified: VerifiedShowPackage,
    showName: string | null,
    { offlineAdmission, preserveActiveRuntimeState }: PackageImportContext,
  ): Promise<PackageWriteResult> {
    try {
      return await this.#options.store.persist(
        archive,
        verified,
        showName,
        offlineAdmission ?? null,
        preserveActiveRuntimeState === true,
      );
    } catch (error) {
      if (error instanceof EncryptedPackageStoreError || error instanceof ShowPackageVerificationError) {
        throw error;
      }
      // The operator is only told that the storage failed. The log has to say whether the disk was full.
      console.warn(`[dodazezev-cache] persist failed code=${safeFailureCode(error)}`);
      throw new EncryptedPackageStoreError(
        "secure_storage_unavailable",
        "The verified show could not be saved securely.",
        { cause: error },
      );
    }
  }
}

export function importRestored({
  verified,
  metadata,
}: Pick<CachedCandidate, "verified" | "metadata">): ImportedPackage {
  const { activeCue, blackoutActive, dozAdmitted, offlineAdmission } = metadata;
  return {
    verified,
    showName: metadata.package.showName,
    cacheReady: true,
    recoveryState: { activeCue, blackoutActive, dozAdmitted },
    offlineAdmission,
  };
}

function isSelectedShow(
  { source, notAfter }: ShowPackageManifestV1,
  expected: PackageImportContext,
): boolean {
  const { sourceRevisionId } = expected;
  return (
    source.projectId === expected.projectId &&
    source.jobId === expected.jobId &&
    (sourceRevisionId == null || sourceRevisionId === source.revisionId) &&
    // Compares times instead of texts, because there are several ways to write the same time.
    (expected.notAfter === undefined || Date.parse(expected.notAfter) === Date.parse(notAfter))
  );
}

function summarizeCachedPackage({ metadata, manifest, status }: CachedPackage): CachedPackageSummary {
  const { packageId, showId, jobId, revisionId, showName, cueCount, notAfter, ...stored } = metadata.package;
  return {
    packageId,
    projectId: manifest?.source.projectId ?? stored.projectId ?? null,
    showId,
    jobId,
    revisionId,
    showName,
    cueCount,
    languages: (manifest?.languages ?? stored.languages ?? []).map(shortLanguageTag),
    notAfter,
    createdAt: manifest?.createdAt ?? null,
    cacheStatus: status,
    offlinePasswordReady: metadata.offlineAdmission !== null,
  };
}
