/** Runs asynchronous work one piece after the other, in the order in which it came. */
export class SerialQueue {
  /** Keeps no outcome: that may be a whole show, in the clear. */
  #last: Promise<void> = Promise.resolve();

  /** Gives the outcome of this piece. A failure stops none of those that wait behind it. */
  run<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = this.#last.then(work);
    this.#last = result.then(
      () => undefined,
      () => undefined,
    );
    return result;
  }
}
