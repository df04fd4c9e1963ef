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

/** Reading is fastest with this size. */
const READ_BYTES = 1024 * 1024;

/** An encrypted library that is complete on disk, but hasn't replaced the current one yet. */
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
 * The file that lists all cached packages with their keys, encrypted with the system's key. It is always replaced as
 * a whole. Operations must not overlap.
 */
export class SealedLibrary {
  readonly #path: string;
  readonly #options: SealedLibraryOptions;
  /** The content at the last read or write, and the file's mark at that time. */
  #known: { readonly library: PackageLibrary; readonly fileMark: string | null } | null = null;
  #shouldReEncrypt = false;
  /** Set-aside libraries that could not be opened. They aren't tried again before the next start. */
  readonly #unreadable = new Set<string>();

  constructor(options: SealedLibraryOptions) {
    this.#options = options;
    this.#path = path.join(options.rootDir, LIBRARY_FILE_NAME);
  }

  /** Whether the system requested new encryption when the library was last read. */
  get shouldReEncrypt(): boolean {
    return this.#shouldReEncrypt;
  }

  /** The content at the last read or write. */
  get lastContent(): PackageLibrary | null {
    return this.#known?.library ?? null;
  }

  /** Resolves to null when there is no library. */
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
   * Like `read`, but returns the content in memory if the file is unchanged. Decrypting a large library could block a
   * live show for a second.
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

  /**
   * Encrypts a library and checks that it can be opened again. Works in small steps, so that a live show isn't
   * interrupted.
   */
  async writeDraft(library: PackageLibrary, draftPath: string): Promise<LibraryDraft> {
    const { secrets } = this.#options;
    await writePrivateFile(draftPath, secrets.encryptInParts(serializeLibrary(library)));
    await secrets.assertOpens(readInParts(draftPath));
    return { path: draftPath, library };
  }

  /**
   * Replaces the library with a draft. If the disk fails, the old library is restored, and `undo` then deletes what
   * only the new one refers to.
   */
  async commit(draft: LibraryDraft, undo: () => Promise<void> = async () => undefined): Promise<void> {
    // Copy the old library to a file. A copy in memory would leave tens of MB of garbage after each write.
    const copy = `${this.#path}.${process.pid}.${randomUUID()}.rollback`;
    try {
      await this.#replace(draft, copy, undo);
    } finally {
      // A virus scanner may keep the copy open. A later write deletes it.
      await rm(copy, { force: true }).catch(() => undefined);
    }
    this.#known = { library: draft.library, fileMark: await this.#readFileMark() };
  }

  /**
   * Renames a library that the keyring can't open, so that it doesn't block new ones. It is restored when the keyring
   * can open it again.
   */
  async setAside(): Promise<void> {
    await rename(this.#path, this.#newNameAside());
    await this.#options.syncDirectory(this.#options.rootDir);
    this.#known = null;
  }

  /** Returns the libraries that were set aside and can be opened now, because their key has been found again. */
  async openSetAside(): Promise<readonly { readonly file: string; readonly library: PackageLibrary }[]> {
    const opened: { file: string; library: PackageLibrary }[] = [];
    for (const { file } of await findSetAsideLibraries(this.#options.rootDir)) {
      if (this.#unreadable.has(file)) continue;
      try {
        const { plaintext } = await this.#options.secrets.decrypt(await readFile(file));
        opened.push({ file, library: parseLibrary(plaintext) });
      } catch {
        this.#unreadable.add(file);
      }
    }
    return opened;
  }

  /**
   * Restores the first set-aside library that can be opened now, and sets the current one aside. A computer with two
   * keyrings may use either after a log-in, and each has its own key. Resolves to null when none can be opened.
   */
  async #takeBackSetAside(): Promise<OpenedSecret | null> {
    const { rootDir, secrets, syncDirectory } = this.#options;
    for (const { file } of await findSetAsideLibraries(rootDir)) {
      try {
        const opened = await secrets.decrypt(await readFile(file));
        parseLibrary(opened.plaintext);
        // Creates a link before the rename, so that there is always a library, even after a power cut.
        await link(this.#path, this.#newNameAside());
        await rename(file, this.#path);
        await syncDirectory(rootDir);
        return opened;
      } catch {
        // This one can't be opened with the current key. The next one may.
      }
    }
    return null;
  }

  #newNameAside(): string {
    return `${this.#path}.${randomUUID()}.unreadable`;
  }

  /** Changes whenever the file changes. Null when there is no file. */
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

  /**
   * Which library is on the disk if a step fails:
   * - copy or rename: the old one. `undo` is called.
   * - flush: the old one after a successful roll-back. `undo` is called.
   * - flush and roll-back: maybe the new one. `undo` isn't called, because the new library needs its package.
   */
  async #replace(draft: LibraryDraft, copy: string, undo: () => Promise<void>): Promise<void> {
    let hasPrevious: boolean;
    try {
      hasPrevious = await copyIfThere(this.#path, copy);
      await rename(draft.path, this.#path);
    } catch (error) {
      // The first error is the one that matters.
      await undo().catch(() => undefined);
      throw error;
    }
    try {
      await this.#options.syncDirectory(this.#options.rootDir);
    } catch (error) {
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

/** Returns the latest one first. */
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

/** Whether the system's storage works, but has another key than the one used for encryption. */
function isOtherKey(error: unknown): boolean {
  return error instanceof SecureStorageUnavailableError && error.reason === "native_operation_failed";
}

/**
 * Reuses one buffer for all parts, so each is only valid until the next. Otherwise a library of many MB would cause
 * as much garbage.
 */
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

/** Creates a hard link if the disk supports it. That is enough, because the file is replaced and never changed. */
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

/** The diagnostics parse these lines, so don't change their format. */
export function warnAndRethrow(stage: "metadata_read" | "keychain_decrypt" | "candidate_verification") {
  return (error: unknown): never => {
    console.warn(`[dodazezev-cache] restore stage=${stage} code=${safeFailureCode(error)}`);
    throw error;
  };
}
