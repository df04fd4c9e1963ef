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

/** A further one would need almost as long for its own start as it saves, and take the processor from the engine. */
const MAX_THREADS = 3;

/** Shows are opened one after the other in the first thread. To list them, the others help. */
export class VerificationThreads implements ShowPackageVerifier {
  readonly #first: VerificationThread;
  readonly #all: readonly VerificationThread[];

  constructor(script?: URL) {
    this.#first = new VerificationThread(script);
    const helpers = Math.min(MAX_THREADS, availableParallelism()) - 1;
    const others = Array.from({ length: helpers }, () => new VerificationThread(script));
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
