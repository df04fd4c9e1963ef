/** Tells an asynchronous operation whether it is still wanted. Only the latest one is. */
export class Runs {
  #latest = {};

  /** Ends the earlier operation. Returns a function that tells whether this one is still the latest. */
  begin(): () => boolean {
    const run = {};
    this.#latest = run;
    return () => this.#latest === run;
  }

  /** Ends the operation in progress. */
  end(): void {
    this.#latest = {};
  }
}
