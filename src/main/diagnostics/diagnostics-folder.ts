import { closeSync, constants, fstatSync, lstatSync, openSync, type Stats, writeSync } from "node:fs";
import { type FileHandle, lstat, mkdir, open, rename, rm } from "node:fs/promises";
import path from "node:path";
import { writePrivateFile } from "../disk/replace-file";

/** Size limit of each file. */
const MAX_BYTES = 262_144;
/** Space in the log that is reserved for fatal errors, because a dying process can't start a new file. */
const FATAL_RESERVE = 2048;

const CURRENT = "current.jsonl";
const PREVIOUS = "previous.jsonl";
const RECEIPT = "delivery-v1.json";
const RECEIPT_IN_PROGRESS = "delivery-v1.tmp";

// Flags that a system lacks are undefined, which has no effect. Without O_NONBLOCK, a pipe at this path would block the
// program.
const SAFE_OPEN = constants.O_NOFOLLOW | constants.O_NONBLOCK;

/**
 * The folder of the diagnostics log. Every access checks that the folder and its files are real, belong to this user
 * and have no other hard link. Otherwise another program could redirect the log into any file.
 */
export class DiagnosticsFolder {
  readonly path: string;
  readonly #parent: string;

  constructor(userDataFolder: string) {
    this.#parent = userDataFolder;
    this.path = path.join(userDataFolder, "diagnostics-v1");
  }

  /** Adds a line to the log. The log and its predecessor contain at most 256 KiB each. */
  async append(line: string): Promise<void> {
    await this.prepare();
    let log = await this.#openCurrent();
    if (log.size + Buffer.byteLength(line) > MAX_BYTES - FATAL_RESERVE) {
      await log.handle.close();
      await this.checkLogs();
      await rm(this.#file(PREVIOUS), { force: true });
      await rename(this.#file(CURRENT), this.#file(PREVIOUS));
      log = await this.#openCurrent();
    }
    try {
      await log.handle.appendFile(line);
    } finally {
      // The line is already written.
      await log.handle.close().catch(() => undefined);
    }
  }

  /** Adds a line synchronously, because the process may be about to end. Only writes to an existing log. */
  appendAtOnce(line: string): void {
    const file = this.#file(CURRENT);
    const found = lstatSync(file);
    if (![this.#parent, this.path].every((folder) => isOwnFolder(lstatSync(folder))) || !isOwnFile(found)) {
      return;
    }
    const descriptor = openSync(file, constants.O_WRONLY | constants.O_APPEND | SAFE_OPEN);
    try {
      const opened = fstatSync(descriptor);
      if (!isOwnFile(opened) || !isSame(found, opened)) return;
      if (opened.size + Buffer.byteLength(line) <= MAX_BYTES) writeSync(descriptor, line);
    } finally {
      closeSync(descriptor);
    }
  }

  /** Creates the folder if it is missing. */
  async prepare(): Promise<void> {
    await mkdir(this.#parent, { recursive: true, mode: 0o700 });
    if (!(await lstat(this.#parent)).isDirectory()) throw new Error("Unsafe diagnostics parent");
    await mkdir(this.path, { mode: 0o700 }).catch(unlessCode("EEXIST"));
    const found = await lstat(this.path);
    if (!isOwnFolder(found)) throw new Error("Unsafe diagnostics directory");
    // Windows can't open folders.
    if (process.platform === "win32") return;
    const handle = await open(this.path, constants.O_RDONLY | constants.O_DIRECTORY | constants.O_NOFOLLOW);
    try {
      if (!isSame(found, await handle.stat())) throw new Error("Changed diagnostics directory");
      await handle.chmod(0o700);
    } finally {
      await handle.close();
    }
  }

  async checkLogs(): Promise<void> {
    await this.#check(CURRENT);
    await this.#check(PREVIOUS);
  }

  /** Reads both logs, the older one first, and the receipt of the last upload. Missing files are read as "". */
  async read(): Promise<{ readonly logs: string; readonly receipt: string }> {
    await this.prepare();
    const logs = `${await this.#read(PREVIOUS)}\n${await this.#read(CURRENT)}`;
    return { logs, receipt: await this.#read(RECEIPT) };
  }

  async saveReceipt(text: string): Promise<void> {
    if (Buffer.byteLength(text) > MAX_BYTES) throw new Error("Diagnostic receipt exceeds limit");
    await this.prepare();
    await this.#check(RECEIPT);
    await this.#check(RECEIPT_IN_PROGRESS);
    const written = this.#file(RECEIPT_IN_PROGRESS);
    await rm(written, { force: true });
    try {
      await writePrivateFile(written, text);
      await this.#check(RECEIPT);
      await rename(written, this.#file(RECEIPT));
    } finally {
      // The next call deletes the file.
      await rm(written, { force: true }).catch(() => undefined);
    }
  }

  #file(name: string): string {
    return path.join(this.path, name);
  }

  async #check(name: string): Promise<void> {
    const found = await lstat(this.#file(name)).catch(unlessCode("ENOENT"));
    if (found && !isOwnFile(found)) throw new Error("Unsafe diagnostics file");
  }

  async #openCurrent(): Promise<{ readonly handle: FileHandle; readonly size: number }> {
    await this.#check(CURRENT);
    const flags = constants.O_WRONLY | constants.O_APPEND | constants.O_CREAT | SAFE_OPEN;
    const handle = await open(this.#file(CURRENT), flags, 0o600);
    try {
      const opened = await handle.stat();
      if (!isOwnFile(opened)) throw new Error("Unsafe diagnostics handle");
      await handle.chmod(0o600);
      return { handle, size: opened.size };
    } catch (error) {
      await handle.close();
      throw error;
    }
  }

  async #read(name: string): Promise<string> {
    await this.#check(name);
    const handle = await open(this.#file(name), constants.O_RDONLY | SAFE_OPEN).catch(unlessCode("ENOENT"));
    if (!handle) return "";
    try {
      const opened = await handle.stat();
      if (!isOwnFile(opened) || opened.size > MAX_BYTES) {
        throw new Error("Unsafe diagnostic delivery storage");
      }
      return await readWithinLimit(handle);
    } finally {
      await handle.close();
    }
  }
}

/** Checks the limit again, because the file may have grown since its size was read. */
async function readWithinLimit(handle: FileHandle): Promise<string> {
  const buffer = Buffer.alloc(MAX_BYTES + 1);
  let length = 0;
  for (let bytesRead = 1; bytesRead > 0 && length < buffer.length; length += bytesRead) {
    ({ bytesRead } = await handle.read(buffer, length, buffer.length - length, length));
  }
  if (length > MAX_BYTES) throw new Error("Diagnostic delivery storage exceeds limit");
  return buffer.toString("utf8", 0, length);
}

function unlessCode(code: string): (error: NodeJS.ErrnoException) => undefined {
  return (error) => {
    if (error.code !== code) throw error;
  };
}

// Both functions expect the result of `lstat`, so symbolic links don't count.
function isOwnFolder(stats: Stats): boolean {
  return stats.isDirectory() && isOwn(stats);
}

function isOwnFile(stats: Stats): boolean {
  return stats.isFile() && stats.nlink === 1 && isOwn(stats);
}

/** Windows has no user ids. */
function isOwn({ uid }: Stats): boolean {
  return process.getuid === undefined || uid === process.getuid();
}

function isSame(one: Stats, other: Stats): boolean {
  return one.dev === other.dev && one.ino === other.ino;
}
