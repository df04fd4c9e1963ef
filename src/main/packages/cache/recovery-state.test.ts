/*
 * Exercises how a show's place, admission flag and offline events survive restarts, crashes, clock
 * changes and disk trouble. Two routes lead to the disk: an awaited update that writes the
 * library, and a quick note that goes to small separate files and is merged when a store is opened
 * again. Each test starts with two stored shows, the second of them active, and a shared clock
 * variable that the tests move by hand. Opening a new store on the same folder plays the part of a
 * restart, so what it returns must come from the disk.
 */
import { readFile, rm, stat, writeFile } from "node:fs/promises";
import path from "node:path";
import {
  createOfflineEvent,
  type LocalProjectionOfflineEvent,
} from "@lanternquill/projection-core/session/offline-ledger";
import { beforeEach, expect, test, vi } from "vitest";
import { KeyringDouble } from "../../../../tests/builders/keyring-double";
import { newStation } from "../../../../tests/builders/new-station";
import { filesIn, type PublishedShow, type StationWithCache } from "../../../../tests/builders/package-cache";
import { OverwrittenFile } from "../../disk/overwritten-file";
import type { RecoveryState } from "./cached-package-record";
import type { EncryptedPackageStore } from "./encrypted-package-store";
import { LatestPlace } from "./latest-place";
import { MAX_LOCAL_EVIDENCE_EVENTS } from "./offline-event-record";

let rootDir: string;
let now: number;
let keyring: KeyringDouble;
let station: StationWithCache;
let store: EncryptedPackageStore;
let show: PublishedShow;
beforeEach(async () => {
  now = Date.parse("2030-03-01T12:00:00.000Z");
  ({ rootDir, keyring, station, store } = newStation(() => now));
  // The order matters: the last one persisted becomes active and stays in the shared variable, so
  // the helpers below describe "earnest" while "hamlet" is the other cached show.
  for (const showId of ["hamlet", "earnest"]) {
    show = station.publish(showId);
    await store.persist(show.archive, show.verified);
  }
});

/**
 * Describes the active show unless overridden. Flags and events that a test leaves out stay
 * absent, which lets it check that stored values are kept.
 */
function stateAt(activeCue: number, changes: Partial<RecoveryState> = {}): RecoveryState {
  const { packageId, source } = show.verified.manifest;
  return { packageId, revisionId: source.revisionId, activeCue, blackoutActive: false, ...changes };
}

function eventOf(
  id: string,
  changes: Partial<LocalProjectionOfflineEvent> = {},
): LocalProjectionOfflineEvent {
  const { tenantId, showId, jobId } = show.verified.manifest.source;
  const event = createOfflineEvent(
    { id, tenantId, showId, jobId, commandType: "blackout" },
    { now: () => now },
  );
  // The changes are applied after the event has been created, so a test can build one that doesn't
  // fit the active show.
  return { ...event, ...changes };
}

/** The cue that was saved quickly. Reads only that file, because opening the cache would change the library. */
async function notedCue(): Promise<number | undefined> {
  return (await new LatestPlace({ rootDir, secrets: station.secrets }).read())?.activeCue;
}

test("a restart finds the show at its last cue, and the other shows unchanged", async () => {
  const [other, active] = await store.listCached();
  const event = eventOf("1");
  await store.updateRecoveryState(stateAt(7, { dozAdmitted: true, offlineEvents: [event] }));
  // The second update happens a minute before the first by the clock, and must still win because
  // it was made later.
  now -= 60_000;
  await store.updateRecoveryState(stateAt(8));
  const [otherAfter, activeAfter] = await station.openStore().listCached();
  expect(otherAfter).toEqual(other);
  expect(activeAfter?.metadata).toEqual({
    ...active?.metadata,
    activeCue: 8,
    blackoutActive: false,
    dozAdmitted: true,
    offlineLedgerEvents: [event],
  });
  // An omitted flag keeps its stored value, as the cue 8 update showed, but an explicit false has
  // to replace the stored true.
  await store.updateRecoveryState(stateAt(8, { dozAdmitted: false }));
  expect((await station.openStore().loadActive())?.metadata.dozAdmitted).toBe(false);
});

