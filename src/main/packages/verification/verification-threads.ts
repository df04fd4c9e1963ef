import { availableParallelism } from "node:os";
import type { ShowPackageManifestV1 } from "@lanternquill/projection-core/show-package/manifest";
import type { ShowPackageTrustSet, ShowPackageVerificationOptions } from "./package-verifier";
import { VerificationThread } from "./verification-thread";
import type { ShowPackageOrdering, VerifiedShowPackage } from "./verified-show-package";

/** Verifies packages while a show may be live. An archive must stay as it is until the answer is there. */
export type ShowPackageVerifier = {
  readonly verifyShowPackage: (
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ) => Promise<VerifiedShowPackage>;
  /** The same proof for a list of shows, several at a time. */
  readonly verifyManifest: (
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ) => Promise<ShowPackageManifestV1>;
  readonly verifyShowPackageOrdering: (
    archive: Uint8Array,
    options: { readonly trustSet: ShowPackageTrustSet },
  ) => Promise<ShowPackageOrdering>;
};

/** Shows are opened one after the other in one thread. To list them, there is a thread for each core. */
export class VerificationThreads implements ShowPackageVerifier {
  readonly #first: VerificationThread;
  readonly #all: readonly VerificationThread[];

  constructor(script?: URL) {
    this.#first = new VerificationThread(script);
    const others = Array.from({ length: availableParallelism() - 1 }, () => new VerificationThread(script));
    this.#all = [this.#first, ...others];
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

  /** The first call goes to the thread that opens shows, and saves it the proof if that show is opened next. */
  verifyManifest(
    archive: Uint8Array,
    options: ShowPackageVerificationOptions,
  ): Promise<ShowPackageManifestV1> {
    const leastBusy = this.#all.reduce((best, thread) => (thread.waiting < best.waiting ? thread : best));
    return leastBusy.verifyManifest(archive, options);
  }
}
