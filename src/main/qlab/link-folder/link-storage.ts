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
  /** The system's word that this program may use the folder again after a restart. */
  bookmark: z.string().min(1).max(65_536),
});

type Grant = z.infer<typeof GrantSchema>;

/** How far a choice of the folder had come when it failed. */
export type LinkChoicePhase = "selection" | "access" | "directory" | "probe" | "persist";

type StopAccess = () => void;

export interface QlabLinkStorageOptions {
  /** Only in the App Store edition: its other folders are closed to QLab. */
  readonly required: boolean;
  readonly stateDir: string;
  /** Opens a chosen folder to this program. May throw. */
  readonly startAccess: (bookmark: string) => StopAccess;
  /** Null when the operator has chosen none. */
  readonly selectParent: () => Promise<Omit<Grant, "schemaVersion"> | null>;
  readonly verifyQlabReadAccess: (probePath: string) => Promise<boolean>;
  readonly onFailure?: (phase: LinkChoicePhase) => void;
}

type Link = { readonly parentPath: string; readonly directory: string; readonly stopAccess: StopAccess };

/** The folder in which QLab finds the launch token where this program has no other folder to share with it. */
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

  /** Looks at the disk each time: the folder may be gone by now. */
  get ready(): boolean {
    if (!this.#options.required) return true;
    try {
      return this.#link !== null && isInPlace(this.#link);
    } catch {
      return false;
    }
  }

  /** Undefined where the launch token lies in the user's temporary folder. Throws while there is no folder. */
  get tokenDir(): string | undefined {
    if (!this.#options.required) return undefined;
    if (!this.#link || !this.ready) throw new Error(QLAB_LINK_FOLDER_REQUIRED);
    return this.#link.directory;
  }

  /** Lets the operator choose the folder if there is none. `allowed` is asked again after each wait. */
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
