import type { ContentUpdateNotice } from "../../show/services/phone-script";
import { askRegions, stageInRegions } from "./regional-pass";
import type { SubtitleAttempt } from "./subtitle-receipt";
import { isTransientFailure, type PendingEdit, type RegionalReply } from "./subtitle-replies";
import type { SubtitleUpdateCore } from "./subtitle-update-core";
import { SubtitleUpdateError } from "./subtitle-update-error";

/**
 * Finishes or cancels an attempt that may have been interrupted anywhere. After a crash, only the control targets know
 * how far it came. Throws when it has to be tried again.
 */
export async function recoverAttempt(core: SubtitleUpdateCore, attempt: SubtitleAttempt): Promise<void> {
  const { options } = core;
  if (attempt.phase === "activated") return finishActivated(core, attempt);
  if (!core.recoveryAccess(attempt)) return requireCancel(core, attempt);

  // The operator may be applying the attempt's script, which the show list offers like any other.
  await options.whenActivated();
  const revisionOnStage = findRevisionOnStage(core, attempt);
  if (revisionOnStage > attempt.sourceRevision) {
    // The stage keeps its script either way, so nothing needs to wait for the phones.
    if (!core.isSafe({ isOnStage: true }))
      return core.change({ applying: false, progress: null, error: null });
    if (await followStage(core, attempt, revisionOnStage)) return;
    // Before the regions have answered, the operator may have applied the attempt's script.
    await options.whenActivated();
    if (findRevisionOnStage(core, attempt) !== revisionOnStage) return recoverAttempt(core, attempt);
  }
  const isWanted = !attempt.cancelRequired && core.isSameOwner(attempt) && options.safe();
  await (isWanted && attempt.packageRevision ? activate(core, attempt) : cancel(core, attempt));
}

/**
 * Finishes a correction that another computer left staged, if the stage already shows its script. The phones refuse
 * every cue of that script until they have it, too.
 */
export async function finishOthersAttempt(core: SubtitleUpdateCore, attempt: SubtitleAttempt): Promise<void> {
  const revisionOnStage = findRevisionOnStage(core, attempt);
  const isOnStage = revisionOnStage > attempt.sourceRevision;
  if (isOnStage && core.isSafe({ isOnStage })) await followStage(core, attempt, revisionOnStage);
}

/** Ends the approval. The operator can't open the script either, because the phones would refuse it. */
export async function requireCancel(core: SubtitleUpdateCore, attempt: SubtitleAttempt): Promise<void> {
  if (attempt.cancelRequired) return;
  core.options.withdraw(noticeOf(attempt));
  await core.save({ ...attempt, cancelRequired: true });
}

/** Revision of the script that the stage shows, as far as the attempt and the phones' connection can tell. */
function findRevisionOnStage(core: SubtitleUpdateCore, attempt: SubtitleAttempt): number {
  const { packageRevision, revision } = attempt;
  const isInstalled = core.options.activeRevision() === packageRevision;
  return (isInstalled ? revision : core.accessFor(attempt).contentRevision) ?? 0;
}

/**
 * Brings the phones to the script on the stage, even if the attempt was to be cancelled. Resolves to false if that is
 * another one. The show list offers the attempt's script as soon as it is staged in the cloud, so an operator may have
 * synced it after a crash, while the phones still show the old one.
 */
async function followStage(
  core: SubtitleUpdateCore,
  attempt: SubtitleAttempt,
  revision: number,
): Promise<boolean> {
  const packageRevision = core.options.activeRevision() ?? undefined;
  const followed = { ...attempt, revision, packageRevision };
  const read = () => askRegions(core, attempt, "read", () => true);
  let replies = await read();
  // The reachable regions may have cancelled the script. The show list still offers it while a region that is down has it.
  const isMissing = replies.every(
    ({ contentRevision, stagedRevision }) => Math.max(contentRevision, stagedRevision ?? 0) < revision,
  );
  if (isMissing) {
    await stageInRegions(core, attempt).catch((error) => {
      if (isTransientFailure(error)) throw error;
    });
    replies = await read();
  }
  if (!replies.some((reply) => hasScript(reply, followed))) return false;
  await bringToAllRegions(core, followed, replies);
  return true;
}

