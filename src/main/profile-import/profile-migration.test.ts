/*
 * Runs whole imports and recoveries on real temporary folders and compares the resulting trees.
 * Each test starts with a fresh source and destination, and gets a new importer for each step, so
 * that state passes between steps only through the disk, as after a restart. Failures are provoked
 * through the injected callbacks, by spoiling the source, or by laying out the remains of an
 * earlier attempt.
 */
import { link, mkdir, readdir, rename, rm, symlink, truncate, writeFile } from "node:fs/promises";
import path from "node:path";
import { beforeEach, expect, test } from "vitest";
import { type FolderTree, readTree, writeTree } from "../../../tests/builders/folder-tree";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { profileMigrationSettled, readMigrationJournal } from "./migration-journal";
import { ProfileMigration, type ProfileMigrationOptions } from "./profile-migration";
import { hashStores } from "./store-hashes";

const IMPORTED = {
  "show-package-cache-v1": { "active.meta": "their show", "pending-content": {} },
  "locale-preference-v1.json": "their language",
  "cloud-auth-v1": { "credentials.enc": "their key" },
};
/**
 * Together with IMPORTED this covers each case of a store: the package cache is in both profiles,
 * the presets and Local Storage only here, the language and credentials only in the source, and
 * the other two stores in neither.
 */
const OWN = {
  "show-package-cache-v1": { "active.meta": "our show" },
  "projection-presets-v1": { look: "ours" },
  "Local Storage": { leveldb: { log: "" } },
};

let folder: string;
let source: string;
let destination: string;
let transaction: string;

beforeEach(() => {
  folder = temporaryFolder();
  source = path.join(folder, "source");
  destination = path.join(folder, "destination");
  transaction = path.join(destination, "profile-migration-v1");
  // Crash Reports and diagnostics-v1 aren't in STORES. The first must not arrive in the
  // destination, and the second must stay there.
  writeTree(source, { ...IMPORTED, "Crash Reports": "not moved" });
  writeTree(destination, { ...OWN, "diagnostics-v1": "stays" });
});

function migration(options: Partial<ProfileMigrationOptions> = {}) {
  return new ProfileMigration({
    source,
    destination,
    assertSourceStopped: () => undefined,
    assertDestinationSessionClosed: () => undefined,
    validate: async () => undefined,
    ...options,
  });
}

const REPLACE = "replace-preserving-backup";
/**
 * Compares only the message, so a cause doesn't matter.
 */
const failure = (code: string) => expect.objectContaining({ message: `PROFILE_MIGRATION_${code}` });

/** The profile without the files of imports. */
function profile(): FolderTree {
  // The prefix also matches the `-retained-` folders, so renamed attempts don't count as changes
  // of the profile.
  const isOurs = ([name]: readonly [string, unknown]) => !name.startsWith("profile-migration-v1");
  return Object.fromEntries(Object.entries(readTree(destination)).filter(isOurs));
}

const UNCHANGED = { ...OWN, "diagnostics-v1": "stays" };

test("replaces the profile's stores by the validated ones, and keeps a backup", async () => {
  const theirs = readTree(source);
  // Simulates secrets that are encrypted again for this edition.
  const validate = (stage: string) => writeFile(path.join(stage, "cloud-auth-v1/credentials.enc"), "our key");
  await migration({ validate }).migrate(REPLACE);
  const credentials = { "credentials.enc": "our key" };
  // The presets and Local Storage have no counterpart in the source, so they are moved to the
  // backup and nothing takes their place.
  expect(profile()).toEqual({ ...IMPORTED, "cloud-auth-v1": credentials, "diagnostics-v1": "stays" });
  expect(readTree(path.join(transaction, "backup"))).toEqual(OWN);
  expect(readTree(source)).toEqual(theirs);
  expect(await migration().recover()).toBe("installed");
  expect(await profileMigrationSettled(destination)).toBe(true);
  // A completed import isn't set aside like a rolled-back one. Its journal remains, and a second
  // import is refused.
  await expect(migration().migrate(REPLACE)).rejects.toEqual(failure("PREVIOUS_ATTEMPT"));
});

