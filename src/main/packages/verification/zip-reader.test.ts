/*
 * Builds small valid ZIP archives, overwrites single header fields in place and expects the reader
 * to refuse each result with a specific error code. The cases form two groups: faults that must
 * already stop `inspectShowPackageArchive`, and faults that only show once `read` or `digest`
 * reaches an entry's local header and data. Offsets are measured once on an unpatched archive and
 * reused for fresh ones, which works because they are built from the same files and the setters
 * never change the length. The remaining tests cover valid input, exact limits and the memory used
 * by an entry that expands enormously.
 */
import { constants, deflateRawSync } from "node:zlib";
import { expect, test } from "vitest";
import { writeZip, type ZipFile } from "../../../../tools/sample-show/write-zip";
import { inspectShowPackageArchive } from "./zip-reader";

const MIB = 1024 * 1024;
const CUES = Buffer.from(JSON.stringify({ cues: Array.from({ length: 40 }, (_, index) => index) }));
const LOGO = Buffer.from([1, 2, 3, 4, 5, 6, 7, 8]);
const FILES: readonly ZipFile[] = [
  { path: "cues.json", bytes: CUES },
  { path: "assets/logo.png", bytes: LOGO },
];

/** An archive whose fields a test can overwrite. The first entry is compressed, the second isn't. */
class TestArchive {
  readonly bytes: Buffer;

  constructor(files = FILES) {
    this.bytes = Buffer.from(writeZip(files));
  }

  get end(): number {
    // The end record takes 22 bytes when no archive comment follows it, so it starts that far
    // before the end of the buffer.
    return this.bytes.length - 22;
  }

  central(entry: number): number {
    // The end record holds the offset of the central directory at byte 16. Patching that field
    // therefore also changes what `central` and `local` return afterwards.
    let offset = this.bytes.readUInt32LE(this.end + 16);
    // A central record has 46 fixed bytes and then the name, whose length is at byte 28. Extra
    // fields and comments aren't added, so the step is only right for records without them. After
    // "cues.json" with its 9 bytes, the second record starts 55 bytes after the first.
    for (let index = 0; index < entry; index += 1) offset += 46 + this.bytes.readUInt16LE(offset + 28);
    return offset;
  }

  local(entry: number): number {
    // Byte 42 of a central record points to the entry's local header.
    return this.bytes.readUInt32LE(this.central(entry) + 42);
  }

  /**
   * ZIP numbers are little-endian. Returning the archive lets a case chain several patches and end
   * with `.bytes`.
   */
  set16(offset: number, value: number): this {
    this.bytes.writeUInt16LE(value, offset);
    return this;
  }

  set32(offset: number, value: number): this {
    this.bytes.writeUInt32LE(value, offset);
    return this;
  }
}

test("reads stored and deflated entries as often as asked", () => {
  const archive = inspectShowPackageArchive(new TestArchive().bytes);
  expect([...archive.entries]).toEqual([
    ["cues.json", { byteLength: CUES.length }],
    ["assets/logo.png", { byteLength: LOGO.length }],
  ]);
  expect(Buffer.from(archive.read("cues.json"))).toEqual(CUES);
  archive.read("assets/logo.png").fill(0);
  expect(Buffer.from(archive.read("assets/logo.png"))).toEqual(LOGO);
});

/**
 * Gives every path the same small content, so that only the names can decide the outcome. Without
 * arguments, it builds an archive with no entries.
 */
const pathsOf = (...paths: string[]) => new TestArchive(paths.map((path) => ({ path, bytes: LOGO }))).bytes;
const manyPaths = (count: number) => Array.from({ length: count }, (_, index) => `assets/${index}`);

/** Entries that declare a larger size than they have. Opening must notice it without decompressing anything. */
function declaring(entries: number, compressedSize: number, uncompressedSize: number): Buffer {
  const archive = new TestArchive(manyPaths(entries).map((path) => ({ path: `${path}.json`, bytes: CUES })));
  for (let entry = 0; entry < entries; entry += 1) {
    // Only the central records change. The buffer stays small even where the sizes add up to
    // hundreds of MiB, and the local headers keep their real values.
    archive.set32(archive.central(entry) + 20, compressedSize);
    archive.set32(archive.central(entry) + 24, uncompressedSize);
  }
  return archive.bytes;
}

const whole = () => new TestArchive();
/**
 * Taken before anything is patched. A case that overwrites a name length or the directory offset
 * could no longer find these positions through its own archive.
 */
const { end } = whole();
const first = whole().central(0);
const second = whole().central(1);

