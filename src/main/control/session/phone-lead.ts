/**
 * Whether this station may move phones back to an earlier cue. A station that has merely fallen behind must not, since
 * another one may have led the show on. The operator's own step counts, even if the phones were lost before or after it.
 */
export class PhoneLead {
  #isLeading = false;
  /** Job of the last show in which the phones followed this station. */
  #ledJobId: string | null = null;
  /** Since the phones last were in step. */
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
