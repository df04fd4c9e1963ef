import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { ControlCommandInput } from "../../show/services/control-session";
import type { PublishedCommandType } from "../protocol/control-command";
import type { CommandPublisher } from "./command-publisher";
import type { QueuedCommand } from "./command-queue";
import type { PublishChain } from "./publish-chain";
import type { ActionContext, SessionCore } from "./session-core";

interface StateResyncParts {
  readonly core: SessionCore;
  readonly publisher: CommandPublisher;
  readonly chain: PublishChain;
}

interface SentState extends Pick<ProjectionV1State, "showLive" | "hideCharacterNames" | "showPreviousLine"> {
  readonly index: number;
  readonly isDark: boolean;
  /** In ms since 1970. */
  readonly intermissionUntil: number | null;
}

/** Sends the full state to the phones, whatever they showed before. They are dark meanwhile. */
export class StateResync {
  constructor(private readonly parts: StateResyncParts) {}

  /** Resolves to false if the phones can't be reached or have to wait. */
  run(): Promise<boolean> {
    return this.#runIf(() => true);
  }

  /** Sends nothing if an earlier resync has brought the phones in step before it is this one's turn. */
  runIfRequired(): Promise<boolean> {
    return this.#runIf(() => this.parts.core.flags.current.targetResyncRequired);
  }

  async #runIf(isWanted: () => boolean): Promise<boolean> {
    const { core, chain } = this.parts;
    const action = core.currentAction();
    if (!action) {
      core.patch({ resyncStatus: "failed" });
      return false;
    }
    return chain.run(async () => !isWanted() || this.#sendFullState(action));
  }

  async #sendFullState(action: ActionContext): Promise<boolean> {
    const { core } = this.parts;
    const { getProjectionState } = core.options;
    if (!core.isCurrent(action) || core.state.status !== "connected") return false;
    const shown = getProjectionState();
    if (shown.localProjectionIndex === null) {
      core.patch({ resyncStatus: "failed" });
      return false;
    }
    if (core.isBehindPhones()) {
      await this.#leavePhonesAhead(action, shown);
      return false;
    }

    // The full state includes all queued changes. An old blackout that is sent later would darken the phones.
    core.queue.clear();
    core.patch({ resyncStatus: "publishing", cloudPendingIndex: null });
    // Stays true if the resync is interrupted.
    core.flags.doubtPhones();
    let sent: SentState;
    try {
      sent = await this.#sendInTheDark(action, shown);
    } catch {
      if (core.isCurrent(action)) core.patch({ resyncStatus: "failed" });
      return false;
    }

    // Later changes follow as single commands. Another full resync would darken the phones again.
    const changes = this.#changesSince(sent);
    for (const change of changes) core.queue.add(change);
    const isLiveChanged = getProjectionState().showLive !== sent.showLive;
    core.intermission.finishScript();
    core.recordLead();
    core.flags.finishResync({ hasChanges: changes.length > 0, isRequired: isLiveChanged });
    const cloud = { cloudAckIndex: sent.index, cloudLive: sent.showLive, cloudBlackout: sent.isDark };
    core.patch({
      ...cloud,
      cloudPendingIndex: core.queue.moveIndex,
      intermissionUntil: sent.intermissionUntil,
      resyncStatus: changes.length > 0 ? "needed" : core.compare(cloud),
    });
    return true;
  }

  /** Leaves phones that are ahead at their cue until the operator has caught up, but sends them a blackout. */
  async #leavePhonesAhead(action: ActionContext, { blackoutActive }: ProjectionV1State): Promise<void> {
    const { core, publisher } = this.parts;
    core.flags.requireResync();
    // The operator may have caught up when the phones report again.
    core.lead.want();
    core.patch({ resyncStatus: "blocked" });
    if (!blackoutActive || core.state.cloudBlackout) return;
    try {
      await publisher.publish(action, "viewer_blackout", { payload: { active: true } });
      core.patch({ cloudBlackout: true });
    } catch {
      // The next connection begins with another resync.
    }
  }

  /** Darkens the phones first, and lights them up with the last command. */
  async #sendInTheDark(action: ActionContext, shown: ProjectionV1State): Promise<SentState> {
    const { core, publisher } = this.parts;
    const { intermission } = core;
    const { broadcastId } = core.flags.current;
    const { showLive, hideCharacterNames, showPreviousLine } = shown;
    const now = core.options.now();
    const until = intermission.isRunning(now) ? intermission.until : null;
    if (until === null) intermission.leaveDarkIfOver(now);

    await publisher.publish(action, "viewer_blackout", { payload: { active: true } });
    const send = (type: PublishedCommandType, input: ControlCommandInput) =>
      publisher.publish(action, type, input, { mustFinish: true });
    const cue = this.#cueOf(shown);
    const live = { active: showLive, ...(broadcastId !== null && { broadcastId }) };
    await send("show_live", { ...cue, payload: live });
    if (until !== null) await send("show_intermission", { payload: { active: true, until } });
    await send("viewer_hide_character_names", { payload: { active: hideCharacterNames } });
    await send("viewer_show_previous_line", { payload: { showPreviousLine } });
    let sent = {
      showLive,
      hideCharacterNames,
      showPreviousLine,
      index: cue.index,
      intermissionUntil: until,
      isDark: true,
    };
    // If the blackout ended during the move, the phones would light up at a cue that was only passed in the dark.
    if (core.isDarkWanted) return sent;
    // Phones must not light up at a cue that the operator has left meanwhile.
    const move = this.#changesSince(sent).find(({ type }) => type === "move_to_sequence");
    if (move) {
      await send(move.type, move.input);
      sent = { ...sent, index: move.input.index ?? cue.index, intermissionUntil: null };
    }
    if (core.isDarkWanted) return sent;
    await send("viewer_blackout", { payload: { active: false } });
    return { ...sent, isDark: false };
  }

  #changesSince(sent: SentState): readonly QueuedCommand[] {
    const { core } = this.parts;
    const current = core.options.getProjectionState();
    const { hideCharacterNames, showPreviousLine } = current;
    const cue = this.#cueOf(current);
    const isDark = core.isDarkWanted;
    const hasGoneOn = sent.intermissionUntil !== null && core.intermission.until === null;
    const blackout: QueuedCommand = { type: "viewer_blackout", input: { payload: { active: isDark } } };
    const changes: QueuedCommand[] = [];
    // The phones must not light up at a cue to which the operator has moved in the dark.
    if (isDark && !sent.isDark) changes.push(blackout);
    if (sent.showLive && (cue.index !== sent.index || hasGoneOn)) {
      changes.push({ type: "move_to_sequence", input: cue });
    }
    if (hideCharacterNames !== sent.hideCharacterNames) {
      changes.push({
        type: "viewer_hide_character_names",
        input: { payload: { active: hideCharacterNames } },
      });
    }
    if (showPreviousLine !== sent.showPreviousLine) {
      changes.push({ type: "viewer_show_previous_line", input: { payload: { showPreviousLine } } });
    }
    if (!isDark && sent.isDark) changes.push(blackout);
    return changes;
  }

  #cueOf({ localProjectionIndex }: ProjectionV1State) {
    const index = localProjectionIndex ?? 0;
    return { index, lineId: this.parts.core.options.getLineId(index) };
  }
}
