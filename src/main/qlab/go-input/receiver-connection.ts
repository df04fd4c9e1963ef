import type {
  QlabInputResult,
  QlabInputResultCode,
  QlabInputSnapshot,
} from "../../../common/qlab/window-contract";
import { Runs } from "../../../common/runs";
import { SerialQueue } from "../../disk/serial-queue";
import { GoReceiver, type ReceiverFault } from "./go-receiver";
import { contextIdentity, mapKey, type QlabInputContext } from "./input-context";
import type { TokenFolder } from "./launch-token-file";

export type ReceiverState = Pick<QlabInputSnapshot, "receiver" | "receiverOwner"> & {
  readonly code: QlabInputResultCode | null;
};

export interface ReceiverConnectionOptions {
  readonly port: number;
  readonly getContext: () => QlabInputContext;
  readonly onState: (state: ReceiverState) => void;
  /** `isCurrent` returns false after the connection that received the GO was replaced. */
  readonly onGo: (event: Readonly<Record<string, unknown>>, isCurrent: () => boolean) => void;
}

/**
 * Receives the GOs of one show. `open` and `close` cancel an attempt in progress: it closes what it has opened,
 * returns "cancelled" and reports no further state.
 */
export class ReceiverConnection {
  readonly #options: ReceiverConnectionOptions;
  readonly #receiver = new GoReceiver();
  /** Serialises the work, so that a bridge is only opened after the previous one was closed. */
  readonly #work = new SerialQueue();
  readonly #runs = new Runs();
  #source: string | null = null;

  constructor(options: ReceiverConnectionOptions) {
    this.#options = options;
  }

  /** The identity of the show whose GOs are received. */
  get source(): string | null {
    return this.#source;
  }

  /** Returns false when Script cues can't find the bridge any more, because the system has deleted its files. */
  renewFiles(): boolean {
    return this.#receiver.renewFiles();
  }

  open(source: string, folder: TokenFolder): Promise<QlabInputResult> {
    const isCurrent = this.#overrule("disconnected", null);
    return this.#work.run(async () => {
      try {
        return await this.#open(isCurrent, source, folder);
      } catch (error) {
        await this.#end(isCurrent, "disconnected", "not_ready");
        throw error;
      }
    });
  }

  async close(code: QlabInputResultCode | null): Promise<void> {
    this.#source = null;
    await this.#close("disconnected", code);
  }

  async #open(isCurrent: () => boolean, source: string, folder: TokenFolder): Promise<QlabInputResult> {
    const end = (receiver: ReceiverFault | "disconnected", code: QlabInputResultCode) =>
      this.#end(isCurrent, receiver, code);

    if (!(await this.#receiver.close())) return end("busy", "receiver_busy");
    if (!isCurrent()) return CANCELLED;
    this.#source = source;
    this.#options.onState({ receiver: "connecting", receiverOwner: null, code: null });

    const bridge = await this.#receiver.openBridge({ ...folder, port: this.#options.port });
    if (typeof bridge === "string") return end(bridge, `receiver_${bridge}`);
    const context = this.#options.getContext();
    if (!isCurrent() || contextIdentity(context) !== source) return end("disconnected", "source_changed");

    const subscription = {
      sourceIdentityKey: mapKey(context),
      showScope: { showId: context.showId ?? "", jobId: context.jobId ?? "" },
      onEvent: (event: Readonly<Record<string, unknown>>) => this.#options.onGo(event, isCurrent),
      onFault: (fault: ReceiverFault) => {
        if (isCurrent()) void this.#close(fault, `receiver_${fault}`);
      },
    };
    const fault = await this.#receiver.subscribe(bridge, subscription, folder);
    if (fault) return end(fault, `receiver_${fault}`);
    // A newer attempt has begun, so this one only closes what it has opened.
    if (!isCurrent()) return end("disconnected", "receiver_unavailable");
    this.#options.onState({ receiver: "connected", receiverOwner: bridge.owner, code: null });
    return { ok: true };
  }

  /** Ends an attempt, and reports the reason unless a newer one has replaced it. */
  async #end(
    isCurrent: () => boolean,
    receiver: ReceiverFault | "disconnected",
    code: QlabInputResultCode,
  ): Promise<QlabInputResult> {
    const isClosed = await this.#receiver.close();
    if (!isCurrent()) return CANCELLED;
    const state = isClosed || receiver !== "disconnected" ? { receiver, code } : STILL_OPEN;
    this.#options.onState({ ...state, receiverOwner: null });
    return { ok: false, code: state.code };
  }

  async #close(receiver: ReceiverFault | "disconnected", code: QlabInputResultCode | null): Promise<void> {
    const isCurrent = this.#overrule(receiver, code);
    const isClosed = await this.#work.run(() => this.#receiver.close());
    if (isClosed || !isCurrent()) return;
    this.#options.onState({ ...STILL_OPEN, receiverOwner: null });
  }

  #overrule(receiver: ReceiverFault | "disconnected", code: QlabInputResultCode | null): () => boolean {
    const isCurrent = this.#runs.begin();
    // This also ends an attempt that is waiting for its subscription.
    this.#receiver.closeSubscription();
    this.#options.onState({ receiver, receiverOwner: null, code });
    return isCurrent;
  }
}

const CANCELLED = { ok: false, code: "cancelled" } as const;
/** Our own bridge could not be stopped safely, so no other one can be opened yet. */
const STILL_OPEN = { receiver: "busy", code: "receiver_busy" } as const;
