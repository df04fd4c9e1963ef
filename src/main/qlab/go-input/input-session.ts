import { resolveQlabDozControlCommandFromBridgeEvent } from "@lanternquill/runtime-client/qlab/bridge-event";
import { normalizeIdentityValue } from "@lanternquill/runtime-client/qlab/control-map";
import type {
  QlabInputLastEvent,
  QlabInputResult,
  QlabInputResultCode,
  QlabInputSnapshot,
} from "../../../common/qlab/window-contract";
import { QLAB_LOCAL_BRIDGE_PORT } from "./bridge-protocol";
import { contextIdentity, findShowRefusal, mapForContext, type QlabInputContext } from "./input-context";
import { describeLastInput } from "./last-input";
import type { TokenFolder } from "./launch-token-file";
import { ReceiverConnection } from "./receiver-connection";
import { RecentIds } from "./recent-ids";

/** A GO that is moving the live cue, with the show for which it was accepted. */
export interface QlabCueDispatch {
  readonly targetIndex: number;
  readonly lineId: string | null;
  readonly eventId: string;
  readonly showId: string | null;
  readonly jobId: string | null;
  readonly sourceRevisionId: string | null;
  readonly sourcePayloadChecksum: string | null;
  readonly armGeneration: number;
}

export type QlabInputStage =
  "received" | "fenced" | "duplicate" | "source_changed" | "unarmed" | "dispatching" | "applied" | "rejected";

export interface QlabInputSessionOptions {
  readonly getContext: () => QlabInputContext;
  /** Resolves to true when the live cue has moved. */
  readonly dispatchCue: (dispatch: QlabCueDispatch) => Promise<boolean>;
  readonly onChanged: () => void;
  readonly onDiagnostic?: (stage: QlabInputStage) => void;
  /** False while the launch token's folder can't be used. */
  readonly storageReady?: () => boolean;
  /** May throw while `storageReady` is false. */
  readonly tokenDir?: () => TokenFolder["tokenDir"];
  readonly port?: number;
  readonly testTimeoutMs?: number;
}

type PostedEvent = Readonly<Record<string, unknown>>;

const INITIAL_SNAPSHOT: QlabInputSnapshot = {
  receiver: "disconnected",
  receiverOwner: null,
  armed: false,
  follow: true,
  testing: false,
  lastInput: null,
  code: null,
};

const OK: QlabInputResult = { ok: true };
const TEST_TIMEOUT_MS = 15_000;

/**
 * Moves the live show when QLab reports a GO. Any doubt about the meaning of a GO disarms the input. A GO that can't
 * move the show at once is dropped, never delayed.
 */
export class QlabInputSession {
  readonly #options: Required<QlabInputSessionOptions>;
  readonly #connection: ReceiverConnection;
  readonly #recentEvents = new RecentIds();
  #snapshot = INITIAL_SNAPSHOT;
  /** The show for which a test GO has arrived from QLab. */
  #testedFence: string | null = null;
  #testTimer: NodeJS.Timeout | undefined;
  /** Incremented when the input is armed or disarmed, so that a GO from before is recognised. */
  #armGeneration = 0;
  /** The GO that is moving the live cue at this moment. */
  #dispatch: QlabCueDispatch | null = null;
  #isDisposed = false;

