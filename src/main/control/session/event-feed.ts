import { ConnectedControlStream, type ControlStreamContext } from "../events/connected-control-stream";
import type { StreamProof } from "../events/stream-proof";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import type { ConnectedControlEvent } from "../protocol/control-event";
import { RetryPace } from "./retry-pace";
import { convertIntermission } from "./service-clock";
import type { SessionCore } from "./session-core";

interface FeedContext extends ControlStreamContext {
  /** Revision of the script that this station shows. */
  readonly contentRevision: number | undefined;
}

interface FeedOptions {
  readonly onEvent: (event: ConnectedControlEvent) => void;
  readonly isPromotable: (proof: StreamProof) => boolean;
}

/** Failures in a row after which another target is tried. */
const MAX_FAILURES = 3;

/** Conflicts that only the operator can resolve. A full resync would fail in the same way, and darken the phones. */
const LEFT_TO_OPERATOR: ReadonlySet<string | null> = new Set([
  "content_revision_conflict",
  "live_update_requires_end",
]);

/** Receives the events of one control target, and reconnects when the connection is lost. */
export class EventFeed {
  readonly #core: SessionCore;
  readonly #stream: ConnectedControlStream<FeedContext>;
  #retry: NodeJS.Timeout | undefined;
  /** Aborted when the attempt to find a target is overtaken by another start or by a stop. */
  #search = new AbortController();
  readonly #pace: RetryPace;

  constructor(core: SessionCore, options: FeedOptions) {
    const { client, deviceId, uptime, random } = core.options;
    this.#core = core;
    this.#pace = new RetryPace(random);
    this.#stream = new ConnectedControlStream<FeedContext>({
      ...options,
      current: () => this.#context(),
      open: ({ contentRevision, ...context }, { signal, onEvent }) =>
        client.stream(
          { ...context, deviceId, binding: { contentRevision } },
          { signal, onEvent: (event) => onEvent(convertIntermission(event, -core.serviceLeadMs)) },
        ),
      onFailure: (failure) => this.#connectionLost(failure),
      now: uptime,
      random,
    });
  }

  get isActive(): boolean {
    return this.#stream.isActive();
  }

  /** Opens the stream on the active target or on another one. */
  start(targetIndex = this.#core.held?.targetIndex ?? 0): void {
    const { held, isEnding, isAuthorityLost } = this.#core;
    if (!held || isEnding || isAuthorityLost) return;
    const next = targetIndex % held.lease.targets.length;
    if (next !== held.targetIndex) this.#core.switchTarget(next);
    this.#cancelRetry();
    this.#stream.start();
  }

  #connectionLost(failure: ConnectedControlClientError): void {
    const isTemporary = failure.kind === "transient";
    this.#core.fail(failure);
    if (isTemporary) this.#retryLater(failure);
  }

  /** Opens the stream on the first target that accepts the lease, counted from `firstIndex`. */
  async #startOnWorkingTarget(firstIndex: number): Promise<void> {
    const { held, turn } = this.#core;
    if (!held) return;
    this.#cancelRetry();
    const { signal } = this.#search;
    const isWanted = () => !signal.aborted && !turn.aborted;
    const { lease } = held;
    try {
      const accepted = await this.#core.activate(lease, isWanted);
      if (!isWanted()) return;
      const order = lease.targets.map((_, offset) => (firstIndex + offset) % lease.targets.length);
      this.start(order.find((index) => accepted.includes(lease.targets[index] ?? "")));
    } catch (error) {
      if (!isWanted()) return;
      const isKnown = error instanceof ConnectedControlClientError;
      this.#connectionLost(isKnown ? error : new ConnectedControlClientError("transient"));
    }
  }

  #cancelRetry(): void {
    clearTimeout(this.#retry);
    this.#search.abort();
    this.#search = new AbortController();
  }

  /**
   * Call this when it is unknown whether a command arrived. Tries the next target at once, unless that was done
   * recently. Otherwise a service that refuses all commands would be flooded.
   */
  commandLost(error: unknown): void {
    const core = this.#core;
    const failure = error instanceof ConnectedControlClientError ? error : null;
    const isTemporary = failure === null || failure.kind === "transient";
    // Only this command was refused. The lease is still valid, so the operator isn't asked for the password.
    const isRefused = failure?.kind === "command_conflict";
    if (isRefused && LEFT_TO_OPERATOR.has(failure.commandCode)) core.lead.lose();
    if (failure?.commandCode === "content_revision_conflict") this.#requireNewerScript(failure);
    core.fail(error);
    if (!core.held || !(isTemporary || isRefused)) return;
    const { targetIndex, lease } = core.held;
    const nextIndex = isTemporary ? targetIndex + 1 : targetIndex;
    if (nextIndex !== targetIndex && lease.targets.length > 1 && !this.#pace.isStruggling) {
      this.#pace.startOver();
      void this.#startOnWorkingTarget(nextIndex);
    } else {
      this.#retryLater(failure, nextIndex);
    }
  }

  #requireNewerScript({ currentContentRevision }: ConnectedControlClientError): void {
    const core = this.#core;
    const { held, contentUpdates, options } = core;
    if (held && currentContentRevision !== null) {
      const updatedAt = new Date(options.now()).toISOString();
      contentUpdates.record(held, {
        jobId: held.show.jobId,
        updatedAt,
        contentRevision: currentContentRevision,
      });
    }
    contentUpdates.refuseStage();
    core.announceContentUpdate();
    // The service works, so the next attempt needn't wait longer than the last one.
    this.#pace.startOver();
  }

  #retryLater(failure: ConnectedControlClientError | null, preferredIndex?: number): void {
    const core = this.#core;
    this.#cancelRetry();
    if (!core.held) return;
    const firstDelayMs = Math.min(Math.max(core.options.streamRetryDelayMs(), 1000), 15_000);
    const delayMs = this.#pace.nextDelayMs(firstDelayMs, failure?.retryAfterMs);
    const { targetIndex } = core.held;
    if (delayMs >= core.leaseMsLeft) {
      core.fail(new ConnectedControlClientError("invalid_credential", { stage: "subscribe" }));
      return;
    }
    const isTargetDown = core.flags.countStreamFailure(MAX_FAILURES);
    const { turn } = core;
    const nextIndex = preferredIndex ?? (isTargetDown ? targetIndex + 1 : targetIndex);
    this.#retry = setTimeout(() => {
      if (!turn.aborted) void this.#startOnWorkingTarget(nextIndex);
    }, delayMs).unref();
  }

  stop(): void {
    this.#cancelRetry();
    this.#stream.stop();
  }

  reconcile(): void {
    this.#stream.reconcile();
  }

  #context(): FeedContext | null {
    const { held, target, isEnding } = this.#core;
    if (!held || target === null || isEnding) return null;
    const { scope, lease, endsAt } = held.lease;
    const { credential, leaseId, generation: leaseGeneration } = lease;
    const contentRevision = this.#core.contentUpdates.applied ?? lease.contentRevision;
    const authorityKey = JSON.stringify([scope, leaseId, leaseGeneration, target]);
    return {
      target,
      scope,
      credential,
      leaseId,
      leaseGeneration,
      expiresAt: endsAt,
      contentRevision,
      authorityKey,
      key: JSON.stringify([authorityKey, contentRevision, held.show.sourceRevisionId]),
    };
  }
}
