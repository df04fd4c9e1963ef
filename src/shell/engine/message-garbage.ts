/** Number of messages after which the page's garbage is collected. The engine itself would let it grow to 256 MB. */
const MESSAGES_PER_COLLECTION = 200;
/**
 * On a slow computer, collecting blocks the pages for half a second, and the next cue would be late. So it only happens
 * rarely, and in a pause of the show.
 */
const PAUSE_MS = 10_000;

/** Calls `collect` in the first pause after many messages. */
export class MessageGarbage {
  readonly #collect: () => void;
  #messages = 0;
  #timer: NodeJS.Timeout | undefined;

  constructor(collect: () => void) {
    this.#collect = collect;
  }

  messageSent(): void {
    this.#messages += 1;
    if (this.#messages < MESSAGES_PER_COLLECTION) return;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      this.#messages = 0;
      this.#collect();
    }, PAUSE_MS).unref();
  }

  dispose(): void {
    clearTimeout(this.#timer);
  }
}