// The journal keeps digests across restarts. If their computation changed, recovery would take
// known stores for unknown ones. An empty file, an empty folder and a missing store must also stay
// distinct.
test("digests of stores are the same in all editions", async () => {
  const root = path.join(folder, "digests");
  writeTree(root, { "cloud-auth-v1": "", "Local Storage": {}, "projection-presets-v1": { a: "" } });
  expect(await hashStores(root)).toMatchObject({
    "cloud-auth-v1": "665b9b46b49bbf8a926dd2b17751fa203125e3efaf20830f005b29e5cc268ee5",
    "Local Storage": "fae08f7af1c34b8dec79a3b15e0fa912bc2db90c58d1b76adf8922475835699d",
    "projection-presets-v1": "34fe6fdbaba7e2a301c07c2dfb15da903b908f5e56ae2b6b0468f60f99dc3545",
    "subtitle-update-receipt-v1.json": null,
  });
});

const inCache = (name: string) => path.join(source, "show-package-cache-v1", name);

test.each<{ name: string; code: string; spoil: () => Promise<unknown> }>([
  { name: "a link in a store", code: "UNSAFE_ENTRY", spoil: () => symlink("/etc/passwd", inCache("link")) },
  {
    name: "a link for a store",
    code: "UNSAFE_ENTRY",
    spoil: () => symlink(source, path.join(source, "Local Storage")),
  },
  {
    name: "a file of two names",
    code: "UNSAFE_FILE",
    spoil: () => link(inCache("active.meta"), inCache("other")),
  },
  {
    name: "a profile behind a link",
    code: "UNSAFE_ANCESTOR",
    spoil: async () => {
      await rename(source, `${source}-real`);
      await symlink(`${source}-real`, source);
    },
  },
  {
    name: "a tree that is too deep",
    code: "LIMIT",
    spoil: () => mkdir(inCache("d/".repeat(17)), { recursive: true }),
  },
  {
    name: "more than 1 GiB",
    code: "LIMIT",
    spoil: async () => {
      await writeFile(inCache("large"), "");
      // This file alone has exactly 1 GiB, and the few bytes of the other files bring the total
      // above it.
      await truncate(inCache("large"), 1024 ** 3);
    },
  },
  {
    name: "no stores",
    code: "SOURCE_EMPTY",
    spoil: () =>
      Promise.all(Object.keys(IMPORTED).map((store) => rm(path.join(source, store), { recursive: true }))),
  },
])("refuses $name before anything is written", async ({ code, spoil }) => {
  await spoil();
  await expect(migration().migrate(REPLACE)).rejects.toEqual(failure(code));
  // Compares the whole destination instead of `profile()`, which would hide a transaction folder.
  expect(readTree(destination)).toEqual(UNCHANGED);
});

test("keeps an existing profile unless told to replace it", async () => {
  await expect(migration().migrate("keep-existing")).rejects.toEqual(failure("DESTINATION_CONFLICT"));
  expect(readTree(destination)).toEqual(UNCHANGED);
});

test.each<{ name: string; code: string; validate: (stage: string) => Promise<unknown> }>([
  {
    name: "the source changes",
    code: "INPUT_CHANGED",
    // The copy was already compared with the source before validation, so this change is found by
    // the second comparison, with INPUT_CHANGED instead of SOURCE_CHANGED.
    validate: () => writeFile(inCache("active.meta"), "their next show"),
  },
  {
    name: "the profile changes",
    code: "INPUT_CHANGED",
    validate: () => writeFile(path.join(destination, "locale-preference-v1.json"), "ours"),
  },
  {
    name: "a store is dropped",
    code: "VALIDATOR_CHANGED_STORE_SET",
    validate: (stage) => rm(path.join(stage, "cloud-auth-v1"), { recursive: true }),
  },
])("stops when $name during validation, and can be retried", async ({ code, validate }) => {
  const once = migration({ validate: async (stage) => void (await validate(stage)) });
  await expect(once.migrate(REPLACE)).rejects.toEqual(failure(code));
  // Not an exact comparison, because the second case leaves its own new file in the profile.
  expect(profile()).toMatchObject(OWN);
  // No record was written yet, so recovery only renames the folder, which makes room for the
  // retry.
  expect(await migration().recover()).toBe("rolled-back");
  await migration().migrate(REPLACE);
  expect(profile()).toMatchObject({ "cloud-auth-v1": IMPORTED["cloud-auth-v1"] });
});

test("restores the old profile if the other program starts during the import, whatever store is next", async () => {
  // The check runs twice before the installation, then before each of the seven stores, and once at the end.
  for (let lastIdleCall = 2; lastIdleCall < 10; lastIdleCall += 1) {
    let calls = 0;
    const assertSourceStopped = () => {
      calls += 1;
      if (calls > lastIdleCall) throw new Error("It runs.");
    };
    const attempt = migration({ assertSourceStopped }).migrate(REPLACE);
    await expect(attempt).rejects.toEqual(failure("INSTALL_ROLLED_BACK"));
    expect(profile()).toEqual(UNCHANGED);
    expect(await readMigrationJournal(transaction)).toMatchObject({ phase: "rolled-back" });
    // Otherwise each round would rename the attempt of the previous one, and the fifth would fail
    // because the three names are used up.
    await rm(transaction, { recursive: true });
  }
});

