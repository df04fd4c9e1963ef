import type { QlabInputSession } from "../go-input/input-session";

const RETRY_MS = 10_000;

/**
 * What ends the wait for the next attempt before its 10 s are over:
 * - "pause": nothing. QLab or the receiver has failed, and is left in peace.
 * - "guard": a change of the show after which the input could follow, such as the end of a blackout.
 * - "news": any change of the show.
 * The operator's "follow" and a replaced show end every wait.
 */
type Wait = "pause" | "guard" | "news";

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
  #retry: NodeJS.Timeout | null = null;
  #wait: Wait = "pause";
  /** Grows when a run under way has to stop. */
  #generation = 0;

  constructor(options: AutoFollowOptions) {
    this.#options = options;
  }

  async run(): Promise<void> {
    const { input, mayRun, showToFollow, onChanged, reconcile } = this.#options;
    if (this.#isBusy || !mayRun()) return;
    if (this.#retry) {
      if (this.#wait === "pause" || (this.#wait === "guard" && !input.canFollow().ok)) return;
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
      this.#retryLater("pause");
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
    if (showToFollow() !== null) this.#retryLater("news");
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
    if (receiver !== "connected" && receiver !== "connecting") {
      const result = await input.connect();
      // Its texts are being corrected, which is over in a moment.
      if (!result.ok && result.code === "not_ready") return this.#retryLater("news");
    }
    if (!isStillFollowing()) return;
    if (input.snapshot().receiver !== "connected") return this.#retryLater("pause");
    if (!input.canFollow().ok) return this.#retryLater("guard");
    if (!(await prepareTimeline())) return this.#retryLater("pause");
    if (isStillFollowing() && !input.armFollowing().ok) this.#retryLater("guard");
  }

  #retryLater(wait: Wait): void {
    this.endWait();
    this.#wait = wait;
    this.#retry = setTimeout(() => {
      this.#retry = null;
      this.#options.reconcile();
    }, RETRY_MS);
    this.#retry.unref();
  }
}
