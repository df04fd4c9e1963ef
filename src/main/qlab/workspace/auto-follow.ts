import { Runs } from "../../../common/runs";
import type { QlabInputSession } from "../go-input/input-session";

const RETRY_MS = 10_000;

/**
 * A failed attempt to let QLab lead is repeated after 10 s. What can start the next one earlier:
 * - "pause": nothing, because QLab or the receiver has failed.
 * - "guard": a change after which QLab could lead, such as the end of a blackout.
 * - "change": any change of the show.
 * The operator's "follow" and opening another show always end the wait.
 */
type Wait = "pause" | "guard" | "change";

export interface AutoFollowOptions {
  readonly input: QlabInputSession;
  /** False while another operation uses QLab. */
  readonly mayRun: () => boolean;
  /** Identity of the live show that QLab may lead, or null. */
  readonly showToFollow: () => string | null;
  /** Determines the identity of the show's GOs, and checks whether QLab has its captions. */
  readonly prepareShow: (isStillFollowing: () => boolean) => Promise<void>;
  /** Changes the projection so that QLab can lead it. Resolves to false when the show refuses. */
  readonly prepareTimeline: () => Promise<boolean>;
  /** Called when the state may have changed during an attempt. */
  readonly reconcile: () => void;
  readonly onChanged: () => void;
}

/** Lets QLab lead the live show as soon as possible, until the operator takes over. */
export class AutoFollow {
  readonly #options: AutoFollowOptions;
  #isBusy = false;
  #retry: NodeJS.Timeout | null = null;
  #wait: Wait = "pause";
  readonly #runs = new Runs();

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

    const isCurrent = this.#runs.begin();
    const isStillFollowing = () => isCurrent() && showToFollow() === show && input.snapshot().follow;
    this.#isBusy = true;
    try {
      await this.#follow(isStillFollowing);
    } catch {
      // QLab can't be reached or read. The operator sees that QLab doesn't lead yet.
      this.#retryLater("pause");
    } finally {
      this.#isBusy = false;
      onChanged();
      if (!isCurrent()) queueMicrotask(reconcile);
      else this.watch();
    }
  }

  /** Call this after every change of the input. If QLab has stopped leading, a new attempt is scheduled. */
  watch(): void {
    const { input, showToFollow } = this.#options;
    if (this.#isBusy || this.#retry || input.armed || !input.snapshot().follow) return;
    // The first GO after a blackout must count, so react to any change.
    if (showToFollow() !== null) this.#retryLater("change");
  }

  /** Prevents a run in progress from arming the input. */
  interrupt(): void {
    this.#runs.end();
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
      // The show has just changed, and is ready in a moment.
      if (!result.ok && result.code === "not_ready") return this.#retryLater("change");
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
