import { cp, mkdir, readdir, rm, writeFile } from "node:fs/promises";
import path from "node:path";
import { beforeAll, expect, test } from "vitest";
import deployment from "../../deployment.json";
import { name } from "../../package.json";
import { CloudCredentialStore } from "../../src/main/cloud/sign-in/cloud-credential-store";
import { replaceFile } from "../../src/main/disk/replace-file";
import { KeychainSecretStorage } from "../../src/main/secrets/keychain-secret-storage";
import { runProgram } from "../../src/shell/outside-programs";
import { KeyringStorage } from "../../src/shell/secure-storage";
import { buildProgram } from "../../tools/build-program";
import { buildDebianPackage } from "../../tools/release/debian-package";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { ACCOUNT } from "../builders/app-store-edition";
import { filesIn, StationWithCache } from "../builders/package-cache";
import { temporaryFolder } from "../builders/temporary-folder";

const SEALED = "DODAZEZEV_PACKAGED_STORAGE_ROUNDTRIP_OK\n";

const { productName, userDataDirectoryName, keychainNamespace } = deployment.buildProfile;
const signingKey = createSigningKey();

const folder = temporaryFolder();
const applicationData = path.join(folder, "config");
/** The program as the Debian package installs it, without any other file of the repository. */
const installedProgram = path.join(folder, "installed/usr/lib", name);
const brokenProgram = path.join(folder, "broken");

beforeAll(async () => {
  await mkdir(applicationData);
  const deploymentFile = path.join(applicationData, "deployment.json");
  const releaseTrust = { ...deployment.releaseTrust, showPackage: signingKey.trustSet };
  await writeFile(deploymentFile, JSON.stringify({ ...deployment, releaseTrust }));
  const debianPackage = buildDebianPackage(await buildProgram({ isPackaged: true, deploymentFile }));
  await runProgram("dpkg-deb", ["--extract", debianPackage, path.join(folder, "installed")]);
  await cp(installedProgram, brokenProgram, { recursive: true });
  await rm(`${brokenProgram}/renderer/projection/index.html`);
});

interface Run {
  readonly programFolder?: string;
  readonly switches?: readonly string[];
  readonly environment?: Readonly<Record<string, string>>;
}

/** Runs the self-check until it ends, and verifies that it leaves no profile behind. */
async function checkItself({ programFolder = installedProgram, switches = [], environment }: Run = {}) {
  const variables = Object.entries({
    LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE: "1",
    LANG: "de_DE.UTF-8",
    XDG_CONFIG_HOME: applicationData,
    XDG_CACHE_HOME: path.join(folder, "cache"),
    ...environment,
  });
  const start = [path.join(programFolder, name), ...switches];
  const { status, output, errors } = await runProgram("env", [
    ...variables.map(([variable, value]) => `${variable}=${value}`),
    ...start,
  ]);
  const profiles = (await readdir(applicationData)).filter((entry) => entry.includes("smoke"));
  return { status, output: output + errors, profiles };
}

/** Encrypts a secret and saves it where the installed program expects it. */
async function sealForInstalledProgram(file: string, namespace: string): Promise<void> {
  const secrets = new KeychainSecretStorage(namespace, new KeyringStorage(() => productName));
  await replaceFile(path.join(applicationData, userDataDirectoryName, file), await secrets.encrypt("{}"));
}

test("the self-check of the installed program succeeds on a German system", async () => {
  expect(await checkItself()).toEqual({
    status: 0,
    output: `${SEALED}LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE_OK:production\n`,
    profiles: [],
  });
});

test.each([
  {
    name: "there is no keyring",
    run: { environment: { DBUS_SESSION_BUS_ADDRESS: "unix:path=/nowhere" } },
    output: "DODAZEZEV_PACKAGED_STORAGE_NATIVE_OPERATION_FAILED\n",
  },
  {
    name: "it is asked to import two profiles",
    run: { switches: ["--legacy-storage-migration", "--mas-storage-migration"] },
    output: `${SEALED}DODAZEZEV_MIGRATION_PROBE_CHANNEL_INVALID\n`,
  },
  {
    name: "the page of the projection windows is missing",
    run: { programFolder: brokenProgram },
    output: `${SEALED}Packaged smoke window failed to load (404): The page was answered with status 404.\n`,
  },
])("the check fails when $name", async ({ run, output }) => {
  expect(await checkItself(run)).toEqual({ status: 1, output, profiles: [] });
});

test("the self-check can decrypt the installed program's data, but not that of another channel", async () => {
  await sealForInstalledProgram("show-package-cache-v1/active.meta", keychainNamespace);
  await sealForInstalledProgram("cloud-auth-v1/credentials.enc", `${keychainNamespace}.staging`);
  expect(await checkItself({ switches: ["--legacy-storage-probe"] })).toEqual({
    status: 1,
    output: `${SEALED}DODAZEZEV_LEGACY_CACHE_NAMESPACE_OK\nDODAZEZEV_PACKAGED_STORAGE_NATIVE_OPERATION_FAILED\n`,
    profiles: [],
  });
});

test("the self-check works on a copy of the installed program's profile and doesn't change the original", async () => {
  const profile = path.join(applicationData, userDataDirectoryName);
  await rm(profile, { recursive: true, force: true });
  const station = new StationWithCache({
    rootDir: path.join(profile, "show-package-cache-v1"),
    keyring: new KeyringStorage(() => productName),
    signingKey,
  });
  const { archive, verified } = station.publish("hamlet");
  await station.openStore().persist(archive, verified);
  await new CloudCredentialStore(path.join(profile, "cloud-auth-v1"), station.secrets).save(ACCOUNT);
  const before = await filesIn(profile);

  const switches = ["--legacy-storage-migration"];
  const taken = "DODAZEZEV_MIGRATION_CACHE_READY\nDODAZEZEV_LEGACY_STORAGE_MIGRATION_OK\n";
  expect(await checkItself({ switches })).toEqual({
    status: 0,
    output: `${SEALED}${taken}LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE_OK:production\n`,
    profiles: [],
  });
  expect(await filesIn(profile)).toEqual(before);
});
