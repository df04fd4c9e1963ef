/*
 * Runs `persist` of the package store on a real folder, with a keyring double and a clock that the
 * tests set. Before each test, `newStation` supplies the folder, the keyring, the station and a
 * store. The station publishes shows, `save` stores them, and `play` moves the active one to a
 * cue. The outcome is then read through a store, often a newly opened one as after a restart, or
 * directly from the files. Tests that change the key or the flush function assign a new store to
 * `store`, which the helpers use from then on.
 */
import { mkdir, readdir, rm, symlink, writeFile } from "node:fs/promises";
import path from "node:path";
import { beforeEach, expect, test, vi } from "vitest";
import { KeyringDouble } from "../../../../tests/builders/keyring-double";
import { newStation } from "../../../../tests/builders/new-station";
import { filesIn, type PublishedShow, type StationWithCache } from "../../../../tests/builders/package-cache";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import { flushFolder } from "../../disk/replace-file";
import type { EncryptedPackageStore } from "./encrypted-package-store";

const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;

let rootDir: string;
/**
 * The station gets a closure over this variable, so a test moves the time by assigning to it.
 */
let now: number;
let keyring: KeyringDouble;
let station: StationWithCache;
let store: EncryptedPackageStore;
beforeEach(() => {
  now = Date.parse("2030-03-01T12:00:00.000Z");
  ({ rootDir, keyring, station, store } = newStation(() => now));
  vi.spyOn(console, "warn").mockImplementation(() => undefined);
});

const libraryFile = () => path.join(rootDir, "active.meta");
const packageFiles = () => readdir(path.join(rootDir, "packages"));

async function save({ archive, verified }: PublishedShow, showName = "Earnest", isCorrection = false) {
  const result = await store.persist(archive, verified, showName, null, isCorrection);
  // `persist` reports some refusals as a result instead of an error. Throwing here keeps a test
  // from going on without a stored show.
  if (!result.persisted) throw new Error(result.reason);
  return result.metadata;
}

/** Moves the active show to a cue, as during a performance. */
async function play({ verified: { manifest } }: PublishedShow, activeCue: number) {
  const { packageId, source } = manifest;
  // A newly stored show has cue 0, an active blackout and `dozAdmitted: false`. The state set here
  // differs in these fields, so tests can tell whether it was kept or reset.
  const state = { packageId, revisionId: source.revisionId, activeCue, blackoutActive: false };
  expect(await store.updateRecoveryState({ ...state, dozAdmitted: true })).toMatchObject({ updated: true });
}

/**
 * Opens another store, so the result doesn't depend on what `store` has in memory.
 */
const loadAfterRestart = () => station.openStore().loadActive();

test("a stored show opens after a restart, and no file reveals its name, its captions or its key", async () => {
  const show = station.publish("earnest");
  const { dataKey } = await save(show, "Bunbury");
  const loaded = await loadAfterRestart();
  expect(loaded?.verified.payload).toEqual(show.verified.payload);
  expect(loaded?.metadata).toMatchObject({ activeCue: 0, blackoutActive: true, dozAdmitted: false });

  const files = await filesIn(rootDir);
  // These are the library and the package file. Storing a show doesn't write its latest place.
  expect(files.size).toBe(2);
  const caption = show.verified.payload.lines[1]?.translations.en ?? "";
  const key = Buffer.from(dataKey, "base64url");
  // The key is searched for in three forms: as base64url text, as raw bytes and as hexadecimal
  // text.
  for (const secret of ["Bunbury", "earnest", caption, dataKey, key, key.toString("hex")]) {
    for (const [name, bytes] of files) expect(bytes.includes(secret), `${secret} in ${name}`).toBe(false);
  }
});

