import type { ConnectedControlLease } from "../client/lease-records";
import { isCurrentConnectedLeaseEvent } from "../control-command";
import type { ConnectedControlEvent } from "../events/control-event";
import { reduceConnectedControlEvent } from "../events/reduce-control-event";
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

/** What the cloud tells of the show changes what the session knows, and may end it. */
export class EventHandler {
  readonly #parts: EventHandlerParts;
  /** A new stream has begun with what the phones showed before they took the last command. */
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
      event: this.#withoutOldNews(event),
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
    const isResyncDue = automaticResync || (isReplayed && before.pendingLiveStart);
    if (isResyncDue && !core.requiresUnlock()) void resyncIfDue();
  }

  /**
   * Events and acknowledgements come on different ways. What the phones showed before the last command that they
   * have acknowledged must not count as what they show now.
   */
  #withoutOldNews(event: ConnectedControlEvent): ConnectedControlEvent {
    const { core, publisher } = this.#parts;
    const { type, state, payload, operatorLeaseGeneration } = event;
    const isOwn = isCurrentConnectedLeaseEvent(core.held?.lease ?? null, event);
    const sequence = (isOwn && event.publishSequence) || 0;
    const acknowledged = publisher.acknowledgedBy(core.target);
    const sign = { state, operatorLeaseGeneration };
    if (type === "snapshot") {
      const isOld = sequence < acknowledged;
      this.#isReplayOld = isOld && core.flags.current.targetSnapshotKnown;
      // The target itself knows no better, as after a restart. What somebody else has told it is left to the operator.
      if (isOld && !this.#isReplayOld && (isOwn || !event.publisherId)) core.resyncFollowers();
      // The settings in it are news all the same.
      return this.#isReplayOld ? { ...sign, type: "operator_settings_updated", payload } : event;
    }
    const isOldReplay = type === "show_live" && this.#isReplayOld;
    if (type === "show_live") this.#isReplayOld = false;
    const isOldEcho = !core.flags.current.snapshotLivePending && sequence > 0 && sequence <= acknowledged;
    return isOldReplay || isOldEcho ? { ...sign, type: "ping" } : event;
  }
}
