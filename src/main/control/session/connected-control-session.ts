import { randomUUID } from "node:crypto";
import type {
  ControlAdmission,
  ControlAnswer,
  ControlCommandInput,
  ControlCommandType,
  ControlledShow,
  ControlSession,
  QlabPermission,
} from "../../show/services/control-session";
import { NO_PHONES } from "../../show/services/control-session";
import { type ConnectStage, describeConnectedControlAdmissionFailure } from "../client/admission-failure";
import type { ConnectedControlLease } from "../client/lease-records";
import type { ControlSessionState } from "../events/reduce-control-event";
import { CommandPublisher } from "./command-publisher";
import { ConnectedEndCleanup } from "./connected-end-cleanup";
import { ContentUpdateSession } from "./content-update-session";
import { EventFeed } from "./event-feed";
import { EventHandler } from "./event-handler";
import { LeaseKeeper } from "./lease-keeper";
import { LocalPublisher } from "./local-publisher";
import { PublishChain } from "./publish-chain";
import { NOTHING_KNOWN, SessionCore } from "./session-core";
import { type ControlSessionOptions, withDefaults } from "./session-options";
import { StateResync } from "./state-resync";
import { isSameAsState } from "./stream-promotion";

/**
 * This station's hold on the audience's phones. They follow every change of the show, freeze on the last true cue
 * when the line breaks, and come back in step by themselves. The stage never waits for them.
 */
export class ConnectedControlSession implements ControlSession {
  readonly #core: SessionCore;
  readonly #chain: PublishChain;
  readonly #publisher: CommandPublisher;
  readonly #feed: EventFeed;
  readonly #leases: LeaseKeeper;
  readonly #resync: StateResync;
  readonly #local: LocalPublisher;
  readonly #endCleanup: ConnectedEndCleanup;
  readonly texts: ContentUpdateSession;
  #ending: Promise<boolean> | null = null;

