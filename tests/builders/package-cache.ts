/*
 * Builds encrypted package stores over one folder and makes the signed sample shows that go into
 * them. A single signing key links both sides: publish signs with it, and the store's verification
 * callbacks check archives against the trust set of the same key. The folder, the secret storage
 * and the optional clock are shared too, so a store opened later from the same instance works on
 * what an earlier one left behind. The listing function at the end reads a folder back as bytes,
 * which lets a test look at what was written.
 */
import { createHash } from "node:crypto";
import { readdir, readFile } from "node:fs/promises";
import path from "node:path";
import { EncryptedPackageStore } from "../../src/main/packages/cache/encrypted-package-store";
import type { PackageStoreOptions } from "../../src/main/packages/cache/package-cache";
import {
  verifyShowPackage,
  verifyShowPackageOrdering,
} from "../../src/main/packages/verification/package-verifier";
import type { VerifiedShowPackage } from "../../src/main/packages/verification/verified-show-package";
import { PRODUCTION_NAMESPACE } from "../../src/main/program/maker-namespace";
import { KeychainSecretStorage } from "../../src/main/secrets/keychain-secret-storage";
import type { SecureStorage } from "../../src/shell/contract";
import { makeShowPackage, type ShowDescription } from "../../tools/sample-show/make-show-package";
import { type SampleShowOptions, sampleShow } from "../../tools/sample-show/sample-show";
import { createSigningKey, type SigningKey } from "../../tools/sample-show/signing-key";
import { KeyringDouble } from "./keyring-double";

export type PublishedShow = { readonly archive: Uint8Array; readonly verified: VerifiedShowPackage };

type Surroundings = {
  readonly rootDir: string;
  readonly keyring?: SecureStorage;
  readonly signingKey?: SigningKey;
  /** ms since 1970. */
  readonly now?: () => number;
};

/** A station with its package cache. It also creates the signed shows. */
export class StationWithCache {
  readonly secrets: KeychainSecretStorage;
  readonly #rootDir: string;
  /**
   * Two instances accept each other's shows only if they are given the same key, because the
   * default calls createSigningKey again for each instance.
   */
  readonly #signingKey: SigningKey;
  /** Empty if the station uses the system's clock. */
  readonly #clock: Pick<Surroundings, "now">;

  constructor({
    rootDir,
    keyring = new KeyringDouble(),
    signingKey = createSigningKey(),
    now,
  }: Surroundings) {
    this.#rootDir = rootDir;
    this.secrets = new KeychainSecretStorage(PRODUCTION_NAMESPACE, keyring);
    this.#signingKey = signingKey;
    // The property is left out completely, because spreading an object with now set to undefined
    // would still put that key into the options.
    this.#clock = now ? { now } : {};
  }

  /** Opens the cache as a new start of the program does. */
  openStore(options: Partial<PackageStoreOptions> = {}): EncryptedPackageStore {
    const { trustSet } = this.#signingKey;
    return new EncryptedPackageStore({
      rootDir: this.#rootDir,
      appVersion: "1.2.3",
      secrets: this.secrets,
      // The verification itself is synchronous; the async wrapper turns anything it throws into a
      // rejected promise.
      verify: async (archive, trustedWallClock) => this.#verify(archive, trustedWallClock),
      verifyManifest: async (archive, trustedWallClock) => this.#verify(archive, trustedWallClock).manifest,
      verifyOrdering: async (archive) => verifyShowPackageOrdering(archive, { trustSet }),
      ...this.#clock,
      ...options,
    });
  }

  /** Creates a signed show. Each show and each revision has its own ids. */
  publish(
    showId: string,
    options: SampleShowOptions = {},
    changes: Partial<ShowDescription> = {},
  ): PublishedShow {
    // The options come last, so an explicit createdAt wins over the station's clock.
    const show = sampleShow({ createdAt: this.#clock.now?.() ?? Date.now(), ...options });
    // The ids are hashes, so the same input gives the same ids again. The job id depends on the
    // show id alone, which keeps revisions of one show in one job. The changes are spread last and
    // can override even these ids.
    const archive = makeShowPackage(
      {
        ...show,
        packageId: uuidOf(`${showId} ${show.packageId}`),
        source: { ...show.source, showId, jobId: uuidOf(showId) },
        hasQlabDocuments: false,
        ...changes,
      },
      this.#signingKey,
    );
    // Uses the same check as the store, but without a trusted time.
    return { archive, verified: this.#verify(archive, null) };
  }

  #verify(archive: Uint8Array, trustedWallClock: number | null): VerifiedShowPackage {
    const { trustSet } = this.#signingKey;
    return verifyShowPackage(archive, {
      dodazezevVersion: "1.2.3",
      trustSet,
      trustedWallClock,
      ...this.#clock,
    });
  }
}

/** Returns all files in a folder by relative path. */
export async function filesIn(folder: string): Promise<ReadonlyMap<string, Buffer>> {
  const entries = await readdir(folder, { withFileTypes: true, recursive: true });
  const paths = entries
    .filter((entry) => entry.isFile())
    .map((entry) => path.relative(folder, path.join(entry.parentPath, entry.name)));
  return new Map(
    await Promise.all(paths.map(async (name) => [name, await readFile(path.join(folder, name))] as const)),
  );
}

function uuidOf(text: string): string {
  // SHA-256 gives 64 hex digits. The pattern keeps the first 32 in groups of 8, 4, 4, 4 and 12 and
  // drops the rest.
  const digits = createHash("sha256").update(text).digest("hex");
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12}).*$/, "$1-$2-$3-$4-$5");
}