/** Completes an attempt whose script some regions have already, even if it was to be cancelled. */
async function bringToAllRegions(
  core: SubtitleUpdateCore,
  attempt: SubtitleAttempt,
  replies: readonly RegionalReply[],
): Promise<void> {
  const { generation, leaseId } = core.accessFor(attempt).lease.lease;
  const adopted = { ...attempt, owner: { generation, leaseId }, cancelRequired: false };
  await core.save(adopted);
  // Some regions may have cancelled it while the others were down.
  if (!replies.every((reply) => hasScript(reply, adopted))) await stageInRegions(core, adopted);
  await activate(core, adopted);
}

/** Whether the region's phones show the attempt's script, or can switch to it. */
function hasScript(
  { status, contentRevision, pendingId, stagedRevision }: RegionalReply,
  { id, revision }: SubtitleAttempt,
): boolean {
  return status === "applied"
    ? contentRevision === revision
    : pendingId === id && stagedRevision === revision;
}

async function activate(core: SubtitleUpdateCore, attempt: SubtitleAttempt): Promise<void> {
  // In a running scene, only the phones change, so nothing needs to wait for them.
  if (core.options.safe()) core.change({ applying: true, progress: "recovering" });
  const isOnStage = core.options.activeRevision() === attempt.packageRevision;
  const isEnough = (answers: readonly RegionalReply[]) => isOvertaken(answers, attempt);
  const replies = await askRegions(core, attempt, "activate", isEnough).catch(async (error) => {
    // A region may be down for the whole evening. The phones of the others have the stage's script by now.
    if (isOnStage) await core.options.finish(noticeOf(attempt));
    throw error;
  });
  if (isOvertaken(replies, attempt)) return giveWay(core, attempt, { replies, pending: null });
  if (!isApplied(replies, attempt)) {
    // A region may have lost the staged script. After a cancel, it gets it again.
    if (isAppliedAnywhere(replies, attempt)) await requireCancel(core, attempt);
    throw new SubtitleUpdateError("not_activated");
  }
  await finishActivated(core, { ...attempt, phase: "activated" });
}

async function cancel(core: SubtitleUpdateCore, attempt: SubtitleAttempt): Promise<void> {
  const { id, sourceRevision, packageRevision } = attempt;
  // Must be done first: some regions may cancel the script now, while another one is down for the whole evening.
  core.options.withdrawNewer(noticeOf({ ...attempt, revision: sourceRevision }));
  await requireCancel(core, attempt);
  core.change({ applying: true, progress: "recovering" });
  // Before the script was downloaded here, it was activated nowhere, unless another computer has done that since.
  const cancelled = {
    ...attempt,
    cancelRequired: true,
    revision: packageRevision ? attempt.revision : undefined,
  };
  const isEnough = (answers: readonly RegionalReply[]) => !packageRevision || isOvertaken(answers, cancelled);
  const replies = await askRegions(core, cancelled, "cancel", isEnough);
  if (isOvertaken(replies, cancelled)) return giveWay(core, cancelled, { replies, pending: null });
  // An earlier activation may have succeeded although its reply was lost.
  if (isApplied(replies, cancelled)) return finishActivated(core, { ...cancelled, phase: "activated" });
  // Regions that have switched to the new script can't go back, so the others have to follow.
  if (isAppliedAnywhere(replies, cancelled) && core.options.safe()) {
    return bringToAllRegions(core, attempt, replies);
  }
  // The regions may have different revisions, because one that was down lacks what was published meanwhile.
  const isRetained = replies.every(({ status }) => status === "retained");
  if (!isRetained) throw new SubtitleUpdateError("not_activated");
  const pending = { id, expectedVersion: sourceRevision, applying: false };
  await giveWay(core, attempt, { replies, pending });
}

