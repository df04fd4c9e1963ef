import { rm } from "node:fs/promises";
import path from "node:path";
import { SerialQueue } from "../../disk/serial-queue";
import type { OfflineAdmissionVerifier } from "../offline-admission-verifier";
import type { VerifiedShowPackage } from "../verification/verified-show-package";
import type { RecoveryState } from "./cached-package-record";
import {
  type CachedPackage,
  compatibleWithReader,
  listCachedPackages,
  loadActivePackage,
  rewrapForMigration,
  selectCachedPackage,
} from "./cached-packages";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import {
  type CachedCandidate,
  openPackageCache,
  type PackageCache,
  type PackageStoreOptions,
} from "./package-cache";
import { latestTrustedWallClock } from "./package-library";
import { type PackageWriteResult, persistPackage } from "./package-write";
import { type RecoveryStateResult, updateRecoveryState } from "./recovery-state";
import { correctTrustedClock } from "./trusted-clock";

/**
 * Stores shows encrypted in one folder, so that they can run without a network. Operations run one after the other,
 * so nothing else may write to the folder.
 */
export class EncryptedPackageStore {
  readonly #options: PackageStoreOptions;
  readonly #cache: PackageCache;
  readonly #queue = new SerialQueue();
  /** Time of the newest state, in ms since 1970. The library may not contain it yet. */
  #savedAt = 0;

  constructor(options: PackageStoreOptions) {
    this.#options = options;
    this.#cache = openPackageCache(options);
  }

  /**
   * Stores a verified package and makes it the active show. `preserveActiveRuntimeState` is for a correction of the
   * active show, which continues at the same line.
   */
  persist(
    archive: Uint8Array,
    verified: VerifiedShowPackage,
    showName: string | null = null,
    offlineAdmission: OfflineAdmissionVerifier | null = null,
    preserveActiveRuntimeState = false,
  ): Promise<PackageWriteResult> {
    const write = { archive, verified, showName, offlineAdmission, preserveActiveRuntimeState };
    return this.#queue.run(() => persistPackage(this.#cache, { ...write, isForLater: false }));
  }

  /** Stores a verified package without changing the active show. */
  persistForLater(
    archive: Uint8Array,
    verified: VerifiedShowPackage,
    showName: string | null,
    offlineAdmission: OfflineAdmissionVerifier | null,
  ): Promise<PackageWriteResult> {
    const write = { archive, verified, showName, offlineAdmission, preserveActiveRuntimeState: false };
    return this.#queue.run(() => persistPackage(this.#cache, { ...write, isForLater: true }));
  }

  /** Resolves to null when the cache is empty. */
  loadActive(): Promise<CachedCandidate | null> {
    return this.#queue.run(() => loadActivePackage(this.#cache));
  }

  listCached(): Promise<readonly CachedPackage[]> {
    return this.#queue.run(() => listCachedPackages(this.#cache));
  }

  /**
   * Makes a cached package the active show. Resolves to null if it isn't cached. If `prepare` fails, nothing changes.
   * `prepare` must not call this store, because that would be a deadlock.
   */
  selectCached(
    packageId: string,
    prepare?: (candidate: CachedCandidate) => Promise<void>,
  ): Promise<CachedCandidate | null> {
    return this.#queue.run(() => selectCachedPackage(this.#cache, packageId, prepare));
  }

  /**
   * Quickly saves the state for a restart. Must be followed by `updateRecoveryState`, which takes as long as the disk
   * needs.
   */
  noteRecoveryState(state: RecoveryState): void {
    const { latestPlace, library, steadyNow } = this.#cache;
    // Not the computer's time alone: if that was set back, the library would seem to be newer.
    this.#savedAt = Math.max(this.#savedAt, latestTrustedWallClock(library.lastContent, steadyNow()));
    latestPlace.write({ ...state, notedAt: new Date(this.#savedAt).toISOString() });
  }

  updateRecoveryState(state: RecoveryState): Promise<RecoveryStateResult> {
    // Read before any wait: a cue that is noted meanwhile must count as newer than this state.
    const savedAt = this.#cache.steadyNow();
    this.#savedAt = Math.max(this.#savedAt, savedAt);
    return this.#queue.run(() => updateRecoveryState(this.#cache, state, savedAt));
  }

  /** Stores a correction of the running show until it is applied. Replaces an earlier one. */
  retainContentCandidate(archive: Uint8Array, showName: string | null): Promise<string> {
    return this.#queue.run(async () => {
      const library = await this.#cache.library.readAgain();
      const trustedWallClock = latestTrustedWallClock(library, this.#cache.steadyNow());
      const verified = await this.#cache.verify(archive, trustedWallClock);
      await rm(this.#candidateDir, { recursive: true, force: true });
      const { persisted } = await this.#openCandidateStore().persist(archive, verified, showName);
      if (!persisted) {
        throw new EncryptedPackageStoreError(
          "secure_storage_unavailable",
          "The subtitle candidate could not be retained securely.",
        );
      }
      return verified.manifest.source.revisionId;
    });
  }

  /** Resolves to null when there is no correction. */
  loadContentCandidate(): Promise<CachedCandidate | null> {
    return this.#queue.run(() => this.#openCandidateStore().loadActive());
  }

  /**
   * `serviceTimeMs` is the cloud service's time in ms since 1970. Resolves to true if shows may now be opened that
   * were refused because of a wrong clock.
   */
  correctTrustedClock(serviceTimeMs: number): Promise<boolean> {
    return this.#queue.run(() => correctTrustedClock(this.#cache, serviceTimeMs));
  }

  rewrapForMigration(): Promise<void> {
    return this.#queue.run(() => rewrapForMigration(this.#cache));
  }

  compatibleWithReader(version: string): Promise<boolean> {
    return this.#queue.run(() => compatibleWithReader(this.#cache, version));
  }

  get #candidateDir(): string {
    return path.join(this.#options.rootDir, "pending-content");
  }

  #openCandidateStore(): EncryptedPackageStore {
    return new EncryptedPackageStore({ ...this.#options, rootDir: this.#candidateDir });
  }
}
