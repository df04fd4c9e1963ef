/*
 * Rehearses the import of an older profile on a copy and rejects with a coded message at the first
 * step that fails. The two data folders are fingerprinted and copied, then the package cache and
 * the account are opened from the copy through the secret storage that suits the origin. Both
 * sealed files must afterwards open with this edition's own key storage. The source fingerprint is
 * compared after the copy and again at the end, so a source that changes during the run fails the
 * check.
 */
import { cp, lstat, readFile } from "node:fs/promises";
import path from "node:path";
import type { Shell } from "../../../shell/contract";
import { CloudCredentialStore } from "../../cloud/sign-in/cloud-credential-store";
import { CloudCredentialStoreError } from "../../cloud/sign-in/cloud-credential-store-error";
import type { EncryptedPackageStore } from "../../packages/cache/encrypted-package-store";
import { createPackageStorage } from "../../packages/package-storage";
import { ShowPackageVerificationError } from "../../packages/verification/show-package-verification-error";
import { VerificationThreads } from "../../packages/verification/verification-threads";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../../program/build-profile";
import { createAppStoreMigrationStorage, createSecretStorage } from "../../secrets/application-secrets";
import { KeychainSecretStorage } from "../../secrets/keychain-secret-storage";
import { checkRetainedCredential } from "./retained-credential";
import { fingerprintOf } from "./source-fingerprint";

const CACHE = "show-package-cache-v1";
const ACCOUNT = "cloud-auth-v1";
/**
 * Both sealed paths are relative to a profile folder, so they have to be joined to the copy before
 * use.
 */
const SEALED_LIBRARY = path.join(CACHE, "active.meta");
const SEALED_CREDENTIAL = path.join(ACCOUNT, "credentials.enc");

/**
 * With both flags false, the source is the profile in the application data folder. A retained
 * attempt takes precedence over the App Store flag when the folder is chosen.
 */
type MigrationOrigin = {
  readonly isFromAppStore: boolean;
  /** Checks a former attempt of an import instead of a profile. */
  readonly isRetainedAttempt: boolean;
};

/** Checks that an older profile on this computer can be imported. Works on a copy and doesn't change the original. */
export async function verifyLegacyStorageMigration(
  shell: Pick<Shell, "application" | "facts" | "secureStorage">,
  origin: MigrationOrigin,
): Promise<void> {
  const { facts, application, secureStorage } = shell;
  const { channel, keychainNamespace } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  // The `legacy-storage-probe` switch makes the secure storage check open the installed program's
  // files, and this import check refuses to run together with it.
  const isPossible =
    !facts.isAppStoreBuild &&
    channel === "production" &&
    facts.commandLineSwitch("legacy-storage-probe") === null;
  demand(isPossible, "DODAZEZEV_MIGRATION_PROBE_CHANNEL_INVALID");

  const source = sourceProfile(shell, origin);
  const copy = path.join(application.userDataFolder, "legacy-migration-probe");
  // Taken before copying, so that it can stand for the original state in each later comparison.
  const fingerprint = await fingerprintOf(source, [CACHE, ACCOUNT]);
  await copyWithoutLinks(source, copy);
  // The first comparison finds an incomplete or altered copy. The second finds a source that
  // another program changed while it was being copied.
  const isFaithful =
    (await fingerprintOf(copy, [CACHE, ACCOUNT])) === fingerprint &&
    (await fingerprintOf(source, [CACHE, ACCOUNT])) === fingerprint;
  demand(isFaithful, "DODAZEZEV_MIGRATION_PROBE_SOURCE_CHANGED");

  // A retained attempt also gets the App Store migration storage, although its folder lies in the
  // ordinary profile.
  const isOtherEdition = origin.isFromAppStore || origin.isRetainedAttempt;
  const secrets = (isOtherEdition ? createAppStoreMigrationStorage : createSecretStorage)(
    keychainNamespace,
    shell,
  );
  // Runs before the account is loaded below, so its diagnostic lines are already printed if that
  // load fails.
  if (origin.isRetainedAttempt) {
    const sealed = await readFile(path.join(copy, SEALED_CREDENTIAL));
    await checkRetainedCredential(sealed, { secrets, secureStorage, namespace: keychainNamespace });
  }
  // The root is the cache inside the copy, so the rewrap in `checkCache` works there and not on
  // the source.
  const { store } = createPackageStorage({
    rootDir: path.join(copy, CACHE),
    appVersion: facts.applicationVersion,
    isPackaged: true,
    secrets,
    verifier: new VerificationThreads(),
  });
  const hasExpired = await checkCache(store, path.join(copy, SEALED_LIBRARY));
  await checkCredential(new CloudCredentialStore(path.join(copy, ACCOUNT), secrets));

  // This storage is built without any migration helper. It reads the files as the cache and
  // account checks left them, so success means that they open without the older edition's access.
  const ownSecrets = new KeychainSecretStorage(keychainNamespace, secureStorage);
  for (const file of [SEALED_LIBRARY, SEALED_CREDENTIAL]) {
    await ownSecrets.decrypt(await readFile(path.join(copy, file)));
  }
  // Covers everything since the copy, including the work of the stores and the decryption.
  const isUntouched = (await fingerprintOf(source, [CACHE, ACCOUNT])) === fingerprint;
  demand(isUntouched, "DODAZEZEV_MIGRATION_PROBE_SOURCE_CHANGED");
  console.log(`DODAZEZEV_MIGRATION_CACHE_${hasExpired ? "EXPIRED_PRESERVED" : "READY"}`);
  console.log(`DODAZEZEV_${origin.isFromAppStore ? "MAS" : "LEGACY"}_STORAGE_MIGRATION_OK`);
}

