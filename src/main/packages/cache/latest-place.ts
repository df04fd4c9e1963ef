import { open, readFile, rename, writeFile } from "node:fs/promises";
import path from "node:path";
import { UuidSchema } from "@lanternquill/projection-core/show-package/field-rules";
import * as z from "zod";
import { SerialQueue } from "../../disk/serial-queue";
import type { SecretStorage } from "../../secrets/secret-storage";
import type { RecoveryState } from "./cached-package-record";
import { LocalProjectionOfflineEventSchema } from "./offline-event-record";

const FILE_NAME = "latest-place";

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
});

type NotedState = RecoveryState & { readonly notedAt: string };

type LatestPlaceOptions = {
  readonly rootDir: string;
  readonly secrets: SecretStorage;
  readonly syncDirectory: (folder: string) => Promise<void>;
};

/**
 * A small encrypted file with the current cue of the running show. The library contains the cue, too, but is much
 * larger and therefore written later. This file is there within milliseconds, in case the program is killed. Then it
 * is flushed, which can take seconds on a slow disk, in case of a power cut.
 */
export class LatestPlace {
  readonly #path: string;
  readonly #options: LatestPlaceOptions;
  readonly #writes = new SerialQueue();
  readonly #flushes = new SerialQueue();
  #unwritten: NotedState | null = null;
  #isFlushWaiting = false;

  constructor(options: LatestPlaceOptions) {
    this.#options = options;
    this.#path = path.join(options.rootDir, FILE_NAME);
  }

  /** Errors are ignored, because the library is written as well. */
  write(state: NotedState): void {
    const isQueued = this.#unwritten !== null;
    this.#unwritten = state;
    if (!isQueued) this.#writes.run(() => this.#writeNewest()).catch(() => undefined);
  }

  /** Resolves to null when there is no file or it can't be used. */
  async read(): Promise<NotedState | null> {
    try {
      const { plaintext } = await this.#options.secrets.decrypt(await readFile(this.#path));
      return LatestPlaceSchema.parse(JSON.parse(plaintext));
    } catch {
      return null;
    }
  }

  async #writeNewest(): Promise<void> {
    const state = this.#unwritten;
    this.#unwritten = null;
    const sealed = await this.#options.secrets.encrypt(JSON.stringify(state));
    const temporary = `${this.#path}.new`;
    await writeFile(temporary, sealed, { mode: 0o600 });
    await rename(temporary, this.#path);
    if (this.#isFlushWaiting) return;
    this.#isFlushWaiting = true;
    this.#flushes.run(() => this.#flush()).catch(() => undefined);
  }

  async #flush(): Promise<void> {
    this.#isFlushWaiting = false;
    const file = await open(this.#path, "r+");
    await file.sync().finally(() => file.close());
    await this.#options.syncDirectory(this.#options.rootDir);
  }
}
