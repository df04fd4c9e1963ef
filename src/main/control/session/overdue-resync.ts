import type { PublishChain } from "./publish-chain";
import type { SessionCore } from "./session-core";
import type { StateResync } from "./state-resync";

/** Reports of the phones are usually faster. A difference that lasts longer won't go away by itself. */
const PATIENCE_MS = 1000;

interface OverdueResyncParts {
  readonly core: SessionCore;
  readonly chain: Pick<PublishChain, "isIdle">;
  readonly resync: Pick<StateResync, "run">;
}

/**
 * Brings phones in step that follow this station, but stay behind although nothing is on its way to them. Without it,
 * they would show an old line until the operator notices.
 */
export class OverdueResync {
  readonly #parts: OverdueResyncParts;
  #timer: NodeJS.Timeout | undefined;

  constructor(parts: OverdueResyncParts) {
    this.#parts = parts;
  }

  /** Call this after every change of the session. */
  reconcile(): void {
    if (!this.#isBehind()) {
      clearTimeout(this.#timer);
      this.#timer = undefined;
      return;
    }
    this.#timer ??= setTimeout(() => {
      this.#timer = undefined;
      if (this.#isBehind()) void this.#parts.resync.run();
    }, PATIENCE_MS).unref();
  }

  #isBehind(): boolean {
    const { core, chain } = this.#parts;
    return (
      core.state.resyncStatus === "needed" &&
      core.lead.isLeading &&
      core.options.getProjectionState().showLive &&
      core.currentAction() !== null &&
      chain.isIdle
    );
  }
}
