/*
 * Reads the list of entries at the end of a ZIP archive and refuses the archive at the first
 * broken rule, without touching compressed data. `readZipDirectory` searches backwards for the end
 * record, checks that record, and then walks the entries from the directory's start up to it.
 * Every field is read through `ZipFields`, so a structure that is cut off leads to an archive
 * error with a code. Sizes and checksums are those that the directory states.
 */
import {
  ARCHIVE_LIMITS_V1,
  validateArchivePath,
} from "@lanternquill/projection-core/show-package/archive-limits";
import { ShowPackageArchiveError } from "./show-package-archive-error";

/** An entry of the ZIP file's central directory. */
export type ZipCentralEntry = {
  readonly path: string;
  readonly flags: number;
  readonly method: number;
  /** Checksum of the uncompressed data. */
  readonly crc32: number;
  readonly compressedSize: number;
  readonly uncompressedSize: number;
  /**
   * Position of the entry's local header as recorded. Reading the directory doesn't follow it.
   */
  readonly localOffset: number;
};

export type ZipDirectory = {
  /** Start of the central directory, where the data of all entries must have ended. */
  readonly offset: number;
  /**
   * In the directory's order. There is at least one, and no two paths are equal when lower-cased.
   */
  readonly entries: readonly ZipCentralEntry[];
};

export const STORED = 0;
const DEFLATED = 8;

const EOCD_SIGNATURE = 0x06054b50;
/**
 * Length without the optional comment.
 */
const EOCD_BYTES = 22;
/**
 * The comment's length is a 16-bit field, which limits how far back the end record can start.
 */
const MAX_COMMENT_BYTES = 0xffff;
const CENTRAL_SIGNATURE = 0x02014b50;
const CENTRAL_HEADER_BYTES = 46;
/**
 * In a 32-bit size field, this means that the real value is in a ZIP64 extra field.
 */
const ZIP64_MARK = 0xffffffff;

const UTF8_FLAG = 0x0800;
const DATA_DESCRIPTOR_FLAG = 0x0008;
/**
 * The descriptor flag is optional, but the UTF-8 flag is required of each entry.
 */
const ALLOWED_FLAGS = UTF8_FLAG | DATA_DESCRIPTOR_FLAG;

/**
 * The upper four bits of a Unix mode are the file type. A link with mode 0xa1ff gives 0xa000,
 * whatever its permissions are.
 */
const UNIX_FILE_TYPE_MASK = 0xf000;
const UNIX_SYMBOLIC_LINK = 0xa000;

// These two aren't listed in the manifest, so the rule for its paths doesn't allow them.
const METADATA_PATHS: readonly string[] = ["manifest.json", "signature.json"];

/** Reads little-endian fields. Throws for a position outside the archive. */
export class ZipFields {
  readonly #view: DataView;

  constructor(archive: Uint8Array) {
    // Passes the byte offset too, because the archive may be a section of a larger buffer.
    // Positions then count from the archive's own start.
    this.#view = new DataView(archive.buffer, archive.byteOffset, archive.byteLength);
  }

  uint16(offset: number): number {
    this.#requireInside(offset + 2);
    return this.#view.getUint16(offset, true);
  }

  uint32(offset: number): number {
    this.#requireInside(offset + 4);
    return this.#view.getUint32(offset, true);
  }

  /**
   * `end` is exclusive. In an archive of 22 bytes, a 16-bit field at 20 ends at 22 and is
   * accepted, but one at 21 is refused.
   */
  #requireInside(end: number): void {
    if (end > this.#view.byteLength) {
      throw new ShowPackageArchiveError("archive_truncated", "ZIP structure is truncated.");
    }
  }
}

