/** Only one piece of work speaks with the phones at a time. The others wait in their order. */
export class PublishChain {
  #tail: Promise<void> | null = null;

  constructor(private readonly onIdle: () => void) {}

  get isIdle(): boolean {
    return this.#tail === null;
  }

  /** Work that fails holds up nobody. */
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

  /** What is under way belongs to a connection that is over. After `end` nobody waits for it any more. */
  async abandon(end: Promise<void>): Promise<void> {
    const tail = this.#tail;
    await end;
    if (this.#tail === tail) this.#tail = null;
  }
}
