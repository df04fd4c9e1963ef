/*
 * Checks the store of the operator's settings against real files. Before each test, a new store
 * gets a folder of its own and a clock that the test can move. Settings are told apart by their
 * font size alone: the helpers make settings of a given size, save them, and read back which size
 * each output has. Where a test needs a record that the store wouldn't write itself, it copies,
 * links or rewrites files directly and then loads through the store again.
 */
import { cp, readdir, readFile, rm, symlink, writeFile } from "node:fs/promises";
import path from "node:path";
import type { ProjectionSettings } from "@lanternquill/projection-core/settings/output-setup";
import { beforeEach, expect, test } from "vitest";
import { replaceAt } from "../../../tests/builders/replace-at";
import { showPackageDocuments } from "../../../tests/builders/show-package-documents";
import { temporaryFolder } from "../../../tests/builders/temporary-folder";
import { resolveLocalProjectionProfiles } from "./local-profiles";
import { presetRecordName } from "./preset-record";
import { NativeProjectionPresetStore } from "./settings-on-disk";

const documents = showPackageDocuments();
/**
 * The umlaut and the quotes make the file name depend on exactly how the show ID is encoded before
 * it is hashed.
 */
const manifest = replaceAt(documents.manifest, "source.showId", 'Hämlet "II"');
/**
 * Differs in the revision alone, so it counts as the same show but has file names of its own.
 */
const nextRevision = replaceAt(manifest, "source.revisionId", "revision-8");
const profiles = resolveLocalProjectionProfiles(documents.profiles);

let folder: string;
let now: number;
let store: NativeProjectionPresetStore;
beforeEach(() => {
  // This subfolder isn't created here. The test of an expired package relies on that: ENOENT
  // proves that nothing was written.
  folder = path.join(temporaryFolder(), "records");
  now = Date.parse("2030-03-02T10:00:00.000Z");
  // The clock is read through a function, so a test can set `now` after the store was made.
  store = new NativeProjectionPresetStore({ rootDir: folder, appBuildId: "1.2.3", now: () => now });
});

/** The package's settings for an output, with another font size. */
function sized(fontSizePx: number, position = 0): ProjectionSettings {
  const baseline = profiles.profiles[position];
  if (!baseline) throw new Error("No such profile.");
  return replaceAt(baseline, "preset.fontSizePx", fontSizePx);
}

const loadedSizes = async (owner = manifest) =>
  Object.fromEntries(
    Array.from(await store.load(owner, profiles), ([outputId, { preset }]) => [outputId, preset.fontSizePx]),
  );

const fileOf = (owner: typeof manifest, outputId: "main" | "screen-b", legacyBuildId?: string) =>
  path.join(folder, presetRecordName(owner, outputId, legacyBuildId));

test("the file name and the format of a record are the same in all versions", async () => {
  await store.save(manifest, "main", sized(61));
  // The SHA-256 of {"packageId":"5f0c…","revisionId":"revision-7","tenantId":…,"outputId":"main"}.
  const name = "6595174ad358a4c5a6da2f33d86f279a8a10494ce709641aa495617ce5eb9c87.projection-preset.json";
  // The complete list also shows that no temporary file stays behind.
  expect(await readdir(folder)).toEqual([name]);
  const { tenantId, jobId } = manifest.source;
  const record = {
    kind: "lanternquill.projection_preset_persistence_record",
    schemaVersion: 1,
    source: "local",
    scope: { tenantId, showId: 'Hämlet "II"', jobId, outputId: "main" },
    build: { appBuildId: "1.2.3" },
    savedAt: "2030-03-02T10:00:00.000Z",
    expiresAt: manifest.notAfter,
    ...sized(61),
  };
  expect(JSON.parse(await readFile(path.join(folder, name), "utf8"))).toEqual(record);
  expect(await store.load(manifest, profiles)).toEqual(new Map([["main", sized(61)]]));
});

// Each row spoils one thing. The expiry equals the current time, so a record is already invalid at
// that very moment. The padding is made of spaces, which keep the JSON valid, so that only the
// size can be the reason to ignore it.
test.each([
  { name: "of another show", place: "scope.showId", value: "macbeth" },
  { name: "that has expired", place: "expiresAt", value: "2030-03-02T10:00:00.000Z" },
  { name: "with an unknown key", place: "setup.colour", value: "red" },
  { name: "that is too large", place: "source", value: "local", padding: " ".repeat(131_072) },
])("ignores a record $name, and still loads the other outputs", async ({ place, value, padding = "" }) => {
  await store.save(manifest, "main", sized(61));
  await store.save(manifest, "screen-b", sized(62, 1));
  const file = fileOf(manifest, "main");
  const record = JSON.parse(await readFile(file, "utf8"));
  await writeFile(file, JSON.stringify(replaceAt(record, place, value)) + padding);
  expect(await loadedSizes()).toEqual({ "screen-b": 62 });
});