function sourceProfile(
  { facts: { folders } }: Pick<Shell, "facts">,
  { isFromAppStore, isRetainedAttempt }: MigrationOrigin,
): string {
  const { bundleId, userDataDirectoryName } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  const installed = path.join(folders.applicationData, userDataDirectoryName);
  // The `stage` folder has the same layout as a profile, so the remaining steps treat it like one.
  if (isRetainedAttempt) return path.join(installed, "profile-migration-v1-retained-2", "stage");
  if (!isFromAppStore) return installed;
  // For a home folder `/Users/a`, the result is
  // `/Users/a/Library/Containers/<bundleId>/Data/Library/Application
  // Support/<userDataDirectoryName>`.
  const container = path.join(folders.home, "Library/Containers", bundleId);
  return path.join(container, "Data/Library/Application Support", userDataDirectoryName);
}

async function copyWithoutLinks(source: string, copy: string): Promise<void> {
  // `lstat` looks at the link itself, where `stat` would follow it. A link isn't skipped: the
  // error ends the whole copy.
  const filter = async (place: string) => {
    demand(!(await lstat(place)).isSymbolicLink(), "DODAZEZEV_MIGRATION_PROBE_UNSAFE_SOURCE");
    return true;
  };
  for (const name of [CACHE, ACCOUNT]) {
    // With `force` off and `errorOnExist` on, files left in the copy by an earlier run cause a
    // failure and are not mixed with new ones.
    const options = { recursive: true, force: false, errorOnExist: true, filter };
    await cp(path.join(source, name), path.join(copy, name), options);
  }
}

/** Checks the package cache. Resolves to true if the active show has expired, which must not prevent the import. */
async function checkCache(store: EncryptedPackageStore, library: string): Promise<boolean> {
  // Read before the store loads anything, as the reference for the comparison in the expired case.
  const sealed = await readFile(library);
  let hasExpired = false;
  try {
    demand((await store.loadActive()) !== null, "DODAZEZEV_MIGRATION_PROBE_CACHE_MISSING");
  } catch (error) {
    // Only an expired package is tolerated. Other errors are thrown again, including the one for a
    // missing active package raised inside this `try`.
    hasExpired = error instanceof ShowPackageVerificationError && error.code === "package_expired";
    if (!hasExpired) throw error;
    // Loading an expired package must leave its sealed file byte for byte as it was.
    demand(sealed.equals(await readFile(library)), "DODAZEZEV_MIGRATION_PROBE_EXPIRED_CACHE_CHANGED");
  }
  const packages = await store.listCached();
  const areWhole = packages.every(({ status }) => status === "ready" || status === "expired");
  // `every` is true for an empty list, so the length is checked as well.
  demand(packages.length > 0 && areWhole, "DODAZEZEV_MIGRATION_PROBE_CACHE_INVALID");
  // Comes after the checks above, so that they judge the cache as it was copied.
  await store.rewrapForMigration();
  return hasExpired;
}

async function checkCredential(store: CloudCredentialStore): Promise<void> {
  // A known store error contributes its stage and code to the message, in upper case. Any other
  // error is replaced by a fixed message, which keeps its text out of the output.
  const credential = await store.load().catch((error: unknown) => {
    if (!(error instanceof CloudCredentialStoreError)) {
      throw new Error("DODAZEZEV_MIGRATION_CREDENTIAL_UNAVAILABLE");
    }
    throw new Error(`DODAZEZEV_MIGRATION_CREDENTIAL_${error.stage}_${error.code}`.toUpperCase());
  });
  demand(credential !== null, "DODAZEZEV_MIGRATION_PROBE_CREDENTIAL_MISSING");
}

function demand(isMet: boolean, message: string): asserts isMet {
  if (!isMet) throw new Error(message);
}
