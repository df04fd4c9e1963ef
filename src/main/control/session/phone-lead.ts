/**
 * Decides whether this station may move the phones back to an earlier cue. If it has only missed some steps, it must
 * not, because another station may have continued the show. If its own operator has moved back, it may, even if the
 * phones were disconnected at that moment. It also may if the phones are still where it has left them.
 */
export class PhoneLead {
  #isLeading = false;
  /** Job of the last show in which the phones followed this station. */
  #ledJobId: string | null;
  /** Whether the operator has moved since the phones were last in step. */
  #hasOperatorMoved = false;

  /** Cues that this station has sent to each target: the last confirmed one, and those since. */
  readonly #sentCues = new Map<string, ReadonlySet<number>>();

  /** `unreleasedJobId`: job of the phones that the previous run of the program led and couldn't release. */
  constructor(unreleasedJobId: string | null) {
    this.#ledJobId = unreleasedJobId;
  }

  /** The phones follow this station, and no other one has sent them anything since. */
  get isLeading(): boolean {
    return this.#isLeading;
  }

  take(jobId: string | null): void {
    this.#isLeading = true;
    this.#ledJobId = jobId;
  }

  lose(): void {
    this.#isLeading = false;
  }

  operatorMoved(): void {
    this.#hasOperatorMoved = true;
  }

  phonesCaughtUp(): void {
    this.#hasOperatorMoved = false;
  }

  /** Call this before a cue is sent. It may arrive although the reply is lost. `target` includes the show's scope. */
  cueSent(target: string, index: number): void {
    this.#sentCues.set(target, new Set([...(this.#sentCues.get(target) ?? []), index]));
  }

  cueConfirmed(target: string, index: number): void {
    this.#sentCues.set(target, new Set([index]));
  }

  hasLeftPhonesAt(target: string, index: number): boolean {
    return this.#sentCues.get(target)?.has(index) ?? false;
  }

  mayMoveBack(jobId: string | null): boolean {
    return this.#isLeading || (jobId !== null && jobId === this.#ledJobId && this.#hasOperatorMoved);
  }
}
