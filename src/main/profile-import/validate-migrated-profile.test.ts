/*
 * Runs the validation on a profile in a temporary folder, with a keyring double in place of the
 * system's. A new stage, keyring and set of secrets are made before each test and shared through
 * variables. The failure cases spoil one thing in the stage, the keyring or the secrets, and then
 * expect a code that names the failed step and the reason.
 */
import { truncate, writeFile } from "node:fs/promises";
import path from "node:path";
import { beforeEach, expect, test } from "vitest";
import { ACCOUNT, openAppStoreValue, writeAppStoreProfile } from "../../../tests/builders/app-store-edition";
import { writeTree } from "../../../tests/builders/folder-tree";
import { KeyringDouble } from "../../../tests/builders/keyring-double";
import { StationWithCache } from "../../../tests/builders/package-cache";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { createSigningKey } from "../../../tools/sample-show/signing-key";
import { CloudCredentialStore } from "../cloud/sign-in/cloud-credential-store";
import { PRODUCTION_NAMESPACE } from "../program/maker-namespace";
import { KeychainSecretStorage } from "../secrets/keychain-secret-storage";
import { type MigrationSecrets, validateMigratedProfile } from "./validate-migrated-profile";

/**
 * Both the profile's writer and the stations that open its cache get this key.
 */
const signingKey = createSigningKey();
let stage: string;
let keyring: KeyringDouble;
let secrets: MigrationSecrets;

beforeEach(async () => {
  stage = temporaryFolder();
  await writeAppStoreProfile(stage, signingKey);
  keyring = new KeyringDouble();
  // Only the first storage can open App Store values. What the second one reads after the
  // validation must therefore have been encrypted again.
  secrets = {
    ofBothEditions: () => new KeychainSecretStorage(PRODUCTION_NAMESPACE, keyring, openAppStoreValue),
    ofThisEdition: new KeychainSecretStorage(PRODUCTION_NAMESPACE, keyring),
  };
});

/** Validates as if it was `now`, in ms since 1970. */
function validate(now = Date.now()) {
  return validateMigratedProfile(stage, {
    secrets,
    openPackageStore: (rootDir, ofEdition) =>
      new StationWithCache({ rootDir, signingKey, now: () => now }).openStore({ secrets: ofEdition }),
  });
}

const inStage = (...place: readonly string[]) => path.join(stage, ...place);

test("encrypts the account and shows again, so that only this edition's keyring opens them", async () => {
  // Converts the stage in place. The stores below open the same folders without the means to read
  // App Store values.
  await validate();
  const account = new CloudCredentialStore(inStage("cloud-auth-v1"), secrets.ofThisEdition);
  expect(await account.load()).toEqual(ACCOUNT);
  const shows = new StationWithCache({ rootDir: inStage("show-package-cache-v1"), keyring, signingKey });
  expect((await shows.openStore().listCached()).map(({ status }) => status)).toEqual(["ready", "ready"]);
});

test("accepts expired shows, because they prove what was played", async () => {
  // Far enough ahead that the shows count as expired, both when they are listed and when the
  // active one is loaded.
  const inTenYears = Date.now() + 10 * 365 * 24 * 60 * 60 * 1000;
  await validate(inTenYears);
});

const presetName = `${"a".repeat(64)}.projection-preset.json`;

// The table is built before beforeEach has run, so each change is a function that reads the stage
// and secrets later.
test.each<{ name: string; code: string; spoil: () => unknown }>([
  {
    name: "an unknown language",
    code: "SETTINGS_INVALID",
    // Valid JSON that the schema refuses, so a ZodError leads to INVALID.
    spoil: () => writeFile(inStage("locale-preference-v1.json"), '{"schemaVersion":1,"locale":"tlh"}'),
  },
  {
    name: "settings that are not JSON",
    code: "SETTINGS_UNAVAILABLE",
    // JSON.parse throws a SyntaxError, which is no ZodError and has no code, so the reason is
    // UNAVAILABLE.
    spoil: () => writeFile(inStage("projection-window-preferences-v1.json"), "{"),
  },
  {
    name: "settings that are too long",
    code: "SETTINGS_UNAVAILABLE",
    spoil: () => writeFile(inStage("subtitle-update-receipt-v1.json"), " ".repeat(16_385)),
  },
  {
    name: "a broken preset",
    code: "SETTINGS_INVALID",
    spoil: () => writeTree(stage, { "projection-presets-v1": { notes: "-", [presetName]: "{}" } }),
  },
  {
    name: "an account that cannot be decrypted",
    code: "CREDENTIALS_DECRYPTION_INVALID",
    // The file still exists, so the step isn't skipped but fails while decrypting, which adds
    // DECRYPTION to the code.
    spoil: () => writeFile(inStage("cloud-auth-v1/credentials.enc"), "v10 and no more"),
  },
  {
    name: "a keyring that is locked",
    code: "CREDENTIALS_STORAGE_UNAVAILABLE",
    spoil: () => {
      // Both storages use this keyring, and the profile is already written when it begins to fail.
      keyring.mood = "fails";
    },
  },
  {
    name: "a cache that cannot be decrypted",
    code: "ACTIVE_CACHE_UNAVAILABLE",
    // Leaves the file in place, because a cache without active.meta would be skipped.
    spoil: () => truncate(inStage("show-package-cache-v1/active.meta"), 100),
  },
  {
    name: "no access to the other edition's keys",
    code: "CREDENTIALS_UNAVAILABLE",
    spoil: () => {
      secrets = {
        ...secrets,
        // Throws only when the credential step calls it, so the plain error is converted to that
        // step's code.
        ofBothEditions: () => {
          throw new Error("App Store migration storage is unavailable for this channel.");
        },
      };
    },
  },
])("refuses $name", async ({ code, spoil }) => {
  await spoil();
  await expect(validate()).rejects.toMatchObject({ code, message: `PROFILE_MIGRATION_${code}` });
});
