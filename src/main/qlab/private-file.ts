import {
  closeSync,
  constants,
  fstatSync,
  fsyncSync,
  ftruncateSync,
  futimesSync,
  lstatSync,
  openSync,
  readSync,
  rmSync,
  type Stats,
  writeSync,
} from "node:fs";

/** Identifies a file independently of its path. A file that replaces it has another identity. */
export type FileIdentity = { readonly dev: number; readonly ino: number };

export type PrivateFile = {
  readonly identity: FileIdentity;
  readonly content: string;
  readonly writtenAtMs: number;
};

// With these flags, opening fails for a symbolic link and doesn't block on a pipe.
const SAFE_OPEN = constants.O_NOFOLLOW | constants.O_NONBLOCK;

const MAX_PATH_LENGTH = 4096;

/** Reads a file. Throws unless it belongs to this user, is closed to others and isn't longer than the limit. */
export function readPrivateFile(path: string, maxBytes: number): PrivateFile {
  return withOpenFile(path, constants.O_RDONLY, (descriptor, found) => {
    if (!isPrivate(found)) throw new Error("The file is not private.");
    const buffer = Buffer.alloc(maxBytes + 1);
    const length = readSync(descriptor, buffer, 0, buffer.length, 0);
    if (length > maxBytes) throw new Error("The file is too long.");
    return {
      identity: identityOf(found),
      content: buffer.toString("utf8", 0, length),
      writtenAtMs: found.mtimeMs,
    };
  });
}

/**
 * Creates a file that must not exist yet. Throws `notPrivate` if the disk lets other users read it. Deletes the file
 * again if it can't be written completely.
 */
export function createPrivateFile(path: string, content: string, notPrivate: Error): FileIdentity {
  const flags = constants.O_WRONLY | constants.O_CREAT | constants.O_EXCL;
  return withOpenFile(path, flags, (descriptor, made) => {
    try {
      if (!isPrivate(made)) throw notPrivate;
      writeWhole(descriptor, content);
      return identityOf(made);
    } catch (error) {
      removeExactFile(path, made);
      throw error;
    }
  });
}

/** Returns false, and changes nothing, if another file is at the path by now. */
export function rewritePrivateFile(path: string, identity: FileIdentity, content: string): boolean {
  return withOpenFile(path, constants.O_RDWR, (descriptor, found) => {
    if (!isSameFile(found, identity)) return false;
    writeWhole(descriptor, content);
    return true;
  });
}

/** Updates the file's modification time. Returns false if the file isn't at the path any more. */
export function renewExactFile(path: string, identity: FileIdentity): boolean {
  try {
    return withOpenFile(path, constants.O_RDWR, (descriptor, found) => {
      if (!isSameFile(found, identity)) return false;
      const now = new Date();
      futimesSync(descriptor, now, now);
      return true;
    });
  } catch {
    return false;
  }
}

/** Deletes the file. Returns false if another file is at the path by now, which is kept. Never throws. */
export function removeExactFile(path: string, identity: FileIdentity): boolean {
  try {
    const found = lstatSync(path);
    if (!found.isFile() || !isSameFile(found, identity)) return false;
    rmSync(path);
    return true;
  } catch {
    return false;
  }
}

/** Whether a text is an absolute path that can be used in a script without escaping. */
export function isPlainPath(path: string): boolean {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what a path must not hold
  return path.startsWith("/") && path.length <= MAX_PATH_LENGTH && !/[\0-\x1f\x7f]/.test(path);
}

export function isSameFile(one: FileIdentity, other: FileIdentity): boolean {
  return one.dev === other.dev && one.ino === other.ino;
}

/** Whether a file belongs to this user and is closed to others. Symbolic links don't count. */
function isPrivate(stats: Stats): boolean {
  return stats.isFile() && stats.uid === process.getuid?.() && (stats.mode & 0o077) === 0;
}

function withOpenFile<Result>(
  path: string,
  flags: number,
  use: (descriptor: number, found: Stats) => Result,
): Result {
  const descriptor = openSync(path, flags | SAFE_OPEN, 0o600);
  try {
    return use(descriptor, fstatSync(descriptor));
  } finally {
    closeSync(descriptor);
  }
}

/** Truncates after writing, so that an interrupted write leaves a readable file. */
function writeWhole(descriptor: number, content: string): void {
  const bytes = Buffer.from(content);
  for (let written = 0; written < bytes.length; ) {
    written += writeSync(descriptor, bytes, written, bytes.length - written, written);
  }
  ftruncateSync(descriptor, bytes.length);
  fsyncSync(descriptor);
}

function identityOf({ dev, ino }: FileIdentity): FileIdentity {
  return { dev, ino };
}
