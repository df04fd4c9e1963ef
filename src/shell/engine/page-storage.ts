import { lstat, mkdir, rename, symlink } from "node:fs/promises";
import path from "node:path";
import { makePrivateFolder } from "../private-folder";

/** Folder name that the engine uses. */
export const PAGE_STORAGE = "Local Storage";

/**
 * Moves the pages' local storage out of the engine's folder and links to it. It belongs to the operator and is moved
 * with the profile, while the rest of the folder is only useful to this engine.
 */
export async function keepPageStorageInProfile(engineFolder: string): Promise<void> {
  const kept = path.join(engineFolder, "..", PAGE_STORAGE);
  const opened = path.join(engineFolder, "Default", PAGE_STORAGE);
  const found = await lstat(opened).catch(() => null);
  if (found?.isDirectory()) {
    // An earlier version kept the data in the engine's folder. If both exist, the engine's own is used.
    if (await lstat(kept).catch(() => null)) return;
    await rename(opened, kept);
  }
  makePrivateFolder(kept);
  if (found?.isSymbolicLink()) return;
  await mkdir(path.dirname(opened), { recursive: true, mode: 0o700 });
  await symlink(path.join("..", "..", PAGE_STORAGE), opened);
}
