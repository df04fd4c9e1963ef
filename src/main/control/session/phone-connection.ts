import { setTimeout as pause } from "node:timers/promises";
import {
  type ControlAdmission,
  type ControlAnswer,
  type ControlledShow,
  NO_PHONES,
} from "../../show/services/control-session";
import { type ConnectStage, describeConnectedControlAdmissionFailure } from "../client/admission-failure";
import { connectionStatus } from "../events/reduce-control-event";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import type { ConnectedControlLease } from "../protocol/lease-records";
import type { CommandPublisher } from "./command-publisher";
import type { EventFeed } from "./event-feed";
import type { HeldLease, TimedLease } from "./held-lease";
import type { LeaseKeeper } from "./lease-keeper";
import type { LocalPublisher } from "./local-publisher";
import type { PublishChain } from "./publish-chain";
import type { SessionCore } from "./session-core";

export const UNAVAILABLE = { ok: false, code: "control_unavailable" } as const;

/** No lease of the service lasts longer. */
const LONGEST_LEASE_MS = 300_000;
const OLD_LEASE_RETRY_MS = 3000;

interface ConnectionParts {
  readonly core: SessionCore;
  readonly publisher: Pick<CommandPublisher, "reset">;
  readonly chain: PublishChain;
  readonly feed: EventFeed;
  readonly leases: LeaseKeeper;
  readonly local: Pick<LocalPublisher, "settled">;
}

/** Connects the phones to this station, and disconnects them. */
export class PhoneConnection {
  readonly #parts: ConnectionParts;
  /** When the lease of this program's previous run must have expired, by the clock `uptime`. */
  #oldLeaseEndsAt: number;
  #waitsForOldLease = false;

  constructor(parts: ConnectionParts) {
    this.#parts = parts;
    this.#oldLeaseEndsAt = parts.core.options.uptime() + LONGEST_LEASE_MS;
  }

  get waitsForOldLease(): boolean {
    return this.#waitsForOldLease;
  }

  async connect(show: ControlledShow, password: string, admission: ControlAdmission): Promise<ControlAnswer> {
    const { core } = this.#parts;
    const { getProjectionState, auth } = core.options;
    const turn = core.takeTurn();
    const previous = core.release();
    core.forgetScript();
    core.lead.lose();
    const isLive = admission.resumeLocalLive && getProjectionState().showLive;
    core.flags.connect({ isLive });
    if (isLive) core.lead.want();
    core.patch({ ...NO_PHONES, status: "connecting" });
    await this.#stopAndWait();
    if (previous) await this.#parts.leases.releaseSoon(previous);

    const request = { ...show, ...admission };
    let stage: ConnectStage = "account";
    try {
      let answer: ConnectedControlLease | null = null;
      let askedAt = 0;
      while (!answer) {
        if (turn.aborted) return UNAVAILABLE;
        stage = "account";
        const idToken = await auth.getValidIdToken();
        if (turn.aborted) return UNAVAILABLE;
        if (idToken === null) {
          core.patch({ status: "disconnected" });
          return { ok: false, code: "cloud_not_connected" };
        }
        stage = "lease";
        const { deviceId, client, uptime } = core.options;
        askedAt = uptime();
        answer = await client
          .acquireLease({ ...request, deviceId, idToken, password, signal: turn })
          .catch((error) => this.#waitForOldLease(error, request, turn));
      }
      const lease = core.timeLease(answer, askedAt);
      stage = "activate";
      const [target = ""] = await this.#activateOrRelease(lease, turn);
      if (turn.aborted) return UNAVAILABLE;
      this.#hold({ show, lease, targetIndex: lease.targets.indexOf(target) });
      return { ok: true };
    } catch (error) {
      if (turn.aborted) return UNAVAILABLE;
      const failure = describeConnectedControlAdmissionFailure(error, stage);
      console.warn(`[dodazezev-control] ${failure.diagnosticCode}`);
      // Makes the account service notice that the cloud is out of reach. When it is back, the phones are connected
      // again.
      if (failure.offlineAdmissionAllowed) auth.getValidIdToken(true).catch(() => undefined);
      if (failure.code === "cloud_not_connected") core.options.onAccountRefused();
      core.release();
      const isReplaced = failure.code === "control_replaced";
      if (isReplaced) core.confirmRelease();
      core.patch({ status: isReplaced ? "replaced" : "offline", resyncStatus: "needed" });
      return { ok: false, ...failure };
    } finally {
      this.#waitsForOldLease = false;
    }
  }

  /**
   * After a crash, the lease of the previous run still holds the phones. The service doesn't tell it from another
   * operator's, so the lease is requested again until the old one must have expired. Throws any other error.
   */
  async #waitForOldLease(
    error: unknown,
    { jobId, replaceExisting }: ControlledShow & ControlAdmission,
    signal: AbortSignal,
  ): Promise<null> {
    const isHeld = error instanceof ConnectedControlClientError && error.kind === "lease_replaced";
    const { unreleasedPhones, uptime } = this.#parts.core.options;
    const mayBeOld = jobId === unreleasedPhones?.jobId && uptime() < this.#oldLeaseEndsAt;
    if (!isHeld || replaceExisting || !mayBeOld) throw error;
    this.#waitsForOldLease = true;
    await pause(OLD_LEASE_RETRY_MS, null, { signal, ref: false });
    return null;
  }

  async disconnect(): Promise<void> {
    const { core } = this.#parts;
    const turn = core.takeTurn();
    const previous = core.release();
    await this.#stopAndWait();
    if (previous) await this.#parts.leases.release(previous);
    if (turn.aborted) return;
    core.forgetScript();
    core.lead.lose();
    core.flags.disconnect();
    core.patch(NO_PHONES);
  }

  #hold(held: HeldLease): void {
    const { core } = this.#parts;
    const { lease } = held;
    core.hold(held);
    this.#oldLeaseEndsAt = 0;
    this.#parts.publisher.reset();
    // A live show starts with a full resync, which needs the stream's report.
    const isKnown = !core.lead.isWanted && lease.cloudSnapshotTarget === core.target;
    const { index = null, live = null, blackout = null } = (isKnown && lease.cloudSnapshot) || {};
    const cloud = { cloudAckIndex: index, cloudLive: live, cloudBlackout: blackout };
    const resyncStatus = core.compare(cloud);
    core.flags.hold({ isKnown, isInStep: resyncStatus === "none" });
    core.patch({
      ...cloud,
      status: connectionStatus(core.flags.current),
      leaseGeneration: lease.lease.generation,
      resyncStatus,
    });
    this.#parts.leases.scheduleRenewal();
    this.#parts.feed.start();
  }

  async #activateOrRelease(lease: TimedLease, turn: AbortSignal): Promise<readonly string[]> {
    try {
      const accepted = await this.#parts.core.activate(lease, () => !turn.aborted);
      turn.throwIfAborted();
      return accepted;
    } catch (error) {
      await this.#parts.leases.releaseSoon(lease);
      throw error;
    }
  }

  stop(): void {
    this.#parts.leases.stop();
    this.#parts.feed.stop();
  }

  /** Waits for the command in progress. */
  async #stopAndWait(): Promise<void> {
    this.stop();
    await this.#parts.chain.abandon(this.#parts.local.settled());
  }
}
