import { lstatSync, mkdirSync, realpathSync, type Stats } from "node:fs";
import path from "node:path";
import { isPlainPath } from "../private-file";

const LINK_DIRECTORY = "Orrivane Cue QLab Link";
const APPLICATION_CONTAINERS = /(^|\/)Library\/(Group )?Containers(\/|$)/;

/**
 * The folder for the launch token inside the one that the operator has chosen. Throws unless both are real
 * folders of the user, the inner one closed to everybody else, where QLab can read as well.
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

/** False for a symbolic link whose own status was read. */
function isOwnDirectory(stats: Stats): boolean {
  return stats.isDirectory() && stats.uid === process.getuid?.();
}
