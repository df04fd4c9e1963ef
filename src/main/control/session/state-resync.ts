import { sameLocalProjectionIntent } from "../local-intent";
import type { CommandPublisher } from "./command-publisher";
import type { PublishChain } from "./publish-chain";
import type { ActionContext, SessionCore } from "./session-core";

interface StateResyncParts {
  readonly core: SessionCore;
  readonly publisher: CommandPublisher;
  readonly chain: PublishChain;
}

/** Makes the phones show what the stage shows, whatever they showed before. They are dark meanwhile. */
export class StateResync {
  constructor(private readonly parts: StateResyncParts) {}

  /** Starts over when the operator acts. False when the phones could not be told, or must not be. */
  async run(): Promise<boolean> {
    const { core, chain } = this.parts;
    const action = core.currentAction();
    if (!action) {
      core.patch({ resyncStatus: "failed" });
      return false;
    }
    return chain.run(async () => {
      let isTold = await this.#tellEverything(action);
      while (isTold && core.isCurrent(action) && core.state.resyncStatus === "needed") {
        isTold = await this.#tellEverything(action);
      }
      return isTold;
    });
  }

  async #tellEverything(action: ActionContext): Promise<boolean> {
    const { core } = this.parts;
    const { getProjectionState, getLineId, now } = core.options;
    if (!core.isCurrent(action) || core.state.status !== "connected") return false;
    const shown = getProjectionState();
    const { localProjectionIndex: index, showLive, blackoutActive } = shown;
    if (index === null) {
      core.patch({ resyncStatus: "failed" });
      return false;
    }
    if (this.#isCloudAhead(index)) {
      // The phones may be ahead for a reason. They wait until the operator has caught up.
      core.remember({ targetResyncRequired: true, pendingLiveStart: false });
      core.patch({ resyncStatus: "blocked" });
      return false;
    }

    // Whatever waits is part of what is shown now. Sent afterwards, an old blackout would make the phones dark.
    core.queue.clear();
    core.patch({ resyncStatus: "publishing", cloudPendingIndex: null });
    // Until the last of it is told.
    core.remember({ localIntentChanged: true });
    const { broadcastId } = core.memory;
    const { intermissionUntil: until, darkForTextsUntil } = core;
    const isIntermission = until !== null && until > now();
    // The audience has come back to phones that were dark for new texts. Only the operator lights them again.
    core.isLeftDark ||= !isIntermission && darkForTextsUntil !== null && darkForTextsUntil <= now();
    const staysDark = blackoutActive || core.isLeftDark;
    const isUnchanged = () =>
      core.intermissionUntil === until && sameLocalProjectionIntent(shown, getProjectionState());
    const tell = (type: Parameters<CommandPublisher["publish"]>[1], payload: object, cue = {}) =>
      this.parts.publisher.publish(action, type, { ...cue, payload: { ...payload } });
    const startOver = () => {
      core.patch({ resyncStatus: "needed" });
      return true;
    };
    try {
      await tell("viewer_blackout", { active: true });
      if (!isUnchanged()) return startOver();
      const cue = { index, lineId: getLineId(index) };
      await tell("show_live", { active: showLive, ...(broadcastId !== null && { broadcastId }) }, cue);
      if (isIntermission) await tell("show_intermission", { active: true, until });
      await tell("viewer_hide_character_names", { active: shown.hideCharacterNames });
      await tell("viewer_show_previous_line", { showPreviousLine: shown.showPreviousLine });
      if (!isUnchanged()) return startOver();
      if (!staysDark) await tell("viewer_blackout", { active: false });
    } catch {
      if (core.isCurrent(action)) core.patch({ resyncStatus: "failed" });
      return false;
    }

    core.darkForTextsUntil = null;
    const localIntentChanged = !isUnchanged();
    core.remember({
      localIntentChanged,
      targetResyncRequired: localIntentChanged,
      ...(!localIntentChanged && { pendingLiveStart: false }),
    });
    const cloud = { cloudAckIndex: index, cloudLive: showLive, cloudBlackout: staysDark };
    core.patch({
      ...cloud,
      cloudPendingIndex: core.queue.moveIndex,
      intermissionUntil: isIntermission ? until : null,
      resyncStatus: localIntentChanged ? "needed" : core.compare(cloud),
    });
    return true;
  }

  #isCloudAhead(index: number): boolean {
    const { state, memory } = this.parts.core;
    const { cloudLive, cloudAckIndex } = state;
    return cloudLive !== false && cloudAckIndex !== null && cloudAckIndex > index && !memory.leadsPhones;
  }
}
