import type { DodazezevSnapshot } from "../../common/contract/controller-snapshot";
import { errorKind } from "../../common/error-kind";
import type { Power } from "../../shell/contract";
import type { ProjectionInterruption } from "../windows/projection-windows";

type LiveSafety = DodazezevSnapshot["liveSafety"];

type SleepBlocker = Pick<
  Power,
  "startDisplaySleepBlocker" | "stopDisplaySleepBlocker" | "isDisplaySleepBlockerStarted"
>;

const NO_INTERRUPTION = { recovery: "none", affectedDisplayId: null, affectedOutputId: null } as const;

/** Protects a show: keeps the displays awake, asks before quitting, and remembers the last output that was lost. */
export class LiveLifecycle {
  readonly #sleepBlocker: SleepBlocker;
  #isLive = false;
  #sleepBlockerId: number | null = null;
  #quitConfirmationRequired = false;
  #allowNextQuit = false;
  #interruption: Pick<LiveSafety, "recovery" | "affectedDisplayId" | "affectedOutputId"> = NO_INTERRUPTION;

  constructor(sleepBlocker: SleepBlocker) {
    this.#sleepBlocker = sleepBlocker;
  }

  /** `isLive` is true while a show is live or an output is open. */
  setLive(isLive: boolean): void {
    if (isLive === this.#isLive) return;
    this.#isLive = isLive;
    if (isLive) {
      this.#startSleepProtection();
    } else {
      this.#stopSleepProtection();
      this.#quitConfirmationRequired = false;
    }
  }

  /** Returns true if the program may quit now. Otherwise the operator is asked first. */
  requestQuit(): boolean {
    if (this.#allowNextQuit) {
      this.#allowNextQuit = false;
      return true;
    }
    if (this.#isLive) this.#quitConfirmationRequired = true;
    return !this.#isLive;
  }

  /** Returns false if no question was pending. */
  confirmQuit(): boolean {
    if (!this.#quitConfirmationRequired) return false;
    this.#quitConfirmationRequired = false;
    this.#allowNextQuit = true;
    return true;
  }

  cancelQuit(): void {
    this.#quitConfirmationRequired = false;
  }

  recordProjectionInterruption({
    reason,
    displayId,
    outputId,
    recoveryScheduled,
  }: ProjectionInterruption): void {
    const failure = recoveryScheduled ? "output_reopened_black" : "output_failed";
    this.#interruption = {
      recovery: reason === "display_removed" ? "display_removed" : failure,
      affectedDisplayId: displayId,
      affectedOutputId: outputId,
    };
  }

  clearRecovery(): void {
    this.#interruption = NO_INTERRUPTION;
  }

  snapshot(): LiveSafety {
    return {
      sleepProtection: this.#sleepProtection(),
      quitConfirmationRequired: this.#quitConfirmationRequired,
      ...this.#interruption,
    };
  }

  dispose(): void {
    this.#isLive = false;
    this.#stopSleepProtection();
  }

  /** Not cached, because a desktop may end the blocker a moment after its start. */
  #sleepProtection(): LiveSafety["sleepProtection"] {
    if (!this.#isLive) return "inactive";
    const id = this.#sleepBlockerId;
    return id !== null && this.#sleepBlocker.isDisplaySleepBlockerStarted(id) ? "active" : "failed";
  }

  #startSleepProtection(): void {
    const blocker = this.#sleepBlocker;
    try {
      const id = blocker.startDisplaySleepBlocker();
      this.#sleepBlockerId = Number.isInteger(id) && blocker.isDisplaySleepBlockerStarted(id) ? id : null;
    } catch (error) {
      console.warn(`[dodazezev-show] sleep-protection-failed error=${errorKind(error)}`);
      this.#sleepBlockerId = null;
    }
  }

  #stopSleepProtection(): void {
    const id = this.#sleepBlockerId;
    this.#sleepBlockerId = null;
    try {
      if (id !== null && this.#sleepBlocker.isDisplaySleepBlockerStarted(id)) {
        this.#sleepBlocker.stopDisplaySleepBlocker(id);
      }
    } catch {
      // The system ends the blocker with the process.
    }
  }
}
