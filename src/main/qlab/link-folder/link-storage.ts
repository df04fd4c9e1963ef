import path from "node:path";
import * as z from "zod";
import { QLAB_LINK_FOLDER_REQUIRED } from "../../../common/qlab/link-folder";
import { replaceFileSync } from "../../disk/replace-file";
import { readPrivateFile } from "../private-file";
import { openLinkDirectory } from "./link-directory";
import { type ReadProbe, writeReadProbe } from "./read-probe";

const GRANT_FILE = "qlab-link-grant.json";
const MAX_GRANT_BYTES = 70_000;

const GrantSchema = z.strictObject({
  schemaVersion: z.literal(1),
  parentPath: z.string().min(1).max(4096),
  /** macOS accepts this as permission to use the folder again after a restart. */
  bookmark: z.string().min(1).max(65_536),
});

type Grant = z.infer<typeof GrantSchema>;

/** The step at which choosing the folder failed. */
export type LinkChoicePhase = "selection" | "access" | "directory" | "probe" | "persist";

type StopAccess = () => void;

export interface QlabLinkStorageOptions {
  /** True only in the App Store edition, whose other folders QLab can't read. */
  readonly required: boolean;
  readonly stateDir: string;
  /** Gets access to a chosen folder. May throw. */
  readonly startAccess: (bookmark: string) => StopAccess;
  /** Resolves to null when the operator cancels. */
  readonly selectParent: () => Promise<Omit<Grant, "schemaVersion"> | null>;
  readonly verifyQlabReadAccess: (probePath: string) => Promise<boolean>;
  readonly onFailure?: (phase: LinkChoicePhase) => void;
}

type Link = { readonly parentPath: string; readonly directory: string; readonly stopAccess: StopAccess };

/**
 * The folder in which QLab finds the launch token. Only needed when the program runs in a sandbox and shares no other
 * folder with QLab.
 */
export class QlabLinkStorage {
  readonly #options: QlabLinkStorageOptions;
  #link: Link | null = null;
  #choice: Promise<boolean> | null = null;

  constructor(options: QlabLinkStorageOptions) {
    this.#options = options;
    if (!options.required) return;
    try {
      this.#link = this.#restore();
    } catch {
      // The operator is asked for the folder again.
    }
  }

  /** Checks the disk every time, because the folder may have been deleted. */
  get ready(): boolean {
    if (!this.#options.required) return true;
    try {
      return this.#link !== null && isInPlace(this.#link);
    } catch {
      return false;
    }
  }

  /** Undefined if the launch token is in the user's temporary folder. Throws while no folder is chosen. */
  get tokenDir(): string | undefined {
    if (!this.#options.required) return undefined;
    if (!this.#link || !this.ready) throw new Error(QLAB_LINK_FOLDER_REQUIRED);
    return this.#link.directory;
  }

  /** Asks the operator for a folder if there is none. `allowed` is checked again after each await. */
  async ensure(allowed: () => boolean): Promise<boolean> {
    if (!allowed()) return false;
    if (this.ready) return true;
    this.#choice ??= this.#choose(allowed).finally(() => {
      this.#choice = null;
    });
    return this.#choice;
  }

  dispose(): void {
    this.#link?.stopAccess();
    this.#link = null;
  }

  #restore(): Link {
    const { content } = readPrivateFile(path.join(this.#options.stateDir, GRANT_FILE), MAX_GRANT_BYTES);
    const { parentPath, bookmark } = GrantSchema.parse(JSON.parse(content));
    const stopAccess = this.#options.startAccess(bookmark);
    try {
      return { parentPath, directory: openLinkDirectory(parentPath, { create: false }), stopAccess };
    } catch (error) {
      stopAccess();
      throw error;
    }
  }

  async #choose(allowed: () => boolean): Promise<boolean> {
    const { selectParent, startAccess, verifyQlabReadAccess, stateDir, onFailure } = this.#options;
    let phase: LinkChoicePhase = "selection";
    let stopAccess: StopAccess | null = null;
    let probe: ReadProbe | null = null;
    try {
      const selection = await selectParent();
      if (!selection || !allowed()) return false;
      const grant = GrantSchema.parse({ schemaVersion: 1, ...selection });

      phase = "access";
      stopAccess = startAccess(grant.bookmark);
      phase = "directory";
      const directory = openLinkDirectory(grant.parentPath, { create: true });
      probe = writeReadProbe(directory);

      phase = "probe";
      if (!(await verifyQlabReadAccess(probe.path))) {
        onFailure?.(phase);
        return false;
      }
      const link = { parentPath: grant.parentPath, directory, stopAccess };
      if (!allowed() || !isInPlace(link)) return false;

      phase = "persist";
      replaceFileSync(path.join(stateDir, GRANT_FILE), JSON.stringify(grant));
      this.dispose();
      this.#link = link;
      stopAccess = null;
      return true;
    } catch {
      onFailure?.(phase);
      return false;
    } finally {
      probe?.remove();
      stopAccess?.();
    }
  }
}

function isInPlace({ parentPath, directory }: Link): boolean {
  return openLinkDirectory(parentPath, { create: false }) === directory;
}
