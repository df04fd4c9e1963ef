import { constants, fdatasync, open, write } from "node:fs";
import { readFile } from "node:fs/promises";
import { promisify } from "node:util";

const LENGTH_BYTES = 4;
/** The file grows in such steps, because each new length waits for the disk. */
const STEP_BYTES = 4096;

/**
 * A small file that is overwritten in place, which takes no time. Replacing a file or changing its length can take
 * half a second if the disk is slow and another file is being flushed. A power cut can damage the content.
 */
export class OverwrittenFile {
  readonly #path: string;
  /** A number and not a `FileHandle`, because the file stays open until the program ends. */
  #descriptor: Promise<number> | null = null;

  constructor(path: string) {
    this.#path = path;
  }

  async read(): Promise<Uint8Array> {
    const file = await readFile(this.#path);
    return file.subarray(LENGTH_BYTES, LENGTH_BYTES + file.readUInt32LE());
  }

  /** Rejects if the file has to grow and the disk is full. Its old content is lost then, too. */
  async write(content: Uint8Array): Promise<void> {
    const bytes = Buffer.alloc(Math.ceil((LENGTH_BYTES + content.length) / STEP_BYTES) * STEP_BYTES);
    bytes.writeUInt32LE(content.length);
    bytes.set(content, LENGTH_BYTES);
    const { bytesWritten } = await promisify(write)(await this.#open(), bytes, 0, bytes.length, 0);
    if (bytesWritten < bytes.length) throw new Error("The disk is full.");
  }

  async flush(): Promise<void> {
    await promisify(fdatasync)(await this.#open());
  }

  #open(): Promise<number> {
    this.#descriptor ??= promisify(open)(this.#path, constants.O_RDWR | constants.O_CREAT, 0o600);
    this.#descriptor.catch(() => {
      this.#descriptor = null;
    });
    return this.#descriptor;
  }
}