/** Reads the central directory and checks all limits before anything is decompressed. */
export function readZipDirectory(archive: Uint8Array): ZipDirectory {
  const fields = new ZipFields(archive);
  const end = findEndOfCentralDirectory(archive, fields);
  const recordCount = fields.uint16(end + 10);
  // These fields are the number of this disk, the disk where the directory starts, and the number
  // of entries on this disk. In a single file, the first two are 0 and the last equals the total.
  if (
    fields.uint16(end + 4) !== 0 ||
    fields.uint16(end + 6) !== 0 ||
    fields.uint16(end + 8) !== recordCount
  ) {
    throw new ShowPackageArchiveError("archive_multidisk", "Multi-disk ZIP packages are not supported.");
  }
  // The search also finds a record that is followed by other bytes, so that this more exact error
  // can be reported. With 5 extra bytes, `end + 22` is 5 less than the archive's length.
  if (fields.uint16(end + 20) !== 0 || end + EOCD_BYTES !== archive.byteLength) {
    throw new ShowPackageArchiveError(
      "archive_trailing_data",
      "ZIP comments and trailing data are not accepted.",
    );
  }
  if (recordCount === 0 || recordCount > ARCHIVE_LIMITS_V1.maxEntries) {
    throw new ShowPackageArchiveError(
      "archive_entry_limit",
      "ZIP entry count is outside the accepted package limit.",
    );
  }
  const offset = fields.uint32(end + 16);
  // The directory must end exactly where the end record starts. With offset 1000 and size 200,
  // `end` has to be 1200, so bytes put in front of the archive without adjusting the offset are
  // refused.
  if (offset + fields.uint32(end + 12) !== end) {
    throw new ShowPackageArchiveError(
      "archive_central_directory",
      "ZIP central directory boundaries are invalid.",
    );
  }
  return { offset, entries: readCentralEntries(archive, fields, { offset, end, recordCount }) };
}

function findEndOfCentralDirectory(archive: Uint8Array, fields: ZipFields): number {
  const last = archive.byteLength - EOCD_BYTES;
  // For an archive shorter than 22 bytes, `last` is negative and the loop doesn't run, so the
  // record is reported as missing.
  for (let position = last; position >= Math.max(0, last - MAX_COMMENT_BYTES); position -= 1) {
    if (fields.uint32(position) === EOCD_SIGNATURE) return position;
  }
  throw new ShowPackageArchiveError(
    "archive_eocd_missing",
    "ZIP end-of-central-directory record is missing.",
  );
}

function readCentralEntries(
  archive: Uint8Array,
  fields: ZipFields,
  directory: { readonly offset: number; readonly end: number; readonly recordCount: number },
): ZipCentralEntry[] {
  const entries: ZipCentralEntry[] = [];
  const lowerCasedPaths = new Set<string>();
  let compressedBytes = 0;
  let uncompressedBytes = 0;
  let cursor = directory.offset;
  for (let record = 0; record < directory.recordCount; record += 1) {
    const { entry, next } = readCentralEntry(archive, fields, cursor, directory.end);
    // Refuses paths that differ only in case, because they would be the same file on most computers.
    const lowerCasedPath = entry.path.toLocaleLowerCase("en-US");
    if (lowerCasedPaths.has(lowerCasedPath)) {
      throw new ShowPackageArchiveError(
        "archive_duplicate",
        "ZIP contains duplicate or case-folded duplicate paths.",
      );
    }
    lowerCasedPaths.add(lowerCasedPath);
    checkExpansion(entry);
    // The totals are compared after each entry, so reading stops at the first one that exceeds a
    // limit. A total equal to the limit is accepted.
    compressedBytes += entry.compressedSize;
    uncompressedBytes += entry.uncompressedSize;
    if (compressedBytes > ARCHIVE_LIMITS_V1.maxCompressedBytes) {
      throw new ShowPackageArchiveError(
        "archive_compressed_limit",
        "ZIP compressed content exceeds the package limit.",
      );
    }
    if (uncompressedBytes > ARCHIVE_LIMITS_V1.maxUncompressedBytes) {
      throw new ShowPackageArchiveError(
        "archive_uncompressed_limit",
        "ZIP expanded content exceeds the package limit.",
      );
    }
    entries.push(entry);
    cursor = next;
  }
  // No entry can pass `directory.end`, so a difference means that bytes are left after the stated
  // number of entries. If that number is too high instead, the next read meets the end record and
  // fails on its signature.
  if (cursor !== directory.end) {
    throw new ShowPackageArchiveError(
      "archive_central_directory",
      "ZIP central directory has unparsed bytes.",
    );
  }
  return entries;
}

