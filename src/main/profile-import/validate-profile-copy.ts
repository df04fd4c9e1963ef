/*
 * Connects the profile validation to the running system, using the shell's secure storage, the
 * application's version and the keychain namespace of this build. It passes functions that open
 * storages and package stores, and the validation calls them when it reaches the data.
 */
import type { Shell } from "../../shell/contract";
import { createPackageStorage } from "../packages/package-storage";
import { VerificationThreads } from "../packages/verification/verification-threads";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { createAppStoreMigrationStorage } from "../secrets/application-secrets";
import { KeychainSecretStorage } from "../secrets/keychain-secret-storage";
import { validateMigratedProfile } from "./validate-migrated-profile";

/** Checks a copied profile with the secrets of this computer, and adapts it to this edition. */
export function validateProfileCopy(shell: Shell, stage: string): Promise<void> {
  const { facts, secureStorage } = shell;
  const { keychainNamespace } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  // Shared by all package stores of this validation, up to four: two caches, each opened with two
  // kinds of secrets.
  const verifier = new VerificationThreads();
  return validateMigratedProfile(stage, {
    secrets: {
      // Called within a validation step, so that an error becomes that step's code instead of
      // being thrown from here.
      ofBothEditions: () => createAppStoreMigrationStorage(keychainNamespace, shell),
      ofThisEdition: new KeychainSecretStorage(keychainNamespace, secureStorage),
    },
    openPackageStore: (rootDir, secrets) =>
      createPackageStorage({
        rootDir,
        appVersion: facts.applicationVersion,
        isPackaged: true,
        secrets,
        verifier,
      }).store,
  });
}
