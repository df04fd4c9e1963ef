import { AsyncLocalStorage } from "node:async_hooks";
import { AuthoringFailure } from "../placement/authoring-failure";

type SharedCancellation = {
  readonly controller: AbortController;
  /** Number of operations in progress that this cancellation would abort. */
  runCount: number;
};

/**
 * Cancels all operations on QLab that are in progress. An operation that begins after a cancellation isn't affected,
 * even while the cancelled ones are still ending.
 */
export class CancellationScope {
  #latest: SharedCancellation | null = null;
  /** The cancellation that the calling operation began with. */
  readonly #own = new AsyncLocalStorage<SharedCancellation>();

  get signal(): AbortSignal | undefined {
    return this.#current?.controller.signal;
  }

  get isAborted(): boolean {
    return this.signal?.aborted ?? false;
  }

  /** Returns false when there is nothing to cancel. */
  abort(): boolean {
    this.#latest?.controller.abort();
    return this.#latest !== null;
  }

  async run<Result>(
    stage: "discover" | "prepare" | "execute" | "update",
    work: () => Promise<Result>,
  ): Promise<Result> {
    const startedAt = performance.now();
    const cancellation = this.#begin();
    const { signal } = cancellation.controller;
    cancellation.runCount += 1;
    try {
      if (signal.aborted) throw cancelled();
      return await this.#own.run(cancellation, work);
    } catch (error) {
      throw signal.aborted ? cancelled() : error;
    } finally {
      console.info(`[dodazezev-qlab] stage=${stage} elapsed_ms=${elapsedSince(startedAt)}`);
      cancellation.runCount -= 1;
      if (cancellation.runCount === 0 && this.#latest === cancellation) this.#latest = null;
    }
  }

  /** An operation within another one shares its cancellation. */
  #begin(): SharedCancellation {
    const outer = this.#outer;
    if (outer) return outer;
    if (!this.#latest || this.#latest.controller.signal.aborted) {
      this.#latest = { controller: new AbortController(), runCount: 0 };
    }
    return this.#latest;
  }

  get #current(): SharedCancellation | null {
    return this.#outer ?? this.#latest;
  }

  /** Timers keep the context of the operation that started them, even after its end. */
  get #outer(): SharedCancellation | null {
    const own = this.#own.getStore();
    return own && own.runCount > 0 ? own : null;
  }
}

export function elapsedSince(startedAt: number): number {
  return Math.round(performance.now() - startedAt);
}

export const CANCELLED_MESSAGE = "QLab authoring was cancelled.";

function cancelled(): AuthoringFailure {
  return new AuthoringFailure("cancelled", CANCELLED_MESSAGE);
}
