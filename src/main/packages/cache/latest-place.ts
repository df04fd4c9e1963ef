import path from "node:path";
import { UuidSchema } from "@lanternquill/projection-core/validation/field-rules";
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
  /** Increases with each write, to find the newest file. */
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
 * second file. A third one contains the last flushed cue, because a power cut can damage both of the others.
 */
export class LatestPlace {
  readonly #secrets: SecretStorage;
  /** The next cue goes to the first one. The last one is being flushed, or was flushed last. */
  #files: OverwrittenFile[];
  readonly #writes = new SerialQueue();
  #unwritten: NotedState | null = null;
  /** Number of the last write. Null until the files have been read. */
  #writeNumber: number | null = null;
  /** Whether the first file contains a cue that has to be flushed. */
  #isFlushDue = false;
  #isFlushing = false;

  constructor({ rootDir, secrets }: LatestPlaceOptions) {
    this.#secrets = secrets;
    this.#files = [1, 2, 3].map(
      (number) => new OverwrittenFile(path.join(rootDir, `latest-place-${number}`)),
    );
  }

  /** Errors are ignored, because the library is written as well. */
  write(state: NotedState): void {
    const isQueued = this.#unwritten !== null;
    this.#unwritten = state;
    if (!isQueued) this.#writes.run(() => this.#writeNewest()).catch(() => undefined);
  }

  /** Resolves to null when there is no file or it can't be used. */
  async read(): Promise<NotedState | null> {
    const contents = await Promise.all(this.#files.map((file) => this.#readFile(file)));
    const oldestFirst = contents.sort((a, b) => a.writeNumber - b.writeNumber);
    const { writeNumber = 0, state = null } = oldestFirst.at(-1) ?? {};
    if (this.#writeNumber === null) {
      this.#writeNumber = writeNumber;
      this.#files = oldestFirst.map(({ file }) => file);
    }
    return state;
  }

  async #readFile(file: OverwrittenFile) {
    try {
      const { plaintext } = await this.#secrets.decrypt(await file.read());
      const { writeNumber, ...state } = LatestPlaceSchema.parse(JSON.parse(plaintext));
      return { file, writeNumber, state };
    } catch {
      return { file, writeNumber: 0, state: null };
    }
  }

  async #writeNewest(): Promise<void> {
    if (this.#writeNumber === null) await this.read();
    const state = this.#unwritten;
    if (!state) return;
    this.#unwritten = null;
    const writeNumber = (this.#writeNumber ?? 0) + 1;
    this.#writeNumber = writeNumber;
    // If a file can't be written, try the next one. On a full disk, for example, a missing file can't be created.
    for (const file of [...this.#files]) {
      if (await this.#save(file, { ...state, writeNumber })) break;
      this.#files.push(...this.#files.splice(0, 1));
    }
    this.#isFlushDue = true;
    this.#startFlush();
  }

  /** Resolves to false if the file can't be written. */
  async #save(file: OverwrittenFile, state: NotedState & { writeNumber: number }): Promise<boolean> {
    // A file can't grow on a full disk, but it is always large enough for the cue alone.
    for (const content of [state, { ...state, offlineEvents: [] }]) {
      try {
        await file.write(await this.#secrets.encrypt(JSON.stringify(content)));
        return true;
      } catch {
        // Try again without the events. If that fails too, the caller tries the next file.
      }
    }
    return false;
  }

  /** Must not be called during a write. A file that changes while it is flushed may be damaged on the disk. */
  #startFlush(): void {
    if (this.#isFlushing || !this.#isFlushDue) return;
    const file = this.#files.shift();
    if (!file) return;
    this.#files.push(file);
    this.#isFlushDue = false;
    this.#isFlushing = true;
    const end = () =>
      this.#writes.run(async () => {
        this.#isFlushing = false;
        this.#startFlush();
      });
    file.flush().then(end, end);
  }
}
