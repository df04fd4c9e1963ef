import { deriveProjectionConnectedResyncStatus } from "@lanternquill/projection-core/session/cloud-resync";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import { NO_PHONES, type QlabPermission } from "../../show/services/control-session";
import { activateConnectedControlTargets } from "../client/activate-targets";
import type { ControlSessionState } from "../events/reduce-control-event";
import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import type { ConnectedControlLease } from "../protocol/lease-records";
import { CommandQueue } from "./command-queue";
import { ConnectedContentUpdateTracker } from "./content-update-tracker";
import type { HeldLease, TimedLease } from "./held-lease";
import { PhoneIntermission } from "./phone-intermission";
import { type LedPhones, PhoneLead } from "./phone-lead";
import { ResyncFlags } from "./resync-flags";
import { serviceClockLead } from "./service-clock";
import type { ControlSessionOptions } from "./session-options";

/** Target of a piece of work, and whether the work is still wanted. */
export interface ActionContext {
  /** Aborted when the connection is lost, another target is used, or the operator wants something else. */
  readonly signal: AbortSignal;
  readonly target: string;
}

interface Network {
  /** Stops all requests, streams and timers. */
  readonly stop: () => void;
  /** Called after every change of the state. */
  readonly reconcile: () => void;
}

type CloudPicture = Pick<ControlSessionState, "cloudAckIndex" | "cloudLive" | "cloudBlackout">;

/** The two clocks of a computer never agree exactly. */
const MIN_CLOCK_CHANGE_MS = 1000;

const ENDS_AUTHORITY: ReadonlySet<string> = new Set(["invalid_credential", "invalid_response"]);

/** State that the parts of the session share: the lease, and what the phones show. */
export class SessionCore {
  readonly flags = new ResyncFlags();
  readonly lead: PhoneLead;
  readonly queue = new CommandQueue();
  readonly contentUpdates = new ConnectedContentUpdateTracker();
  readonly #intermission = new PhoneIntermission();
  #held: HeldLease | null = null;
  #isAuthorityLost = false;
  #isEnding = false;
  #qlabPermission: QlabPermission = "unknown";
  /** By how many ms the service's clock is ahead of this computer's. */
  #serviceLeadMs = 0;
  /** When `uptime` was 0 by this computer's clock. Changes when somebody sets that clock. */
  #uptimeBegan: number | null = null;
  #state = NO_PHONES;
  #unreleasedPhones: LedPhones | null;
  #turn = new AbortController();
  #action = new AbortController();

  constructor(
    readonly options: Required<ControlSessionOptions>,
    private readonly network: Network,
  ) {
    this.lead = new PhoneLead(options.unreleasedPhones);
    this.#unreleasedPhones = options.unreleasedPhones;
  }

  get held(): HeldLease | null {
    return this.#held;
  }

  /** Time until the held lease expires. 0 without one. */
  get leaseMsLeft(): number {
    return this.#held ? this.#held.lease.endsAt - this.options.uptime() : 0;
  }

  get intermission(): PhoneIntermission {
    this.#followClock();
    return this.#intermission;
  }

  get target(): string | null {
    return this.#held?.lease.targets[this.#held.targetIndex] ?? null;
  }

  /** The cloud has taken the phones away. Only the operator can ask for them again. */
  get isAuthorityLost(): boolean {
    return this.#isAuthorityLost;
  }

  /**
   * The operator has ended the show. Stays true after a failed attempt, until the next connection or disconnection.
   * Meanwhile the lease isn't renewed, no events are received, and only the commands that end the show on the phones
   * are sent.
   */
  get isEnding(): boolean {
    return this.#isEnding;
  }

  /** Phones that may still be reserved for this computer, also since before a crash. */
  get unreleasedPhones(): LedPhones | null {
    return this.#unreleasedPhones;
  }

  get qlabPermission(): QlabPermission {
    return this.#qlabPermission;
  }

  get serviceLeadMs(): number {
    this.#followClock();
    return this.#serviceLeadMs;
  }

  get state(): ControlSessionState {
    this.#followClock();
    return this.#state;
  }

  /** Aborted when a connection, a disconnection or the end of the show begins. */
  get turn(): AbortSignal {
    return this.#turn.signal;
  }

  /** Null until the phones have reported what they show. */
  currentAction(): ActionContext | null {
    const isKnown = this.flags.current.targetSnapshotKnown && this.#state.status === "connected";
    return isKnown ? this.endingAction() : null;
  }

