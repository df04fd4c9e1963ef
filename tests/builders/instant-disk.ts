import fs from "node:fs";
import files, { type FileHandle } from "node:fs/promises";
import { syncBuiltinESMExports } from "node:module";
import { vi } from "vitest";

const REQUESTS = [
  "copyFile",
  "link",
  "lstat",
  "mkdir",
  "mkdtemp",
  "readdir",
  "readFile",
  "rename",
  "rm",
  "stat",
  "writeFile",
] as const;

/**
 * Answers all requests to the disk at once, until the mocks are restored. Real answers are slow, and their order changes
 * from run to run, so a seed wouldn't repeat the same evening.
 */
export function makeDiskInstant(): void {
  for (const name of REQUESTS) {
    const answer = fs[`${name}Sync`] as (...asked: unknown[]) => never;
    vi.spyOn(files, name).mockImplementation(async (...asked: unknown[]) => answer(...asked));
  }
  vi.spyOn(files, "open").mockImplementation(
    async (path, flags = "r", mode) =>
      new InstantFile(fs.openSync(path, flags, mode)) as unknown as FileHandle,
  );
  vi.spyOn(fs, "fdatasync").mockImplementation((_, done) => done(null));
  // Modules import these functions by name.
  syncBuiltinESMExports();
}

class InstantFile {
  constructor(private readonly descriptor: number) {}

  async read(buffer: Buffer, offset: number, length: number, position: number | null = null) {
    return { buffer, bytesRead: fs.readSync(this.descriptor, buffer, offset, length, position) };
  }

  async write(bytes: Uint8Array, offset: number, length: number, position: number | null = null) {
    return { bytesWritten: fs.writeSync(this.descriptor, bytes, offset, length, position) };
  }

  async writeFile(content: string | Uint8Array) {
    fs.writeFileSync(this.descriptor, content);
  }

  async stat() {
    return fs.fstatSync(this.descriptor);
  }

  async sync() {
    // A test has no power cut.
  }

  async close() {
    fs.closeSync(this.descriptor);
  }
}
