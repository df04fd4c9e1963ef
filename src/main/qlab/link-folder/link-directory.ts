import { lstatSync, mkdirSync, realpathSync, type Stats } from "node:fs";
import path from "node:path";
import { isPlainPath } from "../private-file";

const LINK_DIRECTORY = "Orrivane Cue QLab Link";
const APPLICATION_CONTAINERS = /(^|\/)Library\/(Group )?Containers(\/|$)/;

/**
 * Returns the launch token's folder inside the one that the operator has chosen. Throws unless both are real folders
 * of this user that QLab can read, and the inner one is closed to other users.
 */
export function openLinkDirectory(parentPath: string, { create }: { readonly create: boolean }): string {
  if (!isPlainPath(parentPath)) throw new Error("invalid_link_parent");
  const parent = realpathSync(parentPath);
  if (parent !== path.resolve(parentPath) || APPLICATION_CONTAINERS.test(parent)) {
    throw new Error("protected_or_linked_parent");
  }
  if (!isOwnDirectory(lstatSync(parent))) throw new Error("unsafe_link_parent");

  const directory = path.join(parent, LINK_DIRECTORY);
  if (create) mkdirSync(directory, { recursive: true, mode: 0o700 });
  const found = lstatSync(directory);
  if (!isOwnDirectory(found) || (found.mode & 0o077) !== 0 || realpathSync(directory) !== directory) {
    throw new Error("unsafe_link_directory");
  }
  return directory;
}

/** Expects the result of `lstat`, so a symbolic link doesn't count. */
function isOwnDirectory(stats: Stats): boolean {
  return stats.isDirectory() && stats.uid === process.getuid?.();
}
