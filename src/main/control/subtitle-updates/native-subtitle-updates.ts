import { randomUUID } from "node:crypto";
import type { SubtitleUpdates } from "../../show/services/subtitle-updates";
import type { SubtitleAccess } from "../protocol/subtitle-access";
import {
  cancelAttempt,
  finishOthersAttempt,
  noticeOf,
  recoverAttempt,
  requireCancel,
} from "./attempt-recovery";
import { askRegions, stageInRegions } from "./regional-pass";
import type { SubtitleAttempt } from "./subtitle-receipt";
import { CentralReplySchema, subtitleFailureCode } from "./subtitle-replies";
import { SubtitleUpdateCore, type SubtitleUpdateOptions, scopeKeyOf } from "./subtitle-update-core";
import { SubtitleUpdateError } from "./subtitle-update-error";

const POLL_MS = 10_000;

/** Waits 2, 4, 8, 16 and then 30 s between attempts to finish an update. */
function usualCheckDelayMs(failures: number | null): number {
  return failures === null ? POLL_MS : Math.min(30_000, 2000 * 2 ** Math.min(failures, 4));
}

/**
 * Polls for corrections of the running show's script, and applies one when the operator approves it. It reaches the
 * stage and all phones, or none of them, even after a crash: each step is saved before it changes anything.
 */
export class NativeSubtitleUpdates implements SubtitleUpdates {
  readonly #core: SubtitleUpdateCore;
  #isStopped = true;
  #isRunning = false;
  #isReceiptRead = false;
  #checking: Promise<void> | null = null;
  /** A request for pending corrections is in progress. */
  #isPolling = false;
  #timer: NodeJS.Timeout | undefined;

  constructor(options: SubtitleUpdateOptions) {
    this.#core = new SubtitleUpdateCore(options);
  }

  /** False as soon as the phones are lost, although the next check may be half a minute away. */
  get busy(): boolean {
    const { state, attempt } = this.#core;
    return state.applying && (attempt === null || this.#core.recoveryAccess(attempt) !== null);
  }

  snapshot(): NonNullable<ReturnType<SubtitleUpdates["snapshot"]>> {
    const { state, scopeKey, attempt, options } = this.#core;
    const access = options.access();
    if (access && scopeKeyOf(access) !== scopeKey && !state.applying) {
      // Left over from another show.
      return { ...state, pending: null, outcome: null, checkError: null, enabled: true, canApply: false };
    }
    const canApply = access !== null && attempt === null && !state.applying && options.safe();
    return { ...state, enabled: access !== null, canApply };
  }

  start(): void {
    this.#isStopped = false;
    this.checkNow();
  }

  /** Doesn't wait for the next poll. */
  checkNow(): void {
    if (this.#isRunning || this.#isStopped) return;
    this.#isRunning = true;
    this.#checking = this.#check();
  }

  /** The step in progress is completed, but no other follows. */
  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#timer);
  }

  /** Applies the pending correction. Resolves to true if the stage and all phones show it. */
  async apply(jobId: string, pendingId: string): Promise<boolean> {
    const core = this.#core;
    if (core.state.applying || this.#isStopped) return false;
    if (this.#isPolling && !(await this.#waitForPoll(jobId, pendingId))) return false;
    const access = this.#accessToApply(jobId, pendingId);
    const { pending } = core.state;
    if (this.#isRunning || !access || !pending) return false;

    this.#isRunning = true;
    core.change({ applying: true, progress: "updating", error: null, checkError: null, outcome: null });
    try {
      await this.#run(newAttempt(access, pending));
      return core.state.outcome?.status === "applied";
    } finally {
      await this.#rest();
    }
  }

  async #run(attempt: SubtitleAttempt): Promise<void> {
    const core = this.#core;
    core.attempt = attempt;
    let isSaved = false;
    try {
      const replies = await askRegions(core, attempt, "read");
      await core.save(attempt);
      isSaved = true;
      const isStaged = replies.every(({ pendingId }) => pendingId === attempt.id);
      if (!isStaged) {
        if (!core.isSameOwner(attempt)) throw new SubtitleUpdateError("owner_changed");
        await stageInRegions(core, attempt);
      }
      const staged = isStaged ? replies : await askRegions(core, attempt, "read");
      const revision = staged[0]?.stagedRevision ?? undefined;
      const areSame = staged.every(
        (reply) => reply.pendingId === attempt.id && reply.stagedRevision === revision,
      );
      if (revision === undefined || !areSame) throw new SubtitleUpdateError("not_staged");
      core.attempt = { ...attempt, revision };
      const downloaded = { ...core.attempt, packageRevision: await this.#download(core.attempt) };
      await core.save(downloaded);
      await recoverAttempt(core, downloaded);
    } catch (error) {
      const step = isSaved ? "RECOVERY" : "PREFLIGHT";
      console.warn(`[dodazezev-subtitles] APPLY_${step}_${subtitleFailureCode(error)}`);
      if (isSaved) return this.#recover();
      core.attempt = null;
      core.change({ applying: false, progress: null, checkError: "unavailable" });
    }
  }

  /** Saves the corrected script on this computer. Returns its package revision. */
  async #download(attempt: SubtitleAttempt): Promise<string> {
    const { stage, candidateRevision } = this.#core.options;
    const update = noticeOf(attempt);
    const { ok } = await stage(update);
    const packageRevision = ok ? await candidateRevision(update) : null;
    if (!packageRevision) throw new SubtitleUpdateError("not_downloaded");
    return packageRevision;
  }

  /** Never throws. Whatever couldn't be finished is tried again later. */
  async #recover(): Promise<void> {
    const core = this.#core;
    if (!core.attempt) return;
    try {
      await recoverAttempt(core, core.attempt);
    } catch (error) {
      this.#failRecovery(error);
    }
  }

  #failRecovery(error: unknown): void {
    // Logged once. It is tried again every few seconds.
    if (this.#core.failures === 0)
      console.warn(`[dodazezev-subtitles] RECOVERY_${subtitleFailureCode(error)}`);
    this.#core.failures += 1;
    this.#core.change({ error: "unavailable", progress: "recovering" });
  }

  async #check(): Promise<void> {
    const core = this.#core;
    try {
      if (!this.#isReceiptRead) core.attempt = await core.options.receipt.load();
      this.#isReceiptRead = true;
      await this.#checkShow();
    } catch (error) {
      if (core.attempt) this.#failRecovery(error);
      else core.change({ checkError: "unavailable" });
    } finally {
      await this.#rest();
    }
  }

  async #checkShow(): Promise<void> {
    const core = this.#core;
    const access = core.options.access();
    if (!access) return this.#recover();
    // Nothing can be finished for another show or an earlier deployment.
    if (core.attempt && !core.recoveryAccess(core.attempt)) await cancelAttempt(core, core.attempt, null);
    const scopeKey = scopeKeyOf(access);
    if (scopeKey !== core.scopeKey) {
      core.scopeKey = scopeKey;
      core.change({ pending: null, outcome: null, checkError: null });
    }
    if (core.attempt) return this.#recover();
    this.#isPolling = true;
    await this.#askForPending(access);
  }

  async #askForPending(access: SubtitleAccess): Promise<void> {
    const core = this.#core;
    const reply = CentralReplySchema.parse(await core.options.request(access.lease, {}));
    const isSameShow = core.options.access()?.lease.scope === access.lease.scope;
    if (!isSameShow || reply.deploymentGeneration !== access.lease.lease.deploymentGeneration) return;
    core.change({ pending: reply.pending, checkError: null });
    if (reply.pending?.applying) await finishOthersAttempt(core, newAttempt(access, reply.pending));
  }

