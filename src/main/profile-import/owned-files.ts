import { constants, type Stats } from "node:fs";
import { chmod, lstat, mkdir, open, rename } from "node:fs/promises";
import path from "node:path";
import { demand } from "./profile-migration-error";

// These functions never follow links, and never trust files of another user.

const READ_WITHOUT_LINKS = constants.O_RDONLY | constants.O_NOFOLLOW | constants.O_NONBLOCK;
const WRITE_NEW = constants.O_WRONLY | constants.O_CREAT | constants.O_EXCL | constants.O_NOFOLLOW;

export function isOwned({ uid }: Stats): boolean {
  return uid === process.getuid?.();
}

/** Throws unless the path and all its parents are real folders. */
export async function checkAncestors(place: string): Promise<void> {
  const normal = path.resolve(place);
  const { root } = path.parse(normal);
  for (let folder = normal; folder !== root; folder = path.dirname(folder)) {
    demand((await lstat(folder)).isDirectory(), "UNSAFE_ANCESTOR");
  }
}

export async function checkDirectory(folder: string): Promise<void> {
  const facts = await lstat(folder);
  demand(facts.isDirectory() && isOwned(facts), "UNSAFE_DIRECTORY");
}

export async function assertOwnedProfileRoot(root: string): Promise<void> {
  await checkAncestors(root);
  await checkDirectory(root);
}

export async function exists(place: string): Promise<boolean> {
  try {
    await lstat(place);
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return false;
    throw error;
  }
}

/** Flushes a folder. Before that, a power cut may undo files that were created, renamed or deleted in it. */
export async function syncDir(folder: string): Promise<void> {
  const handle = await open(folder, READ_WITHOUT_LINKS);
  try {
    demand((await handle.stat()).isDirectory(), "NOT_DIRECTORY");
    await handle.sync();
  } finally {
    await handle.close();
  }
}

export async function privateDir(folder: string): Promise<void> {
  await mkdir(folder, { mode: 0o700 });
  await checkDirectory(folder);
  // The process's umask may have removed permissions.
  await chmod(folder, 0o700);
  await syncDir(path.dirname(folder));
}

/** Reads a file of this user. Throws if it has several hard links or changes during the reading. */
export async function readOwnedProfileFile(filePath: string, maxBytes: number): Promise<Buffer> {
  const facts = await lstat(filePath);
  const isSafe = facts.isFile() && facts.nlink === 1 && isOwned(facts) && facts.size <= maxBytes;
  demand(isSafe, "UNSAFE_FILE");
  const file = await open(filePath, READ_WITHOUT_LINKS);
  try {
    const opened = await file.stat();
    demand(
      opened.dev === facts.dev && opened.ino === facts.ino && opened.size === facts.size,
      "FILE_CHANGED",
    );
    const bytes = await file.readFile();
    const { size, mtimeMs, ctimeMs } = await file.stat();
    const isUnchanged =
      bytes.length === facts.size &&
      size === facts.size &&
      mtimeMs === facts.mtimeMs &&
      ctimeMs === facts.ctimeMs;
    if (!isUnchanged) bytes.fill(0);
    demand(isUnchanged, "FILE_CHANGED");
    return bytes;
  } finally {
    await file.close();
  }
}

export async function writeNew(filePath: string, bytes: Uint8Array): Promise<void> {
  const file = await open(filePath, WRITE_NEW, 0o600);
  try {
    await file.writeFile(bytes);
    await file.sync();
  } finally {
    await file.close();
  }
  await syncDir(path.dirname(filePath));
}

/** Moves an entry within the same volume, so that it always exists at one of the two paths. */
export async function move(from: string, to: string): Promise<void> {
  demand(!(await exists(to)), "RENAME_DESTINATION_EXISTS");
  await rename(from, to);
  const [left, entered] = [path.dirname(from), path.dirname(to)];
  await syncDir(left);
  if (entered !== left) await syncDir(entered);
}