// Each size case breaks one limit while staying within the others. Expanding 3 MiB to 256 MiB + 1
// is a ratio of about 85, below the 100 that the next test accepts, so the entry's size must be
// the reason. Five entries of 250 MiB are each small enough, but make 1250 MiB together. The
// uncounted record lowers both counts to 1, because lowering only the first is already refused as
// a multi-disk archive.
test.each([
  { name: "nothing", bytes: Buffer.alloc(0), code: "archive_eocd_missing" },
  { name: "no archive", bytes: Buffer.alloc(70_000), code: "archive_eocd_missing" },
  { name: "a cut archive", bytes: whole().bytes.subarray(0, -1), code: "archive_eocd_missing" },
  { name: "a second disk", bytes: whole().set16(end + 4, 1).bytes, code: "archive_multidisk" },
  { name: "records elsewhere", bytes: whole().set16(end + 8, 1).bytes, code: "archive_multidisk" },
  {
    name: "a byte too many",
    bytes: Buffer.concat([whole().bytes, Buffer.alloc(1)]),
    code: "archive_trailing_data",
  },
  { name: "a comment's length", bytes: whole().set16(end + 20, 1).bytes, code: "archive_trailing_data" },
  { name: "no entries", bytes: pathsOf(), code: "archive_entry_limit" },
  { name: "2049 entries", bytes: pathsOf(...manyPaths(2049)), code: "archive_entry_limit" },
  {
    name: "a displaced directory",
    bytes: whole().set32(end + 16, 1).bytes,
    code: "archive_central_directory",
  },
  { name: "a broken record", bytes: whole().set32(first, 0).bytes, code: "archive_central_directory" },
  {
    name: "an uncounted record",
    bytes: whole()
      .set16(end + 8, 1)
      .set16(end + 10, 1).bytes,
    code: "archive_central_directory",
  },
  { name: "an endless name", bytes: whole().set16(first + 28, 60_000).bytes, code: "archive_truncated" },
  { name: "a ZIP64 size", bytes: whole().set32(first + 24, 0xffffffff).bytes, code: "archive_zip64" },
  { name: "encryption", bytes: whole().set16(first + 8, 0x0801).bytes, code: "archive_flags" },
  { name: "a name not marked as UTF-8", bytes: whole().set16(first + 8, 0).bytes, code: "archive_flags" },
  { name: "another compression", bytes: whole().set16(first + 10, 12).bytes, code: "archive_compression" },
  {
    name: "two sizes of stored bytes",
    bytes: whole().set32(second + 24, 9).bytes,
    code: "archive_compression",
  },
  { name: "a symbolic link", bytes: whole().set16(first + 40, 0xa1ff).bytes, code: "archive_symlink" },
  { name: "a broken name", bytes: whole().set16(first + 46, 0xffff).bytes, code: "archive_path_encoding" },
  { name: "a folder", bytes: pathsOf("assets/"), code: "archive_path_invalid" },
  { name: "a path that leads out", bytes: pathsOf("assets/../x"), code: "archive_path_invalid" },
  { name: "a metadata name in capitals", bytes: pathsOf("Manifest.json"), code: "archive_path_invalid" },
  {
    name: "paths alike but for case",
    bytes: pathsOf("assets/Ä", "assets/ä"),
    code: "archive_duplicate",
  },
  { name: "a giant entry", bytes: declaring(1, 3 * MIB, 256 * MIB + 1), code: "archive_entry_size" },
  { name: "a dense entry", bytes: declaring(1, 100, 10_001), code: "archive_compression_ratio" },
  { name: "too much to read", bytes: declaring(3, 200 * MIB, 1), code: "archive_compressed_limit" },
  { name: "too much to expand", bytes: declaring(5, 3 * MIB, 250 * MIB), code: "archive_uncompressed_limit" },
])("refuses $name when it opens", ({ bytes, code }) => {
  expect(() => inspectShowPackageArchive(bytes)).toThrow(expect.objectContaining({ code }));
});

test("accepts an archive exactly at the limits", () => {
  // One entry more, 2049, is refused above.
  expect(inspectShowPackageArchive(pathsOf(...manyPaths(2048))).entries.size).toBe(2048);
  // 10,000 bytes from 100 is a ratio of exactly 100. The case with 10,001 is refused above.
  expect(inspectShowPackageArchive(declaring(1, 100, 10_000)).entries.size).toBe(1);
  // Adds up to 512 MiB compressed and 1 GiB expanded, with each entry at the 256 MiB that a single
  // one may have.
  expect(inspectShowPackageArchive(declaring(4, 128 * MIB, 256 * MIB)).entries.size).toBe(4);
});

const local = whole().local(0);
/**
 * The case with another checksum flips the lowest bit of this value. It needs `>>> 0` because `^`
 * yields a signed number, and `writeUInt32LE` throws for negative ones.
 */
const cuesCrc = whole().bytes.readUInt32LE(first + 16);

