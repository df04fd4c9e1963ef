import type { QlabAuthoring } from "./authoring";

const FIRST_PAUSE_MS = 10_000;
/** After failures. Reading a large workspace takes QLab's time in the middle of a show. */
const LONGEST_PAUSE_MS = 10 * 60_000;
/** Between two looks at which workspaces are open, which takes QLab a moment only. */
const LONGEST_LOOK_PAUSE_MS = 60_000;

interface CueSetConfirmationOptions {
  readonly authoring: Pick<QlabAuthoring, "discoverTargets" | "confirmPlacedRevision">;
  /** Names the open show's revision. */
  readonly identity: () => string | null;
  /** Gives a question that turns false when show or QLab work have changed since. */
  readonly fence: () => () => boolean;
}

/** Knows whether the captions that lie in QLab are those of the open show. Without that no GO may lead it. */
export class CueSetConfirmation {
  readonly #options: CueSetConfirmationOptions;
  #confirmed: string | null = null;
  /** The workspaces that were read for the show of this identity. Another one may be opened at any time. */
  #read = { identity: "", workspaceIds: new Set<string>() };
  /** Where the captions were last. */
  #workspaceId: string | null = null;
  /** Attempts in a row that brought nothing new. */
  #attempts = 0;
  #restsUntil = 0;

  constructor(options: CueSetConfirmationOptions) {
    this.#options = options;
  }

  get isConfirmed(): boolean {
    return this.#confirmed !== null && this.#confirmed === this.#options.identity();
  }

  /** The operator has looked at a workspace, and its captions are these or not. */
  inspected(workspaceId: string, isConfirmed: boolean): void {
    this.#workspaceId = workspaceId;
    this.#endRest();
    if (isConfirmed) this.#confirmed = this.#options.identity();
  }

  /** The cues in QLab may have changed. */
  forget(): void {
    this.#confirmed = null;
  }

  /** QLab may be read again, however the last reading went. */
  allowScan(): void {
    this.#read = { identity: "", workspaceIds: new Set() };
    this.#endRest();
  }

  /** Looks for the captions in each open workspace that was not read yet. Rejects when QLab could not be read. */
  async scan(): Promise<void> {
    const identity = this.#options.identity();
    if (identity === null || performance.now() < this.#restsUntil) return;
    if (this.#read.identity !== identity) this.#read = { identity, workspaceIds: new Set() };
    try {
      if (await this.#scan(identity)) this.#endRest();
      else this.#rest(LONGEST_LOOK_PAUSE_MS);
    } catch (error) {
      this.#rest(LONGEST_PAUSE_MS);
      throw error;
    }
  }

  /** False when every open workspace was read before. */
  async #scan(identity: string): Promise<boolean> {
    const { authoring, fence } = this.#options;
    const isCurrent = fence();
    const { workspaceIds } = this.#read;
    const { targets } = await authoring.discoverTargets(false);
    if (!isCurrent()) return true;
    const openIds = new Set(targets.map((target) => target.workspaceUniqueId));
    const unread = [...openIds]
      .filter((workspaceId) => !workspaceIds.has(workspaceId))
      .sort((a, b) => Number(b === this.#workspaceId) - Number(a === this.#workspaceId));
    for (const workspaceId of unread) {
      const isConfirmed = await authoring.confirmPlacedRevision(workspaceId);
      if (!isCurrent()) return true;
      workspaceIds.add(workspaceId);
      if (!isConfirmed) continue;
      this.#confirmed = identity;
      this.#workspaceId = workspaceId;
      return true;
    }
    return unread.length > 0 || openIds.size === 0;
  }

  #rest(longestMs: number): void {
    this.#restsUntil = performance.now() + Math.min(FIRST_PAUSE_MS * 2 ** this.#attempts, longestMs);
    this.#attempts += 1;
  }

  #endRest(): void {
    this.#attempts = 0;
    this.#restsUntil = 0;
  }
}
