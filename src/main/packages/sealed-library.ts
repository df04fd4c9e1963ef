import { randomUUID } from "node:crypto";
import { readFile, rename, rm } from "node:fs/promises";
import path from "node:path";
import { writePrivateFile } from "../disk/replace-file";
import type { SecretStorage } from "../secrets/secret-storage";
import { EncryptedPackageStoreError } from "./encrypted-package-store-error";
import { type PackageLibrary, parseLibrary, serializeLibrary } from "./package-library";
import { safeFailureCode } from "./safe-failure-code";

export const LIBRARY_FILE_NAME = "active.meta";

/** A sealed library that lies whole on disk, but not yet in its place. */
export type LibraryDraft = {
  readonly path: string;
  readonly sealed: Uint8Array;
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
  /** What the file held when it was last read or written. */
  #known: { readonly sealed: Uint8Array; readonly library: PackageLibrary } | null = null;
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
    const sealed = await this.#readSealed();
    this.#known = null;
    this.#shouldReEncrypt = false;
    if (!sealed) return null;
    const { plaintext, shouldReEncrypt } = await this.#options.secrets
      .decrypt(sealed)
      .catch(warnAndRethrow("keychain_decrypt"));
    this.#shouldReEncrypt = shouldReEncrypt;
    const library = parseLibrary(plaintext);
    this.#known = { sealed, library };
    return library;
  }

  /**
   * The same for the write after each step of a live show: while the file is as this object left it, it needs
   * not be opened, which with many shows takes long.
   */
  async readAgain(): Promise<PackageLibrary | null> {
    const known = this.#known;
    const isUnchanged = known && (await this.#readSealed())?.equals(known.sealed);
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

  /** Seals a library and proves that the file opens again. */
  async writeDraft(library: PackageLibrary, draftPath: string): Promise<LibraryDraft> {
    const { secrets } = this.#options;
    const text = serializeLibrary(library);
    const sealed = await secrets.encrypt(text);
    await writePrivateFile(draftPath, sealed);
    const { plaintext } = await secrets.decrypt(await readFile(draftPath));
    if (plaintext !== text) {
      throw new EncryptedPackageStoreError("cache_metadata_invalid", "Encrypted package library is invalid.");
    }
    return { path: draftPath, sealed, library };
  }

  /**
   * Puts a draft in the library's place. When that is not safe on disk, the old library comes back; then
   * `undo` removes what only the new one knows.
   */
  async commit(draft: LibraryDraft, undo: () => Promise<void> = async () => undefined): Promise<void> {
    const previous = this.#known?.sealed ?? null;
    try {
      await rename(draft.path, this.#path);
    } catch (error) {
      await undo().catch(() => undefined);
      throw error;
    }
    try {
      await this.#options.syncDirectory(this.#options.rootDir);
    } catch (error) {
      // If even the way back fails, the new library may count, and needs its package.
      await this.#rollBack(previous)
        .then(undo)
        .catch(() => undefined);
      throw error;
    }
    this.#known = draft;
  }

  /**
   * Takes a library that nothing can open any more out of the way of new ones. It is kept, under a name that
   * nothing reads.
   */
  async setAside(): Promise<void> {
    await rename(this.#path, `${this.#path}.${randomUUID()}.unreadable`);
    await this.#options.syncDirectory(this.#options.rootDir);
    this.#known = null;
  }

  async #readSealed(): Promise<Buffer | null> {
    try {
      return await readFile(this.#path);
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === "ENOENT") return null;
      return warnAndRethrow("metadata_read")(error);
    }
  }

  async #rollBack(previous: Uint8Array | null): Promise<void> {
    const { rootDir, syncDirectory } = this.#options;
    if (!previous) {
      await rm(this.#path);
      await syncDirectory(rootDir);
      return;
    }
    const copy = `${this.#path}.${process.pid}.${randomUUID()}.rollback`;
    try {
      await writePrivateFile(copy, previous);
      await rename(copy, this.#path);
      await syncDirectory(rootDir);
    } finally {
      await rm(copy, { force: true });
    }
  }
}

/** The diagnostics log reads these lines: their form is fixed. */
export function warnAndRethrow(stage: "metadata_read" | "keychain_decrypt" | "candidate_verification") {
  return (error: unknown): never => {
    console.warn(`[dodazezev-cache] restore stage=${stage} code=${safeFailureCode(error)}`);
    throw error;
  };
}
