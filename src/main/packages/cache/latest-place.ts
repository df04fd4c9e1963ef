import { readFile, rename, stat, writeFile } from "node:fs/promises";
import path from "node:path";
import { UuidSchema } from "@lanternquill/projection-core/show-package/field-rules";
import * as z from "zod";
import { SerialQueue } from "../../disk/serial-queue";
import type { SecretStorage } from "../../secrets/secret-storage";
import { LocalProjectionOfflineEventSchema } from "./offline-event-record";
import type { RecoveryState } from "./recovery-state";
import { LIBRARY_FILE_NAME } from "./sealed-library";

const FILE_NAME = "latest-place";

/** The index is checked against the show when it is applied. */
const LatestPlaceSchema = z.strictObject({
  packageId: UuidSchema,
  revisionId: z.string(),
  activeCue: z.int().min(0),
  blackoutActive: z.boolean(),
  dozAdmitted: z.boolean().optional(),
  offlineEvents: z.array(LocalProjectionOfflineEventSchema).optional(),
});

/**
 * A small encrypted file with the current cue of the running show. The library contains the cue, too, but is flushed
 * to disk after each write, which can take seconds. This file is written within milliseconds and never flushed. It
 * survives if the program is killed, but maybe not a power cut.
 */
export class LatestPlace {
  readonly #path: string;
  readonly #libraryPath: string;
  readonly #secrets: SecretStorage;
  readonly #writes = new SerialQueue();
  #unwritten: RecoveryState | null = null;

  constructor({ rootDir, secrets }: { readonly rootDir: string; readonly secrets: SecretStorage }) {
    this.#path = path.join(rootDir, FILE_NAME);
    this.#libraryPath = path.join(rootDir, LIBRARY_FILE_NAME);
    this.#secrets = secrets;
  }

  /** Errors are ignored, because the library is written as well. */
  write(state: RecoveryState): void {
    const isQueued = this.#unwritten !== null;
    this.#unwritten = state;
    if (!isQueued) this.#writes.run(() => this.#writeNewest()).catch(() => undefined);
  }

  /** Resolves to null when the library is newer or the file can't be used. */
  async read(): Promise<RecoveryState | null> {
    try {
      const [place, library] = await Promise.all([stat(this.#path), stat(this.#libraryPath)]);
      if (place.mtimeMs < library.mtimeMs) return null;
      const { plaintext } = await this.#secrets.decrypt(await readFile(this.#path));
      return LatestPlaceSchema.parse(JSON.parse(plaintext));
    } catch {
      return null;
    }
  }

  async #writeNewest(): Promise<void> {
    const state = this.#unwritten;
    this.#unwritten = null;
    const sealed = await this.#secrets.encrypt(JSON.stringify(state));
    const temporary = `${this.#path}.new`;
    await writeFile(temporary, sealed, { mode: 0o600 });
    await rename(temporary, this.#path);
  }
}