test("saves nothing for an expired package", async () => {
  // Exactly the end of the package's validity, which already counts as expired.
  now = Date.parse(manifest.notAfter);
  await expect(store.save(manifest, "main", sized(61))).rejects.toThrow("cannot outlive");
  await expect(readdir(folder)).rejects.toThrow("ENOENT");
});

test("finds the latest record of earlier versions, whose file names contain their build", async () => {
  for (const [build, fontSizePx] of [
    ["0.9.4", 64],
    ["0.9.5", 65],
    ["0.9.3", 63],
  ] as const) {
    const earlier = new NativeProjectionPresetStore({
      rootDir: folder,
      appBuildId: build,
      // Makes 0.9.5 the latest by 1 ms, although it is neither the first nor the last one that is
      // saved.
      now: () => now + fontSizePx,
    });
    await earlier.save(manifest, "main", sized(fontSizePx));
    // Each save writes to the same name without a build, so the record is copied to its old name
    // before the next one replaces it.
    await cp(fileOf(manifest, "main"), fileOf(manifest, "main", build));
  }
  // A record with the name of another one is ignored, and so is a link.
  await cp(fileOf(manifest, "main", "0.9.5"), fileOf(manifest, "screen-b", "0.9.5"));
  await symlink(fileOf(manifest, "main", "0.9.5"), fileOf(manifest, "main", "0.9.9"));
  // Without this, the record under the current name would be used, and the old names wouldn't be
  // searched.
  await rm(fileOf(manifest, "main"));
  expect(await loadedSizes()).toEqual({ main: 65 });

  await store.save(manifest, "main", sized(50));
  // The current name wins even though this record was saved 65 ms before the one of 0.9.5, by the
  // clock of the test.
  expect(await loadedSizes()).toEqual({ main: 50 });
  await store.delete(manifest, "main");
  // The old records have to go as well, or size 65 would come back.
  expect(await loadedSizes()).toEqual({});
  // Deleting what is already gone must not fail.
  await store.delete(manifest, "main");
});

test("a new package inherits the settings of the same show, as far as they are still allowed", async () => {
  await store.save(manifest, "main", sized(61));
  await store.save(manifest, "screen-b", {
    ...sized(62, 1),
    setup: { ...sized(62, 1).setup, tertiaryLanguage: "en" },
  });
  // A plain load never looks at another revision.
  expect(await loadedSizes(nextRevision)).toEqual({});

  const otherShow = replaceAt(nextRevision, "source.showId", "macbeth");
  expect(await store.loadForReplacement(manifest, otherShow, profiles)).toEqual(new Map());
  expect(await store.loadForReplacement(manifest, nextRevision, profiles)).toEqual(
    new Map([["main", sized(61)]]),
  );
  // What was inherited has also been written to disk for the new revision.
  expect(await loadedSizes(nextRevision)).toEqual({ main: 61 });
});

test("deletes the settings of replaced revisions, even in a very full folder", async () => {
  // The same show with another job. Its records aren't replaced by the new revision, so they must
  // survive.
  const otherDeployment = replaceAt(manifest, "source.jobId", manifest.packageId);
  for (const owner of [manifest, nextRevision, otherDeployment]) await store.save(owner, "main", sized(61));
  // More files than the 4096 that a load searches. Deletions have no such limit.
  await Promise.all(
    Array.from({ length: 4100 }, (_, number) => writeFile(path.join(folder, `${number}.txt`), "")),
  );
  await store.deleteReplaced(nextRevision);
  expect([
    await loadedSizes(manifest),
    await loadedSizes(nextRevision),
    await loadedSizes(otherDeployment),
  ]).toEqual([{}, { main: 61 }, { main: 61 }]);
  await store.delete(nextRevision, "main");
  expect(await loadedSizes(nextRevision)).toEqual({});
});

test("reads and deletions wait for earlier writes", async () => {
  // Not awaited, so that the load is requested while the writes are still pending.
  const sizes = [60, 61, 62].map((fontSizePx) => store.save(manifest, "main", sized(fontSizePx)));
  expect(await loadedSizes()).toEqual({ main: 62 });
  // The deletion is requested last, so it also removes size 63, which is saved just before it.
  await Promise.all([...sizes, store.save(manifest, "main", sized(63)), store.delete(manifest, "main")]);
  expect(await readdir(folder)).toEqual([]);
});
