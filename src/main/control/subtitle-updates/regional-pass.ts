import type { SubtitleAttempt } from "./subtitle-receipt";
import { isTransientFailure, type RegionalReply, RegionalReplySchema } from "./subtitle-replies";
import type { SubtitleUpdateCore } from "./subtitle-update-core";
import { SubtitleUpdateError } from "./subtitle-update-error";

/** Asks every control target of the show, or moves it. All have to answer, unless there is nothing to lose. */
export async function askRegions(
  core: SubtitleUpdateCore,
  attempt: SubtitleAttempt,
  action: "read" | "activate" | "cancel",
): Promise<readonly RegionalReply[]> {
  const { lease } = core.accessFor(attempt);
  if (action === "activate") {
    const mayActivate = core.isSameOwner(attempt) && !attempt.cancelRequired && core.options.safe();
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
  // Texts that never came to this station were activated nowhere, so an unreachable target has nothing to tell.
  const isHarmless =
    action === "cancel" &&
    !attempt.packageRevision &&
    replies.length > 0 &&
    failures.every(isTransientFailure);
  if (failures.length > 0 && !isHarmless) throw failures[0];
  // The phones may have gone to another operator meanwhile.
  if (action !== "activate") core.accessFor(attempt);
  if (
    replies.length === 0 ||
    replies.some(({ deploymentGeneration }) => deploymentGeneration !== generation)
  ) {
    throw new SubtitleUpdateError("deployment_changed");
  }
  return replies;
}
