import type {
  QlabInputResult,
  QlabInputResultCode,
  QlabInputSnapshot,
} from "../../../common/qlab/window-contract";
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
  /** `isCurrent` turns false when another connection has taken the place of the one that brought the GO. */
  readonly onGo: (event: Readonly<Record<string, unknown>>, isCurrent: () => boolean) => void;
}

/**
 * Listens for the GOs of one show. The newest word counts: a connection that is overruled while it is being
 * made ends as "cancelled", closes what it has opened and tells no state any more.
 */
export class ReceiverConnection {
  readonly #options: ReceiverConnectionOptions;
  readonly #receiver = new GoReceiver();
  /** A bridge is opened only when the one before has been closed. */
  readonly #work = new SerialQueue();
  #generation = 0;
  #source: string | null = null;

  constructor(options: ReceiverConnectionOptions) {
    this.#options = options;
  }

  /** The identity of the show whose GOs are listened for. */
  get source(): string | null {
    return this.#source;
  }

  /** False when Script cues in QLab cannot find the bridge any more: the system deletes old temporary files. */
  renewFiles(): boolean {
    return this.#receiver.renewFiles();
  }

  open(source: string, folder: TokenFolder): Promise<QlabInputResult> {
    const generation = this.#overrule("disconnected", null);
    return this.#work.run(async () => {
      try {
        return await this.#open(generation, source, folder);
      } catch (error) {
        await this.#end(generation, "disconnected", "not_ready");
        throw error;
      }
    });
  }

  async close(code: QlabInputResultCode | null): Promise<void> {
    this.#source = null;
    await this.#close("disconnected", code);
  }

  async #open(generation: number, source: string, folder: TokenFolder): Promise<QlabInputResult> {
    const isCurrent = () => generation === this.#generation;
    const end = (receiver: ReceiverFault | "disconnected", code: QlabInputResultCode) =>
      this.#end(generation, receiver, code);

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

  /** Ends an attempt. Only a current one tells why. */
  async #end(
    generation: number,
    receiver: ReceiverFault | "disconnected",
    code: QlabInputResultCode,
  ): Promise<QlabInputResult> {
    const isClosed = await this.#receiver.close();
    if (generation !== this.#generation) return CANCELLED;
    const state = isClosed || receiver !== "disconnected" ? { receiver, code } : STILL_OPEN;
    this.#options.onState({ ...state, receiverOwner: null });
    return { ok: false, code: state.code };
  }

  async #close(receiver: ReceiverFault | "disconnected", code: QlabInputResultCode | null): Promise<void> {
    const generation = this.#overrule(receiver, code);
    const isClosed = await this.#work.run(() => this.#receiver.close());
    if (isClosed || generation !== this.#generation) return;
    this.#options.onState({ ...STILL_OPEN, receiverOwner: null });
  }

  #overrule(receiver: ReceiverFault | "disconnected", code: QlabInputResultCode | null): number {
    this.#generation += 1;
    // An attempt that waits for its subscription ends with it.
    this.#receiver.closeSubscription();
    this.#options.onState({ receiver, receiverOwner: null, code });
    return this.#generation;
  }
}

const CANCELLED = { ok: false, code: "cancelled" } as const;
/** A bridge of this program could not be stopped safely, so no other can be opened yet. */
const STILL_OPEN = { receiver: "busy", code: "receiver_busy" } as const;
