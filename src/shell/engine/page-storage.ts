import { lstat, mkdir, rename, symlink } from "node:fs/promises";
import path from "node:path";
import { makePrivateFolder } from "../private-folder";

/** The engine names the folder. */
const STORAGE = "Local Storage";

/**
 * Keeps what the pages store beside the engine's folder. It belongs to the operator, and moves with the profile; the
 * rest of the engine's folder is of use to this engine only.
 */
export async function keepPageStorageInProfile(engineFolder: string): Promise<void> {
  const kept = path.join(engineFolder, "..", STORAGE);
  const opened = path.join(engineFolder, "Default", STORAGE);
  const found = await lstat(opened).catch(() => null);
  if (found?.isDirectory()) {
    // Written by a version that left it to the engine. Should both be there, the engine goes on with its own.
    if (await lstat(kept).catch(() => null)) return;
    await rename(opened, kept);
  }
  makePrivateFolder(kept);
  if (found?.isSymbolicLink()) return;
  await mkdir(path.dirname(opened), { recursive: true, mode: 0o700 });
  await symlink(path.join("..", "..", STORAGE), opened);
}
