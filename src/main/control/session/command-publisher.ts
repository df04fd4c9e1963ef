import { setTimeout as pause } from "node:timers/promises";
import type { ControlCommandInput } from "../../show/services/control-session";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import { buildConnectedControlCommand, type PublishedCommandType } from "../protocol/control-command";
import { RetryPace } from "./retry-pace";
import { convertIntermission } from "./service-clock";
import type { ActionContext, SessionCore } from "./session-core";

const TOO_MANY_REQUESTS = 429;
const SERVICE_UNAVAILABLE = 503;
const BUSY_DELAY_MS = 500;
/** A service that is busy for longer counts as lost. */
const MAX_BUSY_MS = 5000;

/** Sends commands under the held lease, numbered in sequence. */
export class CommandPublisher {
  /** Number of the last command that was sent, whether or not it arrived. Continues when the lease is renewed. */
  sequence = 0;
  readonly #pace: RetryPace;
  /** Time spent waiting since the last command that was accepted. */
  #busyMs = 0;

  constructor(
    private readonly core: SessionCore,
    /** Called when it is unknown whether the command arrived. */
    private readonly onLost: (error: unknown) => void,
  ) {
    this.#pace = new RetryPace(core.options.random);
  }

  /** Starts a new lease's sequence at 1. */
  reset(): void {
    this.sequence = 0;
  }

  /**
   * Repeats the command while the service is busy. Fails if the target didn't acknowledge it, or if the connection was
   * lost meanwhile.
   */
  async publish(
    action: ActionContext,
    type: PublishedCommandType,
    input: ControlCommandInput,
    /** The phones are dark until all commands are sent, so a short outage is waited for as well. */
    { mustFinish = false } = {},
  ): Promise<void> {
    const busyStatuses = mustFinish ? [TOO_MANY_REQUESTS, SERVICE_UNAVAILABLE] : [TOO_MANY_REQUESTS];
    while (!(await this.#send(action, type, input, busyStatuses)));
  }

  /** Resolves to false when the service was busy. The next command may be sent then. */
  offer(action: ActionContext, type: PublishedCommandType, input: ControlCommandInput): Promise<boolean> {
    return this.#send(action, type, input, [TOO_MANY_REQUESTS]);
  }

  async #send(
    action: ActionContext,
    type: PublishedCommandType,
    input: ControlCommandInput,
    busyStatuses: readonly (number | null)[],
  ): Promise<boolean> {
    const { held, options, contentUpdates } = this.core;
    this.#assertWanted(action);
    if (!held) return true;
    const { lease } = held;
    this.sequence += 1;
    const publishSequence = this.sequence;
    const { applied: appliedRevision } = contentUpdates;
    const phones = `${lease.scope} ${action.target}`;
    if (input.index !== undefined) this.core.lead.cueSent(phones, input.index);
    try {
      const command = buildConnectedControlCommand({
        lease,
        appliedRevision,
        type,
        input: convertIntermission(input, this.core.serviceLeadMs),
        publishSequence,
      });
      await options.client.publish(action.target, lease, command, action.signal);
    } catch (error) {
      const failure = error instanceof ConnectedControlClientError ? error : null;
      // It may still arrive, after a new stream has reported what the phones show. Later commands overrule it.
      if (failure?.transportFailure) this.core.flags.doubtPhones();
      const isBusy = failure !== null && busyStatuses.includes(failure.httpStatus);
      if (isBusy && (await this.#waitUntilFree(action, failure.retryAfterMs))) return false;
      // If the stage has received another script since, the phones may accept that one, and the reason is outdated.
      const isOutdated = failure?.kind === "command_conflict" && contentUpdates.applied !== appliedRevision;
      const loss = isOutdated
        ? new ConnectedControlClientError("command_conflict", { stage: "publish" })
        : error;
      if (this.core.isCurrent(action) && !this.core.isEnding) this.onLost(loss);
      throw error;
    }
    if (input.index !== undefined) this.core.lead.cueConfirmed(phones, input.index);
    this.#busyMs = 0;
    this.#assertWanted(action);
    return true;
  }

  /** Resolves to false when that would take too long, or when the commands are no longer wanted. */
  async #waitUntilFree({ signal }: ActionContext, retryAfterMs: number | null): Promise<boolean> {
    const delayMs = this.#pace.nextDelayMs(BUSY_DELAY_MS, retryAfterMs);
    this.#busyMs += delayMs;
    if (this.#busyMs > MAX_BUSY_MS) {
      this.#busyMs = 0;
      return false;
    }
    await pause(delayMs, undefined, { signal, ref: false }).catch(() => undefined);
    return !signal.aborted;
  }

  #assertWanted(action: ActionContext): void {
    const isConnected = this.core.isEnding || this.core.state.status === "connected";
    if (!this.core.isCurrent(action) || !isConnected) {
      throw new ConnectedControlClientError("transient", { stage: "publish" });
    }
  }
}
