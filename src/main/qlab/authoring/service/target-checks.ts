/*
 * Stands between the authoring steps and the QLab adapter, and turns what the adapter reports into
 * failures that an operator can read. Targets are listed first, then a stored target is looked up
 * in that list, then its contents are read and validated. A separate check scans the whole
 * workspace for captions of the same job before more are placed. No state is kept here, so each
 * answer is only as recent as the adapter call behind it.
 */
import type {
  QlabAuthoringTarget,
  QlabAuthoringTargetSummary,
} from "../../../../common/qlab/authoring-records";
import type { ImportedPackage } from "../../../packages/imported-package";
import { AuthoringFailure } from "../placement/authoring-failure";
import { indexOwnedQlabGroups } from "../placement/owned-cues";
import { AUTOMATION_DENIED_MESSAGE } from "../reading/discover-targets";
import type { ReadTargetOptions } from "../reading/read-target";
import {
  type QlabAuthoringTargetReadback,
  QlabAuthoringTargetReadbackSchema,
} from "../reading/readback-records";
import { QlabAutomationError } from "../scripts/automation-error";
import { codeOf } from "./action-result";
import type { AuthoringContext } from "./authoring-context";
import type { QlabLocalExport } from "./local-export";
import { findTargetHazard } from "./target-safety";

/** Lists the possible targets, and converts errors into messages for the operator. */
export async function discoverTargetsSafe({
  adapter,
}: Pick<AuthoringContext, "adapter">): Promise<readonly QlabAuthoringTargetSummary[]> {
  const { status, targets, message, diagnosticCode } = await adapter.discoverTargets();
  if (status !== "available") {
    // Only a denied permission keeps its own code, because the operator has to solve it
    // differently. Each other status becomes `target_unavailable`, and the adapter's diagnostic
    // code survives in the cause.
    const code = status === "automation_denied" ? status : "target_unavailable";
    const cause = new QlabAutomationError("failed", diagnosticCode);
    throw new AuthoringFailure(code, message ?? "QLab is not available.", cause);
  }
  return targets;
}

/** Finds the target among those that QLab has now. Returns a failure if it can't take captions. */
export function findPlace(
  targets: readonly QlabAuthoringTargetSummary[],
  target: QlabAuthoringTarget,
): QlabAuthoringTargetSummary | AuthoringFailure {
  // A target with placement "end" also matches the entry of the cue list itself, whose parent is
  // null. With parent "G1" and "end", such an entry in the same workspace and list is enough. With
  // another placement, only an entry with parent "G1" matches.
  const place = targets.find(
    ({ workspaceUniqueId, cueListUniqueId, parentCueUniqueId }) =>
      workspaceUniqueId === target.workspaceUniqueId &&
      cueListUniqueId === target.cueListUniqueId &&
      (parentCueUniqueId === target.parentCueUniqueId ||
        (target.placement === "end" && parentCueUniqueId === null)),
  );
  if (!place) {
    return new AuthoringFailure(
      "target_changed",
      "The selected QLab workspace or cue list is no longer available.",
    );
  }
  // Check this here to give the operator a clear reason. `readTarget` would only fail.
  const hazard = findTargetHazard(place);
  // The failure is returned, not thrown, as for a missing place above. The caller has to tell the
  // two result types apart before using the place.
  return hazard === null
    ? place
    : new AuthoringFailure("target_unavailable", hazard, undefined, "not_editable");
}

const READ_FAILURES = {
  automation_denied: AUTOMATION_DENIED_MESSAGE,
  target_changed: "The QLab target changed. Review it and prepare again.",
  target_unavailable: "QLab is not available.",
} as const;

/** Reads the target, and converts errors into messages for the operator. */
export async function readTargetSafe(
  { adapter }: Pick<AuthoringContext, "adapter">,
  target: QlabAuthoringTarget,
  jobId: string,
  options?: ReadTargetOptions,
): Promise<QlabAuthoringTargetReadback> {
  try {
    // Parsing happens inside the `try`, so a readback of the wrong shape ends in the `catch` like
    // a failed read, and gets the general code "failed".
    return QlabAuthoringTargetReadbackSchema.parse(await adapter.readTarget(target, jobId, options));
  } catch (error) {
    if (error instanceof AuthoringFailure) throw error;
    if (!(error instanceof QlabAutomationError)) {
      throw new AuthoringFailure("failed", "QLab target readback failed.", error);
    }
    // The code also selects the message, so a new code that can arrive here needs its own entry in
    // `READ_FAILURES`.
    const code = codeOf(error, "target_unavailable");
    throw new AuthoringFailure(code, READ_FAILURES[code], error);
  }
}

/** Prevents a second copy of a caption in the workspace. With `onlyNew`, none of the captions may exist there yet. */
export async function assertNoOtherCopy(
  context: AuthoringContext,
  active: ImportedPackage,
  { jobId, selectedRows }: QlabLocalExport,
  target: QlabAuthoringTarget,
  { onlyNew = false } = {},
): Promise<void> {
  const scan = await context.adapter.scanWorkspace(target.workspaceUniqueId, jobId);
  // The scan takes time, and another show may have been opened meanwhile. Without this check, the
  // rows of the old show would be compared and the caller would carry on with them.
  if (!context.mayAuthor(active)) {
    throw new AuthoringFailure("source_changed", "The active show changed during the QLab scan.");
  }
  const placed = indexOwnedQlabGroups(scan, jobId);
  const isElsewhere = selectedRows.some(({ stableCueKey }) => {
    const [cue, ...copies] = placed.get(stableCueKey ?? "") ?? [];
    // A caption with no group in the scan passes. One group in list L1 under G1 passes for the
    // target L1/G1, but conflicts for L1 with a null parent. Two groups conflict even if both are
    // in the target, and with `onlyNew` a single one conflicts wherever it is.
    return (
      cue !== undefined &&
      (onlyNew ||
        copies.length > 0 ||
        cue.cueListUniqueId !== target.cueListUniqueId ||
        cue.parentCueUniqueId !== target.parentCueUniqueId)
    );
  });
  if (isElsewhere) {
    throw new AuthoringFailure(
      "conflict",
      "A selected subtitle is already placed elsewhere in this workspace. Refresh and update it in place.",
    );
  }
}
