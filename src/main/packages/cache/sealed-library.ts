import { randomUUID } from "node:crypto";
import { constants } from "node:fs";
import { copyFile, link, open, readdir, readFile, rename, rm, stat } from "node:fs/promises";
import path from "node:path";
import { writePrivateFile } from "../../disk/replace-file";
import {
  type OpenedSecret,
  type SecretStorage,
  SecureStorageUnavailableError,
} from "../../secrets/secret-storage";
import { type PackageLibrary, parseLibrary, serializeLibrary } from "./package-library";
import { safeFailureCode } from "./safe-failure-code";

export const LIBRARY_FILE_NAME = "active.meta";
const SET_ASIDE_LIBRARY = /^active\.meta\..+\.unreadable$/;

/** Opened fastest in pieces of this size. */
const READ_BYTES = 256 * 1024;

/** A sealed library that lies whole on disk, but not yet in its place. */
export type LibraryDraft = {
  readonly path: string;
  readonly library: PackageLibrary;
};

type SealedLibraryOptions = {
  readonly rootDir: string;
  readonly secrets: SecretStorage;
  readonly syncDirectory: (folder: string) => Promise<void>;
};

/**
 * The file that names all cached packages and holds their keys, sealed under the system's key. Its content is
 * only ever replaced whole. Its operations must not overlap.
 */
export class SealedLibrary {
  readonly #path: string;
  readonly #options: SealedLibraryOptions;
  /** What the file held when it was last read or written, and the mark that it then had. */
  #known: { readonly library: PackageLibrary; readonly fileMark: string | null } | null = null;
  #shouldReEncrypt = false;

  constructor(options: SealedLibraryOptions) {
    this.#options = options;
    this.#path = path.join(options.rootDir, LIBRARY_FILE_NAME);
  }

  /** The system asked, at the last reading, for the library to be sealed anew. */
  get shouldReEncrypt(): boolean {
    return this.#shouldReEncrypt;
  }

  /** Null where there is none. */
  async read(): Promise<PackageLibrary | null> {
    this.#known = null;
    this.#shouldReEncrypt = false;
    let fileMark = await this.#readFileMark();
    const sealed = await this.#readSealed();
    if (!sealed) return null;
    const { plaintext, shouldReEncrypt } = await this.#options.secrets
      .decrypt(sealed)
      .catch(async (error: unknown) => {
        const opened = isOtherKey(error) ? await this.#takeBackSetAside() : null;
        if (!opened) return warnAndRethrow("keychain_decrypt")(error);
        fileMark = await this.#readFileMark();
        return opened;
      });
    this.#shouldReEncrypt = shouldReEncrypt;
    const library = parseLibrary(plaintext);
    this.#known = { library, fileMark };
    return library;
  }

