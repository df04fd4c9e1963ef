import { createHash } from "node:crypto";
import { accessSync, chmodSync, constants, lstatSync, mkdirSync, realpathSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";

const PRIVATE = 0o700;
/** The engine creates a socket in its temporary folder, and the path of a socket is limited to 107 bytes. */
const MAX_TEMPORARY_PATH_BYTES = 60;

/**
 * Creates a folder that no other user can read. Rejects a link, which could lead to a folder that somebody else can
 * read.
 */
export function makePrivateFolder(folder: string): void {
  mkdirSync(folder, { recursive: true, mode: PRIVATE });
  const found = lstatSync(folder);
  if (!found.isDirectory()) throw new Error(`This is a link, not a folder: ${folder}`);
  if ((found.mode & 0o777) !== PRIVATE) chmodSync(folder, PRIVATE);
}

export function isShortEnough(folder: string): boolean {
  return Buffer.byteLength(folder) <= MAX_TEMPORARY_PATH_BYTES;
}

/**
 * Creates a private folder on this computer, in memory if possible. It replaces a user-data folder that can't hold a
 * certain file, because its disk is full, read-only or in the network. Each user-data folder has its own, and every
 * process finds the same one.
 */
export function makeSubstituteFolder(userDataFolder: string): string {
  const userId = process.getuid?.();
  const id = createHash("sha256")
    .update(`${userId} ${realpathSync(userDataFolder)}`)
    .digest("hex");
  for (const parent of [process.env.XDG_RUNTIME_DIR || `/run/user/${userId}`, "/dev/shm", tmpdir()]) {
    const folder = path.join(parent, `lanternquill-${id.slice(0, 8)}`);
    if (!isShortEnough(folder)) continue;
    try {
      accessSync(parent, constants.W_OK);
      makePrivateFolder(folder);
      // In a folder for all users, somebody else may have created it first.
      if (lstatSync(folder).uid === userId) return folder;
    } catch {
      // The next parent may work.
    }
  }
  throw new Error("This computer has no folder for temporary files.");
}
