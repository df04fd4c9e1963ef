import { readFileSync } from "node:fs";
import { rm, writeFile } from "node:fs/promises";
import { SerialQueue } from "../disk/serial-queue";

/**
 * Contains the job id of the show whose phones this station has led and not released. If the program finds the file at
 * its start, an earlier run couldn't release them: it crashed, or had no connection when it quit.
 */
export class HeldPhonesFile {
  /** Null if the earlier runs have released the phones. */
  readonly unreleasedJobId: string | null;
  readonly #path: string;
  readonly #writes = new SerialQueue();
  #jobId: string | null;

  constructor(path: string) {
    this.#path = path;
    this.unreleasedJobId = read(path);
    this.#jobId = this.unreleasedJobId;
  }

  /** `jobId` is null when the phones are released. Doesn't wait for the disk, which can be slow in the middle of a show. */
  record(jobId: string | null): void {
    if (jobId === this.#jobId) return;
    this.#jobId = jobId;
    const write = () =>
      jobId === null ? rm(this.#path, { force: true }) : writeFile(this.#path, jobId, { mode: 0o600 });
    // Without the file, the operator only has to enter the password again after a crash.
    this.#writes.run(write).catch(() => undefined);
  }
}

function read(path: string): string | null {
  try {
    return readFileSync(path, "utf8");
  } catch {
    return null;
  }
}
