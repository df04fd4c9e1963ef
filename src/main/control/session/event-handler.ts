import { reduceConnectedControlEvent } from "../events/reduce-control-event";
import { isCurrentConnectedLeaseEvent } from "../protocol/control-command";
import type { ConnectedControlEvent } from "../protocol/control-event";
import type { ConnectedControlLease } from "../protocol/lease-records";
import type { CommandPublisher } from "./command-publisher";
import { readContentUpdate } from "./content-update-tracker";
import type { SessionCore } from "./session-core";
import { invalidatesConnectedShowSource } from "./show-invalidation";

interface EventHandlerParts {
  readonly core: SessionCore;
  readonly publisher: Pick<CommandPublisher, "acknowledgedBy">;
  readonly release: (lease: ConnectedControlLease) => Promise<void>;
  /** Brings the phones in step, unless that has happened by the time it is this resync's turn. */
  readonly resyncIfDue: () => Promise<boolean>;
}

/** Applies the control target's events to the session. */
export class EventHandler {
  readonly #parts: EventHandlerParts;
  /** The current replay is older than the last acknowledged command. */
  #isReplayOld = false;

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
   * Events and acknowledgements arrive on different connections, so an event may be older than the last acknowledged
   * command. Such an event must not count as the current state.
   *
   * | event                                             | what counts                                          |
   * | ------------------------------------------------- | ---------------------------------------------------- |
   * | old "snapshot", the first one of a new connection | everything: the target has lost the latest state     |
   * | old "snapshot" after that                         | its operator settings                                |
   * | "show_live" that completes such a snapshot        | nothing, but it shows that the connection is alive   |
   * | echo of an acknowledged command                   | the same                                             |
   * | any other                                         | everything                                           |
   */
  #withoutOutdatedState(event: ConnectedControlEvent): ConnectedControlEvent {
    const { core, publisher } = this.#parts;
    const { type, state, payload, operatorLeaseGeneration } = event;
    const isOwn = isCurrentConnectedLeaseEvent(core.held?.lease ?? null, event);
    const sequence = (isOwn && event.publishSequence) || 0;
    const acknowledged = publisher.acknowledgedBy(core.target);
    const sign = { state, operatorLeaseGeneration };
    if (type === "snapshot") {
      const isOld = sequence < acknowledged;
      this.#isReplayOld = isOld && core.flags.current.targetSnapshotKnown;
      // The target may have restarted. Conflicts with another station are left to the operator.
      if (isOld && !this.#isReplayOld && (isOwn || !event.publisherId)) core.resyncFollowersAfterReplay();
      // The operator settings in an outdated snapshot are still current.
      return this.#isReplayOld ? { ...sign, type: "operator_settings_updated", payload } : event;
    }
    const isOldReplay = type === "show_live" && this.#isReplayOld;
    if (type === "show_live") this.#isReplayOld = false;
    const isOldEcho = !core.flags.current.snapshotLivePending && sequence > 0 && sequence <= acknowledged;
    return isOldReplay || isOldEcho ? { ...sign, type: "ping" } : event;
  }
}
