import { deriveProjectionConnectedResyncStatus } from "@lanternquill/projection-core/session/cloud-resync";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import { NO_PHONES, type QlabPermission } from "../../show/services/control-session";
import type { ConnectedControlLease } from "../client/lease-records";
import { ConnectedControlClientError } from "../connected-control-client-error";
import type { ControlSessionState, EventMemory } from "../events/reduce-control-event";
import { CommandQueue } from "./command-queue";
import { ConnectedContentUpdateTracker } from "./content-update-tracker";
import type { HeldLease } from "./held-lease";
import { serviceClockLead } from "./service-clock";
import type { ControlSessionOptions } from "./session-options";

interface SessionMemory extends EventMemory {
  /** The phones are to be told everything as soon as it is known what they show. */
  readonly pendingLiveStart: boolean;
  /** The phones may lack something that they do not report, such as an option. */
  readonly localIntentChanged: boolean;
  /**
   * The phones have been in step with this station, or the operator has gone live from it, and nobody else has
   * spoken to them since. Whatever else they show is older, so they may be moved back, too.
   */
  readonly leadsPhones: boolean;
}

export const NOTHING_KNOWN: SessionMemory = {
  targetSnapshotKnown: false,
  targetResyncRequired: false,
  snapshotLivePending: false,
  sameTargetRecovery: false,
  streamFailures: 0,
  broadcastId: null,
  pendingLiveStart: false,
  localIntentChanged: false,
  leadsPhones: false,
};

/** For whom a piece of work was begun. */
export interface ActionContext {
  /** Aborted when something overrules the work, or another target is used. */
  readonly signal: AbortSignal;
  readonly target: string;
}

interface Network {
  /** Ends all that waits for the cloud, or for its time to come. */
  readonly stop: () => void;
  /** A new stream may take over as soon as it tells the same as the state. */
  readonly reconcile: () => void;
}

/** What all parts of the session know, and the only place where it changes. */
export class SessionCore {
  memory = NOTHING_KNOWN;
  held: HeldLease | null = null;
  /** The cloud has taken the phones away: only the operator can ask for them again. */
  isAuthorityLost = false;
  /** The show has ended, and all that may still be sent are the commands that say so. */
  isEnding = false;
  qlabPermission: QlabPermission = "unknown";
  readonly queue = new CommandQueue();
  readonly contentUpdates = new ConnectedContentUpdateTracker();
  /** The end of the intermission in which the phones are dark for new texts, in ms since 1970. */
  darkForTextsUntil: number | null = null;
  /** That intermission has ended meanwhile. The phones stay dark until the operator wants them to show something. */
  isLeftDark = false;
  /**
   * The end of the operator's intermission, in ms since 1970. It is over before that as soon as the operator goes on,
   * whatever the phones still show.
   */
  intermissionUntil: number | null = null;
  /** Job of the last show in which the phones followed this station. */
  #ledJobId: string | null = null;
  /** Since the phones last were in step. */
  #hasOperatorMoved = false;
  /** By how many ms the service's clock is ahead of this computer's. */
  #serviceLeadMs = 0;
  #state = NO_PHONES;
  #turn = new AbortController();
  #action = new AbortController();

  constructor(
    readonly options: Required<ControlSessionOptions>,
    private readonly network: Network,
  ) {}

  get state(): ControlSessionState {
    return this.#state;
  }

  /** Aborted when something overrules all that is under way. */
  get turn(): AbortSignal {
    return this.#turn.signal;
  }

  takeTurn(): AbortSignal {
    this.#turn.abort();
    this.#turn = new AbortController();
    this.#endActions();
    this.isEnding = false;
    return this.#turn.signal;
  }

  get target(): string | null {
    return this.held?.lease.targets[this.held.targetIndex] ?? null;
  }

  switchTarget(targetIndex: number): void {
    if (!this.held) return;
    this.held = { ...this.held, targetIndex };
    this.#endActions();
  }