test("after a crash the show is at its latest cue, even if the library was not written in time", async () => {
  const restarted = async () => (await station.openStore().loadActive())?.metadata;
  await store.updateRecoveryState(stateAt(7, { dozAdmitted: true, offlineEvents: [eventOf("1")] }));
  store.noteRecoveryState(stateAt(8, { offlineEvents: [eventOf("1"), eventOf("2")] }));
  store.noteRecoveryState(stateAt(9, { offlineEvents: [eventOf("1"), eventOf("2"), eventOf("3")] }));
  // Noting returns before the disk is written, so the test polls, with a new store each time. The
  // admission flag isn't in the notes and has to come from the library.
  await expect.poll(restarted).toMatchObject({ activeCue: 9, blackoutActive: false, dozAdmitted: true });
  // Event "1" is in both the library and the notes, yet may appear only once after merging.
  expect((await restarted())?.offlineLedgerEvents.map(({ id }) => id)).toEqual(["1", "2", "3"]);

  // The library is newer after this.
  now += 1;
  // Cue 3 is lower than the noted cue 9 but was saved a millisecond later. The newer state counts,
  // not the highest cue.
  await store.updateRecoveryState(stateAt(3));
  expect(await restarted()).toMatchObject({ activeCue: 3 });
});

test.each<{
  name: string;
  open: (restarted: EncryptedPackageStore, hamlet: PublishedShow) => Promise<unknown>;
}>([
  {
    name: "another cached show is opened",
    open: (restarted, hamlet) => restarted.selectCached(hamlet.verified.manifest.packageId),
  },
  {
    name: "another show is downloaded",
    open: (restarted) => {
      const macbeth = station.publish("macbeth");
      return restarted.persist(macbeth.archive, macbeth.verified);
    },
  },
  {
    name: "the same show is downloaded again",
    open: (restarted) => restarted.persist(show.archive, show.verified),
  },
])("after a crash, the latest cue isn't lost if $name first", async ({ open }) => {
  await store.updateRecoveryState(stateAt(7));
  store.noteRecoveryState(stateAt(8, { offlineEvents: [eventOf("1")] }));
  // Waits until the note is on disk; otherwise the simulated crash could come before there is
  // anything to recover.
  await expect.poll(notedCue).toBe(8);
  const restarted = station.openStore();
  await open(restarted, station.publish("hamlet"));
  // The next show replaces the quickly saved cue.
  for (const number of [1, 2, 3]) await rm(path.join(rootDir, `latest-place-${number}`), { force: true });
  // With the quick files gone, cue 8 and its event can come only from the library, so opening the
  // other show must have moved them there first.
  const reopened = await station.openStore().selectCached(show.verified.manifest.packageId);
  expect(reopened?.metadata).toMatchObject({ activeCue: 8, offlineLedgerEvents: [{ id: "1" }] });
});

test("a show that is synced meanwhile doesn't hide the latest cue, even if the clock was set back", async () => {
  await store.updateRecoveryState(stateAt(7));
  now -= 60_000;
  // The note is dated a minute before the library's cue 7, so comparing dates alone would wrongly
  // prefer the library.
  store.noteRecoveryState(stateAt(8));
  await expect.poll(notedCue).toBe(8);
  // This writes the library, which doesn't contain the latest cue yet.
  const synced = station.publish("macbeth");
  await store.persistForLater(synced.archive, synced.verified, null, null);
  expect((await station.openStore().loadActive())?.metadata.activeCue).toBe(8);
});

test("a cue that is noted while the library is being written isn't hidden by it", async () => {
  now += 1000;
  // Deliberately not awaited. The update starts at +1000 ms, the note is made at 0 and the write
  // ends at +1001 ms, so the note looks older than the write from either end.
  const writing = store.updateRecoveryState(stateAt(7));
  // The clock is set back at this moment.
  now -= 1000;
  store.noteRecoveryState(stateAt(8));
  now += 1001;
  await writing;
  await expect.poll(async () => (await station.openStore().loadActive())?.metadata.activeCue).toBe(8);
});