function readCentralEntry(
  archive: Uint8Array,
  fields: ZipFields,
  start: number,
  directoryEnd: number,
): { readonly entry: ZipCentralEntry; readonly next: number } {
  if (fields.uint32(start) !== CENTRAL_SIGNATURE) {
    throw new ShowPackageArchiveError("archive_central_directory", "ZIP central directory entry is invalid.");
  }
  const flags = fields.uint16(start + 8);
  const method = fields.uint16(start + 10);
  const crc32 = fields.uint32(start + 16);
  const compressedSize = fields.uint32(start + 20);
  const uncompressedSize = fields.uint32(start + 24);
  const nameBytes = fields.uint16(start + 28);
  const extraBytes = fields.uint16(start + 30);
  const commentBytes = fields.uint16(start + 32);
  const disk = fields.uint16(start + 34);
  // The upper half of the external attributes, where Unix systems store the file mode.
  const unixMode = fields.uint16(start + 40);
  const localOffset = fields.uint32(start + 42);
  const nameStart = start + CENTRAL_HEADER_BYTES;
  // The three parts of variable length follow the fixed 46 bytes. An entry for `manifest.json`
  // without extra field and comment takes 46 + 13 = 59 bytes.
  const next = nameStart + nameBytes + extraBytes + commentBytes;
  // Has to come before the path is read, or a name could include bytes of the end record.
  if (next > directoryEnd) {
    throw new ShowPackageArchiveError(
      "archive_truncated",
      "ZIP central directory entry overruns its boundary.",
    );
  }
  if (disk !== 0 || compressedSize === ZIP64_MARK || uncompressedSize === ZIP64_MARK) {
    throw new ShowPackageArchiveError("archive_zip64", "ZIP64 and multi-disk entries are not supported.");
  }
  // The first part finds any flag outside the allowed two, and the second a missing UTF-8 flag.
  // Even a plain ASCII name needs that flag.
  if ((flags & ~ALLOWED_FLAGS) !== 0 || (flags & UTF8_FLAG) === 0) {
    throw new ShowPackageArchiveError("archive_flags", "ZIP entry uses encryption or unsupported flags.");
  }
  if (method !== STORED && method !== DEFLATED) {
    throw new ShowPackageArchiveError("archive_compression", "ZIP entry compression method is unsupported.");
  }
  if (method === STORED && compressedSize !== uncompressedSize) {
    throw new ShowPackageArchiveError("archive_compression", "Stored ZIP entry sizes do not match.");
  }
  // Checks the mode for every system that may have created the entry, because some unpackers ignore that field.
  if ((unixMode & UNIX_FILE_TYPE_MASK) === UNIX_SYMBOLIC_LINK) {
    throw new ShowPackageArchiveError("archive_symlink", "ZIP symbolic links are not accepted.");
  }
  const path = decodePath(archive.subarray(nameStart, nameStart + nameBytes));
  validateEntryPath(path);
  return {
    entry: { path, flags, method, crc32, compressedSize, uncompressedSize, localOffset },
    next,
  };
}

function checkExpansion({ path, compressedSize, uncompressedSize }: ZipCentralEntry): void {
  if (uncompressedSize > ARCHIVE_LIMITS_V1.maxEntryBytes) {
    throw new ShowPackageArchiveError("archive_entry_size", `${path} exceeds the per-entry size limit.`);
  }
  // 1000 bytes from 10 give a ratio of 100. The ratio is skipped without compressed data, as for
  // an empty stored entry, where both sizes are 0.
  if (compressedSize > 0 && uncompressedSize / compressedSize > ARCHIVE_LIMITS_V1.maxCompressionRatio) {
    throw new ShowPackageArchiveError(
      "archive_compression_ratio",
      `${path} exceeds the compression-ratio limit.`,
    );
  }
}

function validateEntryPath(path: string): void {
  // `validateArchivePath` returns null for an accepted path, and otherwise the text that completes
  // the message.
  const issue = METADATA_PATHS.includes(path) ? null : validateArchivePath(path);
  if (issue !== null) throw new ShowPackageArchiveError("archive_path_invalid", `${path}: ${issue}`);
}

export function decodePath(name: Uint8Array): string {
  try {
    // Without `fatal`, invalid bytes would become replacement characters, and different names
    // could turn into the same path.
    return new TextDecoder("utf-8", { fatal: true }).decode(name);
  } catch (cause) {
    throw new ShowPackageArchiveError("archive_path_encoding", "ZIP entry path is not valid UTF-8.", {
      cause,
    });
  }
}