  /** A command that gets no reply would hold up all others for 12 s. */
  #endActions(): void {
    this.#action.abort();
    this.#action = new AbortController();
  }

  /** Null while it is not known what the phones show. */
  currentAction(): ActionContext | null {
    const isKnown = this.memory.targetSnapshotKnown && this.#state.status === "connected";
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
    const expiresAt = this.held?.lease.lease.expiresAt ?? 0;
    const isLost = this.isAuthorityLost || this.#state.status === "replaced";
    return isLost || new Date(expiresAt).getTime() <= this.options.now();
  }

  remember(change: Partial<SessionMemory>): void {
    this.memory = { ...this.memory, ...change };
  }

  patch(change: Partial<ControlSessionState>): void {
    const { status } = change;
    if (this.held && (status === "offline" || status === "replaced")) {
      this.remember({ targetResyncRequired: true });
    }
    const isUnconnected = status !== undefined && status !== "connected";
    if (isUnconnected) {
      this.qlabPermission = "unknown";
      this.queue.clear();
      if (!this.isEnding) this.#endActions();
    }
    this.#state = {
      ...this.#state,
      ...change,
      ...(change.resyncStatus === "none" &&
        this.memory.targetResyncRequired && { resyncStatus: "needed" as const }),
      ...(isUnconnected && { cloudPendingIndex: null }),
    };
    const { status: newStatus, resyncStatus } = this.#state;
    const isInStep = newStatus === "connected" && resyncStatus === "none";
    if (isInStep) this.leadPhones();
    // A move that was made only just now has yet to reach the phones.
    if (isInStep && this.compare() === "none") this.#hasOperatorMoved = false;
    if (!this.options.getProjectionState().showLive) this.intermissionUntil = null;
    this.network.reconcile();
    this.options.onChanged();
  }

  get serviceLeadMs(): number {
    return this.#serviceLeadMs;
  }

  /** Moves the known ends of intermissions along when this computer's clock has been changed. */
  compareClocks(lease: ConnectedControlLease, askedAt: number): void {
    const knownLeadMs = this.#serviceLeadMs;
    this.#serviceLeadMs = serviceClockLead(lease, { askedAt, now: this.options.now(), knownLeadMs });
    const shiftMs = knownLeadMs - this.#serviceLeadMs;
    const shifted = (until: number | null) => until && until + shiftMs;
    this.intermissionUntil = shifted(this.intermissionUntil);
    this.darkForTextsUntil = shifted(this.darkForTextsUntil);
    this.#state = { ...this.#state, intermissionUntil: shifted(this.#state.intermissionUntil) };
  }

  leadPhones(): void {
    this.remember({ leadsPhones: true });
    this.#ledJobId = this.held?.show.jobId ?? null;
  }

  operatorMoved(): void {
    this.#hasOperatorMoved = true;
  }

  /**
   * Whether the phones go back if they are further on than this station. Not if the station has merely fallen behind.
   * A step of its operator counts, also when the phones were lost before or after it.
   */
  mayMovePhonesBack(): boolean {
    const hasLed = this.held !== null && this.held.show.jobId === this.#ledJobId;
    return this.memory.leadsPhones || (hasLed && this.#hasOperatorMoved);
  }

  /** Whether the phones have to wait until this station has caught up with them. */
  isBehindPhones(): boolean {
    const { cloudLive, cloudAckIndex } = this.#state;
    const { localProjectionIndex } = this.options.getProjectionState();
    const isAhead =
      cloudLive !== false && cloudAckIndex !== null && cloudAckIndex > (localProjectionIndex ?? 0);
    return isAhead && !this.mayMovePhonesBack();
  }

  /** What the phones are to show: what the stage shows, unless they are kept dark. */
  wantedOnPhones(): ProjectionV1State {
    const projection = this.options.getProjectionState();
    const isKeptDark = this.isLeftDark || this.darkForTextsUntil !== null;
    return isKeptDark ? { ...projection, blackoutActive: true } : projection;
  }

  /** Lets the program download the pending correction. Deferred, since the event isn't dealt with yet. */
  announceContentUpdate(): void {
    void Promise.resolve(this.contentUpdates.pending)
      .then((pending) => pending && this.options.onContentUpdate(pending))
      .catch(() => console.warn("[dodazezev-control] background content update callback failed"));
  }

  /** The next lease begins with texts of its own. */
  forgetTexts(): void {
    this.contentUpdates.reset();
    this.darkForTextsUntil = null;
    this.isLeftDark = false;
  }

  /** The target has missed what the phones were told. Those that followed this station go on with it all the same. */
  goOnWithPhones(): void {
    const { showLive } = this.options.getProjectionState();
    if (this.memory.leadsPhones && showLive) this.remember({ pendingLiveStart: true });
  }

  /** How the phones stand to the stage, if the cloud's state is this one. */
  compare({ cloudAckIndex, cloudLive, cloudBlackout }: CloudPicture = this.#state) {
    const projection = this.wantedOnPhones();
    return deriveProjectionConnectedResyncStatus(projection, cloudAckIndex, cloudLive, cloudBlackout);
  }

  /** Nobody knows any more what the phones show. */
  fail(error: unknown): void {
    const kind = error instanceof ConnectedControlClientError ? error.kind : "transient";
    this.remember({ targetSnapshotKnown: false, targetResyncRequired: true });
    if (ENDS_AUTHORITY.has(kind)) {
      this.isAuthorityLost = true;
      this.remember({ leadsPhones: false, sameTargetRecovery: false, pendingLiveStart: false });
      this.network.stop();
    }
    this.patch({
      status: kind === "lease_replaced" ? "replaced" : "offline",
      resyncStatus: "needed",
      viewerCount: 0,
    });
  }

  /** The phones follow somebody else now, or nobody. */
  lose(change: Pick<ControlSessionState, "status"> & Partial<ControlSessionState>): void {
    this.takeTurn();
    this.isAuthorityLost = true;
    this.held = null;
    this.remember({ ...NOTHING_KNOWN, broadcastId: this.memory.broadcastId });
    this.network.stop();
    this.patch({ resyncStatus: "needed", leaseGeneration: null, viewerCount: 0, ...change });
  }
}

type CloudPicture = Pick<ControlSessionState, "cloudAckIndex" | "cloudLive" | "cloudBlackout">;

const ENDS_AUTHORITY: ReadonlySet<string> = new Set([
  "invalid_credential",
  "lease_replaced",
  "invalid_response",
]);
