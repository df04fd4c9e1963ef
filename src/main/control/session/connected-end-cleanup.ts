import { ConnectedControlClientError } from "../protocol/connected-control-client-error";
import type { CommandPublisher } from "./command-publisher";
import type { ActionContext, SessionCore } from "./session-core";

interface EndCleanupParts {
  readonly core: SessionCore;
  readonly publisher: Pick<CommandPublisher, "publish">;
  readonly disconnect: () => Promise<void>;
}

type EndOutcome =
  | "confirmed"
  /** Another station leads the phones, so nothing is left to be done here. */
  | "replaced"
  | "may_pass"
  | "hopeless";

/** setTimeout fires at once if the delay is longer. */
const LONGEST_WAIT_MS = 2 ** 31 - 1;

/**
 * Ends the show on the phones. If they can't be reached, the operator may try again until the lease expires.
 */
export class ConnectedEndCleanup {
  readonly #parts: EndCleanupParts;
  /** Set while an End that failed may be repeated. */
  #context: ActionContext | null = null;
  #isUnconfirmed = false;
  /** Set while the commands of an End are being sent. */
  #running: ActionContext | null = null;
  #expiry: NodeJS.Timeout | undefined;

  constructor(parts: EndCleanupParts) {
    this.#parts = parts;
  }

  /** Call this when a new connection begins. */
  reset(): void {
    clearTimeout(this.#expiry);
    this.#context = null;
    this.#isUnconfirmed = false;
  }

  /** Whether End Show can be repeated with the same lease. */
  get mayRepeat(): boolean {
    return this.#context !== null && this.#parts.core.isCurrent(this.#context);
  }

  status(): { readonly unconfirmed: boolean; readonly retryAvailable: boolean } {
    const isRunning = this.#running !== null && this.#parts.core.isCurrent(this.#running);
    const unconfirmed = this.#isUnconfirmed && !isRunning;
    return {
      unconfirmed,
      retryAvailable: unconfirmed && this.#context !== null && this.#parts.core.leaseMsLeft > 0,
    };
  }

  /** Resolves to true when the phones are dark. `context` is null if no lease is held. */
  async attempt(context: ActionContext | null): Promise<boolean> {
    const { core } = this.#parts;
    // The connection was given up while this End waited for its turn.
    if (context && !core.isCurrent(context)) return false;
    clearTimeout(this.#expiry);
    this.#context = context;
    if (!context) {
      this.#isUnconfirmed ||= core.state.status !== "disconnected";
      core.options.onChanged();
      return !this.#isUnconfirmed;
    }
    this.#running = context;
    this.#isUnconfirmed = true;
    try {
      const outcome = await this.#darken(context);
      // The connection was given up meanwhile. Another End may be running by now.
      if (!core.isCurrent(context)) return false;
      this.#isUnconfirmed = outcome === "may_pass" || outcome === "hopeless";
      if (outcome !== "may_pass") {
        this.#context = null;
        if (outcome === "replaced") core.lose({ status: "replaced" });
        else await this.#parts.disconnect();
      }
      return !this.#isUnconfirmed;
    } finally {
      if (this.#running === context) this.#running = null;
      this.#disconnectAtExpiry();
      core.options.onChanged();
    }
  }

  async #darken(context: ActionContext): Promise<EndOutcome> {
    const { core, publisher } = this.#parts;
    const { broadcastId } = core.flags.current;
    const commands = [
      ["viewer_blackout", { active: true }],
      ["show_live", { active: false, ...(broadcastId !== null && { broadcastId }) }],
    ] as const;
    let isConfirmed = true;
    for (const [type, payload] of commands) {
      if (!core.isCurrent(context) || this.#parts.core.leaseMsLeft <= 0) return "hopeless";
      try {
        await publisher.publish(context, type, { payload });
      } catch (error) {
        isConfirmed = false;
        const kind = error instanceof ConnectedControlClientError ? error.kind : "transient";
        if (kind === "lease_replaced") return "replaced";
        if (kind !== "transient") return "hopeless";
        // The other command may still get through, and each of them hides the captions.
      }
    }
    if (!core.isCurrent(context)) return "hopeless";
    return isConfirmed ? "confirmed" : "may_pass";
  }

  /** Disconnects when the End can no longer be repeated. The next show could not reach the phones with this lease. */
  #disconnectAtExpiry(): void {
    if (!this.mayRepeat) return;
    const check = () => {
      if (this.#parts.core.leaseMsLeft > 0) this.#disconnectAtExpiry();
      else if (this.mayRepeat) void this.#parts.disconnect();
    };
    this.#expiry = setTimeout(check, Math.min(this.#parts.core.leaseMsLeft, LONGEST_WAIT_MS)).unref();
  }
}