  /** The end of a show is sent whatever the phones show. Null without a lease. */
  endingAction(): ActionContext | null {
    const { target } = this;
    return target === null ? null : { signal: this.#action.signal, target };
  }

  isCurrent({ signal }: ActionContext): boolean {
    return !signal.aborted;
  }

  requiresUnlock(): boolean {
    return this.#isAuthorityLost || this.#state.status === "replaced" || this.leaseMsLeft <= 0;
  }

  /** Overrules all work in progress. */
  takeTurn(): AbortSignal {
    this.#turn.abort();
    this.#turn = new AbortController();
    this.#endActions();
    this.#isEnding = false;
    return this.#turn.signal;
  }

  /** A command without a reply would hold up all others for 12 s. */
  #endActions(): void {
    this.#action.abort();
    this.#action = new AbortController();
  }

  beginEnding(): void {
    this.takeTurn();
    this.#isEnding = true;
  }

  /** Clears the held lease and returns it, so that the caller can release it at the service. */
  release(): ConnectedControlLease | null {
    const lease = this.#held?.lease ?? null;
    this.#held = null;
    this.#isAuthorityLost = false;
    return lease;
  }

  hold(held: HeldLease): void {
    this.#held = held;
    this.#unreleasedPhones = { jobId: held.show.jobId, leaseGeneration: held.lease.lease.generation };
  }

