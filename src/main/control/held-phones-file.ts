import { readFileSync } from "node:fs";
import { rm, writeFile } from "node:fs/promises";
import { SerialQueue } from "../disk/serial-queue";
import type { LedPhones } from "./session/phone-lead";

/**
 * Contains the phones that this station has led and not released. If the program finds the file at its start, an earlier
 * run couldn't release them: it crashed, or had no connection when it quit.
 */
export class HeldPhonesFile {
  /** Null if the earlier runs have released the phones. */
  readonly unreleased: LedPhones | null;
  readonly #path: string;
  readonly #writes = new SerialQueue();
  #text: string | null;

  constructor(path: string) {
    this.#path = path;
    this.#text = read(path);
    const [jobId, leaseGeneration] = this.#text?.split(" ") ?? [];
    this.unreleased = jobId ? { jobId, leaseGeneration: Number(leaseGeneration) } : null;
  }

  /** `phones` is null when they are released. Doesn't wait for the disk, which can be slow in the middle of a show. */
  record(phones: LedPhones | null): void {
    const text = phones && `${phones.jobId} ${phones.leaseGeneration}`;
    if (text === this.#text) return;
    this.#text = text;
    const write = () =>
      text === null ? rm(this.#path, { force: true }) : writeFile(this.#path, text, { mode: 0o600 });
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
