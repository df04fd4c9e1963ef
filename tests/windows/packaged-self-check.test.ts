import { cp, mkdtemp, readdir, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import deployment from "../../deployment.json";
import { CloudCredentialStore } from "../../src/main/cloud/sign-in/cloud-credential-store";
import { replaceFile } from "../../src/main/disk/replace-file";
import { KeychainSecretStorage } from "../../src/main/secrets/keychain-secret-storage";
import { KeyringStorage } from "../../src/shell/secure-storage";
import { buildProgram, programFolder } from "../../tools/build-program";
import { createSigningKey } from "../../tools/sample-show/signing-key";
import { ACCOUNT } from "../builders/app-store-edition";
import { filesIn, StationWithCache } from "../builders/package-cache";
import { RunningProgram } from "./running-program";

const PACKAGED_PROGRAM_FOLDER = programFolder({ isPackaged: true });
const BROKEN_PROGRAM_FOLDER = `${PACKAGED_PROGRAM_FOLDER}-broken`;
const SEALED = "DODAZEZEV_PACKAGED_STORAGE_ROUNDTRIP_OK\n";

const { productName, userDataDirectoryName, keychainNamespace } = deployment.buildProfile;
const signingKey = createSigningKey();

let applicationData = "";
beforeAll(async () => {
  applicationData = await mkdtemp(path.join(tmpdir(), "self-check-"));
  const deploymentFile = path.join(applicationData, "deployment.json");
  const releaseTrust = { ...deployment.releaseTrust, showPackage: signingKey.trustSet };
  await writeFile(deploymentFile, JSON.stringify({ ...deployment, releaseTrust }));
  await buildProgram({ isPackaged: true, deploymentFile });
});
afterAll(async () => {
  await rm(applicationData, { recursive: true, force: true });
  await rm(BROKEN_PROGRAM_FOLDER, { recursive: true, force: true });
});

interface Run {
  readonly folder?: string;
  readonly switches?: readonly string[];
  readonly environment?: Readonly<Record<string, string>>;
}

/** Runs the check to its end. The program must leave no profile behind. */
async function checkItself({ folder = PACKAGED_PROGRAM_FOLDER, switches, environment }: Run = {}) {
  const program = await RunningProgram.start({
    folder,
    switches,
    environment: {
      LANTERNQUILL_DODAZEZEV_PACKAGED_SMOKE: "1",
      LANG: "de_DE.UTF-8",
      XDG_CONFIG_HOME: applicationData,
      ...environment,
    },
  });
  const status = await program.ended();
  await program.remove();
  const profiles = (await readdir(applicationData)).filter((name) => name.includes("smoke"));
  return { status, output: program.output, profiles };
}

/** Puts a secret where the installed program keeps it. */
async function sealForInstalledProgram(file: string, namespace: string): Promise<void> {
  const secrets = new KeychainSecretStorage(namespace, new KeyringStorage(() => productName));
  await replaceFile(path.join(applicationData, userDataDirectoryName, file), await secrets.encrypt("{}"));
}

test("a sound program passes its own check on a German system", async () => {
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
    name: "it is asked to take over two profiles",
    run: { switches: ["--legacy-storage-migration", "--mas-storage-migration"] },
    output: `${SEALED}DODAZEZEV_MIGRATION_PROBE_CHANNEL_INVALID\n`,
  },
  {
    name: "the page of the projection windows is missing",
    run: { folder: BROKEN_PROGRAM_FOLDER },
    output: `${SEALED}Packaged smoke window failed to load (404): The page was answered with status 404.\n`,
  },
])("the check fails when $name", async ({ run, output }) => {
  await cp(PACKAGED_PROGRAM_FOLDER, BROKEN_PROGRAM_FOLDER, { recursive: true });
  await rm(`${BROKEN_PROGRAM_FOLDER}/renderer/projection/index.html`);
  expect(await checkItself(run)).toEqual({ status: 1, output, profiles: [] });
});

test("the check opens what the installed program has sealed, but nothing of another channel", async () => {
  await sealForInstalledProgram("show-package-cache-v1/active.meta", keychainNamespace);
  await sealForInstalledProgram("cloud-auth-v1/credentials.enc", `${keychainNamespace}.staging`);
  expect(await checkItself({ switches: ["--legacy-storage-probe"] })).toEqual({
    status: 1,
    output: `${SEALED}DODAZEZEV_LEGACY_CACHE_NAMESPACE_OK\nDODAZEZEV_PACKAGED_STORAGE_NATIVE_OPERATION_FAILED\n`,
    profiles: [],
  });
});

test("the check takes over a copy of the installed program's profile, which stays as it is", async () => {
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