test("the same show stored again continues at its cue and keeps its file, unless its name has changed", async () => {
  const show = station.publish("earnest");
  const other = station.publish("hamlet");
  const first = await save(show);
  await play(show, 3);
  // Makes the other show active, so cue 3 has to come from an inactive entry below.
  await save(other);
  now += DAY_MS;
  const again = await save(show);
  expect(again).toMatchObject({ dataKey: first.dataKey, activeCue: 3, dozAdmitted: true });
  expect(again.trustedWallClock).toBe(new Date(now).toISOString());
  expect((await loadAfterRestart())?.metadata).toEqual(again);

  // A new name leads to a new package file with a new key, and the old file is deleted. The folder
  // still has two files, one for each show.
  const renamed = await save(show, "Ernst");
  expect(renamed).toMatchObject({ activeCue: 3, dozAdmitted: true });
  expect(renamed.dataKey).not.toBe(first.dataKey);
  expect(await packageFiles()).not.toContain(first.packageFile);
  expect(await packageFiles()).toHaveLength(2);
});

test("a new revision replaces the old one and starts from the beginning, and other shows stay", async () => {
  const show = station.publish("earnest");
  await save(show);
  await play(show, 3);
  const other = await save(station.publish("hamlet"));
  const revised = await save(station.publish("earnest", { revision: 2 }));
  expect(revised).toMatchObject({ activeCue: 0, blackoutActive: true, dozAdmitted: false });
  const list = await store.listCached();
  // The order is that of storing: the old revision came first, but the revised one is at the end.
  expect(list.map(({ metadata }) => metadata)).toEqual([other, revised]);
  expect((await packageFiles()).sort()).toEqual([other.packageFile, revised.packageFile].sort());
});

test("a correction of the running show continues at the same line", async () => {
  const show = station.publish("earnest");
  await save(show);
  await play(show, 5);
  // Leaves out the first two lines, so the line at index 5 moves to index 3. A correction that
  // kept the index instead of the line would end up at the wrong cue.
  const [, , ...lines] = show.verified.cues.cues.map(({ lineId, cueNumber, kind, roleLabel, texts }) => ({
    lineId,
    cueNumber,
    kind,
    roleLabel,
    texts,
  }));
  const correction = station.publish("earnest", { revision: 2 }, { lines });
  const expected = { activeCue: 3, blackoutActive: false };
  expect(await save(correction, "Earnest", true)).toMatchObject({ ...expected, dozAdmitted: true });

  // The password only counts while the show may run.
  now += 400 * DAY_MS;
  // Has the same lines as revision 2, so the cue stays at 3 even after 400 days. Only
  // `dozAdmitted` is reset.
  const late = station.publish("earnest", { revision: 3 }, { lines });
  expect(await save(late, "Earnest", true)).toMatchObject({ ...expected, dozAdmitted: false });
});

test.each<{ name: string; code: string; attempt: (show: PublishedShow) => Promise<unknown> }>([
  {
    name: "an older package of the show",
    code: "cache_stale_package",
    // Created one millisecond before the stored package. The higher revision number doesn't
    // outweigh the earlier time.
    attempt: () => save(station.publish("earnest", { revision: 2, createdAt: now - DAY_MS - 1 })),
  },
  {
    name: "another archive than the verified one",
    code: "cache_source_mismatch",
    attempt: ({ verified }) => save({ archive: station.publish("hamlet").archive, verified }),
  },
  {
    name: "a correction of a show that is not running",
    code: "cache_content_update_structure_changed",
    // The running show is "earnest", so there is no running revision that this package could
    // correct.
    attempt: () => save(station.publish("hamlet"), "Hamlet", true),
  },
  {
    name: "any package when the clock went back 11 minutes",
    code: "package_clock_rollback",
    attempt: (show) => {
      now -= 11 * MINUTE_MS;
      return save(show);
    },
  },
  {
    name: "a package whose copy a newer version wrote",
    code: "app_update_required",
    attempt: async (show) => {
      // Changes only the mark at the start of the stored copy. The library still lists the file,
      // and storing the same show again comes across it.
      const [file = ""] = await packageFiles();
      await writeFile(path.join(rootDir, "packages", file), "LNQCACHE2");
      return save(show);
    },
  },
])("$name is refused, and nothing changes", async ({ code, attempt }) => {
  // The creation time lies a day back, so it is still in the past when a case sets the clock back
  // by 11 minutes.
  const show = station.publish("earnest", { createdAt: now - DAY_MS });
  await save(show);
  const library = (await filesIn(rootDir)).get("active.meta");
  await expect(attempt(show)).rejects.toMatchObject({ code });
  const after = await filesIn(rootDir);
  // The library must be the same byte for byte. For the package file only the number of files is
  // checked, because one of the cases overwrites it on purpose.
  expect(after.get("active.meta")).toEqual(library);
  expect(after.size).toBe(2);
});