test("the latest cue doesn't bring back a wrong date that was corrected since", async () => {
  const rightNow = now;
  // Saves both the library and the note with a date 30 days ahead, so going back to the right date
  // looks like a clock rollback.
  now += 30 * 24 * 3_600_000;
  await store.updateRecoveryState(stateAt(7));
  store.noteRecoveryState(stateAt(8));
  await expect.poll(notedCue).toBe(8);
  now = rightNow;
  const restarted = station.openStore();
  await expect(restarted.loadActive()).rejects.toMatchObject({ code: "package_clock_rollback" });
  expect(await restarted.correctTrustedClock(rightNow)).toBe(true);
  // The note still carries the wrong future date. Its cue must be used without raising the trusted
  // time again, or this load would be refused like the first.
  expect((await restarted.loadActive())?.metadata.activeCue).toBe(8);
});

test("while a cue is being flushed, later ones don't wait for the disk, and the last flushed one survives a power cut", async () => {
  // The spy calls the real method at first, so its recorded promises tell when each flush has
  // finished.
  const flush = vi.spyOn(OverwrittenFile.prototype, "flush");
  const note = async (activeCue: number) => {
    store.noteRecoveryState(stateAt(activeCue));
    await expect.poll(notedCue).toBe(activeCue);
    await Promise.all(flush.mock.results.map(({ value }) => value));
  };
  const paths = [1, 2, 3].map((number) => path.join(rootDir, `latest-place-${number}`));
  const files = () =>
    Promise.all(
      paths.map(async (file) => {
        // An unchanged inode shows that a file was overwritten in place and not swapped for a new
        // one. Base64 makes the contents comparable as plain strings.
        const { ino, size } = await stat(file);
        return { file, ino, size, content: await readFile(file, "base64") };
      }),
    );
  // Flushes three cues completely, one after the other, so that all three files exist and cue 3 is
  // the last one known to be on the disk.
  for (const cue of [1, 2, 3]) await note(cue);
  const before = await files();

  // A promise that never settles stands for a disk that doesn't answer. Cues 4 to 6 must become
  // readable all the same.
  const never = new Promise<void>(() => undefined);
  flush.mockImplementation(() => never);
  for (const cue of [4, 5, 6]) {
    store.noteRecoveryState(stateAt(cue));
    await expect.poll(notedCue).toBe(cue);
  }
  const after = await files();
  // Replacing a file, or changing its length, would wait for the disk.
  const places = (list: typeof before) => list.map(({ ino, size }) => ({ ino, size }));
  expect(places(after)).toEqual(places(before));

  // Files that changed since the snapshot were never flushed, so a power cut could ruin them.
  // Damaging them all must leave the file with cue 3 intact.
  const unflushed = after.filter(({ content }, index) => content !== before[index]?.content);
  for (const { file } of unflushed) await writeFile(file, "damaged");
  expect(await notedCue()).toBe(3);
});

test.each<{ name: string; state: () => RecoveryState | null }>([
  { name: "damaged", state: () => null },
  {
    name: "of another package",
    state: () => stateAt(9, { packageId: station.publish("hamlet").verified.manifest.packageId }),
  },
  { name: "after the last cue", state: () => stateAt(show.verified.manifest.cueCount) },
])("if the quickly saved state is $name, the one in the library counts", async ({ state }) => {
  await store.updateRecoveryState(stateAt(7));
  // Spreading null adds nothing, so the damaged case has a date and a write number but no place.
  const noted = { ...state(), notedAt: new Date(now).toISOString(), writeNumber: 1 };
  // Encrypted with the station's own secrets, so the note can be opened and is turned down for its
  // content.
  const sealed = await station.secrets.encrypt(JSON.stringify(noted));
  await new OverwrittenFile(path.join(rootDir, "latest-place-1")).write(sealed);
  expect((await station.openStore().loadActive())?.metadata.activeCue).toBe(7);
});

