/** Runs the work that sends commands one piece at a time, in order. */
export class PublishChain {
  #tail: Promise<void> | null = null;

  constructor(private readonly onIdle: () => void) {}

  get isIdle(): boolean {
    return this.#tail === null;
  }

  /** A failure rejects the returned promise and doesn't stop later work. */
  run<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = (this.#tail ?? Promise.resolve()).then(work);
    const settle = () => {
      if (this.#tail !== tail) return;
      this.#tail = null;
      this.onIdle();
    };
    const tail = result.then(settle, settle);
    this.#tail = tail;
    return result;
  }

  /** Drops the work of a connection that has ended. New work doesn't wait for it once `end` has settled. */
  async abandon(end: Promise<void>): Promise<void> {
    const tail = this.#tail;
    await end;
    if (this.#tail === tail) this.#tail = null;
  }
}
