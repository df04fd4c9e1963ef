/*
 * Checks and converts a copied profile in a fixed order: settings, the account's credential, the
 * active package cache, then the pending one. Whatever fails within a step becomes a single code,
 * and the first failure ends the validation. Encrypted data is opened with the secrets of both
 * editions first and then with this edition's alone, to show that it no longer depends on the
 * other edition. The stage is changed in place, so a failure can leave it partly converted.
 */
import path from "node:path";
import * as z from "zod";
import { CloudCredentialStore } from "../cloud/sign-in/cloud-credential-store";
import { CloudCredentialStoreError } from "../cloud/sign-in/cloud-credential-store-error";
import type { EncryptedPackageStore } from "../packages/cache/encrypted-package-store";
import { ShowPackageVerificationError } from "../packages/verification/show-package-verification-error";
import { PRESET_RECORD_NAME } from "../projection/preset-record";
import type { SecretStorage } from "../secrets/secret-storage";
import { isPermissionRefused } from "./migration-source";
import { exists } from "./owned-files";
import { ProfileMigrationError, type ValidationFault, type ValidationStep } from "./profile-migration-error";
import { checkPresetFile, checkSettingsFiles, listPresetFolder } from "./settings-files";

/**
 * The storage for both editions is a function, so that a profile with neither a credential nor a
 * cache never asks for it.
 */
export type MigrationSecrets = {
  /** Can decrypt the other edition's data, too. Throws if there is no other edition. */
  readonly ofBothEditions: () => SecretStorage;
  readonly ofThisEdition: SecretStorage;
};

export type ValidationOptions = {
  readonly secrets: MigrationSecrets;
  readonly openPackageStore: (rootDir: string, secrets: SecretStorage) => EncryptedPackageStore;
};

/**
 * Checks that this edition can use a copied profile. Encrypts the other edition's data again with this edition's key.
 */
export async function validateMigratedProfile(stage: string, options: ValidationOptions): Promise<void> {
  await validateMigrationStep("SETTINGS", async () => {
    await checkSettingsFiles(stage);
    // Other files in the folder are ignored and can't make the profile fail.
    const presets = (await listPresetFolder(stage)).filter((name) => PRESET_RECORD_NAME.test(name));
    for (const name of presets) await checkPresetFile(stage, name);
  });
  await resealCredential(path.join(stage, "cloud-auth-v1"), options.secrets);
  const cache = path.join(stage, "show-package-cache-v1");
  await resealCache("ACTIVE_CACHE", cache, options);
  // Lies within the active cache's folder but has its own active.meta, so either cache can exist
  // without the other.
  await resealCache("PENDING_CACHE", path.join(cache, "pending-content"), options);
}

async function resealCredential(folder: string, secrets: MigrationSecrets): Promise<void> {
  // A profile without a signed-in account is valid.
  if (!(await exists(path.join(folder, "credentials.enc")))) return;
  await validateMigrationStep("CREDENTIALS", async () => {
    const credential = await new CloudCredentialStore(folder, secrets.ofBothEditions()).load();
    if (!credential) throw new ProfileMigrationError("CREDENTIAL_INVALID");
  });
  // Must succeed without the other edition's secrets, or the account would be unreadable after the
  // import.
  await validateMigrationStep("CREDENTIALS", () =>
    new CloudCredentialStore(folder, secrets.ofThisEdition).load(),
  );
}

async function resealCache(
  step: ValidationStep,
  rootDir: string,
  { secrets, openPackageStore }: ValidationOptions,
): Promise<void> {
  if (!(await exists(path.join(rootDir, "active.meta")))) return;
  await validateMigrationStep(step, async () => {
    const found = openPackageStore(rootDir, secrets.ofBothEditions());
    // As active.meta exists, an empty list counts as a failure instead of as a cache with nothing
    // to convert.
    if ((await listWholePackages(found)) === 0) throw new Error("The cache lists no package.");
    await found.rewrapForMigration();

    // A second store on the same folder, opened only after rewrapping, so that it has to read the
    // new encryption.
    const resealed = openPackageStore(rootDir, secrets.ofThisEdition);
    await listWholePackages(resealed);
    // Listing alone doesn't load the active show. An expired one is accepted, while other errors
    // fail the step.
    await resealed.loadActive().catch((error: unknown) => {
      const hasExpired = error instanceof ShowPackageVerificationError && error.code === "package_expired";
      if (!hasExpired) throw error;
    });
  });
}

async function listWholePackages(store: EncryptedPackageStore): Promise<number> {
  const packages = await store.listCached();
  // Also true for an empty list, so the caller has to check the count if it needs a package.
  const isWhole = packages.every(({ status }) => status === "ready" || status === "expired");
  if (!isWhole) throw new Error("The cache holds a broken package.");
  return packages.length;
}

/** Converts errors into a code with the failed step. Keeps no cause, because its message may contain private data. */
export async function validateMigrationStep(
  step: ValidationStep,
  operation: () => Promise<unknown>,
): Promise<void> {
  try {
    await operation();
  } catch (error) {
    // For example, a credential error with stage "decryption" and code "invalid" in step
    // CREDENTIALS gives CREDENTIALS_DECRYPTION_INVALID.
    throw new ProfileMigrationError(`${step}${boundaryOf(error)}_${reasonOf(error)}`);
  }
}

function boundaryOf(error: unknown): "" | "_DECRYPTION" | "_PAYLOAD" {
  if (!(error instanceof CloudCredentialStoreError)) return "";
  if (error.stage === "decryption") return "_DECRYPTION";
  return error.stage === "payload" ? "_PAYLOAD" : "";
}

/**
 * A refused permission comes first, whatever else the error says. Errors that match no case, such
 * as a SyntaxError from JSON.parse, become UNAVAILABLE.
 */
function reasonOf(error: unknown): ValidationFault {
  if (isPermissionRefused(error)) return "PERMISSION";
  const { code } = error as { readonly code?: unknown };
  if (code === "secure_storage_unavailable") return "STORAGE_UNAVAILABLE";
  return code === "invalid" || error instanceof z.ZodError ? "INVALID" : "UNAVAILABLE";
}
