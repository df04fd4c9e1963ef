import { randomUUID } from "node:crypto";
import { closeSync, constants, fsyncSync, mkdirSync, openSync, renameSync, rmSync, writeSync } from "node:fs";
import { type FileHandle, mkdir, open, rename, rm } from "node:fs/promises";
import path from "node:path";
import { unfinishedPath } from "./unfinished-files";

/** `position` is in bytes. */
type FilePart = { readonly position: number; readonly bytes: Uint8Array };

/**
 * Replaces a file so that, even after a power cut, either the old or the new content is complete. Only the owner can
 * read it. Creates missing folders, which are private, too. `verify` receives the path of the new file before it
 * replaces the target. If `verify` throws, the target stays unchanged.
 */
export async function replaceFile(
  target: string,
  content: string | Uint8Array,
  verify?: (written: string) => Promise<void>,
): Promise<void> {
  const folder = path.dirname(target);
  const temporary = unfinishedPath(target, randomUUID());
  await mkdir(folder, { recursive: true, mode: 0o700 });
  try {
    await writePrivateFile(temporary, content);
    await verify?.(temporary);
    await rename(temporary, target);
  } catch (error) {
    // A file that can't be deleted now is deleted at the next start.
    await rm(temporary, { force: true }).catch(() => undefined);
    throw error;
  }
  await flushFolder(folder);
}

/** Creates a new file that only the owner can read, and flushes it to disk. Fails if it exists. */
export async function writePrivateFile(
  target: string,
  content: string | Uint8Array | AsyncIterable<FilePart>,
): Promise<void> {
  const file = await open(target, "wx", 0o600);
  try {
    if (typeof content === "string" || content instanceof Uint8Array) await file.writeFile(content);
    else for await (const part of content) await writePart(file, part);
    await file.sync();
  } finally {
    await file.close();
  }
}

async function writePart(file: FileHandle, { position, bytes }: FilePart): Promise<void> {
  for (let written = 0; written < bytes.length; ) {
    const rest = bytes.subarray(written);
    written += (await file.write(rest, 0, rest.length, position + written)).bytesWritten;
  }
}

/** Like `replaceFile`, but synchronous, for small records whose writes must never overlap. */
export function replaceFileSync(target: string, content: string): void {
  const folder = path.dirname(target);
  const temporary = unfinishedPath(target, randomUUID());
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  let descriptor: number | null = null;
  try {
    descriptor = openSync(temporary, "wx", 0o600);
    const bytes = Buffer.from(content);
    for (let written = 0; written < bytes.length; ) written += writeSync(descriptor, bytes, written);
    fsyncSync(descriptor);
    const flushed = descriptor;
    // A descriptor is closed even if `closeSync` throws, so don't close it again.
    descriptor = null;
    closeSync(flushed);
    renameSync(temporary, target);
  } catch (error) {
    if (descriptor !== null) closeSync(descriptor);
    rmSync(temporary, { force: true });
    throw error;
  }
}

/**
 * Flushes a folder, because a renamed file only survives a power cut after that. Windows can't open folders and
 * doesn't need this.
 */
export async function flushFolder(folder: string): Promise<void> {
  if (process.platform === "win32") return;
  const handle = await open(folder, constants.O_RDONLY);
  try {
    if (!(await handle.stat()).isDirectory()) throw new Error("Storage directory is not a directory.");
    await handle.sync();
  } finally {
    await handle.close();
  }
}