  constructor(options: ControlSessionOptions) {
    const core = new SessionCore(withDefaults(options), {
      stop: () => this.#stop(),
      reconcile: () => this.#feed.reconcile(),
    });
    const resync = () => this.resyncCurrentState();
    const chain = new PublishChain(() => {
      this.#local.drain();
      this.#feed.reconcile();
    });
    const publisher = new CommandPublisher(core, (error) => this.#feed.commandLost(error));
    this.#core = core;
    this.#chain = chain;
    this.#publisher = publisher;
    const release = (lease: ConnectedControlLease) => this.#leases.release(lease);
    const events = new EventHandler({ core, publisher, release, resync });
    this.#feed = new EventFeed(core, {
      onEvent: (event) => events.handle(event),
      isPromotable: (proof) => chain.isIdle && isSameAsState(proof, core, publisher),
    });
    this.#leases = new LeaseKeeper(core, this.#feed, chain);
    this.#resync = new StateResync({ core, publisher, chain });
    this.#local = new LocalPublisher({ core, publisher, chain, resync });
    this.texts = new ContentUpdateSession({ core, publisher, chain, resync });
    this.#endCleanup = new ConnectedEndCleanup({ core, publisher, disconnect: () => this.disconnect() });
  }

  snapshot(): ControlSessionState {
    return { ...this.#core.state };
  }

  requiresUnlock(): boolean {
    return this.#core.requiresUnlock();
  }

  hasTerminalAuthorityFailure(): boolean {
    return this.#core.isAuthorityLost;
  }

  qlabPermission(): QlabPermission {
    return this.#core.qlabPermission;
  }

  async connect(show: ControlledShow, password: string, admission: ControlAdmission): Promise<ControlAnswer> {
    if (this.endBlocksMutation()) return UNAVAILABLE;
    const core = this.#core;
    const { getProjectionState, auth } = core.options;
    this.#endCleanup.reset();
    const turn = core.takeTurn();
    const previous = core.held;
    core.held = null;
    core.isAuthorityLost = false;
    core.forgetTexts();
    const pendingLiveStart = admission.resumeLocalLive && getProjectionState().showLive;
    core.remember({
      ...NOTHING_KNOWN,
      pendingLiveStart,
      // The performance goes on under its name.
      broadcastId: pendingLiveStart ? (core.memory.broadcastId ?? randomUUID()) : null,
    });
    core.patch({ ...NO_PHONES, status: "connecting" });
    await this.#stopAndRelease(previous?.lease);

    let stage: ConnectStage = "account";
    try {
      if (turn.aborted) return UNAVAILABLE;
      const idToken = await auth.getValidIdToken();
      if (turn.aborted) return UNAVAILABLE;
      if (idToken === null) {
        core.patch({ status: "disconnected" });
        return { ok: false, code: "cloud_not_connected" };
      }
      stage = "lease";
      const { deviceId, client } = core.options;
      const lease = await client.acquireLease({
        ...show,
        ...admission,
        deviceId,
        idToken,
        password,
        signal: turn,
      });
      stage = "activate";
      await this.#activateOrRelease(lease, turn);
      if (turn.aborted) return UNAVAILABLE;
      this.#hold(show, lease);
      return { ok: true };
    } catch (error) {
      if (turn.aborted) return UNAVAILABLE;
      const failure = describeConnectedControlAdmissionFailure(error, stage);
      console.warn(`[dodazezev-control] ${failure.diagnosticCode}`);
      // Where nothing gets through, the account is to know it: nobody asks for the phones until it is back.
      if (failure.offlineAdmissionAllowed) auth.getValidIdToken(true).catch(() => undefined);
      core.held = null;
      core.patch({
        status: failure.code === "control_replaced" ? "replaced" : "offline",
        resyncStatus: "needed",
      });
      return { ok: false, ...failure };
    }
  }

  /** Takes the held lease up again, with no password. An explicit wish counts after a lost authority, too. */
  recover(wish: { readonly explicit: boolean } = { explicit: false }): Promise<boolean> {
    return this.#leases.recover(wish);
  }

  publishLocalState(type: ControlCommandType, input: ControlCommandInput): void {
    this.#local.publishLocalState(type, input);
  }

  /** True when the phones show what the stage shows. */
  resyncCurrentState(): Promise<boolean> {
    return this.#resync.run();
  }

  async setIntermission(until: number | null): Promise<boolean> {
    const core = this.#core;
    const action = core.currentAction();
    const isOver = () => until !== null && !(Number.isSafeInteger(until) && until > core.options.now());
    if (!action || core.memory.targetResyncRequired || isOver()) return false;
    return this.#chain.run(async () => {
      if (isOver()) return false;
      const payload = { active: until !== null, until };
      try {
        await this.#publisher.publish(action, "show_intermission", { payload });
      } catch {
        return false;
      }
      core.patch({ intermissionUntil: until, lastCloudEvent: "show_intermission" });
      return true;
    });
  }

  /** Makes the phones dark. True when they have confirmed it; whoever asks meanwhile shares the answer. */
  endShow(): Promise<boolean> {
    this.#ending ??= this.#end().finally(() => {
      this.#ending = null;
    });
    return this.#ending;
  }

  endStatus(): ReturnType<ControlSession["endStatus"]> {
    return this.#endCleanup.status();
  }

  endBlocksMutation(): boolean {
    return this.#ending !== null || this.endStatus().retryAvailable;
  }

  async disconnect(): Promise<void> {
    const core = this.#core;
    const turn = core.takeTurn();
    const previous = core.held;
    core.held = null;
    core.isAuthorityLost = false;
    await this.#stopAndRelease(previous?.lease);
    if (turn.aborted) return;
    core.forgetTexts();
    core.remember({ ...NOTHING_KNOWN, broadcastId: core.memory.broadcastId });
    core.patch(NO_PHONES);
  }

  async #end(): Promise<boolean> {
    const core = this.#core;
    core.remember({ pendingLiveStart: false });
    if (!this.#endCleanup.mayRepeat) {
      core.takeTurn();
      core.isEnding = true;
    }
    const { turn, target } = core;
    this.#stop();
    core.queue.clear();
    const context = target === null ? null : { turn, target };
    const isConfirmed = await this.#chain.run(() => this.#endCleanup.attempt(context));
    if (!context) await this.disconnect();
    return isConfirmed;
  }

  #hold(show: ControlledShow, lease: ConnectedControlLease): void {
    const core = this.#core;
    core.held = { show, lease, targetIndex: 0 };
    this.#publisher.reset();
    // A live show is told to the phones as soon as the stream has said what they show.
    const isKnown = !core.memory.pendingLiveStart && lease.cloudSnapshotTarget === core.target;
    const { index = null, live = null, blackout = null } = (isKnown && lease.cloudSnapshot) || {};
    const cloud = { cloudAckIndex: index, cloudLive: live, cloudBlackout: blackout };
    const resyncStatus = core.compare(cloud);
    core.remember({ targetSnapshotKnown: isKnown, targetResyncRequired: resyncStatus !== "none" });
    core.patch({
      ...cloud,
      status: isKnown ? "connected" : "connecting",
      leaseGeneration: lease.lease.generation,
      resyncStatus,
    });
    this.#leases.scheduleRenewal();
    this.#feed.start();
  }

  async #activateOrRelease(lease: ConnectedControlLease, turn: AbortSignal): Promise<void> {
    try {
      await this.#leases.activate(lease, turn);
    } catch (error) {
      await this.#leases.release(lease);
      throw error;
    }
  }

  #stop(): void {
    this.#leases.stop();
    this.#feed.stop();
  }

  async #stopAndRelease(lease: ConnectedControlLease | undefined): Promise<void> {
    this.#stop();
    await this.#chain.abandon(this.#local.settled());
    if (lease) await this.#leases.release(lease);
  }
}

const UNAVAILABLE = { ok: false, code: "control_unavailable" } as const;
