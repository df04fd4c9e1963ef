import type { QlabAuthoringTarget } from "../../../../common/qlab/authoring-records";
import { AuthoringFailure } from "../placement/authoring-failure";
import { admitRequest, exportSelection } from "../service/admission";
import type { AuthoringContext } from "../service/authoring-context";
import type { QlabLocalExport } from "../service/local-export";
import { assertNoOtherCopy, discoverTargetsSafe, findPlace, readTargetSafe } from "../service/target-checks";

/** Captions that may be dragged into QLab. */
export type QlabExportSelection = Pick<
  QlabLocalExport,
  "packageId" | "sourceRevisionId" | "manifest" | "selectedRows"
> & { readonly target: QlabAuthoringTarget };

/**
 * Checks that the captions may be dragged to the target. A drag only creates cues, so none of these captions
 * may exist in QLab yet.
 */
export async function prepareSelection(
  context: AuthoringContext,
  requested: unknown,
): Promise<QlabExportSelection> {
  const admitted = admitRequest(context, requested);
  if (admitted instanceof AuthoringFailure) throw admitted;
  const { request, active } = admitted;
  const localExport = exportSelection(context, request, active);
  const { packageId, sourceRevisionId, manifest, selectedRows, jobId } = localExport;
  const { target } = request;
  const place = findPlace(await discoverTargetsSafe(context), target);
  if (place instanceof AuthoringFailure) throw new AuthoringFailure("target_changed", place.message);
  await readTargetSafe(context, target, jobId, { targetOnly: true });
  await assertNoOtherCopy(context, active, localExport, target, { onlyNew: true });
  context.attest(target, active);
  return { packageId, sourceRevisionId, manifest, selectedRows, target };
}
