import { createHash } from "node:crypto";
import { crc32, inflateRawSync } from "node:zlib";
import { ARCHIVE_LIMITS_V1 } from "@lanternquill/projection-core/show-package/archive-limits";
import { ShowPackageArchiveError } from "./show-package-archive-error";
import { decodePath, readZipDirectory, STORED, type ZipCentralEntry, ZipFields } from "./zip-directory";

/** An opened archive. Each call reads the original bytes again, so they must not be changed. */
export type InspectedShowPackageArchive = {
  /** The declared size of each entry by its path, in the order of the archive. */
  readonly entries: ReadonlyMap<string, { readonly byteLength: number }>;
  /** Returns a copy of an entry's content. Throws if it is longer than `maxBytes`. */
  readonly read: (path: string, maxBytes?: number) => Uint8Array;
  /** Returns the SHA-256 of an entry's content in hexadecimal, without copying large files. */
  readonly digest: (path: string, maxBytes?: number) => string;
};

const LOCAL_SIGNATURE = 0x04034b50;
const LOCAL_HEADER_BYTES = 30;
const SMALLEST_INFLATE_CHUNK = 64;

/** Opens the archive of a show package. Throws for every ZIP feature that packages don't use. */
export function inspectShowPackageArchive(archive: Uint8Array): InspectedShowPackageArchive {
  if (archive.byteLength > ARCHIVE_LIMITS_V1.maxCompressedBytes) {
    throw new ShowPackageArchiveError(
      "archive_file_limit",
      "Package file exceeds the compressed-size limit.",
    );
  }
  const directory = readZipDirectory(archive);
  const records = new Map(directory.entries.map((entry) => [entry.path, entry]));

  const contentOf = (path: string, maxBytes: number = ARCHIVE_LIMITS_V1.maxEntryBytes) => {
    const entry = records.get(path);
    if (!entry) throw new ShowPackageArchiveError("archive_entry_missing", `ZIP is missing ${path}.`);
    if (entry.uncompressedSize > maxBytes) {
      throw new ShowPackageArchiveError(
        "archive_entry_size",
        `${path} exceeds the accepted document size limit.`,
      );
    }
    return readEntry(archive, entry, directory.offset);
  };
  return {
    entries: new Map(
      directory.entries.map(({ path, uncompressedSize }) => [
        path,
        Object.freeze({ byteLength: uncompressedSize }),
      ]),
    ),
    read: (path, maxBytes) => {
      const content = contentOf(path, maxBytes);
      return content.buffer === archive.buffer ? new Uint8Array(content) : content;
    },
    digest: (path, maxBytes) => createHash("sha256").update(contentOf(path, maxBytes)).digest("hex"),
  };
}

/** Returns the checked content. For an uncompressed entry, that is a part of the archive itself. */
function readEntry(archive: Uint8Array, entry: ZipCentralEntry, directoryOffset: number): Uint8Array {
  const { path, localOffset } = entry;
  const fields = new ZipFields(archive);
  if (fields.uint32(localOffset) !== LOCAL_SIGNATURE) {
    throw new ShowPackageArchiveError("archive_local_header", `${path} local header is missing.`);
  }
  const flags = fields.uint16(localOffset + 6);
  const method = fields.uint16(localOffset + 8);
  const nameStart = localOffset + LOCAL_HEADER_BYTES;
  const nameEnd = nameStart + fields.uint16(localOffset + 26);
  const dataStart = nameEnd + fields.uint16(localOffset + 28);
  const dataEnd = dataStart + entry.compressedSize;
  if (flags !== entry.flags || method !== entry.method || dataEnd > directoryOffset) {
    throw new ShowPackageArchiveError("archive_local_header", `${path} local and central metadata disagree.`);
  }
  if (decodePath(archive.subarray(nameStart, nameEnd)) !== path) {
    throw new ShowPackageArchiveError(
      "archive_local_header",
      `${path} local path disagrees with the central directory.`,
    );
  }
  const data = archive.subarray(dataStart, dataEnd);
  const content = method === STORED ? data : inflate(data, entry);
  if (content.byteLength !== entry.uncompressedSize || crc32(content) !== entry.crc32) {
    throw new ShowPackageArchiveError("archive_integrity", `${path} size or CRC-32 is invalid.`);
  }
  return content;
}

function inflate(data: Uint8Array, { path, uncompressedSize }: ZipCentralEntry): Uint8Array {
  let cause: unknown;
  try {
    // Use one chunk with room for an extra byte, so that the inflater stops there and has no chunks to join. A limit
    // of 0 isn't accepted.
    const content = inflateRawSync(data, {
      maxOutputLength: Math.max(1, uncompressedSize),
      chunkSize: Math.max(SMALLEST_INFLATE_CHUNK, uncompressedSize + 1),
    });
    if (content.byteLength <= uncompressedSize) return content;
  } catch (error) {
    cause = error;
  }
  throw new ShowPackageArchiveError("archive_inflate", `${path} could not be safely expanded.`, { cause });
}
