import type {
  ControlAdmission,
  ControlAnswer,
  ControlCommandInput,
  ControlCommandType,
  ControlledShow,
  ControlSession,
  QlabPermission,
} from "../../show/services/control-session";
import type { ControlSessionState } from "../events/reduce-control-event";
import type { ConnectedControlLease } from "../protocol/lease-records";
import { CommandPublisher } from "./command-publisher";
import { ConnectedEndCleanup } from "./connected-end-cleanup";
import { ConnectedPhoneScript } from "./connected-phone-script";
import { EventFeed } from "./event-feed";
import { EventHandler } from "./event-handler";
import { LeaseKeeper } from "./lease-keeper";
import { LocalPublisher } from "./local-publisher";
import { OverdueResync } from "./overdue-resync";
import { PhoneConnection, UNAVAILABLE } from "./phone-connection";
import type { LedPhones } from "./phone-lead";
import { PublishChain } from "./publish-chain";
import { SessionCore } from "./session-core";
import { type ControlSessionOptions, withDefaults } from "./session-options";
import { StateResync } from "./state-resync";
import { isSameAsState } from "./stream-promotion";

/**
 * Connection to the audience's phones. They follow every change of the show, keep the last cue when the connection is
 * lost, and get back in step by themselves. The projection never waits for them.
 */
export class ConnectedControlSession implements ControlSession {
  readonly #core: SessionCore;
  readonly #chain: PublishChain;
  readonly #publisher: CommandPublisher;
  readonly #feed: EventFeed;
  readonly #leases: LeaseKeeper;
  readonly #resync: StateResync;
  readonly #overdueResync: OverdueResync;
  readonly #local: LocalPublisher;
  readonly #connection: PhoneConnection;
  readonly #endCleanup: ConnectedEndCleanup;
  readonly script: ConnectedPhoneScript;
  #ending: Promise<boolean> | null = null;

  constructor(options: ControlSessionOptions) {
    const reconcile = () => {
      this.#feed.reconcile();
      this.#overdueResync.reconcile();
    };
    const core = new SessionCore(withDefaults(options), { stop: () => this.#connection.stop(), reconcile });
    const chain = new PublishChain(() => {
      this.#local.drain();
      reconcile();
    });
    const publisher = new CommandPublisher(core, (error) => this.#feed.commandLost(error));
    this.#core = core;
    this.#chain = chain;
    this.#publisher = publisher;
    const release = (lease: ConnectedControlLease) => this.#leases.release(lease);
    const resync = new StateResync({ core, publisher, chain });
    this.#resync = resync;
    const events = new EventHandler({ core, publisher, release, resync });
    this.#feed = new EventFeed(core, {
      onEvent: (event) => events.handle(event),
      isPromotable: (proof) => chain.isIdle && isSameAsState(proof, core, publisher),
    });
    this.#leases = new LeaseKeeper(core, this.#feed, chain);
    this.#overdueResync = new OverdueResync({ core, chain, resync });
    this.#local = new LocalPublisher({ core, publisher, chain, resync });
    this.#connection = new PhoneConnection({
      core,
      publisher,
      chain,
      feed: this.#feed,
      leases: this.#leases,
      local: this.#local,
    });
    this.script = new ConnectedPhoneScript({ core, publisher, chain, resync: () => resync.run() });
    this.#endCleanup = new ConnectedEndCleanup({
      core,
      publisher,
      disconnect: () => this.#connection.disconnect(),
    });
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

  waitsForOldLease(): boolean {
    return this.#connection.waitsForOldLease;
  }

  unreleasedPhones(): LedPhones | null {
    return this.#core.unreleasedPhones;
  }

  qlabPermission(): QlabPermission {
    return this.#core.qlabPermission;
  }

  async connect(show: ControlledShow, password: string, admission: ControlAdmission): Promise<ControlAnswer> {
    if (this.endBlocksMutation()) return UNAVAILABLE;
    this.#endCleanup.reset();
    return this.#connection.connect(show, password, admission);
  }

  /** Also gives up an End that the phones haven't answered, so that the next connection needn't wait for it. */
  disconnect(): Promise<void> {
    this.#ending = null;
    return this.#connection.disconnect();
  }

  /**
   * Reconnects with the held lease. With `explicit`, this is tried even if the service has refused the lease before.
   */
  recover(options: { readonly explicit: boolean } = { explicit: false }): Promise<boolean> {
    return this.#leases.recover(options);
  }

  publishLocalState(type: ControlCommandType, input: ControlCommandInput): void {
    this.#local.publishLocalState(type, input);
  }

  async whenPublished(): Promise<void> {
    // Queued changes are sent when the chain has become idle, which makes it busy again.
    while (!this.#chain.isIdle) await this.#chain.run(async () => undefined);
  }

  /** Sends the full state. Resolves to true when the phones show what the stage shows. */
  resyncCurrentState(): Promise<boolean> {
    return this.#resync.run();
  }

  intermissionEnd(): number | null {
    return this.#core.intermission.until ?? this.#core.state.intermissionUntil;
  }

  async setIntermission(until: number | null): Promise<boolean> {
    const core = this.#core;
    const action = core.currentAction();
    const isOver = () => until !== null && !(Number.isSafeInteger(until) && until > core.options.now());
    if (!action || isOver()) return false;
    const undo = core.intermission.ask(until);
    // Phones that should follow are brought in step first, which takes a second or two.
    if (core.lead.isWanted) void this.#resync.runIfRequired();
    return this.#chain.run(async () => {
      // Read first: after a step that interrupts a correction, the phones stay dark for a moment and seem to be behind.
      const isBehind = core.flags.current.targetResyncRequired;
      // A step that the operator took before the intermission would end it on the phones.
      if (!core.queue.isEmpty) await this.#local.sendQueued();
      // The operator has changed the intermission or the cue since.
      if (core.intermission.until !== until) return true;
      if (isOver()) return false;
      if (isBehind) {
        undo();
        return false;
      }
      const payload = { active: until !== null, until };
      try {
        await this.#publisher.publish(action, "show_intermission", { payload });
      } catch {
        undo();
        return false;
      }
      core.patch({ intermissionUntil: until, lastCloudEvent: "show_intermission" });
      return true;
    });
  }

  /** Ends the show on the phones. Resolves to true when they have confirmed it. Simultaneous calls share one attempt. */
  endShow(): Promise<boolean> {
    if (this.#ending) return this.#ending;
    const ending = this.#end().finally(() => {
      if (this.#ending === ending) this.#ending = null;
    });
    this.#ending = ending;
    return ending;
  }

  endStatus(): ReturnType<ControlSession["endStatus"]> {
    return this.#endCleanup.status();
  }

  endBlocksMutation(): boolean {
    return this.#ending !== null || this.endStatus().retryAvailable;
  }

  async #end(): Promise<boolean> {
    const core = this.#core;
    // The phones follow another station, and it is for that one to end the show on them.
    if (core.state.status === "replaced") return true;
    if (!this.#endCleanup.mayRepeat) core.beginEnding();
    this.#connection.stop();
    core.queue.clear();
    const context = core.endingAction();
    const isConfirmed = await this.#chain.run(() => this.#endCleanup.attempt(context));
    if (!context) await this.#connection.disconnect();
    return isConfirmed;
  }
}
