import { chmodSync, lstatSync, mkdirSync } from "node:fs";

const PRIVATE = 0o700;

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
