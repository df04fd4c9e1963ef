import type { QlabAuthoringTargetSummary } from "../../../../common/qlab/authoring-records";
import { qlabActionFailureMessage, qlabDiscoveryMessage } from "../../../../common/texts/qlab-messages";
import { qlabPageCopy } from "../../../../common/texts/qlab-page-copy";
import type { PageAccess } from "../page-access";
import type { QlabView } from "../page-view";
import { checkPlacement } from "../placement/check-placement";
import { updateBesideNew, updatePlaced } from "./update-captions";

/** Sends the selected captions. New ones go to the selected position in QLab, and existing ones are updated. */
export async function sendSelected(page: PageAccess): Promise<void> {
  const { placedKeys, newKeys } = page.view;
  if (newKeys.length === 0) return updatePlaced(page, placedKeys);
  page.beginTurn();
  await page.run(async () => {
    const { locale } = page.view;
    const failure = await createCaptions(page, newKeys);
    if (failure !== null) return failure;

    const result = await updateBesideNew(page, newKeys.length, placedKeys);
    return page.view.cancelling ? qlabActionFailureMessage(locale, "execute", "cancelled") : result;
  });
}

/** Creates captions in QLab. Returns null, or a message if it failed. */
async function createCaptions(page: PageAccess, keys: readonly string[]): Promise<string | null> {
  const { qlab, view } = page;
  const { locale, chosenWorkspace } = view;
  const cancelled = () => qlabActionFailureMessage(locale, "prepare", "cancelled");

  await qlab.clearDrag();
  const discovery = await qlab.discoverTargets();
  if (page.view.cancelling) return cancelled();
  if (discovery.status !== "available") {
    page.change({ discovery });
    return qlabDiscoveryMessage(locale, discovery);
  }
  const target = destination(
    discovery.targets.filter(({ workspaceUniqueId }) => workspaceUniqueId === chosenWorkspace?.id),
  );
  if (!target) return qlabPageCopy(locale).sendNeedsAnchor;

  const { preview, ...prepared } = await qlab.prepare(prepareRequest(view, keys, target));
  if (!prepared.ok || !preview) {
    const { code, diagnosticCode, reason } = prepared;
    return qlabActionFailureMessage(locale, "prepare", code, diagnosticCode, reason);
  }
  if (page.view.cancelling) {
    await qlab.cancel(preview.planId);
    return cancelled();
  }
  const { ok, code, diagnosticCode, reason, result } = await qlab.execute(preview.planId);
  if (ok && result?.status === "completed") return null;
  // Some captions may have been written before the failure.
  await checkPlacement(page);
  return qlabActionFailureMessage(locale, "execute", code, diagnosticCode, reason);
}

/** After the selected cue in QLab, or into an empty cue list. */
function destination(targets: readonly QlabAuthoringTargetSummary[]): QlabAuthoringTargetSummary | undefined {
  return (
    targets.find(({ selectedAnchorUniqueId }) => selectedAnchorUniqueId !== null) ??
    targets.find(({ parentCueUniqueId, cueCount }) => parentCueUniqueId === null && cueCount === 0)
  );
}

export function prepareRequest(
  { show, options }: QlabView,
  keys: readonly string[],
  target: QlabAuthoringTargetSummary,
) {
  if (!show) throw new Error("No show is open.");
  const { workspaceUniqueId, cueListUniqueId, parentCueUniqueId, selectedAnchorUniqueId } = target;
  return {
    normalWorkspaceConfirmed: true,
    packageId: show.packageId,
    expectedSourceRevisionId: show.revisionId,
    selectedStableCueKeys: keys,
    options,
    target: {
      workspaceUniqueId,
      cueListUniqueId,
      parentCueUniqueId,
      anchorCueUniqueId: selectedAnchorUniqueId,
      placement: selectedAnchorUniqueId === null ? "end" : "after",
    },
  } as const;
}
