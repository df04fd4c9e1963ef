import type { QlabInputSession } from "../go-input/input-session";

const RETRY_MS = 10_000;

export interface AutoFollowOptions {
  readonly input: QlabInputSession;
  /** Nothing else works with QLab now. */
  readonly mayRun: () => boolean;
  /** The live show that QLab may lead; null when there is none. */
  readonly showToFollow: () => string | null;
  /** Finds out what a GO of this show has to look like, and whether its captions lie in QLab. */
  readonly prepareShow: (isStillFollowing: () => boolean) => Promise<void>;
  /** Brings the picture into the form in which QLab can lead it. False when the show refuses. */
  readonly prepareTimeline: () => Promise<boolean>;
  /** To be called when something may have changed while a run was under way. */
  readonly reconcile: () => void;
  readonly onChanged: () => void;
}

/** Lets QLab lead as soon as nothing stands against it, for as long as the operator has not taken over. */
export class AutoFollow {
  readonly #options: AutoFollowOptions;
  #isBusy = false;
  /** While it runs, a condition is missing. */
  #retry: NodeJS.Timeout | null = null;
  /** The wait ends early, with the condition that is missing. */
  #waitsForGuard = false;
  /** Grows when a run under way has to stop. */
  #generation = 0;

  constructor(options: AutoFollowOptions) {
    this.#options = options;
  }

  async run(): Promise<void> {
    const { input, mayRun, showToFollow, onChanged, reconcile } = this.#options;
    if (this.#isBusy || !mayRun()) return;
    if (this.#retry) {
      if (!this.#waitsForGuard || !input.canFollow().ok) return;
      this.endWait();
    }
    const show = showToFollow();
    if (show === null || input.armed || !input.snapshot().follow) return;

    const generation = this.#generation;
    const isStillFollowing = () =>
      generation === this.#generation && showToFollow() === show && input.snapshot().follow;
    this.#isBusy = true;
    try {
      await this.#follow(isStillFollowing);
    } catch {
      this.#retryLater(false);
    } finally {
      this.#isBusy = false;
      onChanged();
      if (generation !== this.#generation) queueMicrotask(reconcile);
      else this.watch();
    }
  }

  /** To be called after every change of the input: whatever has ended the following, it begins again. */
  watch(): void {
    const { input, showToFollow } = this.#options;
    if (this.#isBusy || this.#retry || input.armed || !input.snapshot().follow) return;
    // A blackout may be over at any moment, and the GO after it counts.
    if (showToFollow() !== null) this.#retryLater(true);
  }

  /** A run under way arms nothing any more. */
  interrupt(): void {
    this.#generation += 1;
  }

  endWait(): void {
    if (this.#retry) clearTimeout(this.#retry);
    this.#retry = null;
  }

  async #follow(isStillFollowing: () => boolean): Promise<void> {
    const { input, prepareShow, prepareTimeline } = this.#options;
    await prepareShow(isStillFollowing);
    if (!isStillFollowing()) return;
    const { receiver } = input.snapshot();
    if (receiver !== "connected" && receiver !== "connecting") await input.connect();
    if (!isStillFollowing()) return;
    if (input.snapshot().receiver !== "connected") return this.#retryLater(false);
    if (!input.canFollow().ok) return this.#retryLater(true);
    if (!(await prepareTimeline())) return this.#retryLater(false);
    if (isStillFollowing() && !input.armFollowing().ok) this.#retryLater(true);
  }

  #retryLater(waitsForGuard: boolean): void {
    this.endWait();
    this.#waitsForGuard = waitsForGuard;
    this.#retry = setTimeout(() => {
      this.#retry = null;
      this.#options.reconcile();
    }, RETRY_MS);
    this.#retry.unref();
  }
}
