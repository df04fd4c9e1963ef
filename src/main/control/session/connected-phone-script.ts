import { waitForPromiseWithin } from "../../../common/wait-for-promise-within";
import type { ContentUpdateNotice, PhoneScript } from "../../show/services/phone-script";
import type { SubtitleAccess } from "../protocol/subtitle-access";
import type { CommandPublisher } from "./command-publisher";
import type { PublishChain } from "./publish-chain";
import type { SessionCore } from "./session-core";

/** Longest wait for the phones, because the operator waits for the correction meanwhile. Enough for a slow network. */
const ANSWER_LIMIT_MS = 5000;

interface PhoneScriptParts {
  readonly core: SessionCore;
  readonly publisher: CommandPublisher;
  readonly chain: PublishChain;
  /** Sends the full state to the phones. */
  readonly resync: () => Promise<boolean>;
}

/** Switches the phones to a corrected script without showing a wrong line. */
export class ConnectedPhoneScript implements PhoneScript {
  readonly #parts: PhoneScriptParts;
  /** The phones haven't answered the request to darken yet. */
  #isDarkening = false;

  constructor(parts: PhoneScriptParts) {
    this.#parts = parts;
  }

  /** Credentials for activating approved corrections on the phones. */
  subtitleAccess(): SubtitleAccess | null {
    const { core } = this.#parts;
    const { held, state, isEnding } = core;
    if (!held?.lease.lease.subtitleApproval || state.status !== "connected") return null;
    // The status can be outdated: after the computer has slept, or after the end of a show, whose lease isn't renewed
    // any more.
    if (isEnding || core.requiresUnlock()) return null;
    const contentRevision = core.contentUpdates.applied ?? held.lease.lease.contentRevision;
    const arePhonesDark = state.cloudBlackout === true || state.cloudLive === false;
    return { lease: held.lease, jobId: held.show.jobId, contentRevision, arePhonesDark };
  }

  pendingContentUpdate(): ContentUpdateNotice | null {
    return this.#parts.core.contentUpdates.pending;
  }

  requiredContentUpdate(): ContentUpdateNotice | null {
    return this.#parts.core.contentUpdates.required;
  }

  stageSubtitleRevision(update: ContentUpdateNotice): void {
    const { held, contentUpdates } = this.#parts.core;
    if (held) contentUpdates.record(held, update);
  }

  withdrawSubtitleRevision(update: ContentUpdateNotice): void {
    this.#parts.core.contentUpdates.withdraw(update);
  }

  async applyPendingContentRevision(update: ContentUpdateNotice): Promise<boolean> {
    const { core, resync } = this.#parts;
    const { held, contentUpdates } = core;
    const { deploymentGeneration, contentRevision = 0, controlProtocol } = held?.lease.lease ?? {};
    const isSameShow =
      controlProtocol === 2 &&
      held?.show.jobId === update.jobId &&
      deploymentGeneration === update.deploymentGeneration;
    const applied = contentUpdates.applied ?? contentRevision;
    if (!isSameShow || update.contentRevision < applied) return false;
    if (update.contentRevision > applied) {
      // The stage shows the new script already, also while the connection is lost or a still newer one is announced.
      // Queued commands contain cue numbers of the old script.
      const isRequired = contentUpdates.required !== null;
      contentUpdates.markApplied(update.contentRevision);
      core.queue.clear();
      core.flags.requireResync();
      // The phones have been dark since they refused the old script. They follow as soon as they are connected.
      if (isRequired && core.options.getProjectionState().showLive) core.lead.want();
      core.patch({ resyncStatus: "needed", cloudPendingIndex: null, cloudAckIndex: null });
    }
    if (core.state.status !== "connected") return false;
    const isInStep = core.state.resyncStatus === "none" && !core.flags.current.targetResyncRequired;
    return isInStep || resync();
  }

  /** Darkens the phones during an intermission, until they show the new script. Before the show that isn't necessary. */
  async prepareContentUpdateApply(): Promise<boolean> {
    if (this.#isDarkening) return false;
    this.#isDarkening = true;
    const darkening = this.#darken().finally(() => {
      this.#isDarkening = false;
    });
    if (await waitForPromiseWithin(darkening, ANSWER_LIMIT_MS)) return darkening;
    // The phones may still go dark later, although the correction isn't applied now.
    void darkening.then(() => this.cancelContentUpdateApply());
    return false;
  }

  async #darken(): Promise<boolean> {
    const { core, chain, publisher } = this.#parts;
    const until = core.state.intermissionUntil;
    const isOver = () => until === null || until <= core.options.now();
    if (isOver()) return true;
    const action = core.currentAction();
    if (!action) return false;
    return chain.run(async () => {
      if (isOver()) return false;
      if (until !== null) core.intermission.darkenForScript(until);
      try {
        await publisher.publish(action, "viewer_blackout", { payload: { active: true } });
      } catch {
        core.intermission.finishScript();
        return false;
      }
      core.patch({ cloudBlackout: true });
      return true;
    });
  }

  async cancelContentUpdateApply(): Promise<void> {
    const { core, chain, publisher, resync } = this.#parts;
    const { intermission } = core;
    if (!intermission.isDarkForScript) return;
    intermission.leaveDarkIfOver(core.options.now());
    intermission.finishScript();
    const action = core.currentAction();
    // Without a connection, the resync that follows it restores the phones.
    if (!action) return;
    const restoring = chain.run(async () => {
      // The operator has continued the show, and the dark phones seem to be out of step. The resync lights them up.
      if (core.flags.current.targetResyncRequired) return void resync();
      const active = core.isDarkWanted;
      try {
        await publisher.publish(action, "viewer_blackout", { payload: { active } });
      } catch {
        // The connection was lost, so the next one begins with a resync.
        return;
      }
      core.patch({ cloudBlackout: active });
    });
    await waitForPromiseWithin(restoring, ANSWER_LIMIT_MS);
  }
}