test("a store that was changed after the import began stops the recovery", async () => {
  const attempt = migration({
    assertSourceStopped: async () => {
      // The destination has no credentials at first, so their presence shows that this store was
      // just installed. The next check then changes them.
      const isInstalling = (await readdir(destination)).includes("cloud-auth-v1");
      if (isInstalling) await writeFile(path.join(destination, "cloud-auth-v1/credentials.enc"), "a third");
    },
  }).migrate(REPLACE);
  // The recovery inside `migrate` fails itself, so its error appears in place of
  // INSTALL_ROLLED_BACK.
  await expect(attempt).rejects.toEqual(failure("ROLLBACK_UNKNOWN_STATE"));
  expect(await profileMigrationSettled(destination)).toBe(false);
  await expect(migration().recover()).rejects.toEqual(failure("ROLLBACK_UNKNOWN_STATE"));
  // Corrected by hand.
  await writeFile(path.join(destination, "cloud-auth-v1/credentials.enc"), "their key");
  // The content matches the staged hash again, so the store can be moved away. Stores that the
  // earlier tries restored are skipped.
  expect(await migration().recover()).toBe("rolled-back");
  expect(profile()).toEqual(UNCHANGED);
});

/**
 * 36 characters, the length of a UUID, as the pattern for a pending first record demands.
 */
const PENDING = `journal-00000000.json.${"0".repeat(36)}.pending`;

test.each<{ name: string; left: FolderTree; outcome: unknown }>([
  { name: "nothing", left: {}, outcome: "rolled-back" },
  {
    name: "half a copy and half a record",
    left: { stage: { "cloud-auth-v1": {} }, backup: {}, displaced: {}, [PENDING]: "{" },
    outcome: "rolled-back",
  },
  {
    name: "the traces of a file manager",
    left: { ".DS_Store": "", stage: {}, backup: { ".DS_Store": "" }, displaced: {} },
    outcome: "rolled-back",
  },
  { name: "a stray file", left: { notes: "" }, outcome: failure("UNKNOWN_ATTEMPT") },
  { name: "a moved store", left: { backup: OWN }, outcome: failure("POSSIBLE_MUTATION") },
  { name: "a damaged record", left: { "journal-00000000.json": "{" }, outcome: failure("JOURNAL_INVALID") },
  {
    name: "a later record only",
    left: { "journal-00000001.json": "{" },
    outcome: failure("JOURNAL_INVALID"),
  },
])("recovers from an attempt that left $name", async ({ left, outcome }) => {
  writeTree(transaction, left);
  // A rejection becomes a value here, so one comparison serves both results and errors.
  expect(
    await migration()
      .recover()
      .catch((error: unknown) => error),
  ).toEqual(outcome);
  // Only an attempt that was set aside gets the new name. A refused one must stay where it was,
  // with its content untouched.
  const retained = outcome === "rolled-back" ? `${transaction}-retained-0` : transaction;
  expect(readTree(retained)).toEqual(left);
  expect(profile()).toEqual(UNCHANGED);
});

test("keeps three former attempts and refuses a fourth", async () => {
  for (let attempt = 0; attempt < 3; attempt += 1) {
    writeTree(transaction, { stage: {} });
    expect(await migration().recover()).toBe("rolled-back");
  }
  writeTree(transaction, { stage: {} });
  // All three names are taken, so the fourth attempt stays in place. It had changed nothing, hence
  // a result instead of an error.
  expect(await migration().recover()).toBe("unchanged-import-blocked");
  await expect(migration().migrate(REPLACE)).rejects.toEqual(failure("RETAINED_ATTEMPT_LIMIT"));
  expect(profile()).toEqual(UNCHANGED);
});

test("changes nothing while the engine may write to the profile", async () => {
  const assertDestinationSessionClosed = () => {
    throw new Error("The session is open.");
  };
  const open = migration({ assertDestinationSessionClosed });
  await expect(open.migrate(REPLACE)).rejects.toThrow("The session is open.");
  expect(readTree(destination)).toEqual(UNCHANGED);
  // Without a record, recovery would only rename this folder, but even that has to wait until the
  // session is closed.
  writeTree(transaction, { stage: {} });
  await expect(open.recover()).rejects.toThrow("The session is open.");
});