test("a clock that went back 9 minutes prevents no show from being stored", async () => {
  const show = station.publish("earnest", { createdAt: now - DAY_MS });
  await save(show);
  // Together with the refusal after 11 minutes, this puts the limit somewhere between 9 and 11
  // minutes.
  now -= 9 * MINUTE_MS;
  await save(show);
  expect(await loadAfterRestart()).not.toBeNull();
});

test.each(["root", "packages"])(
  "a flush of the %s folder that fails brings the old cache back",
  async (folder) => {
    let failures = 1;
    const failingFolder = folder === "root" ? () => rootDir : () => path.join(rootDir, "packages");
    const syncDirectory = async (flushed: string) => {
      // The counter only goes down when the chosen folder is flushed. With 1, the first such flush
      // fails and later ones succeed, including any that restore the old cache.
      if (flushed === failingFolder() && failures-- > 0) throw new Error("The disk is full.");
      await flushFolder(flushed);
    };
    store = station.openStore({ syncDirectory });
    await expect(save(station.publish("earnest"))).rejects.toThrow("The disk is full.");
    // There was no cache before, so going back means that no file remains.
    expect((await filesIn(rootDir)).size).toBe(0);

    await save(station.publish("earnest"));
    const before = await filesIn(rootDir);
    failures = 1;
    await expect(save(station.publish("hamlet"))).rejects.toThrow("The disk is full.");
    // Compares names and contents, so neither a changed library nor a left-over file of the new
    // show would pass.
    expect(await filesIn(rootDir)).toEqual(before);
  },
);

test("if the disk fails so badly that the old cache can't be restored, the new show still opens", async () => {
  await save(station.publish("earnest"));
  // Deletes the `.rollback` copies just before the error, so there is nothing left to restore the
  // old library from. Flushes of other folders succeed without doing anything.
  const syncDirectory = async (flushed: string) => {
    if (flushed !== rootDir) return;
    const copies = (await readdir(rootDir)).filter((name) => name.endsWith(".rollback"));
    for (const name of copies) await rm(path.join(rootDir, name));
    throw new Error("The disk has failed.");
  };
  store = station.openStore({ syncDirectory });
  const show = station.publish("hamlet");
  await expect(save(show)).rejects.toThrow("The disk has failed.");
  // The save reports an error, yet the new library is in place. Its package file must therefore
  // not be deleted when the old cache can't be restored, or neither show would open.
  expect((await loadAfterRestart())?.verified).toEqual(show.verified);
});

test.each([
  // If a file is missing, others may be, too. So nothing in the folder is deleted.
  { name: "missing", damage: (file: string) => rm(file), isTidied: false },
  { name: "damaged", damage: (file: string) => writeFile(file, "LNQCACHE1 and no more"), isTidied: true },
])("a $name copy does not prevent storing the new package", async ({ name, damage, isTidied }) => {
  const { packageFile } = await save(station.publish("earnest"));
  await damage(path.join(rootDir, "packages", packageFile));
  // Has the extension of a package file, but no library entry refers to it. Whether it is still
  // there shows if the clean-up took place.
  const unused = `${"0".repeat(64)}.lnqcache`;
  await writeFile(path.join(rootDir, "packages", unused), "LNQCACHE1");
  const revised = station.publish("earnest", { revision: 2 });
  await save(revised);
  expect((await loadAfterRestart())?.verified).toEqual(revised.verified);
  expect((await packageFiles()).includes(unused)).toBe(!isTidied);
  // The damaged copy stays, even when the unused file is deleted. The missing one isn't created
  // again.
  expect((await packageFiles()).includes(packageFile)).toBe(name === "damaged");
});

