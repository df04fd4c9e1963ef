/** Tells an asynchronous operation whether it is still wanted. Only the latest one is. */
export class Runs {
  #latest = {};

  /** Ends the earlier operation. Returns a function that tells whether this one is still the latest. */
  begin(): () => boolean {
    this.#latest = {};
    return this.watch();
  }

  /** Like `begin`, for an operation that belongs to the one in progress and doesn't end it. */
  watch(): () => boolean {
    const run = this.#latest;
    return () => this.#latest === run;
  }

  /** Ends the operation in progress. */
  end(): void {
    this.#latest = {};
  }
}
