// Runs on the simulated computer. Creates a show and a signed-in account as the program would.
import { readFileSync } from "node:fs";
import path from "node:path";
import { pathToFileURL } from "node:url";
import { CloudCredentialStore } from "../../src/main/cloud/sign-in/cloud-credential-store";
import { PackageImportService } from "../../src/main/packages/package-import";
import { createPackageStorage } from "../../src/main/packages/package-storage";
import { VerificationThreads } from "../../src/main/packages/verification/verification-threads";
import { BUILT_IN_DODAZEZEV_BUILD_PROFILE } from "../../src/main/program/build-profile";
import { createSecretStorage } from "../../src/main/secrets/application-secrets";
import { readProcessFacts } from "../../src/shell/process-facts";
import { KeyringStorage } from "../../src/shell/secure-storage";
import { offlineVerifierOf, SAMPLE_SHOW_PASSWORD } from "../../tools/sample-show/offline-verifier";
import { sampleShow } from "../../tools/sample-show/sample-show";
import { ACCOUNT } from "../builders/app-store-edition";

/**
 * The test passes the folder of the installed program and the path of a signed show package.
 */
const [programFolder = "", showPackage = ""] = process.argv.slice(2);
const { keychainNamespace, productName, userDataDirectoryName } = BUILT_IN_DODAZEZEV_BUILD_PROFILE;
const facts = readProcessFacts();
/**
 * Built from the same profile and process facts as the program uses, so that the program later
 * finds these files.
 */
const userData = path.join(facts.folders.applicationData, userDataDirectoryName);
const secureStorage = new KeyringStorage(() => productName);
/**
 * The package storage and the sign-in store share these secrets, which depend on the unlocked
 * keyring of the session.
 */
const secrets = createSecretStorage(keychainNamespace, { secureStorage, facts });
/**
 * Uses the worker file of the installed program, not a copy beside this script.
 */
const verifier = new VerificationThreads(
  pathToFileURL(path.join(programFolder, "main/verification-worker.mjs")),
);
const { store, trustSet } = createPackageStorage({
  rootDir: path.join(userData, "show-package-cache-v1"),
  appVersion: facts.applicationVersion,
  isPackaged: true,
  secrets,
  verifier,
});
/**
 * Checks the show against the trust set of this build. The test builds this script with a
 * deployment file that contains its own key, so the package it signed is accepted.
 */
const importer = new PackageImportService({
  dodazezevVersion: facts.applicationVersion,
  trustSet,
  verifier,
  store,
});
const show = sampleShow();
const { cacheReady } = await importer.importArchive(readFileSync(showPackage), {
  ...show.source,
  showName: show.title,
  offlineAdmission: offlineVerifierOf(SAMPLE_SHOW_PASSWORD),
});
// The error ends the process with a failure status, so the preparation stops here and not in a
// later test.
if (!cacheReady) throw new Error("The show was not kept.");
await new CloudCredentialStore(path.join(userData, "cloud-auth-v1"), secrets).save(ACCOUNT);
// Ends at once, even if something such as a worker thread would keep the process running.
process.exit(0);
