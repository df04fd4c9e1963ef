import { AuthoringFailure } from "../placement/authoring-failure";

/** One cancellation for all work on QLab that goes on at the same time; new work after that has its own. */
export class CancellationScope {
  #current: AbortController | null = null;
  #runCount = 0;

  /** Of the work that goes on now. */
  get signal(): AbortSignal | undefined {
    return this.#current?.signal;
  }

  get isAborted(): boolean {
    return this.#current?.signal.aborted ?? false;
  }

  /** False when there is nothing to cancel. */
  abort(): boolean {
    this.#current?.abort();
    return this.#current !== null;
  }

  async run<Result>(
    stage: "discover" | "prepare" | "execute" | "update",
    work: () => Promise<Result>,
  ): Promise<Result> {
    const startedAt = performance.now();
    this.#current ??= new AbortController();
    this.#runCount += 1;
    try {
      if (this.isAborted) throw cancelled();
      return await work();
    } catch (error) {
      throw this.isAborted ? cancelled() : error;
    } finally {
      console.info(`[dodazezev-qlab] stage=${stage} elapsed_ms=${elapsedSince(startedAt)}`);
      this.#runCount -= 1;
      if (this.#runCount === 0) this.#current = null;
    }
  }
}

export function elapsedSince(startedAt: number): number {
  return Math.round(performance.now() - startedAt);
}

export const CANCELLED_MESSAGE = "QLab authoring was cancelled.";

function cancelled(): AuthoringFailure {
  return new AuthoringFailure("cancelled", CANCELLED_MESSAGE);
}
