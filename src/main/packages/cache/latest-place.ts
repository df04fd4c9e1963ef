import path from "node:path";
import { UuidSchema } from "@lanternquill/projection-core/show-package/field-rules";
import * as z from "zod";
import { OverwrittenFile } from "../../disk/overwritten-file";
import { SerialQueue } from "../../disk/serial-queue";
import type { SecretStorage } from "../../secrets/secret-storage";
import type { RecoveryState } from "./cached-package-record";
import { LocalProjectionOfflineEventSchema } from "./offline-event-record";

/** The index is checked against the show when it is applied. */
const LatestPlaceSchema = z.strictObject({
  packageId: UuidSchema,
  revisionId: z.string(),
  activeCue: z.int().min(0),
  blackoutActive: z.boolean(),
  dozAdmitted: z.boolean().optional(),
  offlineEvents: z.array(LocalProjectionOfflineEventSchema).optional(),
  /** Compared with the times in the library, to find out which of the two is newer. */
  notedAt: z.iso.datetime(),
  /** Increases with each write, to find out which of the two files is newer. */
  writeNumber: z.int(),
});

type NotedState = RecoveryState & { readonly notedAt: string };

type LatestPlaceOptions = {
  readonly rootDir: string;
  readonly secrets: SecretStorage;
};

/**
 * Saves the current cue of the running show in a small encrypted file. The library contains the cue, too, but is much
 * larger and therefore written later. A cue is in the file within milliseconds, in case the program is killed. Then the
 * file is flushed in case of a power cut, which can take a second on a slow disk. Meanwhile, further cues go to a
 * second file.
 */
export class LatestPlace {
  readonly #secrets: SecretStorage;
  /** The next cue goes to the first one. */
  #files: readonly [OverwrittenFile, OverwrittenFile];
  readonly #writes = new SerialQueue();
  #unwritten: NotedState | null = null;
  /** Number of the last write. Null until the files have been read. */
  #writeNumber: number | null = null;
  #unflushed: OverwrittenFile | null = null;
  #isFlushing = false;

  constructor({ rootDir, secrets }: LatestPlaceOptions) {
    this.#secrets = secrets;
    const fileNamed = (name: string) => new OverwrittenFile(path.join(rootDir, name));
    this.#files = [fileNamed("latest-place-1"), fileNamed("latest-place-2")];
  }

  /** Errors are ignored, because the library is written as well. */
  write(state: NotedState): void {
    const isQueued = this.#unwritten !== null;
    this.#unwritten = state;
    if (!isQueued) this.#writes.run(() => this.#writeNewest()).catch(() => undefined);
  }

  /** Resolves to null when there is no file or it can't be used. */
  async read(): Promise<NotedState | null> {
    const [next, other] = await Promise.all(this.#files.map((file) => this.#readFile(file)));
    const isNextNewer = next && (!other || next.writeNumber > other.writeNumber);
    const { writeNumber = 0, state = null } = (isNextNewer ? next : other) ?? {};
    if (this.#writeNumber === null) {
      this.#writeNumber = writeNumber;
      if (isNextNewer) this.#swapFiles();
    }
    return state;
  }

  async #readFile(file: OverwrittenFile): Promise<{ writeNumber: number; state: NotedState } | null> {
    try {
      const { plaintext } = await this.#secrets.decrypt(await file.read());
      const { writeNumber, ...state } = LatestPlaceSchema.parse(JSON.parse(plaintext));
      return { writeNumber, state };
    } catch {
      return null;
    }
  }

  async #writeNewest(): Promise<void> {
    if (this.#writeNumber === null) await this.read();
    const state = this.#unwritten;
    this.#unwritten = null;
    const writeNumber = (this.#writeNumber ?? 0) + 1;
    this.#writeNumber = writeNumber;
    const [file] = this.#files;
    await file.write(await this.#secrets.encrypt(JSON.stringify({ ...state, writeNumber })));
    this.#unflushed = file;
    if (!this.#isFlushing) this.#flush().catch(() => undefined);
  }

  async #flush(): Promise<void> {
    this.#isFlushing = true;
    try {
      while (this.#unflushed) {
        const file = this.#unflushed;
        this.#unflushed = null;
        if (file === this.#files[0]) this.#swapFiles();
        await file.flush();
      }
    } finally {
      this.#isFlushing = false;
    }
  }

  #swapFiles(): void {
    this.#files = [this.#files[1], this.#files[0]];
  }
}
