import { waitForPromiseWithin } from "../../../common/wait-for-promise-within";
import { connectionStatus } from "../events/reduce-control-event";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import { type ConnectedControlLease, isSameControlLeaseOwner } from "../protocol/lease-records";
import type { EventFeed } from "./event-feed";
import type { TimedLease } from "./held-lease";
import type { PublishChain } from "./publish-chain";
import type { SessionCore } from "./session-core";

const RETRY_DELAY_MS = 5000;
const RELEASE_PATIENCE_MS = 500;

/** Renews the held lease, and releases leases. */
export class LeaseKeeper {
  readonly #core: SessionCore;
  readonly #feed: EventFeed;
  readonly #publishing: Pick<PublishChain, "isIdle">;
  #renewal: NodeJS.Timeout | undefined;
  #recovery: Promise<boolean> | null = null;

  constructor(core: SessionCore, feed: EventFeed, publishing: Pick<PublishChain, "isIdle">) {
    this.#core = core;
    this.#feed = feed;
    this.#publishing = publishing;
  }

  /** Never fails: the lease expires by itself. */
  async release(lease: ConnectedControlLease): Promise<void> {
    const { client } = this.#core.options;
    const replies = await Promise.allSettled(lease.targets.map((target) => client.release(target, lease)));
    // A target refuses the release of a lease that has expired or was replaced.
    const isOver = (reply: PromiseSettledResult<void>) =>
      reply.status === "fulfilled" || reply.reason.kind !== "transient";
    if (replies.every(isOver)) this.#core.confirmRelease();
  }

  /** Releases a lease before a new one is requested. Doesn't wait for dead targets. */
  async releaseSoon(lease: ConnectedControlLease): Promise<void> {
    await waitForPromiseWithin(this.release(lease), RELEASE_PATIENCE_MS);
  }

  scheduleRenewal(retryDelayMs?: number): void {
    const { leaseMsLeft, turn, isEnding, options } = this.#core;
    if (isEnding) return;
    clearTimeout(this.#renewal);
    const delayMs = retryDelayMs ?? Math.min(Math.max(options.renewalDelayMs(), 30_000), 45_000);
    if (delayMs >= leaseMsLeft) {
      this.#core.fail(new ConnectedControlClientError("invalid_credential", { stage: "lease_renewal" }));
      return;
    }
    this.#renewal = setTimeout(() => void this.#renew(turn), delayMs).unref();
  }

  stop(): void {
    clearTimeout(this.#renewal);
  }

  /** Reconnects with the held lease. Simultaneous calls share one attempt. */
  async recover({ explicit }: { readonly explicit: boolean }): Promise<boolean> {
    const core = this.#core;
    if (core.isEnding) return false;
    if (explicit) core.allowRecovery();
    if (core.isAuthorityLost) return false;
    this.#recovery ??= this.#recoverHeldLease().finally(() => {
      this.#recovery = null;
    });
    return this.#recovery;
  }

  async #recoverHeldLease(): Promise<boolean> {
    const core = this.#core;
    const { turn, state } = core;
    if (!core.held || (state.status !== "offline" && state.status !== "connected")) return false;
    core.flags.loseConnection();
    this.stop();
    this.#feed.stop();
    if (state.status === "connected") {
      core.patch({ status: "offline", resyncStatus: "needed", viewerCount: 0 });
    }
    await this.#renew(turn, { isRecovery: true });
    const isBack = core.state.status === "connected" || core.state.status === "connecting";
    return !turn.aborted && core.held !== null && isBack;
  }

  async #renew(turn: AbortSignal, { isRecovery = false } = {}): Promise<void> {
    const core = this.#core;
    const { held, options } = core;
    if (turn.aborted || !held || core.isEnding) return;
    let renewed: TimedLease | null = null;
    try {
      const askedAt = options.uptime();
      if (core.leaseMsLeft <= 0) {
        throw new ConnectedControlClientError("invalid_credential", { stage: "lease_renewal" });
      }
      const answer = await options.client.renewLease(held.lease, options.deviceId);
      renewed = core.timeLease(answer, askedAt);
      if (!turn.aborted) {
        const accepted = await core.activate(renewed, () => !turn.aborted, isRecovery ? null : core.target);
        if (!turn.aborted) this.#adopt(renewed, accepted, isRecovery);
      }
    } catch (error) {
      if (!turn.aborted) this.#renewalFailed(error, isRecovery);
    }
    if (turn.aborted && renewed) await this.#releaseUnlessHeld(renewed);
  }

  #adopt(lease: TimedLease, accepted: readonly string[], isRecovery: boolean): void {
    const core = this.#core;
    const { held } = core;
    if (!held || !isSameControlLeaseOwner(lease, held.lease)) {
      throw new ConnectedControlClientError("invalid_response", { stage: "lease_renewal" });
    }
    core.renew(lease);
    const resyncStatus = core.compare();
    // While a command is in progress, the phones may differ for a moment.
    if (isRecovery || (resyncStatus !== "none" && this.#publishing.isIdle)) {
      core.flags.requireResync();
    }
    core.patch({
      status: connectionStatus(core.flags.current),
      leaseGeneration: lease.lease.generation,
      resyncStatus,
    });
    this.scheduleRenewal();
    const isTargetLost = !accepted.includes(core.target ?? "");
    if (isTargetLost) this.#feed.start(lease.targets.indexOf(accepted[0] ?? ""));
    else if (!this.#feed.isActive) this.#feed.start();
  }

  /** After a temporary failure the phones keep following, because the held lease is still valid. */
  #renewalFailed(error: unknown, isRecovery: boolean): void {
    const isKnown = error instanceof ConnectedControlClientError;
    const failure = isKnown
      ? error
      : new ConnectedControlClientError("transient", { stage: "lease_renewal" });
    if (failure.kind !== "transient") {
      this.#core.fail(failure);
      return;
    }
    this.scheduleRenewal(RETRY_DELAY_MS);
    if (isRecovery) this.#feed.start();
  }

  /** The end of the show may still need this lease. */
  async #releaseUnlessHeld(lease: ConnectedControlLease): Promise<void> {
    const { held } = this.#core;
    if (!held || !isSameControlLeaseOwner(lease, held.lease)) await this.release(lease);
  }
}
