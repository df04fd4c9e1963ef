import { availableParallelism } from "node:os";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import type { ShowPackageTrustSet, ShowPackageVerificationOptions } from "./package-verifier";
import { VerificationThread } from "./verification-thread";
import type { ShowPackageOrdering, VerifiedShowPackage } from "./verified-show-package";

/** Verifies packages without blocking a live show. An archive must not be changed during its verification. */
export type ShowPackageVerifier = {
  readonly verifyShowPackage: (
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ) => Promise<VerifiedShowPackage>;
  /** The same verification for a list of shows. Several can run at once. */
  readonly verifyManifest: (
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ) => Promise<ShowPackageManifestV1>;
  readonly verifyShowPackageOrdering: (
    archive: Uint8Array,
    options: { readonly trustSet: ShowPackageTrustSet },
  ) => Promise<ShowPackageOrdering>;
};

/** Another thread would take almost as long to start as it saves, and slow down the browser engine. */
const MAX_THREADS = 3;

/**
 * Verifies shows that are being opened one after the other in the first thread. The other threads help to verify a
 * list of shows.
 */
export class VerificationThreads implements ShowPackageVerifier {
  readonly #first: VerificationThread;
  readonly #all: readonly VerificationThread[];

  constructor(script?: URL) {
    this.#first = new VerificationThread(script);
    const helpers = Math.min(MAX_THREADS, availableParallelism()) - 1;
    const others = Array.from({ length: helpers }, () => new VerificationThread(script));
    this.#all = [this.#first, ...others];
  }

  /** Starts the first thread before it is needed. Only call this at the start of the program. */
  prepare(): void {
    this.#first.prepare();
  }

  verifyShowPackage(
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ): Promise<VerifiedShowPackage> {
    return this.#first.verifyShowPackage(archive, options);
  }

  verifyShowPackageOrdering(
    archive: Uint8Array,
    options: { readonly trustSet: ShowPackageTrustSet },
  ): Promise<ShowPackageOrdering> {
    return this.#first.verifyShowPackageOrdering(archive, options);
  }

  /** The first call uses the thread that opens shows. If that show is opened next, the result is reused. */
  verifyManifest(
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ): Promise<ShowPackageManifestV1> {
    const leastBusy = this.#all.reduce((best, thread) => (thread.waiting < best.waiting ? thread : best));
    return leastBusy.verifyManifest(archive, options);
  }
}
