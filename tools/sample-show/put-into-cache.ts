/*
 * Fills the show cache of a user data folder without a download. It makes a signed package in
 * memory and hands it to the program's own import service, which is set up here with the program's
 * storage, keyring and verification worker. The key that signs the package also supplies the trust
 * set of that service, so the two always fit together. One entry point imports in any case, the
 * other first looks whether a show is ready. Each of them opens its own importer, and nothing is
 * kept between calls.
 */
import path from "node:path";
import { pathToFileURL } from "node:url";
import { PackageImportService } from "../../src/main/packages/package-import";
import { createPackageStorage } from "../../src/main/packages/package-storage";
import { VerificationThreads } from "../../src/main/packages/verification/verification-threads";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../../src/main/program/build-profile";
import { createSecretStorage } from "../../src/main/secrets/application-secrets";
import type { ProgramFacts } from "../../src/shell/process-facts";
import { KeyringStorage } from "../../src/shell/secure-storage";
import { programFolder } from "../build-program";
import { makeShowPackage, type ShowDescription } from "./make-show-package";
import { offlineVerifierOf, SAMPLE_SHOW_PASSWORD } from "./offline-verifier";
import { sampleShow } from "./sample-show";
import type { SigningKey } from "./signing-key";

/**
 * Names the program and the folder whose cache is meant, and the key and show to use.
 */
interface CacheToFill {
  readonly facts: ProgramFacts;
  /**
   * The cache is a subfolder of this one, so it must be the folder that the program will be
   * started with.
   */
  readonly userDataFolder: string;
  /**
   * Needed even for listing, because the storage is opened with this key's trust set.
   */
  readonly signingKey: SigningKey;
  /**
   * Without one, the sample show is made at the time of the import, so its validity counts from
   * then.
   */
  readonly show?: ShowDescription;
}

/** Stores a show in the program's encrypted cache in the same way as a downloaded one. */
export async function putShowIntoCache(cache: CacheToFill): Promise<void> {
  // The default is evaluated on each call, which gives the sample show a fresh creation date.
  const { signingKey, show = sampleShow() } = cache;
  // The ids passed beside the archive are those that the manifest carries as its source, since
  // both come from the same show. The data for offline admission belong to the sample password,
  // also when the caller gives another show.
  const { cacheReady } = await openImporter(cache).importArchive(makeShowPackage(show, signingKey), {
    ...show.source,
    showName: show.title,
    offlineAdmission: offlineVerifierOf(SAMPLE_SHOW_PASSWORD),
  });
  // An import can finish without leaving a show that can be opened later. Throwing here keeps a
  // caller from going on with a cache that is not ready.
  if (!cacheReady) throw new Error("No keyring answers, and without one no show can be kept.");
}

/**
 * Puts the show into the cache if that contains no show that can be opened, as at the first start and with a new
 * keyring.
 */
export async function keepShowInCache(cache: CacheToFill): Promise<void> {
  // A list that cannot be read counts as empty, so a failed listing leads to a new import instead
  // of an error.
  const shows = await openImporter(cache)
    .listCached()
    .catch(() => []);
  // One ready show is enough, whichever it is; it need not be the one in the argument. An empty
  // list, or one with only unusable shows, leads to the import, and errors of that import do reach
  // the caller.
  if (!shows.some(({ cacheStatus }) => cacheStatus === "ready")) await putShowIntoCache(cache);
}

/**
 * Sets up storage and service as one unit: both get the same verifier and the same program
 * version.
 */
function openImporter({ facts, userDataFolder, signingKey }: CacheToFill): PackageImportService {
  const { productName, keychainNamespace } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
  const appVersion = facts.applicationVersion;
  // The worker is loaded from the program folder, so its module must exist there before a package
  // can be verified. The path is made absolute and turned into a file URL.
  const verifier = new VerificationThreads(
    pathToFileURL(path.resolve(programFolder(), "main/verification-worker.mjs")),
  );
  // The trust set is passed as JSON, in its development form, together with isPackaged set to
  // false. The keychain namespace and product name come from the built-in build profile, so that
  // the secrets are looked up under the program's own names.
  const { store, trustSet } = createPackageStorage({
    rootDir: path.join(userDataFolder, "show-package-cache-v1"),
    appVersion,
    isPackaged: false,
    developmentTrustJson: JSON.stringify(signingKey.trustSet),
    secrets: createSecretStorage(keychainNamespace, {
      secureStorage: new KeyringStorage(() => productName),
      facts,
    }),
    verifier,
  });
  // Takes the trust set that the storage returned, not the one of the signing key, so that import
  // and storage judge by the same set.
  return new PackageImportService({ dodazezevVersion: appVersion, trustSet, verifier, store });
}
