/*
 * Puts an attempt to the show's control targets and accepts the outcome only if it belongs to the
 * attempt's deployment. `askRegions` checks access first, asks the targets in parallel and then
 * weighs replies against failures, whereas `stageInRegions` sends a single request to the central
 * service. Both take the current lease from the core and save nothing, so the attempt must be in
 * the receipt before a caller asks for a change.
 */
import type { SubtitleAttempt } from "./subtitle-receipt";
import { isTransientFailure, type RegionalReply, RegionalReplySchema } from "./subtitle-replies";
import type { SubtitleUpdateCore } from "./subtitle-update-core";
import { SubtitleUpdateError } from "./subtitle-update-error";

/** Sends an action to every control target of the show. All have to reply, unless `isEnough` accepts fewer replies. */
export async function askRegions(
  core: SubtitleUpdateCore,
  attempt: SubtitleAttempt,
  action: "read" | "activate" | "cancel",
  isEnough: (replies: readonly RegionalReply[]) => boolean = () => false,
): Promise<readonly RegionalReply[]> {
  const { lease } = core.accessFor(attempt);
  if (action === "activate") {
    // Before the download `packageRevision` is undefined, and without an open show the active
    // revision is null. The strict comparison keeps these two from counting as a match.
    const isOnStage = attempt.packageRevision === core.options.activeRevision();
    const mayActivate = core.isSameOwner(attempt) && !attempt.cancelRequired && core.isSafe({ isOnStage });
    if (!mayActivate) throw new SubtitleUpdateError("approval_outdated");
  }
  const { id: pendingId, nonce: attemptId, generation } = attempt;
  const answers = await Promise.allSettled(
    lease.targets.map(async (target) => {
      const reply = await core.options.request(lease, { action, pendingId, attemptId }, target);
      return RegionalReplySchema.parse(reply, { reportInput: true });
    }),
  );
  const replies = answers.flatMap((answer) => (answer.status === "fulfilled" ? [answer.value] : []));
  const failures = answers.flatMap((answer) => (answer.status === "rejected" ? [answer.reason] : []));
  // With three targets, two replies and one 503 go on only if `isEnough` accepts those two. A 403
  // instead of the 503 always throws, and so does any failure under the default `isEnough`.
  const mayGoOn = replies.length > 0 && failures.every(isTransientFailure) && isEnough(replies);
  if (failures.length > 0 && !mayGoOn) throw failures[0];
  // Another operator may have taken the phones meanwhile.
  if (action !== "activate") core.accessFor(attempt);
  if (
    replies.length === 0 ||
    replies.some(({ deploymentGeneration }) => deploymentGeneration !== generation)
  ) {
    throw new SubtitleUpdateError("deployment_changed");
  }
  return replies;
}

/** Stages the correction in every region that doesn't have it yet. */
export async function stageInRegions(core: SubtitleUpdateCore, attempt: SubtitleAttempt): Promise<void> {
  const { lease } = core.accessFor(attempt);
  await core.options.request(lease, { pendingId: attempt.id, regionalActivation: true });
}