  /**
   * Waits for the poll during which the operator has approved a correction. Resolves to true if that is still the
   * pending one.
   */
  async #waitForPoll(jobId: string, pendingId: string): Promise<boolean> {
    const core = this.#core;
    if (!this.#accessToApply(jobId, pendingId)) return false;
    const before = this.#fence();
    core.change({ applying: true, progress: "updating", error: null });
    await this.#checking;
    core.change({ applying: false, progress: null });
    const isSame = before === this.#fence() && this.#accessToApply(jobId, pendingId) !== null;
    if (isSame && !this.#isStopped && core.state.checkError === null) return true;
    core.change({ checkError: "unavailable" });
    return false;
  }

  #fence(): string {
    const { options, state } = this.#core;
    const { scope, lease } = options.access()?.lease ?? {};
    const owner = [scope, lease?.deploymentGeneration, lease?.generation, lease?.leaseId];
    return JSON.stringify([
      owner,
      state.pending?.expectedVersion,
      options.activeScope(),
      options.activeRevision(),
    ]);
  }

  /** Null unless this correction can be applied to the open show now. */
  #accessToApply(jobId: string, pendingId: string): SubtitleAccess | null {
    const { attempt, state, scopeKey, options } = this.#core;
    const access = options.access();
    const isWanted =
      access?.jobId === jobId &&
      attempt === null &&
      scopeKey === scopeKeyOf(access) &&
      options.activeScope() === access.lease.scope &&
      state.pending?.id === pendingId &&
      options.safe();
    return isWanted ? access : null;
  }

  /** Schedules the next check. An attempt without access can only be cancelled later, so nothing waits for it. */
  async #rest(): Promise<void> {
    const core = this.#core;
    const { attempt } = core;
    if (attempt && !core.recoveryAccess(attempt)) {
      if (attempt.phase === "pending") {
        await requireCancel(core, attempt).catch(() => core.change({ error: "unavailable" }));
      }
      core.change({ applying: false, progress: null });
    }
    this.#isRunning = false;
    this.#isPolling = false;
    clearTimeout(this.#timer);
    if (this.#isStopped) return;
    const { checkDelayMs = usualCheckDelayMs } = core.options;
    const delayMs = checkDelayMs(core.attempt ? core.failures : null);
    this.#timer = setTimeout(() => this.checkNow(), delayMs).unref();
  }
}

function newAttempt(
  { lease: { scope, lease } }: SubtitleAccess,
  { id, expectedVersion }: { readonly id: string; readonly expectedVersion: number },
): SubtitleAttempt {
  return {
    version: 2,
    phase: "pending",
    cancelRequired: false,
    owner: { generation: lease.generation, leaseId: lease.leaseId },
    scope,
    generation: lease.deploymentGeneration ?? 0,
    sourceRevision: expectedVersion,
    id,
    nonce: randomUUID(),
  };
}
