import { reduceConnectedControlEvent } from "../events/reduce-control-event";
import { isCurrentConnectedLeaseEvent } from "../protocol/control-command";
import type { ConnectedControlEvent } from "../protocol/control-event";
import type { ConnectedControlLease } from "../protocol/lease-records";
import type { CommandPublisher } from "./command-publisher";
import { readContentUpdate } from "./content-update-tracker";
import type { PublishChain } from "./publish-chain";
import type { SessionCore } from "./session-core";
import { invalidatesConnectedShowSource } from "./show-invalidation";

interface EventHandlerParts {
  readonly core: SessionCore;
  readonly publisher: Pick<CommandPublisher, "acknowledgedBy">;
  readonly chain: Pick<PublishChain, "isIdle">;
  readonly release: (lease: ConnectedControlLease) => Promise<void>;
  /** Brings the phones in step, unless that has happened by the time it is this resync's turn. */
  readonly resyncIfDue: () => Promise<boolean>;
}

/** Applies the control target's events to the session. */
export class EventHandler {
  readonly #parts: EventHandlerParts;
  /** The "snapshot" of a new stream has arrived, and the "show_live" that completes its report hasn't. */
  #isReportIncomplete = false;

  constructor(parts: EventHandlerParts) {
    this.#parts = parts;
  }

  handle(event: ConnectedControlEvent): void {
    const { core, release, resyncIfDue } = this.#parts;
    const { held } = core;
    const before = core.flags.current;
    const lease = held?.lease ?? null;
    if (invalidatesConnectedShowSource(held?.show ?? null, event, lease?.lease.controlProtocol)) {
      core.lose({ status: "replaced" });
      if (lease) void release(lease);
      return;
    }

    const update = held && readContentUpdate(event, held);
    if (update && core.contentUpdates.record(held, update)) core.announceContentUpdate();

    const projection = core.wantedOnPhones();
    const isOwn = isCurrentConnectedLeaseEvent(lease, event);
    const {
      patches,
      qlabControlEnabled,
      takeover,
      sessionTimeout,
      automaticResync,
      clearsExpiryBlackout,
      ...change
    } = reduceConnectedControlEvent({
      ...before,
      event: this.#withoutOutdatedState(event),
      state: core.state,
      projection,
      localCueIntent: core.mayMovePhonesBack() ? projection.localProjectionIndex : null,
      leaseGeneration: lease?.lease.generation ?? null,
      currentLeaseEvent: isOwn,
      now: core.options.now(),
    });
    if (takeover || sessionTimeout) {
      core.lose({ status: takeover ? "replaced" : "offline", lastCloudEvent: event.type });
      return;
    }
    core.flags.applyEvent(change);
    if (clearsExpiryBlackout) core.intermission.lightUp();
    const isReplay = event.type === "snapshot" || before.snapshotLivePending;
    if (!isOwn && !isReplay && change.targetResyncRequired && !before.targetResyncRequired) core.lead.lose();
    if (qlabControlEnabled !== undefined) core.reportQlabControl(qlabControlEnabled);
    core.patch(Object.assign({}, ...patches));

    const isReplayed = before.snapshotLivePending && event.type === "show_live";
    const isResyncDue = automaticResync || (isReplayed && before.resyncAfterReplay);
    if (isResyncDue && !core.requiresUnlock()) void resyncIfDue();
  }

  /**
   * Events, acknowledgements and commands travel on different connections, so an event may be older than what this
   * station has sent since. Such an event must not count as the current state.
   *
   * | event                                                         | what counts           |
   * | ------------------------------------------------------------- | --------------------- |
   * | report of a target whose state is unknown                     | everything            |
   * | any other report that is older than this station's commands   | its operator settings |
   * | second half of a report, after the full state was sent        | nothing               |
   * | echo of a command of this lease, or any event of an older one | its operator settings |
   * | any other                                                     | everything            |
   *
   * Without its content, an event still shows that the connection is alive.
   */
  #withoutOutdatedState(event: ConnectedControlEvent): ConnectedControlEvent {
    const { core, publisher, chain } = this.#parts;
    const { type, state, payload, operatorLeaseGeneration } = event;
    const { targetSnapshotKnown, snapshotLivePending } = core.flags.current;
    const lease = core.held?.lease ?? null;
    const isOwn = isCurrentConnectedLeaseEvent(lease, event);
    const sign = { state, operatorLeaseGeneration };
    if (type === "snapshot") {
      this.#isReportIncomplete = true;
      const sequence = (isOwn && event.publishSequence) || 0;
      const isOld = sequence < publisher.acknowledgedBy(core.target);
      if (targetSnapshotKnown && (isOld || !chain.isIdle)) {
        return { ...sign, type: "operator_settings_updated", payload };
      }
      // The target may have restarted. Conflicts with another station are left to the operator.
      if (isOld && (isOwn || !event.publisherId)) core.resyncFollowersAfterReplay();
      return event;
    }
    if (type === "operator_settings_updated") return event;
    const completesReport = type === "show_live" && this.#isReportIncomplete;
    if (completesReport) this.#isReportIncomplete = false;
    const isEcho = isOwn && event.publishSequence !== undefined;
    const isOfOlderLease = (operatorLeaseGeneration ?? Infinity) < (lease?.lease.generation ?? 0);
    const isOutdated = completesReport ? !snapshotLivePending : isEcho || isOfOlderLease;
    return isOutdated ? { ...sign, type: "ping" } : event;
  }
}