// The local name starts at byte 30 and "cues.json" has 9 bytes, so the compressed data starts at
// byte 39. Setting its first bits to ones gives a block type that deflate reserves as invalid. A
// declared size that is too small stops the inflater at its output limit, hence `archive_inflate`.
// One that is too large lets it finish, and the length comparison in `readEntry` then reports
// `archive_integrity`.
test.each([
  { name: "a missing local header", bytes: whole().set32(local, 0).bytes, code: "archive_local_header" },
  {
    name: "a local header outside",
    bytes: whole().set32(first + 42, 0xfffffff0).bytes,
    code: "archive_truncated",
  },
  { name: "other flags", bytes: whole().set16(local + 6, 0x0808).bytes, code: "archive_local_header" },
  {
    name: "data that runs into the directory",
    bytes: whole().set16(local + 28, 60_000).bytes,
    code: "archive_local_header",
  },
  {
    name: "another local name",
    bytes: whole().set16(local + 30, 0x5543).bytes,
    code: "archive_local_header",
  },
  { name: "broken data", bytes: whole().set32(local + 39, 0xffffffff).bytes, code: "archive_inflate" },
  {
    name: "more than declared",
    bytes: whole().set32(first + 24, CUES.length - 1).bytes,
    code: "archive_inflate",
  },
  { name: "something declared empty", bytes: whole().set32(first + 24, 0).bytes, code: "archive_inflate" },
  {
    name: "less than declared",
    bytes: whole().set32(first + 24, CUES.length + 1).bytes,
    code: "archive_integrity",
  },
  {
    name: "another checksum",
    bytes: whole().set32(first + 16, (cuesCrc ^ 1) >>> 0).bytes,
    code: "archive_integrity",
  },
])("refuses $name when it reads the entry", ({ bytes, code }) => {
  // Opening stands outside `expect`, so a case also fails if its fault is already reported here.
  const archive = inspectShowPackageArchive(bytes);
  expect(() => archive.read("cues.json")).toThrow(expect.objectContaining({ code }));
  // `digest` must go through the same checks as `read` and never return a hash of refused content.
  expect(() => archive.digest("cues.json")).toThrow(expect.objectContaining({ code }));
});

test("reads no entry that is missing or larger than asked for", () => {
  const archive = inspectShowPackageArchive(new TestArchive().bytes);
  expect(() => archive.read("profiles.json")).toThrow("ZIP is missing profiles.json.");
  // The limit is compared with the declared size before the entry is read. A limit of exactly
  // `CUES.length` would be accepted.
  expect(() => archive.read("cues.json", CUES.length - 1)).toThrow(
    "cues.json exceeds the accepted document size limit.",
  );
});

test("takes sizes and checksum from the directory when the local header leaves them open", () => {
  const archive = new TestArchive();
  // Bit 3 (0x0008) says that sizes and checksum aren't in the local header. It is set in both
  // places, because `readEntry` refuses flags that differ.
  archive.set16(first + 8, 0x0808).set16(local + 6, 0x0808);
  // Clears the local checksum, compressed size and uncompressed size. `readEntry` takes all three
  // from the central record.
  archive
    .set32(local + 14, 0)
    .set32(local + 18, 0)
    .set32(local + 22, 0);
  expect(Buffer.from(inspectShowPackageArchive(archive.bytes).read("cues.json"))).toEqual(CUES);
});

test("stops at the declared size of an entry that would expand to a gigabyte", () => {
  // A full flush ends on a byte boundary without a final block and forgets earlier data. Copies
  // can therefore be joined into one valid stream, here 1024 times 1 MiB.
  const expandsToOneMib = deflateRawSync(Buffer.alloc(MIB), { finishFlush: constants.Z_FULL_FLUSH });
  const bomb = Buffer.concat(Array.from({ length: 1024 }, () => expandsToOneMib));
  const archive = new TestArchive([{ path: "assets/bomb", bytes: bomb }]);
  // The data is already deflated, so the entry is only relabelled from stored to deflated. Both
  // headers must agree, or `read` would stop at `archive_local_header`.
  archive.set16(archive.local(0) + 8, 8).set16(archive.central(0) + 10, 8);
  // Less than the compressed length, so opening sees no suspicious ratio and the inflater has to
  // enforce the size.
  archive.set32(archive.central(0) + 24, 10_000);
  const { read } = inspectShowPackageArchive(archive.bytes);
  // `maxRSS` is the peak so far, in KiB, and never falls. Measuring after the bomb is built leaves
  // its own memory out of the difference.
  const peakKibBefore = process.resourceUsage().maxRSS;
  expect(() => read("assets/bomb")).toThrow(expect.objectContaining({ code: "archive_inflate" }));
  // Allows 32 MiB of growth, a small part of the gigabyte that full expansion would need.
  expect(process.resourceUsage().maxRSS - peakKibBefore).toBeLessThan(32 * 1024);
});