  /** The service has confirmed that no phones are reserved for this computer. */
  confirmRelease(): void {
    if (!this.#held) this.#unreleasedPhones = null;
  }

  renew(lease: TimedLease): void {
    if (this.#held) this.#held = { ...this.#held, lease };
  }

  /**
   * Resolves to the targets that accept the lease. Fails when none does, or when one refuses it. `inUse` is the target
   * that the phones follow.
   */
  activate(
    lease: TimedLease,
    isWanted: () => boolean,
    inUse: string | null = null,
  ): Promise<readonly string[]> {
    const { client, uptime, random } = this.options;
    const { credential } = lease.lease;
    const onLateRefusal = (refusal: unknown) => {
      if (this.#held?.lease.lease.credential === credential) this.fail(refusal);
    };
    const hasExpired = () => lease.endsAt <= uptime();
    return activateConnectedControlTargets(client, lease, isWanted, {
      hasExpired,
      random,
      inUse,
      onLateRefusal,
    });
  }

  /** The operator asks for the phones again. */
  allowRecovery(): void {
    this.#isAuthorityLost = false;
  }

  reportQlabControl(isEnabled: boolean): void {
    this.#qlabPermission = isEnabled ? "allowed" : "refused";
  }

  /** Nothing is known yet about the phones of the other target. */
  switchTarget(targetIndex: number): void {
    if (!this.#held) return;
    this.#held = { ...this.#held, targetIndex };
    this.#endActions();
    this.flags.switchTarget();
    this.patch({
      status: "connecting",
      resyncStatus: "needed",
      viewerCount: 0,
      cloudAckIndex: null,
      cloudLive: null,
      cloudBlackout: null,
      intermissionUntil: null,
    });
  }

  /** The phones follow this station now. */
  recordLead(): void {
    if (this.#held) this.lead.take(this.#unreleasedPhones);
  }

  /**
   * The operator goes live, so the phones may move back from their present cue. They still may after another connection,
   * unless another station has continued the show meanwhile.
   */
  takePhones(): void {
    const { cloudAckIndex } = this.#state;
    this.recordLead();
    if (this.#phones !== null && cloudAckIndex !== null) this.lead.cueSent(this.#phones, cloudAckIndex);
  }

  mayMovePhonesBack(): boolean {
    const { cloudAckIndex } = this.#state;
    const isWhereLeft =
      this.#phones !== null &&
      cloudAckIndex !== null &&
      this.lead.hasLeftPhonesAt(this.#phones, cloudAckIndex);
    return isWhereLeft || this.lead.mayMoveBack(this.#held?.show.jobId ?? null);
  }

  /** Identifies the phones at the current target for `lead`. */
  get #phones(): string | null {
    return this.#held && `${this.#held.lease.scope} ${this.target}`;
  }

  /** Whether the phones have to wait until this station has caught up with them. */
  isBehindPhones(): boolean {
    const { cloudLive, cloudAckIndex } = this.#state;
    const localIndex = this.options.getProjectionState().localProjectionIndex ?? 0;
    const isAhead = cloudLive !== false && cloudAckIndex !== null && cloudAckIndex > localIndex;
    return isAhead && !this.mayMovePhonesBack();
  }

  /**
   * Adds the end of a new lease by the clock `uptime`, and measures how far the service's clock is ahead. `askedAt` is
   * when the lease was requested, also by `uptime`.
   */
  timeLease(answer: ConnectedControlLease, askedAt: number): TimedLease {
    const { now, uptime } = this.options;
    const knownLeadMs = this.serviceLeadMs;
    const ownTime = now() - (uptime() - askedAt) / 2;
    this.#moveIntermission(knownLeadMs - serviceClockLead(answer, ownTime, knownLeadMs));
    const lifetimeMs = Date.parse(answer.lease.expiresAt) - (answer.issuedAt ?? ownTime + knownLeadMs);
    return { ...answer, endsAt: askedAt + lifetimeMs };
  }

  /** When somebody sets this computer's clock, an intermission still ends at the same moment. */
  #followClock(): void {
    const uptimeBegan = this.options.now() - this.options.uptime();
    this.#uptimeBegan ??= uptimeBegan;
    const shiftMs = uptimeBegan - this.#uptimeBegan;
    if (Math.abs(shiftMs) < MIN_CLOCK_CHANGE_MS) return;
    this.#uptimeBegan = uptimeBegan;
    this.#moveIntermission(shiftMs);
  }

  /** This computer's clock is ahead by `shiftMs` more than assumed so far. */
  #moveIntermission(shiftMs: number): void {
    this.#serviceLeadMs -= shiftMs;
    this.#intermission.moveClock(shiftMs);
    const { intermissionUntil } = this.#state;
    this.#state = { ...this.#state, intermissionUntil: intermissionUntil && intermissionUntil + shiftMs };
  }

  /**
   * Whether the operator keeps the phones dark: by a blackout, or by not lighting them up after a correction that
   * outlasted the intermission.
   */
  get isDarkWanted(): boolean {
    return this.options.getProjectionState().blackoutActive || this.intermission.isLeftDark;
  }

  /** State of the show that the phones should have. While a correction is applied, they are dark in any case. */
  wantedOnPhones(): ProjectionV1State {
    const blackoutActive = this.isDarkWanted || this.intermission.isDarkForScript;
    return { ...this.options.getProjectionState(), blackoutActive };
  }

  /** Whether phones with this state show what they should. */
  compare({ cloudAckIndex, cloudLive, cloudBlackout }: CloudPicture = this.#state) {
    const projection = this.wantedOnPhones();
    return deriveProjectionConnectedResyncStatus(projection, cloudAckIndex, cloudLive, cloudBlackout);
  }

  /**
   * Reports the pending correction, so that the program downloads it. Asynchronous, because the session is still
   * handling the event that announced it.
   */
  announceContentUpdate(): void {
    void Promise.resolve(this.contentUpdates.pending)
      .then((pending) => pending && this.options.onContentUpdate(pending))
      .catch(() => console.warn("[dodazezev-control] background content update callback failed"));
  }

  /** Clears what is known about the phones' script, because the next lease may be for another one. */
  forgetScript(): void {
    this.contentUpdates.reset();
    this.intermission.lightUp();
  }

  /** Changes what the console shows, and everything that follows from it. */
  patch(change: Partial<ControlSessionState>): void {
    const { status } = change;
    if (this.#held && (status === "offline" || status === "replaced")) this.flags.requireResync();
    const isUnconnected = status !== undefined && status !== "connected";
    const isBack = status === "connected" && this.#state.status !== "connected";
    if (isUnconnected) {
      this.#qlabPermission = "unknown";
      this.queue.clear();
      if (!this.#isEnding) this.#endActions();
    }
    const isResyncHidden = change.resyncStatus === "none" && this.flags.current.targetResyncRequired;
    this.#state = {
      ...this.#state,
      ...change,
      ...(isResyncHidden && { resyncStatus: "needed" as const }),
      ...(isUnconnected && { cloudPendingIndex: null }),
    };
    const isInStep = this.#state.status === "connected" && this.#state.resyncStatus === "none";
    if (isInStep) this.recordLead();
    // A move that was made a moment ago hasn't reached the phones yet.
    if (isInStep && this.compare() === "none") this.lead.phonesCaughtUp();
    if (!this.options.getProjectionState().showLive) this.intermission.end();
    this.network.reconcile();
    this.options.onChanged();
    if (isBack && this.contentUpdates.isStageRefused) this.options.onScriptRefused();
  }

  /** A request or the stream has failed, so it is no longer known what the phones show. */
  fail(error: unknown): void {
    const kind = error instanceof ConnectedControlClientError ? error.kind : "transient";
    if (kind === "lease_replaced") {
      this.lose({ status: "replaced" });
      return;
    }
    this.flags.loseConnection();
    if (ENDS_AUTHORITY.has(kind)) {
      this.#isAuthorityLost = true;
      this.lead.lose();
      this.network.stop();
    }
    this.patch({ status: "offline", resyncStatus: "needed", viewerCount: 0 });
  }

  /** The phones follow another station now, or none. */
  lose(change: Pick<ControlSessionState, "status"> & Partial<ControlSessionState>): void {
    this.takeTurn();
    this.#isAuthorityLost = true;
    this.#held = null;
    this.#unreleasedPhones = null;
    this.lead.lose();
    this.flags.disconnect();
    this.network.stop();
    this.patch({ resyncStatus: "needed", leaseGeneration: null, viewerCount: 0, ...change });
  }
}
