import { type BigIntStats, constants } from "node:fs";
import { type FileHandle, lstat, open } from "node:fs/promises";

const MIN_WORKSPACE_ARCHIVE_BYTES = 8;
const MAX_WORKSPACE_ARCHIVE_BYTES = 128 * 1024 * 1024;

/**
 * Reads a file. Throws if another program changes or replaces it meanwhile, because the content could be a mix of
 * both versions.
 */
export async function readUnchangedFile(path: string): Promise<Buffer> {
  const before = await lstat(path, { bigint: true });
  const size = Number(before.size);
  if (!before.isFile() || size < MIN_WORKSPACE_ARCHIVE_BYTES || size > MAX_WORKSPACE_ARCHIVE_BYTES) {
    throw new Error("Stage routing requires a bounded regular saved QLab workspace file.");
  }
  const assertSame = (now: BigIntStats) => {
    if (stampOf(now) !== stampOf(before)) throw changed();
  };
  // The path may be a link or a pipe by now.
  const file = await open(path, constants.O_RDONLY | constants.O_NOFOLLOW | constants.O_NONBLOCK);
  try {
    assertSame(await file.stat({ bigint: true }));
    const bytes = await readExactly(file, size);
    assertSame(await file.stat({ bigint: true }));
    assertSame(await lstat(path, { bigint: true }));
    return bytes;
  } finally {
    await file.close();
  }
}

async function readExactly(file: FileHandle, size: number): Promise<Buffer> {
  // One extra byte shows whether the file has grown.
  const bytes = Buffer.alloc(size + 1);
  let filled = 0;
  for (;;) {
    const { bytesRead } = await file.read(bytes, filled, bytes.length - filled, filled);
    filled += bytesRead;
    if (bytesRead === 0 || filled > size) break;
  }
  if (filled !== size) throw changed();
  return bytes.subarray(0, size);
}

function stampOf({ dev, ino, size, mtimeNs, ctimeNs }: BigIntStats): string {
  return [dev, ino, size, mtimeNs, ctimeNs].join();
}

function changed(): Error {
  return new Error("The saved QLab workspace changed during stage routing inspection.");
}
