import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import { type ConnectedControlEvent, isConsequentialEvent } from "../protocol/control-event";
import type { EventListener } from "./follow-events";
import {
  announcedLifetimeMs,
  CANDIDATE_MS,
  learnedLifetimeMs,
  planRetry,
  STREAM_LIFETIME_MS,
  untilRotationMs,
} from "./rotation-plan";
import { afterEvent, EMPTY_PROOF, isOwnEvent, type LeaseOwner, type StreamProof } from "./stream-proof";

/** Source and credentials of the events that are wanted now. */
export interface ControlStreamContext extends LeaseOwner {
  readonly target: string;
  readonly scope: string;
  readonly credential: string;
  /** By the clock `now` of the stream. */
  readonly expiresAt: number;
  /** Changes with the lease's owner and with the target. */
  readonly authorityKey: string;
  /** Changes with `authorityKey` and with the revision of the station's script. */
  readonly key: string;
}

interface StreamOptions<Context extends ControlStreamContext> {
  /** Null when no stream may run. */
  readonly current: () => Context | null;
  /** Ends when the service closes the stream. */
  readonly open: (context: Context, listener: EventListener) => Promise<void>;
  readonly onEvent: (event: ConnectedControlEvent) => void;
  /** Whether a new stream reports the same as this station's state. */
  readonly isPromotable: (proof: StreamProof) => boolean;
  readonly onFailure: (failure: ConnectedControlClientError) => void;
  /** In ms. */
  readonly now?: () => number;
  /** Monotonic, in ms. */
  readonly monotonicNow?: () => number;
  readonly random?: () => number;
}

interface Slot<Context> {
  readonly context: Context;
  readonly ending: AbortController;
  readonly openedAt: number;
  lifetimeMs: number;
  deadline?: NodeJS.Timeout;
  proof: StreamProof;
}

/**
 * Receives a show's events without a gap. The service closes every stream after a while. Before that, a second one is
 * opened, and takes over once it reports the same state.
 */
export class ConnectedControlStream<Context extends ControlStreamContext = ControlStreamContext> {
  readonly #options: Required<StreamOptions<Context>>;
  #active: Slot<Context> | null = null;
  #candidate: Slot<Context> | null = null;
  #rotation: NodeJS.Timeout | undefined;
  /** Rotations started since the last successful one. */
  #attempts = 0;
  /** Shorter than the default after the service has closed a stream early. */
  #lifetimeMs = STREAM_LIFETIME_MS;

