/*
 * Copies a file or folder tree recursively, creating each folder before its children and flushing
 * it after them. The counters belong to the instance and are never reset, so stores that share the
 * limits need the same instance.
 */
import { lstat, readdir } from "node:fs/promises";
import path from "node:path";
import { privateDir, readOwnedProfileFile, syncDir, writeNew } from "./owned-files";
import { demand, ProfileMigrationError } from "./profile-migration-error";
import { MAX_DEPTH, type TreeLimits } from "./store-hashes";

/**
 * Copies stores so that only this user can read them, and flushes them to disk. The limits apply to all stores
 * together.
 */
export class StoreCopy {
  readonly #limits: TreeLimits;
  #copyEntries = 0;
  #copyBytes = 0;

  constructor(limits: TreeLimits) {
    this.#limits = limits;
  }

  async copy(from: string, to: string, depth = 0): Promise<void> {
    // Folders count too: with maxEntries 2, a folder with two files fails at the second file, the
    // third entry.
    this.#copyEntries += 1;
    demand(this.#copyEntries <= this.#limits.maxEntries && depth <= MAX_DEPTH, "LIMIT");
    // Doesn't follow symbolic links, so a link ends in UNSAFE_ENTRY instead of being copied.
    const facts = await lstat(from);
    if (facts.isDirectory()) {
      await privateDir(to);
      for (const name of (await readdir(from)).sort()) {
        await this.copy(path.join(from, name), path.join(to, name), depth + 1);
      }
      await syncDir(to);
    } else if (facts.isFile()) {
      this.#copyBytes += facts.size;
      demand(this.#copyBytes <= this.#limits.maxBytes, "LIMIT");
      const bytes = await readOwnedProfileFile(from, this.#limits.maxBytes);
      try {
        await writeNew(to, bytes);
      } finally {
        bytes.fill(0);
      }
    } else {
      throw new ProfileMigrationError("UNSAFE_ENTRY");
    }
  }
}
