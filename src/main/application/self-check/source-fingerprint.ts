/*
 * Walks folders depth first and feeds each relative path and each file's bytes into one SHA-256
 * digest. Paths relative to the profile let a copy elsewhere give the same result as its source.
 */
import { createHash, type Hash } from "node:crypto";
import { createReadStream } from "node:fs";
import { lstat, readdir } from "node:fs/promises";
import path from "node:path";

/**
 * Both limits apply to all folders of one call together, because they share one `walk` object.
 */
const MAX_ENTRIES = 4096;
const MAX_BYTES = 512 * 1024 * 1024;

/** A digest of the names and contents of some folders in a profile. */
export async function fingerprintOf(profile: string, folders: readonly string[]): Promise<string> {
  const digest = createHash("sha256");
  const walk = { entries: 0, bytes: 0 };
  for (const folder of folders) await addEntry(digest, walk, profile, folder);
  return digest.digest("hex");
}

async function addEntry(
  digest: Hash,
  walk: { entries: number; bytes: number },
  profile: string,
  relative: string,
): Promise<void> {
  const place = path.join(profile, relative);
  // `lstat` doesn't follow links, so a symbolic link is neither a file nor a folder here and is
  // rejected.
  const facts = await lstat(place);
  walk.entries += 1;
  if (walk.entries > MAX_ENTRIES || !(facts.isFile() || facts.isDirectory())) {
    throw new Error("DODAZEZEV_MIGRATION_PROBE_UNSAFE_SOURCE");
  }
  digest.update(relative);
  if (facts.isDirectory()) {
    // Sorted, because the digest depends on the order and `readdir` doesn't promise one.
    for (const name of (await readdir(place)).sort()) {
      await addEntry(digest, walk, profile, path.join(relative, name));
    }
    return;
  }
  for await (const chunk of createReadStream(place)) {
    walk.bytes += chunk.length;
    if (walk.bytes > MAX_BYTES) throw new Error("DODAZEZEV_MIGRATION_PROBE_SOURCE_LIMIT");
    digest.update(chunk);
  }
}
