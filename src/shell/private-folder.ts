import { chmodSync, lstatSync, mkdirSync } from "node:fs";

const PRIVATE = 0o700;

/**
 * A folder that no other user of the computer can look into. What lies in its place must be such a folder: a link
 * could lead to one that somebody else reads.
 */
export function makePrivateFolder(folder: string): void {
  mkdirSync(folder, { recursive: true, mode: PRIVATE });
  const found = lstatSync(folder);
  if (!found.isDirectory()) throw new Error(`This is a link, not a folder: ${folder}`);
  if ((found.mode & 0o777) !== PRIVATE) chmodSync(folder, PRIVATE);
}
