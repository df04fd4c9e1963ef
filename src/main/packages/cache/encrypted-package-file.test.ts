import { randomBytes } from "node:crypto";
import { writeFile } from "node:fs/promises";
import path from "node:path";
import { expect, test } from "vitest";
import { temporaryFolder } from "../../../../tests/builders/temporary-folder";
import {
  createPackageFileReference,
  digestArchive,
  encryptArchive,
  type PackageFileReference,
  readArchive,
} from "./encrypted-package-file";

const folder = temporaryFolder();

/** More than one step of the cipher. */
const archive = randomBytes(2_500_000);

async function storedFile() {
  const archiveSha256 = await digestArchive(archive);
  const reference = createPackageFileReference(archiveSha256);
  const bytes = await encryptArchive(archive, Buffer.from(reference.dataKey, "base64url"), archiveSha256);
  return { reference, bytes };
}

async function reopen(bytes: Uint8Array, reference: PackageFileReference): Promise<Uint8Array> {
  const file = path.join(folder, reference.packageFile);
  await writeFile(file, bytes);
  return readArchive(reference, file);
}

test("an archive is read back unchanged, and each file has its own name and key", async () => {
  const [first, second] = [await storedFile(), await storedFile()];
  expect(Buffer.from(await reopen(first.bytes, first.reference)).equals(archive)).toBe(true);
  expect(second.reference.packageFile).not.toBe(first.reference.packageFile);
  await expect(reopen(second.bytes, first.reference)).rejects.toMatchObject({
    code: "cache_authentication_failed",
  });
});

const startingWith = (text: string) => (bytes: Uint8Array) =>
  Buffer.concat([Buffer.from(text), bytes.subarray(9)]);

test.each<{
  name: string;
  damage?: (bytes: Uint8Array) => Uint8Array;
  reference?: Partial<PackageFileReference>;
  code: string;
}>([
  { name: "of a later format", damage: startingWith("LNQCACHE2"), code: "app_update_required" },
  {
    name: "with only the magic of a later format",
    damage: () => Buffer.from("LNQCACHE9"),
    code: "app_update_required",
  },
  { name: "of no known format", damage: startingWith("LNQCACHE0"), code: "cache_envelope_invalid" },
  { name: "cut within its header", damage: (bytes) => bytes.subarray(0, 36), code: "cache_envelope_invalid" },
  { name: "cut at its end", damage: (bytes) => bytes.subarray(0, -1), code: "cache_authentication_failed" },
  {
    name: "of another archive than expected",
    reference: { archiveSha256: "0".repeat(64) },
    code: "cache_authentication_failed",
  },
  { name: "with a broken key", reference: { dataKey: "AAAA" }, code: "cache_key_invalid" },
])("a file $name is refused", async ({ damage = (bytes) => bytes, reference, code }) => {
  const stored = await storedFile();
  await expect(reopen(damage(stored.bytes), { ...stored.reference, ...reference })).rejects.toMatchObject({
    code,
  });
});

test("a missing file has another error than an unreadable one", async () => {
  const { reference } = await storedFile();
  await expect(readArchive(reference, path.join(folder, "missing"))).rejects.toMatchObject({
    code: "cache_payload_missing",
  });
  await expect(readArchive(reference, folder)).rejects.toMatchObject({ code: "EISDIR" });
});
