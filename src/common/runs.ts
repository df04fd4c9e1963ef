/** Lets an asynchronous operation check whether it is still the latest one. */
export class Runs {
  #latest = {};

  /** Replaces the earlier operation. Returns a function that checks whether this one is still the latest. */
  begin(): () => boolean {
    this.#latest = {};
    return this.watch();
  }

  /** Like `begin`, for an additional operation that belongs to the latest one and doesn't replace it. */
  watch(): () => boolean {
    const run = this.#latest;
    return () => this.#latest === run;
  }

  /** Cancels the latest operation. */
  end(): void {
    this.#latest = {};
  }
}