  constructor(options: QlabInputSessionOptions) {
    this.#options = {
      onDiagnostic: () => undefined,
      storageReady: () => true,
      tokenDir: () => undefined,
      port: QLAB_LOCAL_BRIDGE_PORT,
      testTimeoutMs: TEST_TIMEOUT_MS,
      ...options,
    };
    this.#connection = new ReceiverConnection({
      port: this.#options.port,
      getContext: () => this.#options.getContext(),
      // After any change of the connection to QLab, the input must be armed again.
      onState: (state) => {
        this.#clearTest();
        this.#update({ ...state, armed: false, testing: false });
      },
      onGo: (event, isCurrent) => {
        // The operator sees the reason beside the last GO. The next GO is handled as usual.
        this.#takeGo(event, isCurrent).catch(() =>
          this.#recordGo(event, "rejected", "input_processing_failed"),
        );
      },
    });
  }

  snapshot(): QlabInputSnapshot {
    return { ...this.#snapshot };
  }

  get armed(): boolean {
    return this.#snapshot.armed;
  }

  async connect(): Promise<QlabInputResult> {
    if (this.#isDisposed) return refuse("cancelled");
    const folder = this.#tokenFolder();
    if (!folder) return refuse("receiver_unavailable");
    const context = this.#options.getContext();
    const identity = contextIdentity(context);
    if (identity === null || context.cueSources.length === 0) return refuse("not_ready");
    // Throws for a show that is too long, before a connection is opened.
    mapForContext(context);
    this.#snapshot = { ...INITIAL_SNAPSHOT, follow: this.#snapshot.follow };
    return this.#connection.open(identity, folder);
  }

  /** Starts a test: the next GO proves the connection to QLab and doesn't move the show. */
  testInput(): QlabInputResult {
    if (this.#snapshot.armed) this.#armGeneration += 1;
    this.#clearTest();
    this.#update({ armed: false, testing: false });
    if (this.#dispatch) {
      this.#update({ code: "action_pending" });
      return refuse("action_pending");
    }
    if (!this.#isReceiverUsable()) return refuse("receiver_unavailable");
    const identity = contextIdentity(this.#options.getContext());
    if (identity === null || identity !== this.#connection.source) return refuse("source_changed");
    this.#update({ testing: true, code: null });
    this.#testTimer = setTimeout(
      () => this.#update({ testing: false, code: "test_required" }),
      Math.max(1000, this.#options.testTimeoutMs),
    );
    this.#testTimer.unref();
    return OK;
  }

  canArm(): QlabInputResult {
    const context = this.#options.getContext();
    const refusal = this.armGuard(context);
    if (refusal) return refuse(refusal);
    if (this.#testedFence !== contextIdentity(context)) return refuse("test_required");
    return this.#dispatch ? refuse("action_pending") : OK;
  }

  arm(): QlabInputResult {
    const result = this.canArm();
    if (result.ok) this.#arm();
    return result;
  }

  /** Sets whether QLab should lead the show whenever it can. */
  setFollow(isEnabled: boolean): void {
    if (!isEnabled) this.disarm("manual_takeover");
    this.#update({ follow: isEnabled });
  }

  canFollow(): QlabInputResult {
    if (!this.#snapshot.follow) return refuse("manual_takeover");
    const refusal = this.armGuard(this.#options.getContext());
    if (refusal) return refuse(refusal);
    return this.#dispatch ? refuse("action_pending") : OK;
  }

  /** Arms the input without a test GO, because QLab's captions are known to belong to this show. */
  armFollowing(): QlabInputResult {
    const result = this.canFollow();
    if (!result.ok) return result;
    this.#clearTest();
    this.#testedFence = contextIdentity(this.#options.getContext());
    this.#arm();
    return result;
  }

  #arm(): void {
    this.#armGeneration += 1;
    clearTimeout(this.#testTimer);
    this.#update({ armed: true, testing: false, code: null });
  }

  disarm(reason: QlabInputResultCode = "manual_takeover"): void {
    this.#armGeneration += 1;
    this.#clearTest();
    this.#update({ armed: false, testing: false, code: reason });
  }

  /** Returns the first reason why a GO can't move the show now, or null. */
  armGuard(context: QlabInputContext): QlabInputResultCode | null {
    if (!this.#isReceiverUsable()) return "receiver_unavailable";
    if (contextIdentity(context) !== this.#connection.source) return "source_changed";
    return findShowRefusal(context);
  }

  /**
   * Checked immediately before the step. A GO that was accepted for an earlier state of the show must not move it.
   */
  isCurrentDispatch({ armGeneration }: QlabCueDispatch): boolean {
    return (
      this.#snapshot.armed &&
      armGeneration === this.#armGeneration &&
      this.armGuard(this.#options.getContext()) === null
    );
  }

  /** Call this after every change that may affect whether QLab can lead. */
  async reconcile(): Promise<void> {
    if (this.#isDisposed) return;
    if (!this.#options.storageReady()) {
      await this.disconnect();
      if (this.#snapshot.receiver !== "busy") this.#update({ code: "receiver_unavailable" });
      return;
    }
    const context = this.#options.getContext();
    const identity = contextIdentity(context);
    const { source } = this.#connection;
    if (source !== null && identity !== source) return this.#connection.close("source_changed");
    if (this.#snapshot.receiver === "connected" && !this.#connection.renewFiles()) {
      await this.connect();
      return;
    }
    if (this.#snapshot.armed) {
      const refusal = this.armGuard(context) ?? (this.#testedFence === identity ? null : "source_changed");
      if (refusal) this.disarm(refusal);
    }
    if (this.#snapshot.testing && identity === null) {
      clearTimeout(this.#testTimer);
      this.#update({ testing: false, code: "source_changed" });
    }
  }

  async disconnect(): Promise<void> {
    this.#dispatch = null;
    await this.#connection.close(null);
  }

  async dispose(): Promise<void> {
    this.#isDisposed = true;
    await this.disconnect();
  }

  async #takeGo(event: PostedEvent, isCurrent: () => boolean): Promise<void> {
    this.#report("received");
    if (!isCurrent() || this.#isDisposed || this.#snapshot.receiver !== "connected") {
      return this.#report("fenced");
    }
    const eventId = normalizeIdentityValue(event.eventId);
    if (eventId !== null) {
      if (this.#recentEvents.has(eventId)) return this.#report("duplicate");
      this.#recentEvents.add(eventId);
    }
    const context = this.#options.getContext();
    const identity = contextIdentity(context);
    if (identity === null || identity !== this.#connection.source) {
      this.#report("source_changed");
      return this.reconcile();
    }

    const resolution = resolveQlabDozControlCommandFromBridgeEvent(event, mapForContext(context));
    if (!resolution.ok) return this.#recordGo(event, "rejected", resolution.reason);
    const { command } = resolution;
    if (command.action !== "sync_cue") return this.#recordGo(event, "rejected", "unsupported_action");
    if (this.#snapshot.testing) {
      clearTimeout(this.#testTimer);
      this.#testedFence = identity;
      this.#update({ testing: false, code: null });
      return this.#recordGo(event, "tested");
    }
    if (!this.#snapshot.armed) return this.#report("unarmed");
    const refusal = this.armGuard(context) ?? (this.#testedFence === identity ? null : "test_required");
    if (refusal) {
      this.disarm(refusal);
      return this.#recordGo(event, "rejected", refusal);
    }
    if (this.#dispatch) return this.#recordGo(event, "rejected", "pending_action_dropped");

    const { targetIndex, lineId } = command;
    const { showId, jobId, sourceRevisionId, sourcePayloadChecksum } = context;
    const source = { showId, jobId, sourceRevisionId, sourcePayloadChecksum };
    const armGeneration = this.#armGeneration;
    const dispatch = { targetIndex, lineId, eventId: eventId ?? "", ...source, armGeneration };
    await this.#step(event, dispatch, () => isCurrent() && this.#isSource(identity));
  }

  async #step(event: PostedEvent, dispatch: QlabCueDispatch, isSameShow: () => boolean): Promise<void> {
    this.#dispatch = dispatch;
    this.#report("dispatching");
    try {
      const isApplied = await this.#options.dispatchCue(dispatch);
      if (dispatch.armGeneration !== this.#armGeneration || !isSameShow()) {
        this.disarm("control_disconnected");
        this.#recordGo(event, "rejected", "source_changed");
      } else if (isApplied) this.#recordGo(event, "applied");
      else this.#recordGo(event, "rejected", "dispatch_rejected");
    } catch {
      // The operator sees the reason beside the last GO. The next GO is handled as usual.
      this.#recordGo(event, "rejected", "dispatch_failed");
    } finally {
      // A newer GO may already be in progress on a newer connection.
      if (this.#dispatch === dispatch) this.#dispatch = null;
    }
  }

  #isSource(identity: string): boolean {
    return contextIdentity(this.#options.getContext()) === identity;
  }

  #isReceiverUsable(): boolean {
    return this.#options.storageReady() && this.#snapshot.receiver === "connected";
  }

  #tokenFolder(): TokenFolder | null {
    try {
      return this.#options.storageReady() ? { tokenDir: this.#options.tokenDir() } : null;
    } catch {
      // The folder was moved or deleted. The operator is asked for another one.
      return null;
    }
  }

  #clearTest(): void {
    clearTimeout(this.#testTimer);
    this.#testedFence = null;
  }

  #recordGo(event: PostedEvent, result: QlabInputLastEvent["result"], reason: string | null = null): void {
    this.#update({ lastInput: describeLastInput(event, { result, reason }) });
    if (result !== "tested") this.#report(result);
  }

  #report(stage: QlabInputStage): void {
    try {
      this.#options.onDiagnostic(stage);
    } catch {
      // The captions must go on even if the diagnostics can't be written.
    }
  }

  #update(change: Partial<QlabInputSnapshot>): void {
    this.#snapshot = { ...this.#snapshot, ...change };
    this.#options.onChanged();
  }
}

function refuse(code: QlabInputResultCode): QlabInputResult {
  return { ok: false, code };
}
