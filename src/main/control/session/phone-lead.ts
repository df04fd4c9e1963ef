/**
 * Decides whether this station may move the phones back to an earlier cue. If it has only missed some steps, it must
 * not, because another station may have continued the show. If its own operator has moved back, it may, even if the
 * phones were disconnected at that moment.
 */
export class PhoneLead {
  #isLeading = false;
  /** Job of the last show in which the phones followed this station. */
  #ledJobId: string | null = null;
  /** Whether the operator has moved since the phones were last in step. */
  #hasOperatorMoved = false;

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

  mayMoveBack(jobId: string | null): boolean {
    return this.#isLeading || (jobId !== null && jobId === this.#ledJobId && this.#hasOperatorMoved);
  }
}
