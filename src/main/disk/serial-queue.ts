/** Runs asynchronous tasks one after the other, in the order of the calls. */
export class SerialQueue {
  /** Settles when the last task has ended. Doesn't keep its result, which may be a whole decrypted show. */
  #last: Promise<void> = Promise.resolve();

  /** Resolves to the result of the task. If it fails, later tasks still run. */
  run<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = this.#last.then(work);
    this.#last = result.then(
      () => undefined,
      () => undefined,
    );
    return result;
  }
}
