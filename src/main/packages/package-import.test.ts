import { ARCHIVE_LIMITS_V1 } from "@lanternquill/projection-core/show-package/archive-limits";
import { expect, test, vi } from "vitest";
import { importedShow } from "../../../tests/builders/running-show";
import { EncryptedPackageStoreError } from "./cache/encrypted-package-store-error";
import type { PackageWriteResult } from "./cache/package-write";
import { type PackageImportContext, PackageImportService } from "./package-import";

const { verified } = importedShow();
const { source, notAfter } = verified.manifest;
const selected: PackageImportContext = { projectId: source.projectId, jobId: source.jobId };
const archive = new Uint8Array(1);

function importerWith(persist: () => Promise<PackageWriteResult>) {
  const unused = vi.fn();
  return new PackageImportService({
    dodazezevVersion: "1.2.3",
    trustSet: {},
    verifier: {
      verifyShowPackage: async () => verified,
      verifyManifest: unused,
      verifyShowPackageOrdering: unused,
    },
    store: {
      persist,
      persistForLater: unused,
      listCached: unused,
      selectCached: unused,
      loadActive: unused,
    },
  });
}

const UNAVAILABLE = { persisted: false, reason: "secure_storage_unavailable" } as const;
const importer = importerWith(async () => UNAVAILABLE);

test.each<{
  readonly name: string;
  readonly change: Partial<PackageImportContext>;
  readonly isTaken: boolean;
}>([
  { name: "of the selected show", change: {}, isTaken: true },
  { name: "whose revision does not matter", change: { sourceRevisionId: null }, isTaken: true },
  {
    name: "whose expiry time is written in another way",
    change: { notAfter: "2030-04-01T12:00:00Z" },
    isTaken: true,
  },
  { name: "of another project", change: { projectId: source.tenantId }, isTaken: false },
  { name: "of another job", change: { jobId: source.tenantId }, isTaken: false },
  { name: "of another revision", change: { sourceRevisionId: "revision-8" }, isTaken: false },
  { name: "with another expiry time", change: { notAfter: "2030-04-01T12:00:01Z" }, isTaken: false },
  { name: "whose expected expiry time is invalid", change: { notAfter: "soon" }, isTaken: false },
])("a package $name", async ({ change, isTaken }) => {
  expect(Date.parse(notAfter)).toBe(Date.parse("2030-04-01T12:00:00Z"));
  const taken = importer.verifyArchive(archive, { ...selected, ...change });
  if (isTaken) await expect(taken).resolves.toBe(verified);
  else await expect(taken).rejects.toThrow("Downloaded show identity did not match the selected cloud show.");
});

test("an archive that is too large is refused without reading it", async () => {
  const ofSize = (byteLength: number) => ({ byteLength }) as Uint8Array;
  const { maxCompressedBytes } = ARCHIVE_LIMITS_V1;
  await expect(importer.verifyArchive(ofSize(maxCompressedBytes), selected)).resolves.toBe(verified);
  await expect(importer.verifyArchive(ofSize(maxCompressedBytes + 1), selected)).rejects.toThrow(
    "Prepared show package exceeds the accepted file limit.",
  );
});

test("without secure storage a show can run, but not after a restart", async () => {
  const imported = await importer.importArchive(archive, {
    ...selected,
    showName: " Hamlet ",
    offlineAdmission: { algorithm: "sha256-salted-sha256-v1", salt: "00c0ffee", hash: "0".repeat(64) },
  });
  expect(imported).toEqual({
    verified,
    showName: "Hamlet",
    cacheReady: false,
    recoveryState: { activeCue: 0, blackoutActive: true },
  });
});

test.each([
  {
    name: "an error of the cache itself is kept",
    failure: new EncryptedPackageStoreError("cache_stale_package", "Older."),
    code: "cache_stale_package",
    logged: [],
  },
  {
    name: "any other error counts as a storage failure, and the log names it",
    failure: Object.assign(new Error("No space left in /Users/mira"), { code: "ENOSPC" }),
    code: "secure_storage_unavailable",
    logged: [["[dodazezev-cache] persist failed code=ENOSPC"]],
  },
])("$name", async ({ failure, code, logged }) => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const failing = importerWith(() => Promise.reject(failure));
  await expect(failing.importArchive(archive, selected)).rejects.toMatchObject({ code });
  expect(warn.mock.calls).toEqual(logged);
});

test("nothing is stored when the preparation fails", async () => {
  const persist = vi.fn(async () => UNAVAILABLE);
  const prepare = () => Promise.reject(new Error("Not now."));
  await expect(importerWith(persist).importArchive(archive, selected, prepare)).rejects.toThrow("Not now.");
  expect(persist).not.toHaveBeenCalled();
});