/** Ends the attempt, and offers the script that the phones keep. The stage may not have that one yet. */
async function giveWay(
  core: SubtitleUpdateCore,
  attempt: SubtitleAttempt,
  { replies, pending }: { readonly replies: readonly RegionalReply[]; readonly pending: PendingEdit | null },
): Promise<void> {
  await cancelAttempt(core, attempt, pending);
  const revision = Math.max(...replies.map(({ contentRevision }) => contentRevision));
  core.options.offerAgain(noticeOf({ ...attempt, revision }));
}

function isApplied(replies: readonly RegionalReply[], { revision }: SubtitleAttempt): boolean {
  return replies.every(({ status, contentRevision }) => status === "applied" && contentRevision === revision);
}

/** Also true if a region has received another correction since. */
function isAppliedAnywhere(
  replies: readonly RegionalReply[],
  { revision = Number.POSITIVE_INFINITY }: SubtitleAttempt,
): boolean {
  return replies.some(({ status, contentRevision }) => status === "applied" && contentRevision >= revision);
}

/** Whether the phones of every region have received another correction since. */
function isOvertaken(
  replies: readonly RegionalReply[],
  { id, sourceRevision, revision = sourceRevision }: SubtitleAttempt,
): boolean {
  return replies.every(({ status, contentRevision, pendingId }) =>
    status === "applied" ? contentRevision > revision : contentRevision > sourceRevision && pendingId !== id,
  );
}

/** Ends the attempt without its script. `pending` is the correction that the operator may apply next. */
export async function cancelAttempt(
  core: SubtitleUpdateCore,
  attempt: SubtitleAttempt,
  pending: PendingEdit | null,
): Promise<void> {
  core.options.withdraw(noticeOf(attempt));
  await core.close({ pending, outcome: { status: "retained", pendingId: attempt.id } });
}

/** The phones show the corrected script, so the stage must, too. */
async function finishActivated(core: SubtitleUpdateCore, attempt: SubtitleAttempt): Promise<void> {
  const { options } = core;
  await core.save(attempt);
  const applied = { pending: null, outcome: { status: "applied" } } as const;
  if (options.access()) {
    core.accessFor(attempt);
    // The operator has applied a newer correction before the phones were in step with this one.
    if (findRevisionOnStage(core, attempt) > (attempt.revision ?? 0)) return core.close(applied);
  }
  const { packageRevision, scope } = attempt;
  if (!packageRevision || options.activeScope() !== scope) throw new SubtitleUpdateError("other_show_open");
  // If another script has replaced the corrected one on the stage, it is newer.
  const wasOnStage = attempt.sourceRevision === attempt.revision;
  if (!wasOnStage && options.activeRevision() !== packageRevision) {
    core.change({ applying: true, progress: "recovering" });
    const { ok } = await options.install(noticeOf(attempt), packageRevision);
    if (!ok) throw new SubtitleUpdateError("not_installed");
  }
  // Saved when this is called again, because the phones weren't in step.
  core.attempt = { ...attempt, sourceRevision: attempt.revision ?? attempt.sourceRevision };
  if (!core.recoveryAccess(attempt)) {
    // The resync has to wait for the connection, but cues that are sent first must already name the new revision.
    await options.finish(noticeOf(attempt));
    return;
  }

  const ownerBefore = ownerKey(core);
  const areInStep = await options.finish(noticeOf(attempt));
  if (!areInStep || ownerKey(core) !== ownerBefore) {
    // Outputs and phones have the corrected script. The show continues while the phones are moved to its cue.
    core.change({ applying: false, progress: null, ...applied });
    throw new SubtitleUpdateError("phones_not_in_step");
  }
  await core.close(applied);
}

/** Describes the attempt's correction in the form that the package sync and the control session expect. */
export function noticeOf({ scope, generation, revision = 0 }: SubtitleAttempt): ContentUpdateNotice {
  return {
    jobId: scope.split(":")[1] ?? "",
    deploymentGeneration: generation,
    contentRevision: revision,
    updatedAt: new Date().toISOString(),
  };
}

function ownerKey({ options }: SubtitleUpdateCore): string {
  const lease = options.access()?.lease.lease;
  return `${lease?.generation} ${lease?.leaseId}`;
}
