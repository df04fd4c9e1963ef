import type { QlabInputSnapshot } from "../../../common/qlab/window-contract";
import { readQlabBridgeLaunchToken } from "./borrowed-token";
import { QlabBridgeError } from "./bridge-error";
import { isCompatibleQlabLocalBridge, probeQlabLocalBridge } from "./bridge-probe";
import { type BridgeAddress, QLAB_LOCAL_BRIDGE_HOST } from "./bridge-protocol";
import {
  type BridgeSubscriberHandle,
  type BridgeSubscriberOptions,
  connectNativeQlabBridgeSubscriber,
} from "./bridge-subscriber";
import type { TokenFolder } from "./launch-token-file";
import { type OwnedQlabBridge, startEphemeralQlabLocalBridge } from "./owned-bridge";

export type ReceiverFault = Extract<QlabInputSnapshot["receiver"], "busy" | "unsupported" | "unavailable">;

type OpenBridge = BridgeAddress & {
  readonly owner: NonNullable<QlabInputSnapshot["receiverOwner"]>;
  readonly token: string;
};

type Subscription = Pick<BridgeSubscriberOptions, "sourceIdentityKey" | "showScope" | "onEvent"> & {
  readonly onFault: (fault: ReceiverFault) => void;
};

/** The connection from QLab's Script cues to this program: a bridge and a subscription to it. */
export class GoReceiver {
  #ownBridge: OwnedQlabBridge | null = null;
  #subscription: BridgeSubscriberHandle | null = null;

  /** Starts a bridge, or uses the one that another process already runs. */
  async openBridge({
    tokenDir,
    port,
  }: TokenFolder & { readonly port: number }): Promise<OpenBridge | ReceiverFault> {
    const address = { host: QLAB_LOCAL_BRIDGE_HOST, port };
    try {
      this.#ownBridge = await startEphemeralQlabLocalBridge({ ...address, tokenDir, logger: {} });
      const { token } = this.#ownBridge;
      return { ...this.#ownBridge.address, owner: "dodazezev", token };
    } catch {
      // The port is usually in use by another process's bridge, which can be shared.
      const status = await probeQlabLocalBridge(address);
      if (!status) return "unavailable";
      if (!isCompatibleQlabLocalBridge(status)) return "unsupported";
      const token = borrowToken({ ...address, tokenDir });
      return token === null ? "unsupported" : { ...address, owner: "borrowed", token };
    }
  }

  /** Resolves to null when the bridge has proved its identity and sends the GOs of this show. */
  async subscribe(
    { owner, token, ...address }: OpenBridge,
    { onFault, ...subscription }: Subscription,
    { tokenDir }: TokenFolder,
  ): Promise<ReceiverFault | null> {
    this.#subscription = connectNativeQlabBridgeSubscriber({
      ...address,
      ...subscription,
      token,
      onError: (error) => onFault(receiverFault(error)),
    });
    try {
      await this.#subscription.connected;
    } catch (error) {
      return receiverFault(error);
    }
    // Another process may have replaced the borrowed bridge meanwhile.
    const isSameOwner = owner === "dodazezev" || borrowToken({ ...address, tokenDir }) === token;
    return isSameOwner ? null : "unavailable";
  }

  /** Returns false when Script cues can't find the bridge any more. A borrowed bridge is renewed by its owner. */
  renewFiles(): boolean {
    return this.#ownBridge?.renewFiles() ?? true;
  }

  closeSubscription(): void {
    this.#subscription?.close();
    this.#subscription = null;
  }

  /** Resolves to false when our own bridge can't be stopped safely. It then keeps running until the next call. */
  async close(): Promise<boolean> {
    this.closeSubscription();
    try {
      await this.#ownBridge?.stop();
      this.#ownBridge = null;
      return true;
    } catch {
      console.warn("[dodazezev-qlab] receiver_stop_failed");
      return false;
    }
  }
}

function borrowToken(bridge: TokenFolder & BridgeAddress): string | null {
  try {
    return readQlabBridgeLaunchToken(bridge);
  } catch {
    return null;
  }
}

function receiverFault(error: unknown): ReceiverFault {
  const code = error instanceof QlabBridgeError ? error.code : null;
  if (code === "BRIDGE_BUSY") return "busy";
  return code === "BRIDGE_UNSUPPORTED" ? "unsupported" : "unavailable";
}
