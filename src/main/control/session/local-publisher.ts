import type { ControlCommandInput, ControlCommandType } from "../../show/services/control-session";
import type { ControlSessionState } from "../events/reduce-control-event";
import type { CommandPublisher } from "./command-publisher";
import { isSafetyStop, type QueuedCommand } from "./command-queue";
import type { PublishChain } from "./publish-chain";
import type { SessionCore } from "./session-core";
import type { StateResync } from "./state-resync";

const VIEWER_OPTIONS: ReadonlySet<ControlCommandType> = new Set([
  "viewer_hide_character_names",
  "viewer_show_previous_line",
]);

interface LocalPublisherParts {
  readonly core: SessionCore;
  readonly publisher: CommandPublisher;
  readonly chain: PublishChain;
  readonly resync: StateResync;
}

/** Sends each change of the operator to the phones. The operator never waits for them. */
export class LocalPublisher {
  readonly #parts: LocalPublisherParts;
  /** Settles when the queue is empty or the connection is lost. Never rejects. */
  #drain: Promise<void> | null = null;

  constructor(parts: LocalPublisherParts) {
    this.#parts = parts;
  }

  /** A change that can't be sent now is part of the next full resync. */
  publishLocalState(type: ControlCommandType, input: ControlCommandInput): void {
    const { core, resync } = this.#parts;
    const { state } = core;
    const isMove = type === "move_to_sequence";
    if (isMove) core.lead.operatorMoved();
    if (isMove || type === "show_live") {
      core.intermission.end();
      // The phones may take a while to follow, but from now on, the script can't change unnoticed.
      if (state.intermissionUntil !== null) core.patch({ intermissionUntil: null });
    }
    if (VIEWER_OPTIONS.has(type) || (isMove && state.intermissionUntil !== null)) {
      core.flags.doubtPhones();
    }
    if (type === "show_live" && input.payload?.active === true) {
      const hasPhones = !core.requiresUnlock();
      core.flags.goLive();
      if (hasPhones) core.takePhones();
      else core.lead.lose();
      // Phones don't report their options, so a full resync is due even if they seem to be in step.
      if (state.status === "connected") {
        void resync.run();
        return;
      }
    }
    // Either the blackout is lifted or the show ends.
    if (!VIEWER_OPTIONS.has(type) && input.payload?.active === false) core.intermission.lightUp();
    const { broadcastId } = core.flags.current;
    const command =
      type === "show_live" && broadcastId !== null
        ? { type, input: { ...input, payload: { ...input.payload, broadcastId } } }
        : { type, input };
    if (!this.#maySend(command)) {
      this.#leaveToResync(type);
      return;
    }
    core.queue.add(command);
    this.drain();
    core.patch({ cloudPendingIndex: core.queue.moveIndex });
  }

  #maySend(command: QueuedCommand): boolean {
    const { held, state, flags } = this.#parts.core;
    if (!held || state.status !== "connected") return false;
    if (flags.current.targetResyncRequired && !isSafetyStop(command)) return false;
    return command.type !== "move_to_sequence" || state.cloudLive === true;
  }

  #leaveToResync(type: ControlCommandType): void {
    const { core, resync } = this.#parts;
    core.queue.drop(type);
    core.flags.requireResync();
    const wasBehind = core.state.resyncStatus === "blocked";
    if ((wasBehind || core.lead.isWanted) && core.currentAction() && !core.isBehindPhones()) {
      // The operator has caught up, and may step back before the phones have followed.
      core.recordLead();
      if (wasBehind) {
        void resync.runIfRequired();
        return;
      }
    }
    const resyncStatus = wasBehind ? "blocked" : "needed";
    // In a show without phones, this is called at every step, and each `patch` would redraw the console.
    if (core.state.resyncStatus !== resyncStatus) core.patch({ resyncStatus });
  }

  /** Sends the queued commands, unless other work is in progress. It is called again after that. */
  drain(): void {
    const { core, chain } = this.#parts;
    if (core.queue.isEmpty || !chain.isIdle) return;
    if (!core.held || core.state.status !== "connected") {
      core.queue.clear();
      return;
    }
    this.#drain = chain.run(() => this.sendQueued());
  }

  /** Resolves when the command in progress has ended. */
  async settled(): Promise<void> {
    await this.#drain;
  }

  /** Call this in the chain only. */
  async sendQueued(): Promise<void> {
    const { core, publisher } = this.#parts;
    for (let command = core.queue.takeNext(); command; command = core.queue.takeNext()) {
      const { type, input } = command;
      const action = core.currentAction();
      if (!action) return;
      if (core.flags.current.targetResyncRequired && !isSafetyStop(command)) continue;
      if (type === "move_to_sequence" && core.state.cloudLive !== true) {
        core.patch({ resyncStatus: "needed", cloudPendingIndex: core.queue.moveIndex });
        continue;
      }
      try {
        if (await publisher.offer(action, type, input)) this.#acknowledge(command);
        else core.queue.putBack(command);
      } catch {
        // The queue was cleared when the connection was lost.
        return;
      }
    }
    this.#finish();
  }

  #acknowledge({ type, input }: QueuedCommand): void {
    const { core } = this.#parts;
    const change = { ...shownBy({ type, input }), cloudPendingIndex: core.queue.moveIndex };
    core.patch({ ...change, resyncStatus: core.compare({ ...core.state, ...change }) });
  }

  #finish(): void {
    const { core } = this.#parts;
    if (!core.currentAction()) return;
    const resyncStatus = core.compare();
    core.flags.finishCommands({ isAligned: resyncStatus === "none" });
    core.patch({ resyncStatus });
  }
}

/** State of the phones after the command. */
function shownBy({ type, input: { index, payload } }: QueuedCommand): Partial<ControlSessionState> {
  const cue = index === undefined ? {} : { cloudAckIndex: index };
  switch (type) {
    case "move_to_sequence":
      return { ...cue, intermissionUntil: null };
    case "show_live":
      return { ...cue, cloudLive: payload?.active === true, intermissionUntil: null };
    case "viewer_blackout":
      return { cloudBlackout: payload?.active === true };
    default:
      return {};
  }
}