  /**
   * The same while a show may be live: as long as the file is as this object left it, it needs not be opened,
   * which may hold up everything else for a second.
   */
  async readAgain(): Promise<PackageLibrary | null> {
    const known = this.#known;
    const isUnchanged = known?.fileMark && known.fileMark === (await this.#readFileMark());
    return isUnchanged ? known.library : this.read();
  }

  async write(library: PackageLibrary): Promise<void> {
    const draftPath = `${this.#path}.${randomUUID()}.new`;
    try {
      await this.commit(await this.writeDraft(library, draftPath));
    } finally {
      await rm(draftPath, { force: true });
    }
  }

  /** Seals a library and proves that the file opens again, in steps between which a live show goes on. */
  async writeDraft(library: PackageLibrary, draftPath: string): Promise<LibraryDraft> {
    const { secrets } = this.#options;
    await writePrivateFile(draftPath, secrets.encryptInParts(serializeLibrary(library)));
    await secrets.assertOpens(readInParts(draftPath));
    return { path: draftPath, library };
  }

  /**
   * Puts a draft in the library's place. When that is not safe on disk, the old library comes back; then
   * `undo` removes what only the new one knows.
   */
  async commit(draft: LibraryDraft, undo: () => Promise<void> = async () => undefined): Promise<void> {
    // On disk: in memory it might be tens of MB of garbage after each step of a live show.
    const copy = `${this.#path}.${process.pid}.${randomUUID()}.rollback`;
    try {
      await this.#replace(draft, copy, undo);
    } finally {
      // Where a virus scanner holds it open, a later write removes it. The library is in its place all the same.
      await rm(copy, { force: true }).catch(() => undefined);
    }
    this.#known = { library: draft.library, fileMark: await this.#readFileMark() };
  }

  /** Takes a library that the keyring cannot open out of the way of new ones, until the keyring can. */
  async setAside(): Promise<void> {
    await rename(this.#path, this.#newNameAside());
    await this.#options.syncDirectory(this.#options.rootDir);
    this.#known = null;
  }

  /**
   * Puts the first library in place that was set aside and opens now, and sets the present one aside. A computer
   * with two keyrings may use either after a log-in, and each has a key of its own. Null when none opens.
   */
  async #takeBackSetAside(): Promise<OpenedSecret | null> {
    const { rootDir, secrets, syncDirectory } = this.#options;
    for (const { file } of await findSetAsideLibraries(rootDir)) {
      try {
        const opened = await secrets.decrypt(await readFile(file));
        parseLibrary(opened.plaintext);
        // A link first: whenever the power fails, there is a library.
        await link(this.#path, this.#newNameAside());
        await rename(file, this.#path);
        await syncDirectory(rootDir);
        return opened;
      } catch {
        // The next one may open.
      }
    }
    return null;
  }

  #newNameAside(): string {
    return `${this.#path}.${randomUUID()}.unreadable`;
  }

  /** Differs after every change of the file; null where there is none. */
  async #readFileMark(): Promise<string | null> {
    try {
      const { ino, size, mtimeNs } = await stat(this.#path, { bigint: true });
      return [ino, size, mtimeNs].join(" ");
    } catch {
      return null;
    }
  }

  async #readSealed(): Promise<Buffer | null> {
    try {
      return await readFile(this.#path);
    } catch (error) {
      if (isMissing(error)) return null;
      return warnAndRethrow("metadata_read")(error);
    }
  }

  async #replace(draft: LibraryDraft, copy: string, undo: () => Promise<void>): Promise<void> {
    let hasPrevious: boolean;
    try {
      hasPrevious = await copyIfThere(this.#path, copy);
      await rename(draft.path, this.#path);
    } catch (error) {
      await undo().catch(() => undefined);
      throw error;
    }
    try {
      await this.#options.syncDirectory(this.#options.rootDir);
    } catch (error) {
      // If even the way back fails, the new library may count, and needs its package.
      await this.#rollBack(hasPrevious ? copy : null)
        .then(undo)
        .catch(() => undefined);
      throw error;
    }
  }

  async #rollBack(copy: string | null): Promise<void> {
    if (copy) {
      const file = await open(copy, "r+");
      await file.sync().finally(() => file.close());
      await rename(copy, this.#path);
    } else {
      await rm(this.#path);
    }
    await this.#options.syncDirectory(this.#options.rootDir);
  }
}

/** The latest first. */
export async function findSetAsideLibraries(
  rootDir: string,
): Promise<readonly { readonly file: string; readonly writtenAtMs: number }[]> {
  const names = (await readdir(rootDir)).filter((name) => SET_ASIDE_LIBRARY.test(name));
  const found = await Promise.all(
    names.map(async (name) => {
      const file = path.join(rootDir, name);
      return { file, writtenAtMs: (await stat(file)).mtimeMs };
    }),
  );
  return found.sort((a, b) => b.writtenAtMs - a.writtenAtMs);
}

/** The system works, but has another key than the one that sealed the value. */
function isOtherKey(error: unknown): boolean {
  return error instanceof SecureStorageUnavailableError && error.reason === "native_operation_failed";
}

/** Each part lasts until the next one is asked for: a library of many MB would leave as much garbage. */
async function* readInParts(path: string): AsyncGenerator<Uint8Array> {
  const file = await open(path);
  try {
    const buffer = Buffer.allocUnsafe(READ_BYTES);
    for (;;) {
      const { bytesRead } = await file.read(buffer, 0, buffer.length);
      if (bytesRead === 0) return;
      yield buffer.subarray(0, bytesRead);
    }
  } finally {
    await file.close();
  }
}

/** A second name is enough, since the file is replaced, never changed. Not every disk can give one. */
async function copyIfThere(file: string, copy: string): Promise<boolean> {
  try {
    await link(file, copy).catch(() => copyFile(file, copy, constants.COPYFILE_FICLONE));
    return true;
  } catch (error) {
    if (isMissing(error)) return false;
    throw error;
  }
}

function isMissing(error: unknown): boolean {
  return (error as NodeJS.ErrnoException).code === "ENOENT";
}

/** The diagnostics log reads these lines: their form is fixed. */
export function warnAndRethrow(stage: "metadata_read" | "keychain_decrypt" | "candidate_verification") {
  return (error: unknown): never => {
    console.warn(`[dodazezev-cache] restore stage=${stage} code=${safeFailureCode(error)}`);
    throw error;
  };
}
