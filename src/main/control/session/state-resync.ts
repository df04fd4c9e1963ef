import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { ControlCommandInput } from "../../show/services/control-session";
import type { PublishedCommandType } from "../control-command";
import type { CommandPublisher } from "./command-publisher";
import type { QueuedCommand } from "./command-queue";
import type { PublishChain } from "./publish-chain";
import type { ActionContext, SessionCore } from "./session-core";

interface StateResyncParts {
  readonly core: SessionCore;
  readonly publisher: CommandPublisher;
  readonly chain: PublishChain;
}

interface ToldState extends Pick<ProjectionV1State, "showLive" | "hideCharacterNames" | "showPreviousLine"> {
  readonly index: number;
  readonly isDark: boolean;
  /** In ms since 1970. */
  readonly intermissionUntil: number | null;
}

/** Sends the full state to the phones, whatever they showed before. They are dark meanwhile. */
export class StateResync {
  constructor(private readonly parts: StateResyncParts) {}

  /**
   * Resolves to false if the phones can't be reached or have to wait. `isWanted` is called when it is this resync's
   * turn, because an earlier one may have done the work.
   */
  async run(isWanted: () => boolean = () => true): Promise<boolean> {
    const { core, chain } = this.parts;
    const action = core.currentAction();
    if (!action) {
      core.patch({ resyncStatus: "failed" });
      return false;
    }
    return chain.run(async () => !isWanted() || this.#tellEverything(action));
  }

  async #tellEverything(action: ActionContext): Promise<boolean> {
    const { core } = this.parts;
    const { getProjectionState } = core.options;
    if (!core.isCurrent(action) || core.state.status !== "connected") return false;
    const shown = getProjectionState();
    if (shown.localProjectionIndex === null) {
      core.patch({ resyncStatus: "failed" });
      return false;
    }
    if (core.isBehindPhones()) {
      await this.#letPhonesWait(action, shown);
      return false;
    }

    // The full state includes all queued changes. An old blackout that is sent later would darken the phones.
    core.queue.clear();
    core.patch({ resyncStatus: "publishing", cloudPendingIndex: null });
    // Stays true if the resync is interrupted.
    core.flags.doubtPhones();
    let told: ToldState;
    try {
      told = await this.#tellInTheDark(action, shown);
    } catch {
      if (core.isCurrent(action)) core.patch({ resyncStatus: "failed" });
      return false;
    }

    // Later changes follow as single commands. Another full resync would darken the phones again.
    const changes = this.#changesSince(told);
    for (const change of changes) core.queue.add(change);
    const isLiveChanged = getProjectionState().showLive !== told.showLive;
    core.intermission.finishScript();
    core.leadPhones();
    core.flags.finishResync({ hasChanges: changes.length > 0, isRequired: isLiveChanged });
    const cloud = { cloudAckIndex: told.index, cloudLive: told.showLive, cloudBlackout: told.isDark };
    core.patch({
      ...cloud,
      cloudPendingIndex: core.queue.moveIndex,
      intermissionUntil: told.intermissionUntil,
      resyncStatus: changes.length > 0 ? "needed" : core.compare(cloud),
    });
    return true;
  }

  /** Leaves phones that are ahead at their cue until the operator has caught up. A blackout reaches them all the same. */
  async #letPhonesWait(action: ActionContext, { blackoutActive }: ProjectionV1State): Promise<void> {
    const { core, publisher } = this.parts;
    core.flags.wait();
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
  async #tellInTheDark(action: ActionContext, shown: ProjectionV1State): Promise<ToldState> {
    const { core, publisher } = this.parts;
    const { intermission } = core;
    const { broadcastId } = core.flags.current;
    const { showLive, hideCharacterNames, showPreviousLine } = shown;
    const now = core.options.now();
    const until = intermission.isRunning(now) ? intermission.until : null;
    if (until === null) intermission.leaveDarkIfOver(now);

    await publisher.publish(action, "viewer_blackout", { payload: { active: true } });
    const tell = (type: PublishedCommandType, input: ControlCommandInput) =>
      publisher.publish(action, type, input, { mustFinish: true });
    const cue = this.#cueOf(shown);
    const live = { active: showLive, ...(broadcastId !== null && { broadcastId }) };
    await tell("show_live", { ...cue, payload: live });
    if (until !== null) await tell("show_intermission", { payload: { active: true, until } });
    await tell("viewer_hide_character_names", { payload: { active: hideCharacterNames } });
    await tell("viewer_show_previous_line", { payload: { showPreviousLine } });
    let told = {
      showLive,
      hideCharacterNames,
      showPreviousLine,
      index: cue.index,
      intermissionUntil: until,
      isDark: true,
    };
    // Phones must not light up at a cue that the operator has left meanwhile.
    const move = this.#changesSince(told).find(({ type }) => type === "move_to_sequence");
    if (move) {
      await tell(move.type, move.input);
      told = { ...told, index: move.input.index ?? cue.index, intermissionUntil: null };
    }
    if (this.#staysDark()) return told;
    await tell("viewer_blackout", { payload: { active: false } });
    return { ...told, isDark: false };
  }

  #changesSince(told: ToldState): readonly QueuedCommand[] {
    const { core } = this.parts;
    const current = core.options.getProjectionState();
    const { hideCharacterNames, showPreviousLine } = current;
    const cue = this.#cueOf(current);
    const isDark = this.#staysDark();
    const hasGoneOn = told.intermissionUntil !== null && core.intermission.until === null;
    const changes: QueuedCommand[] = [];
    if (told.showLive && (cue.index !== told.index || hasGoneOn)) {
      changes.push({ type: "move_to_sequence", input: cue });
    }
    if (hideCharacterNames !== told.hideCharacterNames) {
      changes.push({
        type: "viewer_hide_character_names",
        input: { payload: { active: hideCharacterNames } },
      });
    }
    if (showPreviousLine !== told.showPreviousLine) {
      changes.push({ type: "viewer_show_previous_line", input: { payload: { showPreviousLine } } });
    }
    if (isDark !== told.isDark) {
      changes.push({ type: "viewer_blackout", input: { payload: { active: isDark } } });
    }
    return changes;
  }

  #staysDark(): boolean {
    const { core } = this.parts;
    return core.options.getProjectionState().blackoutActive || core.intermission.isLeftDark;
  }

  #cueOf({ localProjectionIndex }: ProjectionV1State) {
    const index = localProjectionIndex ?? 0;
    return { index, lineId: this.parts.core.options.getLineId(index) };
  }
}
