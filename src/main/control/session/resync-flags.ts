import { randomUUID } from "node:crypto";
import type { EventMemory } from "../events/reduce-control-event";

interface Flags extends EventMemory {
  readonly resyncAfterReplay: boolean;
  readonly localIntentChanged: boolean;
}

const NOTHING_KNOWN: Flags = {
  targetSnapshotKnown: false,
  targetResyncRequired: false,
  snapshotLivePending: false,
  sameTargetRecovery: false,
  streamFailures: 0,
  broadcastId: null,
  resyncAfterReplay: false,
  localIntentChanged: false,
};

/**
 * What the session remembers about the phones between two events, and what leads to a full resync.
 *
 * A new stream reports what the phones show in two events, "snapshot" and "show_live". Together they are the replay.
 *
 * | flag                 | true when                                    | full resync                                |
 * | -------------------- | -------------------------------------------- | ------------------------------------------ |
 * | targetSnapshotKnown  | the first half of the replay is here         | not possible before                        |
 * | snapshotLivePending  | the second half is still to come             | decided when it comes                      |
 * | resyncAfterReplay    | live phones are new, restarted or ahead      | after the replay, in any case              |
 * | sameTargetRecovery   | this station's own phones are followed again | after the replay, if targetResyncRequired  |
 * | targetResyncRequired | a change wasn't sent, or the phones differ   | at Go Live, by hand, or by the flags above |
 * | localIntentChanged   | the phones may lack something unreported     | even if the replay matches                 |
 *
 * Phones that follow this station and still differ after a second get a full resync, too (`OverdueResync`).
 *
 * While `targetResyncRequired` is true, single commands are held back. Only those that hide the captions are sent.
 */
export class ResyncFlags {
  #flags = NOTHING_KNOWN;

  get current(): Flags {
    return this.#flags;
  }

  #set(change: Partial<Flags>): void {
    this.#flags = { ...this.#flags, ...change };
  }

  /** A new connection begins. A performance that continues keeps its id. */
  connect({ isLive }: { readonly isLive: boolean }): void {
    const broadcastId = isLive ? (this.#flags.broadcastId ?? randomUUID()) : null;
    this.#flags = { ...NOTHING_KNOWN, resyncAfterReplay: isLive, broadcastId };
  }

  disconnect(): void {
    this.#flags = { ...NOTHING_KNOWN, broadcastId: this.#flags.broadcastId };
  }

  /** The lease is held. Its reply may already have reported what the phones show. */
  hold({ isKnown, isInStep }: { readonly isKnown: boolean; readonly isInStep: boolean }): void {
    this.#set({ targetSnapshotKnown: isKnown, targetResyncRequired: !isInStep });
  }

  goLive({ hasPhones }: { readonly hasPhones: boolean }): void {
    this.#set({ broadcastId: randomUUID(), resyncAfterReplay: hasPhones });
  }

  endShow(): void {
    this.#set({ resyncAfterReplay: false });
  }

  requireResync(): void {
    this.#set({ targetResyncRequired: true });
  }

  /** An option was changed, or a command may still be on its way. */
  doubtPhones(): void {
    this.#set({ localIntentChanged: true });
  }

  /** Brings the phones in step as soon as they have reported what they show. */
  resyncAfterReplay(): void {
    this.#set({ resyncAfterReplay: true });
  }

  /** No resync happens by itself. */
  leaveToOperator(): void {
    this.#set({ sameTargetRecovery: false, resyncAfterReplay: false });
  }

  /** The stream is about to be opened again, for the same phones. */
  reopenStream({ isLeading }: { readonly isLeading: boolean }): void {
    this.#set({ targetSnapshotKnown: false, sameTargetRecovery: isLeading });
  }

  loseConnection(): void {
    this.#set({ targetSnapshotKnown: false, targetResyncRequired: true });
  }

  switchTarget(): void {
    this.#set({ targetSnapshotKnown: false, targetResyncRequired: true, sameTargetRecovery: false });
  }

  /** True after every `limit` failures in a row. */
  countStreamFailure(limit: number): boolean {
    const failures = this.#flags.streamFailures + 1;
    this.#set({ streamFailures: failures % limit });
    return failures >= limit;
  }

  applyEvent(memory: EventMemory): void {
    this.#set(memory);
  }

  /**
   * The phones are ahead, and wait for the operator. A resync is tried after the next replay, because the operator may
   * have caught up by then.
   */
  waitForOperator(): void {
    this.#set({ targetResyncRequired: true, resyncAfterReplay: true });
  }

  /** A full resync has reached the phones. `hasChanges`: single commands follow with what has changed since. */
  finishResync({
    hasChanges,
    isRequired,
  }: {
    readonly hasChanges: boolean;
    readonly isRequired: boolean;
  }): void {
    // If the second half of a replay is still to come, it is outdated now.
    this.#set({
      localIntentChanged: hasChanges,
      targetResyncRequired: isRequired,
      snapshotLivePending: false,
    });
    if (!isRequired) this.#set({ resyncAfterReplay: false });
  }

  /** The command queue is empty. `isAligned`: the phones report the same as the stage shows. */
  finishCommands({ isAligned }: { readonly isAligned: boolean }): void {
    const { targetResyncRequired, localIntentChanged } = this.#flags;
    // While a resync is required, only commands that hide the captions are sent.
    const hasDoubts = targetResyncRequired && localIntentChanged;
    const isInStep = isAligned && !hasDoubts;
    this.#set({ localIntentChanged: hasDoubts, targetResyncRequired: !isInStep });
    if (isInStep) this.#set({ resyncAfterReplay: false });
  }
}
