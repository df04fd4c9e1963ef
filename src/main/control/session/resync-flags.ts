import { randomUUID } from "node:crypto";
import type { EventMemory } from "../events/reduce-control-event";

interface Flags extends EventMemory {
  readonly localIntentChanged: boolean;
}

const NOTHING_KNOWN: Flags = {
  targetSnapshotKnown: false,
  targetResyncRequired: false,
  snapshotLivePending: false,
  streamFailures: 0,
  broadcastId: null,
  localIntentChanged: false,
};

/**
 * What the session remembers about the phones between two events.
 *
 * A new stream reports what the phones show in two events, "snapshot" and "show_live".
 *
 * | flag                 | true when                                            | effect                             |
 * | -------------------- | ---------------------------------------------------- | ---------------------------------- |
 * | targetSnapshotKnown  | the first half of the report has arrived             | commands can be sent               |
 * | snapshotLivePending  | the second half is still to come                     | it decides whether a resync is due |
 * | targetResyncRequired | a change wasn't sent, or the phones differ           | only the full state can be sent    |
 * | localIntentChanged   | the phones may lack something that they don't report | a resync is due even if they match |
 *
 * Commands that hide the captions can always be sent. The full state is sent:
 *
 * - at Go Live, and when the operator asks for it
 * - after a report, if it is required and the phones should follow this station (`PhoneLead`)
 * - when the operator has caught up with phones that are ahead
 * - when phones that follow this station still differ after a second (`OverdueResync`)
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
    this.#flags = { ...NOTHING_KNOWN, localIntentChanged: isLive, broadcastId };
  }

  disconnect(): void {
    this.#flags = { ...NOTHING_KNOWN, broadcastId: this.#flags.broadcastId };
  }

  /** The lease is held. Its reply may already have reported what the phones show. */
  hold({ isKnown, isInStep }: { readonly isKnown: boolean; readonly isInStep: boolean }): void {
    this.#set({ targetSnapshotKnown: isKnown, targetResyncRequired: !isInStep });
  }

  /** The phones don't have the options of the new performance. */
  goLive(): void {
    this.#set({ broadcastId: randomUUID(), localIntentChanged: true });
  }

  requireResync(): void {
    this.#set({ targetResyncRequired: true });
  }

  /** An option was changed, or a command may still be on its way. */
  doubtPhones(): void {
    this.#set({ localIntentChanged: true });
  }

  loseConnection(): void {
    this.#set({ targetSnapshotKnown: false, targetResyncRequired: true });
  }

  /** The other target may lack any of the latest commands. */
  switchTarget(): void {
    this.loseConnection();
    this.doubtPhones();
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

  /** A full resync has reached the phones. `hasChanges`: single commands follow with what has changed since. */
  finishResync({
    hasChanges,
    isRequired,
  }: {
    readonly hasChanges: boolean;
    readonly isRequired: boolean;
  }): void {
    // If the second half of a report is still to come, it is outdated now.
    this.#set({
      localIntentChanged: hasChanges,
      targetResyncRequired: isRequired,
      snapshotLivePending: false,
    });
  }

  /** The command queue is empty. `isAligned`: the phones report the same as the stage shows. */
  finishCommands({ isAligned }: { readonly isAligned: boolean }): void {
    const { targetResyncRequired, localIntentChanged } = this.#flags;
    // While a resync is required, only commands that hide the captions are sent.
    const hasDoubts = targetResyncRequired && localIntentChanged;
    const isInStep = isAligned && !hasDoubts;
    this.#set({ localIntentChanged: hasDoubts, targetResyncRequired: !isInStep });
  }
}
