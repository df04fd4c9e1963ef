import type { QlabAuthoring } from "./authoring";

const FIRST_PAUSE_MS = 10_000;
const LONGEST_PAUSE_MS = 10 * 60_000;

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
  #scanned: string | null = null;
  /** Where the captions were last. */
  #workspaceId: string | null = null;
  #failures = 0;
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
    this.#scanned = null;
    this.#endRest();
  }

  /** Looks for the captions in every workspace that is open in QLab. Rejects when QLab could not be read. */
  async scan(): Promise<void> {
    const identity = this.#options.identity();
    if (identity === null || this.#scanned === identity || performance.now() < this.#restsUntil) return;
    try {
      await this.#scan(identity);
      this.#endRest();
    } catch (error) {
      // Reading a large workspace takes QLab's time in the middle of a show.
      this.#restsUntil = performance.now() + Math.min(FIRST_PAUSE_MS * 2 ** this.#failures, LONGEST_PAUSE_MS);
      this.#failures += 1;
      throw error;
    }
  }

  async #scan(identity: string): Promise<void> {
    const { authoring, fence } = this.#options;
    const isCurrent = fence();
    const { targets } = await authoring.discoverTargets(false);
    if (!isCurrent()) return;
    const workspaceIds = new Set(targets.map((target) => target.workspaceUniqueId));
    const ordered = [...workspaceIds].sort(
      (a, b) => Number(b === this.#workspaceId) - Number(a === this.#workspaceId),
    );
    for (const workspaceId of ordered) {
      const isConfirmed = await authoring.confirmPlacedRevision(workspaceId);
      if (!isCurrent()) return;
      if (!isConfirmed) continue;
      this.#confirmed = identity;
      this.#workspaceId = workspaceId;
      break;
    }
    // Without a workspace there was nothing to read: QLab may be opened at any moment.
    if (ordered.length > 0) this.#scanned = identity;
  }

  #endRest(): void {
    this.#failures = 0;
    this.#restsUntil = 0;
  }
}
