import { createHash } from "node:crypto";
import { lstat, readdir } from "node:fs/promises";
import path from "node:path";
import { assertOwnedProfileRoot, exists, isOwned, readOwnedProfileFile } from "./owned-files";
import { demand, ProfileMigrationError } from "./profile-migration-error";
import { STORES, type StoreName } from "./profile-stores";

/** No real profile comes near these limits. They stop if the path leads to something else. */
export type TreeLimits = { readonly maxEntries: number; readonly maxBytes: number };

export const TREE_LIMITS: TreeLimits = { maxEntries: 20_000, maxBytes: 1024 ** 3 };
/** The store itself has depth 0. */
export const MAX_DEPTH = 16;

/**
 * A digest of each store's content, or null if it doesn't exist. Includes the names within the store, but not owners
 * and times.
 */
export type StoreHashes = Readonly<Record<StoreName, string | null>>;

export async function hashStores(
  root: string,
  limits = TREE_LIMITS,
  hashFile = hashFileContent,
): Promise<StoreHashes> {
  await assertOwnedProfileRoot(root);
  const walk = new HashWalk(limits, hashFile);
  const hashes: Partial<Record<StoreName, string | null>> = {};
  for (const name of STORES) {
    const store = path.join(root, name);
    hashes[name] = (await exists(store)) ? await walk.hash(store, 0) : null;
  }
  return hashes as StoreHashes;
}

export function areSameHashes(left: StoreHashes, right: StoreHashes): boolean {
  return STORES.every((name) => left[name] === right[name]);
}

export function holdsStores(hashes: StoreHashes): boolean {
  return STORES.some((name) => hashes[name] !== null);
}

async function hashFileContent(filePath: string, maxBytes: number): Promise<string> {
  const bytes = await readOwnedProfileFile(filePath, maxBytes);
  try {
    return createHash("sha256").update("file\0").update(bytes).digest("hex");
  } finally {
    bytes.fill(0);
  }
}

/** Computes digests. The limits apply to all stores together. */
class HashWalk {
  readonly #limits: TreeLimits;
  readonly #hashContent: typeof hashFileContent;
  #entries = 0;
  #bytes = 0;

  constructor(limits: TreeLimits, hashContent: typeof hashFileContent) {
    this.#limits = limits;
    this.#hashContent = hashContent;
  }

  async hash(place: string, depth: number): Promise<string> {
    this.#entries += 1;
    demand(this.#entries <= this.#limits.maxEntries && depth <= MAX_DEPTH, "LIMIT");
    const facts = await lstat(place);
    demand(isOwned(facts), "UNSAFE_ENTRY");
    if (facts.isFile()) {
      demand(facts.nlink === 1, "UNSAFE_FILE");
      return this.#hashFile(place, facts.size);
    }
    if (facts.isDirectory()) return this.#hashFolder(place, depth);
    throw new ProfileMigrationError("UNSAFE_ENTRY");
  }

  async #hashFile(filePath: string, size: number): Promise<string> {
    const bytesLeft = this.#limits.maxBytes - this.#bytes;
    demand(size <= bytesLeft, "LIMIT");
    this.#bytes += size;
    return this.#hashContent(filePath, bytesLeft);
  }

  async #hashFolder(folder: string, depth: number): Promise<string> {
    const children: (readonly [name: string, hash: string])[] = [];
    for (const name of (await readdir(folder)).sort()) {
      children.push([name, await this.hash(path.join(folder, name), depth + 1)]);
    }
    return createHash("sha256")
      .update(JSON.stringify(["directory", children]))
      .digest("hex");
  }
}

/** Makes the same checks as `hashStores`, but reads no files, because the running program may be writing to them. */
export async function checkStoreTrees(root: string): Promise<void> {
  await hashStores(root, TREE_LIMITS, async () => "");
}
