import { resolveShowPackageTrustSet } from "../program/release-trust";
import type { SecretStorage } from "../secrets/secret-storage";
import { EncryptedPackageStore } from "./cache/encrypted-package-store";
import type { ShowPackageTrustSet } from "./verification/package-verifier";
import type { ShowPackageVerifier } from "./verification/verification-threads";

type PackageStorageOptions = {
  readonly rootDir: string;
  readonly appVersion: string;
  readonly isPackaged: boolean;
  readonly developmentTrustJson?: string | undefined;
  readonly secrets: SecretStorage;
  readonly verifier: ShowPackageVerifier;
};

/** Opens the package cache with the signing keys that this build trusts. */
export function createPackageStorage({
  rootDir,
  appVersion,
  secrets,
  verifier,
  ...trustSources
}: PackageStorageOptions): {
  readonly store: EncryptedPackageStore;
  readonly trustSet: ShowPackageTrustSet;
} {
  const trustSet = resolveShowPackageTrustSet(trustSources);
  const store = new EncryptedPackageStore({
    rootDir,
    appVersion,
    secrets,
    verify: (archive, trustedWallClock) =>
      verifier.verifyShowPackage(archive, { dodazezevVersion: appVersion, trustSet, trustedWallClock }),
    verifyManifest: (archive, trustedWallClock) =>
      verifier.verifyManifest(archive, { dodazezevVersion: appVersion, trustSet, trustedWallClock }),
    verifyOrdering: (archive) => verifier.verifyShowPackageOrdering(archive, { trustSet }),
  });
  return { store, trustSet };
}
