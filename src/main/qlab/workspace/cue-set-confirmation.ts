import type { QlabAuthoring } from "./authoring";

const FIRST_PAUSE_MS = 10_000;
/** Longest pause after failures, because reading a large workspace slows QLab down during a show. */
const LONGEST_PAUSE_MS = 10 * 60_000;
/** Longest pause between checks for newly opened workspaces, which are quick. */
const LONGEST_LOOK_PAUSE_MS = 60_000;

interface CueSetConfirmationOptions {
  readonly authoring: Pick<QlabAuthoring, "discoverTargets" | "confirmPlacedRevision">;
  /** Identifies the open show and its revision. */
  readonly identity: () => string | null;
  /** Returns a function that reports whether the show and the work with QLab are still the same. */
  readonly fence: () => () => boolean;
}

/** Checks whether QLab has the captions of the open show. Only then may a GO move the show. */
export class CueSetConfirmation {
  readonly #options: CueSetConfirmationOptions;
  #confirmed: string | null = null;
  /** Workspaces that were already read for this show. The operator may open another one at any time. */
  #read = { identity: "", workspaceIds: new Set<string>() };
  /** The workspace in which the captions were last found. */
  #workspaceId: string | null = null;
  /** Consecutive attempts without a new result. */
  #attempts = 0;
  #pausedUntil = 0;

  constructor(options: CueSetConfirmationOptions) {
    this.#options = options;
  }

  get isConfirmed(): boolean {
    return this.#confirmed !== null && this.#confirmed === this.#options.identity();
  }

  /** Stores the result of an inspection that the operator has started. */
  inspected(workspaceId: string, isConfirmed: boolean): void {
    this.#workspaceId = workspaceId;
    this.#endPause();
    if (isConfirmed) this.#confirmed = this.#options.identity();
  }

  /** Call this when the cues in QLab may have changed. */
  clear(): void {
    this.#confirmed = null;
  }

  /** Allows an immediate scan of all workspaces, whatever the previous one found. */
  allowScan(): void {
    this.#read = { identity: "", workspaceIds: new Set() };
    this.#endPause();
  }

  /** Looks for the captions in each open workspace that wasn't read yet. Rejects when QLab can't be read. */
  async scan(): Promise<void> {
    const identity = this.#options.identity();
    if (identity === null || performance.now() < this.#pausedUntil) return;
    if (this.#read.identity !== identity) this.#read = { identity, workspaceIds: new Set() };
    try {
      if (await this.#scan(identity)) this.#endPause();
      else this.#pause(LONGEST_LOOK_PAUSE_MS);
    } catch (error) {
      this.#pause(LONGEST_PAUSE_MS);
      throw error;
    }
  }

  /** Resolves to false when every open workspace was already read. */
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

  #pause(longestMs: number): void {
    this.#pausedUntil = performance.now() + Math.min(FIRST_PAUSE_MS * 2 ** this.#attempts, longestMs);
    this.#attempts += 1;
  }

  #endPause(): void {
    this.#attempts = 0;
    this.#pausedUntil = 0;
  }
}