test("an event is stored once, and the oldest are deleted first", async () => {
  const events = Array.from({ length: MAX_LOCAL_EVIDENCE_EVENTS }, (_, index) => eventOf(`${index}`));
  await store.updateRecoveryState(stateAt(0, { offlineEvents: events }));
  // The limit is 2048, with IDs 0 to 2047 stored. "5" is known and "new-1" comes twice, so two
  // events are added, and "0" and "1" drop out.
  const later = ["5", "new-1", "new-1", "new-2"].map((id) => eventOf(id));
  await store.updateRecoveryState(stateAt(0, { offlineEvents: later }));
  const loaded = await station.openStore().loadActive();
  const ids = loaded?.metadata.offlineLedgerEvents.map(({ id }) => id);
  expect(ids).toHaveLength(MAX_LOCAL_EVIDENCE_EVENTS);
  expect([ids?.[0], ...(ids?.slice(-3) ?? [])]).toEqual(["2", "2047", "new-1", "new-2"]);
});

test.each<{ name: string; state: () => RecoveryState; outcome: unknown }>([
  {
    name: "for a show that is not active",
    state: () => stateAt(1, { packageId: station.publish("hamlet").verified.manifest.packageId }),
    outcome: { reason: "package_replaced" },
  },
  {
    name: "with an event of another show",
    // The first event is valid, but one foreign event is enough to refuse the whole state,
    // including its cue.
    state: () => stateAt(1, { offlineEvents: [eventOf("1"), eventOf("2", { showId: "hamlet" })] }),
    outcome: { reason: "package_replaced" },
  },
  {
    name: "with an event of another output",
    state: () => stateAt(1, { offlineEvents: [eventOf("1", { outputId: "screen-b" })] }),
    outcome: { name: "ZodError" },
  },
  {
    name: "after the last cue",
    state: () => stateAt(show.verified.manifest.cueCount),
    outcome: { message: expect.stringContaining("Active cue must be within the package cue range.") },
  },
])("a state $name is not written", async ({ state, outcome }) => {
  const before = await filesIn(rootDir);
  // Some cases return a reason and others throw. Turning the error into a value lets one assertion
  // cover both.
  const result = await store.updateRecoveryState(state()).catch((error: unknown) => error);
  expect(result).toMatchObject(outcome as object);
  expect(await filesIn(rootDir)).toEqual(before);
});

test("a library that could not be opened again does not replace the last one", async () => {
  const before = await filesIn(rootDir);
  const otherKeyring = new KeyringDouble();
  // Text sealed by a different keyring looks like a normal result, but the station's keyring can't
  // open it. The failure must be noticed before the old library is replaced.
  vi.spyOn(keyring, "encryptInParts").mockImplementation((text) => otherKeyring.encryptInParts(text));
  await expect(store.updateRecoveryState(stateAt(1))).rejects.toMatchObject({
    name: "SecureStorageUnavailableError",
  });
  expect(await filesIn(rootDir)).toEqual(before);
});

test("nothing is written without a keyring, without a show, or beside a newer version's package", async () => {
  keyring.mood = "absent";
  expect(await store.updateRecoveryState(stateAt(1))).toEqual({
    updated: false,
    reason: "secure_storage_unavailable",
  });
  keyring.mood = "works";
  // Package file names contain the archive digest, which singles out the active show's file among
  // all files in the cache.
  const [file = ""] = [...(await filesIn(rootDir)).keys()].filter((name) =>
    name.includes(show.verified.archiveSha256),
  );
  // The changed start of the file makes it count as a newer version's package. That throws, unlike
  // a missing keyring or show, which give a reason.
  await writeFile(path.join(rootDir, file), "LNQCACHE3");
  await expect(store.updateRecoveryState(stateAt(1))).rejects.toMatchObject({ code: "app_update_required" });
  // Without the library no show is active, so the package file left over from the step before no
  // longer causes an error.
  await rm(path.join(rootDir, "active.meta"));
  expect(await store.updateRecoveryState(stateAt(1))).toEqual({
    updated: false,
    reason: "active_package_missing",
  });
});
