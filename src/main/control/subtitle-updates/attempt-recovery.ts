import type { ContentUpdateNotice } from "../../show/services/phone-texts";
import { askRegions } from "./regional-pass";
import type { SubtitleAttempt } from "./subtitle-receipt";
import type { SubtitleUpdateCore } from "./subtitle-update-core";

/**
 * Finishes an attempt or takes it back, from wherever it was left. Only what the control targets say now decides:
 * after a crash nobody else knows how far it came. Fails when it has to be tried again.
 */
export async function recoverAttempt(core: SubtitleUpdateCore, attempt: SubtitleAttempt): Promise<void> {
  if (attempt.phase === "activated") return finishActivated(core, attempt);
  const activated = await settlePending(core, attempt);
  if (activated) await finishActivated(core, activated);
}

/** Gives the attempt when the phones have gone over to the corrected texts; null when nothing is left to do now. */
async function settlePending(
  core: SubtitleUpdateCore,
  attempt: SubtitleAttempt,
): Promise<SubtitleAttempt | null> {
  const { options } = core;
  const isWanted = core.recoveryAccess(attempt) && core.isSameOwner(attempt) && options.safe();
  if (!isWanted && !attempt.cancelRequired) await core.save({ ...attempt, cancelRequired: true });
  const current = core.attempt ?? attempt;
  if (!core.recoveryAccess(current)) return null;

  core.change({ applying: true, progress: "recovering" });
  const { packageRevision, revision, sourceRevision, id, owner } = current;
  const action = packageRevision && !current.cancelRequired ? "activate" : "cancel";
  const replies = await askRegions(core, current, action);
  const areAll = (status: "applied" | "retained", contentRevision: number | undefined) =>
    replies.every((reply) => reply.status === status && reply.contentRevision === contentRevision);
  // An earlier activation may have gone through although its answer was lost.
  if (packageRevision && areAll("applied", revision)) return { ...current, phase: "activated" };

  const isStageOld = owner !== null || options.activeRevision() !== packageRevision;
  // Other texts have come to the phones since, and no region knows the correction any more.
  const isHistory = replies.every(
    ({ status, pendingId, contentRevision }) =>
      status === "retained" && pendingId !== id && contentRevision > sourceRevision,
  );
  const isRetained = isHistory || areAll("retained", sourceRevision);
  if (action !== "cancel" || !isRetained || !isStageOld) throw new Error("Activation unconfirmed");
  options.withdraw(noticeOf(current));
  await core.close({
    pending: isHistory ? null : { id, expectedVersion: sourceRevision, applying: false },
    outcome: { status: "retained", pendingId: id },
  });
  return null;
}

/** The phones show the corrected texts, so the stage must, too. */
async function finishActivated(core: SubtitleUpdateCore, attempt: SubtitleAttempt): Promise<void> {
  const { options } = core;
  await core.save(attempt);
  const access = options.access();
  if (access) core.accessFor(attempt);
  const { packageRevision, scope } = attempt;
  if (!packageRevision || options.activeScope() !== scope) throw new Error("Local show changed");
  if (options.activeRevision() !== packageRevision) {
    core.change({ applying: true, progress: "recovering" });
    const { ok } = await options.install(noticeOf(attempt), packageRevision);
    if (!ok) throw new Error("Subtitles not installed");
  }
  if (!core.recoveryAccess(attempt)) {
    // The rest waits for the phones. But where only the line is broken, the next cue is already one of the new texts.
    await options.finish(noticeOf(attempt));
    return;
  }

  core.change({ applying: true, progress: "recovering" });
  const ownerBefore = ownerKey(core);
  if (!(await options.finish(noticeOf(attempt)))) throw new Error("Subtitle resync unconfirmed");
  if (ownerKey(core) !== ownerBefore) throw new Error("Subtitle resync owner changed");
  await core.close({ pending: null, outcome: { status: "applied" } });
}

/** The attempt as the package sync and the control session know corrections. */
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
