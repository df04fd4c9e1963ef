import type { Shell } from "../../shell/contract";
import { createPackageStorage } from "../packages/package-storage";
import { VerificationThreads } from "../packages/verification/verification-threads";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../program/build-profile";
import { loadNativeModule } from "../program/native-module";
import { createAppStoreMigrationStorage } from "../secrets/application-secrets";
import { KeychainSecretStorage } from "../secrets/keychain-secret-storage";
import { DirectProfileImport } from "./direct-profile-import";
import { validateMigratedProfile } from "./validate-migrated-profile";

/** The function of the native macOS module that detects another running edition. */
type EditionModule = { readonly otherProductionInstanceRunning: () => boolean };

export function createProfileImport(shell: Shell): DirectProfileImport {
  const { facts, secureStorage } = shell;
  const profile = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  return new DirectProfileImport({
    shell,
    profile,
    isOtherEditionRunning: () =>
      (loadNativeModule(facts.folders) as EditionModule).otherProductionInstanceRunning(),
    validate: (stage) => {
      const verifier = new VerificationThreads();
      return validateMigratedProfile(stage, {
        secrets: {
          ofBothEditions: () => createAppStoreMigrationStorage(profile.keychainNamespace, shell),
          ofThisEdition: new KeychainSecretStorage(profile.keychainNamespace, secureStorage),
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
    },
  });
}
