/*
 * Carries out what the operator asks of QLab: finding workspaces, inspecting and updating placed
 * captions, listing Stages, and preparing or sending cues. Each function takes the shared
 * workspace service, checks whether the work may begin, and hands the real work to the service's
 * parts. Results that take time are checked again after the await, because the show can change
 * meanwhile. Updating and sending share one path that withdraws the confirmation of the captions
 * first, while preparing only builds a plan and leaves that confirmation alone.
 */
import {
  type QlabAuthoringDiscovery,
  type QlabAuthoringPrepareRequest,
  type QlabPlacementStatus,
  QlabPlacementStatusSchema,
  type QlabUpdatePlacedRequest,
  type QlabUpdatePlacedResult,
} from "../../../common/qlab/authoring-records";
import { QLAB_LINK_FOLDER_REQUIRED } from "../../../common/qlab/link-folder";
import type {
  QlabAuthoringActionResult,
  QlabInspectRequest,
  QlabStageList,
} from "../../../common/qlab/window-contract";
import type { QlabWorkspaceService } from "./workspace-service";

// The operator's requests for captions in QLab.

export async function discoverQlab(service: QlabWorkspaceService): Promise<QlabAuthoringDiscovery> {
  const failed = (message: string): QlabAuthoringDiscovery => ({
    checkedAt: new Date().toISOString(),
    status: "failed",
    targets: [],
    message,
  });
  if (!service.platformSupported) return failed("QLab authoring is available on macOS only.");
  // The folder is asked for only when the link isn't ready. Declining it, or a show that changes
  // during the choice, ends in the same failed discovery with an empty target list.
  if (!service.link.ready && !(await chooseLinkFolder(service))) return failed(QLAB_LINK_FOLDER_REQUIRED);
  return service.authoring.discoverTargets(true);
}

async function chooseLinkFolder(service: QlabWorkspaceService): Promise<boolean> {
  if (!service.canChooseLink()) return false;
  await service.input.disconnect();
  // The receiver is looked at after the disconnect has finished. If it is still busy then, the
  // choice is given up before anything is invalidated.
  if (service.input.snapshot().receiver === "busy") return false;
  service.invalidate("receiver_locator_changed");
  // Taken after the invalidation, so that the choice is compared with the state that follows it.
  // Both conditions are evaluated when the link calls back, not when the choice begins.
  const isCurrent = service.fence();
  const isChosen = await service.link.ensure(() => service.canChooseLink() && isCurrent());
  if (isChosen) service.emit();
  return isChosen;
}

/** Returns null when another show was opened or the cues are being changed meanwhile. */
export async function inspectPlacement(
  service: QlabWorkspaceService,
  { workspaceUniqueId, options }: QlabInspectRequest,
): Promise<QlabPlacementStatus | QlabAuthoringActionResult | null> {
  if (!mayBegin(service)) {
    return { ...NOT_READY, diagnosticCode: "DODAZEZEV_QLAB_ACTION_NOT_READY" };
  }
  const isCurrent = service.fence();
  // Cleared before QLab is read, so an inspection that fails or is overtaken leaves the captions
  // unconfirmed.
  service.cueSet.clear();
  try {
    const placement = await service.authoring.inspectPlacement(workspaceUniqueId, options);
    if (!isCurrent() || service.isAuthoring) return null;
    service.cueSet.inspected(workspaceUniqueId, placement.revisionConfirmed);
    service.emit();
    const { checkedAt, rows, removedCount, editable } = placement;
    // The listed fields leave out `revisionConfirmed`, which only the cue set needs. A placement
    // that doesn't fit the schema throws here and becomes a failure result like any error from
    // QLab.
    return QlabPlacementStatusSchema.parse({ workspaceUniqueId, checkedAt, rows, removedCount, editable });
  } catch (error) {
    return service.authoring.failureResult(error);
  }
}

const MAX_STAGES = 200;

export async function listStages(
  service: QlabWorkspaceService,
  workspaceUniqueId: string,
): Promise<QlabStageList> {
  if (!mayBegin(service)) return { status: "unavailable" };
  try {
    const { workspacePath, documentModified } = await service.savedWorkspaces.readIdentity(workspaceUniqueId);
    if (workspacePath === null || documentModified) return { status: "unsaved" };
    // The show may have gone live meanwhile. No GO would count while the file is read.
    if (!mayBegin(service)) return { status: "unavailable" };
    const names = await service.exclusive(() =>
      service.savedWorkspaces.readStageNames(workspacePath, workspaceUniqueId),
    );
    // Repeated names are removed before the list is cut. With 250 names of which 60 are repeats,
    // 190 remain and none is lost to the limit.
    return { status: "ok", stages: [...new Set(names)].slice(0, MAX_STAGES) };
  } catch {
    // The page offers a text field for the Stage instead.
    return { status: "unavailable" };
  }
}

export async function updatePlaced(
  service: QlabWorkspaceService,
  request: QlabUpdatePlacedRequest,
): Promise<QlabUpdatePlacedResult> {
  service.clearDrag();
  // The drag has already been ended at this point, even when the update is then refused.
  if (!mayBegin(service)) return { ...NOT_READY, updated: 0, message: null };
  return changeCues(service, () => service.authoring.updatePlaced(request));
}

export async function prepareCues(
  service: QlabWorkspaceService,
  request: QlabAuthoringPrepareRequest,
): Promise<QlabAuthoringActionResult> {
  // Checked before the drag is cleared, because clearing it would discard the check of captions
  // that were just dropped.
  if (service.isAuthoring || service.nativeDrag.state.status === "verifying") return NOT_READY;
  service.clearDrag();
  return service.exclusive(() => service.authoring.prepare(request));
}

export async function sendCues(
  service: QlabWorkspaceService,
  planId: string,
): Promise<QlabAuthoringActionResult> {
  service.clearDrag();
  return changeCues(service, () => service.authoring.execute(planId));
}

const NOT_READY = { ok: false, code: "not_ready" } as const;

function mayBegin(service: QlabWorkspaceService): boolean {
  return service.canPrepare() && !service.isAuthoring;
}

/** After a change, QLab's captions must be checked again before a GO can move the show. */
async function changeCues<Result>(
  service: QlabWorkspaceService,
  work: () => Promise<Result>,
): Promise<Result> {
  // The confirmation goes before the work starts, so no GO relies on captions that are being
  // rewritten. The scan is allowed again because workspaces that were already read may now hold
  // other cues.
  service.cueSet.clear();
  service.cueSet.allowScan();
  const result = await service.exclusive(work);
  service.reconcile();
  return result;
}