test.each<{ name: string; lose: () => unknown }>([
  { name: "was damaged", lose: () => writeFile(libraryFile(), "damaged") },
  { name: "has lost its key", lose: () => Object.assign(keyring, { key: new KeyringDouble().key }) },
  {
    name: "contains no valid library",
    // This can be decrypted and is valid JSON, but has no `kind`. It passes the version check and
    // is then refused by the validation.
    lose: async () => writeFile(libraryFile(), await station.secrets.encrypt("{}")),
  },
])("a library that $name is set aside for the next show", async ({ lose }) => {
  const { packageFile } = await save(station.publish("earnest"));
  await lose();
  // Loading only reports the error. The library is set aside by the next save.
  await expect(loadAfterRestart()).rejects.toThrow();
  store = station.openStore();
  const show = station.publish("hamlet");
  await save(show);
  expect((await loadAfterRestart())?.verified).toEqual(show.verified);
  // The library that was set aside may be restored later and would then need this file, so the
  // clean-up has to keep it.
  expect(await packageFiles()).toContain(packageFile);
  expect((await readdir(rootDir)).filter((name) => name.endsWith(".unreadable"))).toHaveLength(1);
});

test("with two keyrings, each restores its own shows, whichever the system uses after a log-in", async () => {
  const [gnomeKey, kdeKey] = [keyring.key, new KeyringDouble().key];
  const logInWith = (key: Uint8Array) => {
    keyring.key = key;
    store = station.openStore();
  };
  const cached = async () =>
    (await store.listCached()).map(({ metadata, status }) => `${metadata.package.showId} ${status}`);

  await save(station.publish("earnest"));
  logInWith(kdeKey);
  await save(station.publish("hamlet"));
  // In two rounds, each library is brought back more than once. A single round wouldn't show
  // whether a restored library can be set aside again.
  for (const revision of [2, 3]) {
    logInWith(gnomeKey);
    expect(await cached()).toEqual(["earnest ready"]);
    // This write deletes unused package files.
    await save(station.publish("earnest", { revision }));
    logInWith(kdeKey);
    // The package of "hamlet" must have survived the write that was just made with the other key.
    expect(await cached()).toEqual(["hamlet ready"]);
  }
});

test("when the keys of both keyrings are found, all shows are in one library, each in its newest revision", async () => {
  const [gnomeKey, kdeKey] = [keyring.key, new KeyringDouble().key];
  const logInWith = (key: Uint8Array, otherKeys: readonly Uint8Array[] = []) => {
    Object.assign(keyring, { key, otherKeys });
    store = station.openStore();
  };
  const cached = async () =>
    (await store.listCached())
      .map(({ metadata: { package: stored } }) => [stored.showId, stored.revisionId])
      .sort();
  const setAside = async () => (await readdir(rootDir)).filter((name) => name.endsWith(".unreadable")).length;

  const old = station.publish("earnest");
  await save(old);
  logInWith(kdeKey);
  now += 1000;
  const [corrected, hamlet] = [station.publish("earnest", { revision: 2 }), station.publish("hamlet")];
  for (const show of [corrected, hamlet]) await save(show);
  const rows = (...shows: PublishedShow[]) =>
    shows.map(({ verified: { manifest } }) => [manifest.source.showId, manifest.source.revisionId]);

  // The active show could be in the middle of a performance, so it isn't replaced.
  logInWith(gnomeKey);
  // The library with revision 2 and "hamlet" can't be opened with this key alone, so only the old
  // revision is listed.
  expect(await cached()).toEqual(rows(old));
  logInWith(gnomeKey, [kdeKey]);
  // With both keys "hamlet" is added, but "earnest" is active and stays at its old revision.
  // Revision 2 is still needed, so the other library remains set aside.
  expect(await cached()).toEqual(rows(old, hamlet));
  expect(await setAside()).toBe(1);

  // Now "earnest" is inactive. The next time the store is opened, revision 2 can replace it, and
  // the library that was set aside is no longer needed.
  await store.selectCached(hamlet.verified.manifest.packageId);
  logInWith(gnomeKey, [kdeKey]);
  expect(await cached()).toEqual(rows(corrected, hamlet));
  expect(await setAside()).toBe(0);
  expect((await store.listCached()).map(({ status }) => status)).toEqual(["ready", "ready"]);
});

