import type { ControlCommandInput } from "../../show/services/control-session";
import { ConnectedControlClientError } from "../connected-control-client-error";
import { buildConnectedControlCommand, type PublishedCommandType } from "../control-command";
import type { ActionContext, SessionCore } from "./session-core";

/** Sends the commands of a lease, each with a number of its own. */
export class CommandPublisher {
  /** Of the last command, whether or not it arrived. Runs on when the lease is renewed. */
  sequence = 0;
  #acknowledged = { target: "", sequence: 0 };

  constructor(
    private readonly core: SessionCore,
    /** The command may have arrived or not. */
    private readonly onLost: (error: unknown) => void,
  ) {}

  /** A new lease counts from 1. */
  reset(): void {
    this.sequence = 0;
    this.#acknowledged = { target: "", sequence: 0 };
  }

  /** Of the last command that the phones there have taken; 0 when they have taken none since the last change of target. */
  acknowledgedBy(target: string | null): number {
    return this.#acknowledged.target === target ? this.#acknowledged.sequence : 0;
  }

  /** Fails when the phones did not take the command, or when it is no longer known whether they still listen. */
  async publish(
    action: ActionContext,
    type: PublishedCommandType,
    input: ControlCommandInput,
  ): Promise<void> {
    const { held, options } = this.core;
    this.#assertWanted(action);
    if (!held) return;
    const { lease } = held;
    this.sequence += 1;
    try {
      const command = buildConnectedControlCommand({
        lease,
        appliedRevision: this.core.contentUpdates.applied,
        type,
        input,
        publishSequence: this.sequence,
      });
      await options.client.publish(action.target, lease, command, this.core.targetUse);
    } catch (error) {
      if (this.core.isCurrent(action) && !this.core.isEnding) this.onLost(error);
      throw error;
    }
    this.#acknowledged = { target: action.target, sequence: this.sequence };
    this.#assertWanted(action);
  }

  #assertWanted(action: ActionContext): void {
    const isConnected = this.core.isEnding || this.core.state.status === "connected";
    if (!this.core.isCurrent(action) || !isConnected) {
      throw new ConnectedControlClientError("transient", { stage: "publish" });
    }
  }
}
