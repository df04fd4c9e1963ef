const MIB = 1024 * 1024;

export const ARCHIVE_LIMITS_V1 = Object.freeze({
  /** Includes manifest.json and signature.json. */
  maxEntries: 2048,
  /** For the archive file, and for the sum of all entries. */
  maxCompressedBytes: 512 * MIB,
  /** For the sum of all entries. */
  maxUncompressedBytes: 1024 * MIB,
  /** Uncompressed size of one entry. */
  maxEntryBytes: 256 * MIB,
  /** Uncompressed size divided by compressed size, for each entry. */
  maxCompressionRatio: 100,
});

const MAX_PATH_LENGTH = 512;
const ROOT_DOCUMENTS: readonly string[] = ["cues.json", "profiles.json"];

/** Returns an error if the path of a content entry is not allowed, or null. */
export function validateArchivePath(path: string): string | null {
  if (path.length === 0 || path.length > MAX_PATH_LENGTH) return "Archive path length is invalid.";
  if (path !== path.normalize("NFC")) return "Archive paths must use NFC normalization.";
  if (path.startsWith("/") || holdsForbiddenCharacter(path)) {
    return "Archive path contains a forbidden absolute path, separator, or control character.";
  }
  const segments = path.split("/");
  if (segments.some((segment) => segment === "" || segment === "." || segment === "..")) {
    return "Archive path contains an empty or relative segment.";
  }
  if (ROOT_DOCUMENTS.includes(path)) return null;
  if (segments[0] !== "assets" || segments.length === 1) return "Archive payload path is not allowlisted.";
  return null;
}

function holdsForbiddenCharacter(path: string): boolean {
  return Array.from(path).some(
    (character) => character < " " || character === "\u007f" || character === "\\",
  );
}