test("a library is not lost when the keyring fails once, or when a newer version wrote it", async () => {
  await save(station.publish("earnest"));
  store = station.openStore();
  // Only one call fails. `readLibraryToReplace` then finds that secure storage works and reads the
  // library again, so "earnest" isn't lost.
  vi.spyOn(keyring, "decrypt").mockRejectedValueOnce(new Error("The keyring is busy."));
  await save(station.publish("hamlet"));
  expect(await store.listCached()).toHaveLength(2);

  const kind = "lanternquill.projector_dodazezev.package_library";
  // Version 3 is one above the newest known version. The record also lacks its packages, so it
  // would count as invalid, and the library as lost, if the version weren't checked first.
  await writeFile(libraryFile(), await station.secrets.encrypt(JSON.stringify({ kind, schemaVersion: 3 })));
  await expect(save(station.publish("macbeth"))).rejects.toMatchObject({ code: "app_update_required" });
});

test("without a keyring nothing is stored, and a failing one reports an error", async () => {
  const { archive, verified } = station.publish("earnest");
  keyring.mood = "absent";
  // Calls `persist` directly, because `save` would turn this result into an error.
  expect(await store.persist(archive, verified)).toEqual({
    persisted: false,
    reason: "secure_storage_unavailable",
  });
  keyring.mood = "fails";
  await expect(store.persist(archive, verified)).rejects.toMatchObject({
    name: "SecureStorageUnavailableError",
  });
  // Neither attempt may leave anything behind, not even an empty `packages` folder.
  expect(await readdir(rootDir)).toEqual([]);
});

test("the cache of an older version with a single package is read", async () => {
  const metadata = await save(station.publish("earnest"));
  // Replaces the library with a bare entry, without the list around it. `parseLibrary` makes a
  // library of it in which this package is the active one.
  await writeFile(libraryFile(), await station.secrets.encrypt(JSON.stringify(metadata)));
  await save(station.publish("hamlet"));
  expect((await store.listCached()).map(({ status }) => status)).toEqual(["ready", "ready"]);
});

test("files of interrupted writes are deleted bit by bit, and no others", async () => {
  const precious = temporaryFolder();
  await writeFile(path.join(precious, "file"), "kept");
  for (let index = 0; index < 40; index += 1) {
    const staging = path.join(rootDir, `.staging-${index}`);
    await mkdir(staging);
    // Deleting a staging folder must remove this link without following it, or the file in
    // `precious` would be lost.
    await symlink(precious, path.join(staging, "link"));
  }
  // A link doesn't count as a directory in the listing, so it is kept in spite of its name.
  await symlink(precious, path.join(rootDir, ".staging-link"));
  await writeFile(path.join(rootDir, "active.meta.1.new"), "cut off");
  await mkdir(path.join(rootDir, "packages"));
  // The first mark is the current one, the second belongs to another format, and the third is cut
  // off. Only the file with the first may be deleted.
  const unused = ["LNQCACHE1", "LNQCACHE2", "LNQ"].map((mark) => ({ mark, name: `${mark}.lnqcache` }));
  for (const { mark, name } of unused) await writeFile(path.join(rootDir, "packages", name), mark);

  const stagingFolders = async () =>
    (await readdir(rootDir, { withFileTypes: true })).filter((entry) => entry.isDirectory()).length - 1;
  const { packageFile } = await save(station.publish("earnest"));
  // A save removes at most 32 entries, so 8 of the 40 folders remain. The second save deletes
  // these and `active.meta.1.new`, which is 9 and within the limit.
  expect(await stagingFolders()).toBe(8);
  expect((await packageFiles()).sort()).toEqual([packageFile, "LNQ.lnqcache", "LNQCACHE2.lnqcache"].sort());
  await save(station.publish("hamlet"));
  expect(await stagingFolders()).toBe(0);
  expect((await readdir(rootDir)).sort()).toEqual([".staging-link", "active.meta", "packages"]);
  expect(await readdir(precious)).toEqual(["file"]);
});
