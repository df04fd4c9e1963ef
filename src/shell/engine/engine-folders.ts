import { cp, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { isShortEnough, makePrivateFolder, makeSubstituteFolder } from "../private-folder";
import type { ChromiumSettings } from "./chromium-program";
import { PAGE_STORAGE } from "./page-storage";

/** The engine writes a few MB while it starts. Testing for all of them would delay it. */
const PROBE_BYTES = 1024 * 1024;

export type EngineFolderPaths = Pick<ChromiumSettings, "profileFolder" | "temporaryFolder">;

/**
 * Finds folders that the engine can write to, because it doesn't start without them. If the disk is full or read-only,
 * they are in memory.
 */
export class EngineFolders {
  readonly #userDataFolder: string;
  readonly #usualProfile: string;
  #folderInMemory: string | null = null;

  constructor(usualProfile: string) {
    this.#userDataFolder = path.dirname(usualProfile);
    this.#usualProfile = usualProfile;
  }

  /** With `mustLeaveDisk`, the profile is in memory even if the disk seems to work. */
  async find(mustLeaveDisk: boolean): Promise<EngineFolderPaths> {
    const [profileFolder, temporaryFolder] = await Promise.all([
      this.#findProfileFolder(mustLeaveDisk),
      this.#findTemporaryFolder(),
    ]);
    return { profileFolder, temporaryFolder };
  }

  /** Deletes the folder in memory. Call this after the engine has ended. */
  async close(): Promise<void> {
    if (this.#folderInMemory) await rm(this.#folderInMemory, { recursive: true, force: true });
  }

  async #findProfileFolder(mustLeaveDisk: boolean): Promise<string> {
    // An engine that restarts during a show doesn't try the disk again.
    if (!this.#folderInMemory) {
      if (!mustLeaveDisk && (await canHoldProfile(this.#usualProfile))) return this.#usualProfile;
      this.#folderInMemory = await this.#makeFolderInMemory();
    }
    return path.join(this.#folderInMemory, "engine");
  }

  async #findTemporaryFolder(): Promise<string> {
    const usual = tmpdir();
    const isUsable = isShortEnough(usual) && (await hasSpace(usual));
    return isUsable ? usual : makeSubstituteFolder(this.#userDataFolder);
  }

  /**
   * Creates a folder with a copy of what the pages have stored, such as the operator's shortcuts. Changes are lost when
   * the program ends.
   */
  async #makeFolderInMemory(): Promise<string> {
    const folder = path.join(makeSubstituteFolder(this.#userDataFolder), "profile");
    // Left by a program that was killed.
    await rm(folder, { recursive: true, force: true });
    makePrivateFolder(folder);
    const storage = path.join(this.#userDataFolder, PAGE_STORAGE);
    // At the first start there is nothing to copy, and captions also work without it.
    await cp(storage, path.join(folder, PAGE_STORAGE), { recursive: true }).catch(() => undefined);
    return folder;
  }
}

async function canHoldProfile(folder: string): Promise<boolean> {
  try {
    makePrivateFolder(folder);
    return await hasSpace(folder);
  } catch {
    return false;
  }
}

/** Writes to the folder, because only that shows a quota and other limits of the disk. */
async function hasSpace(folder: string): Promise<boolean> {
  let probe: string | null = null;
  try {
    probe = await mkdtemp(path.join(folder, "probe-"));
    await writeFile(path.join(probe, "probe"), Buffer.alloc(PROBE_BYTES));
    return true;
  } catch {
    return false;
  } finally {
    if (probe) await rm(probe, { recursive: true, force: true }).catch(() => undefined);
  }
}