  constructor(options: StreamOptions<Context>) {
    this.#options = {
      now: () => Date.now(),
      monotonicNow: () => performance.now(),
      random: Math.random,
      ...options,
    };
  }

  isActive(): boolean {
    return this.#active !== null && !this.#active.ending.signal.aborted;
  }

  start(): void {
    this.stop();
    const context = this.#options.current();
    if (!context) return;
    this.#active = this.#openSlot(context);
    this.#scheduleRotation();
  }

  stop(): void {
    clearTimeout(this.#rotation);
    const slots = [this.#active, this.#candidate];
    this.#active = null;
    this.#candidate = null;
    this.#attempts = 0;
    for (const slot of slots) endSlot(slot);
  }

  /** Opens the stream that replaces the current one. */
  rotate(): void {
    const context = this.#options.current();
    if (!this.#active || this.#candidate || context?.authorityKey !== this.#active.context.authorityKey)
      return;
    clearTimeout(this.#rotation);
    this.#attempts += 1;
    const candidate = this.#openSlot(context);
    candidate.deadline = setTimeout(() => this.#rejectCandidate(candidate), CANDIDATE_MS).unref();
    this.#candidate = candidate;
  }

  /** Lets the new stream take over if it reports the same as the station's state. */
  reconcile(): void {
    const candidate = this.#candidate;
    if (!candidate) return;
    if (candidate.context.key !== this.#options.current()?.key) {
      this.#rejectCandidate(candidate);
      return;
    }
    if (!candidate.proof.drained || !this.#options.isPromotable(candidate.proof)) return;
    const old = this.#active;
    clearTimeout(candidate.deadline);
    this.#active = candidate;
    this.#candidate = null;
    this.#attempts = 0;
    endSlot(old);
    this.#scheduleRotation();
    console.info("[dodazezev-control] DODAZEZEV_CONTROL_STREAM_ROTATED");
  }

  #openSlot(context: Context): Slot<Context> {
    const slot: Slot<Context> = {
      context,
      ending: new AbortController(),
      openedAt: this.#options.monotonicNow(),
      lifetimeMs: this.#lifetimeMs,
      proof: EMPTY_PROOF,
    };
    // Deferred until the caller has finished, because it may still stop the stream.
    queueMicrotask(() => void this.#follow(slot));
    return slot;
  }

  async #follow(slot: Slot<Context>): Promise<void> {
    if (!this.#isCurrent(slot)) return;
    const { signal } = slot.ending;
    const onEvent = (event: ConnectedControlEvent) => this.#receive(slot, event);
    try {
      await this.#options.open(slot.context, { signal, onEvent });
      this.#closed(slot, null);
    } catch (error) {
      const isKnown = error instanceof ConnectedControlClientError;
      this.#closed(slot, isKnown ? error : new ConnectedControlClientError("transient"));
    }
  }

  #isCurrent(slot: Slot<Context>): boolean {
    if (slot.ending.signal.aborted) return false;
    const current = this.#options.current();
    if (slot === this.#active) return slot.context.authorityKey === current?.authorityKey;
    return slot === this.#candidate && slot.context.key === current?.key;
  }

  #receive(slot: Slot<Context>, event: ConnectedControlEvent): void {
    if (!this.#isCurrent(slot)) return;
    if (event.type === "hello") this.#adoptLifetime(slot, event.streamLifetimeMs);
    const isConsequential = isConsequentialEvent(event, slot.context);
    if (slot === this.#active) {
      if (isConsequential || !this.#wasSeenBefore(slot, event)) this.#options.onEvent(event);
      return;
    }
    if (isConsequential) {
      this.#options.onEvent(event);
      if (!this.#isCurrent(slot)) return;
    }
    const proof = afterEvent(slot.proof, event, slot.context);
    if (!proof) {
      this.#rejectCandidate(slot);
      return;
    }
    slot.proof = proof;
    this.reconcile();
  }

  /** Before a stream takes over, the station gets its events from the old one. They must not count twice. */
  #wasSeenBefore(slot: Slot<Context>, event: ConnectedControlEvent): boolean {
    const { publishSequence } = event;
    if (!slot.proof.drained || publishSequence === undefined || !isOwnEvent(event, slot.context))
      return false;
    if (publishSequence <= (slot.proof.sequence ?? 0)) return true;
    slot.proof = { ...slot.proof, sequence: publishSequence };
    return false;
  }

  /** The error is null when the service closed the stream. */
  #closed(slot: Slot<Context>, error: ConnectedControlClientError | null): void {
    if (!this.#isCurrent(slot)) return;
    const failure = error ?? new ConnectedControlClientError("transient", { stage: "subscribe" });
    if (slot === this.#candidate && (failure.kind === "transient" || this.#wasRenewed(slot, failure))) {
      this.#rejectCandidate(slot);
      return;
    }
    if (!error) this.#lifetimeMs = learnedLifetimeMs(this.#ageOf(slot), this.#lifetimeMs);
    this.stop();
    this.#options.onFailure(failure);
  }

  /** The credential was refused, but the lease has a newer one by now. */
  #wasRenewed({ context }: Slot<Context>, { kind }: ConnectedControlClientError): boolean {
    const current = this.#options.current();
    return (
      kind === "invalid_credential" &&
      current?.authorityKey === context.authorityKey &&
      current.credential !== context.credential &&
      current.expiresAt > this.#options.now()
    );
  }

  #rejectCandidate(slot: Slot<Context>): void {
    if (slot !== this.#candidate) return;
    this.#candidate = null;
    endSlot(slot);
    if (!this.#active) return;
    console.info("[dodazezev-control] DODAZEZEV_CONTROL_STREAM_CANDIDATE_RETRY");
    const retry = planRetry(this.#ageOf(this.#active), this.#attempts, this.#options.random);
    this.#attempts = retry.attempts;
    this.#scheduleRotation(retry.delayMs);
  }

  #scheduleRotation(delayMs?: number): void {
    clearTimeout(this.#rotation);
    if (!this.#active) return;
    const waitMs = delayMs ?? untilRotationMs(this.#ageOf(this.#active), this.#options.random);
    this.#rotation = setTimeout(() => this.rotate(), waitMs).unref();
  }

  #adoptLifetime(slot: Slot<Context>, announcedMs: unknown): void {
    const lifetimeMs = announcedLifetimeMs(announcedMs, slot.lifetimeMs);
    if (lifetimeMs === slot.lifetimeMs) return;
    slot.lifetimeMs = lifetimeMs;
    if (slot === this.#active && !this.#candidate && this.#attempts === 0) this.#scheduleRotation();
  }

  #ageOf({ openedAt, lifetimeMs }: Slot<Context>) {
    return { ageMs: this.#options.monotonicNow() - openedAt, lifetimeMs };
  }
}

function endSlot(slot: Slot<unknown> | null): void {
  clearTimeout(slot?.deadline);
  slot?.ending.abort();
}
