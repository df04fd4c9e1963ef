/*
 * Brings the captions of a workspace up to date where they are. An inspection first tells which
 * captions are outdated and where they are, then these are grouped by location, and each group is
 * prepared and executed as a plan of its own, one after the other. Captions that left the show or
 * lost their text are retired last, and only if the whole show was requested. The first problem
 * ends the run, and the result still tells how many captions were completed by then.
 */
import type {
  QlabAuthoringTarget,
  QlabUpdatePlacedRequest,
  QlabUpdatePlacedResult,
} from "../../../../common/qlab/authoring-records";
import type { QlabAuthoringActionResult } from "../../../../common/qlab/window-contract";
import type { ImportedPackage } from "../../../packages/imported-package";
import { isPackageReady, packageNotReady } from "../service/admission";
import type { AuthoringContext } from "../service/authoring-context";
import { inspectPlacement, type PlacementInspection } from "./inspect-placement";
import { retireCaptions } from "./retire-captions";

/** Sends selected captions to a cue list or Group. */
export type CaptionSender = {
  /**
   * The preview in its result carries the plan id that `execute` and `cancel` take.
   */
  readonly prepare: (request: unknown) => Promise<QlabAuthoringActionResult>;
  readonly execute: (planId: string) => Promise<QlabAuthoringActionResult>;
  readonly cancel: (planId: string) => void;
};

type Stop = Pick<QlabAuthoringActionResult, "code" | "diagnosticCode" | "message" | "reason">;

/** Updates the captions of a workspace without moving them. */
export async function updatePlacedCues(
  context: AuthoringContext,
  send: CaptionSender,
  request: QlabUpdatePlacedRequest,
  /** Number of captions that were dragged in and have just been completed. */
  receivedCount: number,
): Promise<QlabUpdatePlacedResult> {
  const active = context.options.activePackage();
  if (!isPackageReady(active)) {
    const { code, message } = packageNotReady();
    return stopped({ code, message }, 0);
  }
  // Comes before the inspection, so that the scan sees the workspace as the cleanup left it.
  if (context.mayAuthor(active)) await context.adapter.cleanUp();
  let inspection: PlacementInspection;
  try {
    inspection = await inspectPlacement(context, request.workspaceUniqueId, request.options);
  } catch (error) {
    const failure = context.failureResult(error);
    return stopped({ ...failure, message: failure.message || "QLab could not be read." }, 0);
  }
  // Null means all captions, whereas an empty list gives an empty set and so selects none.
  const wanted = request.keys && new Set(request.keys);
  const isWanted = (key: string) => wanted === null || wanted.has(key);
  // A duplicate blocks the update only if it was requested. The check runs before the first plan,
  // so no caption is updated when it fails.
  if (inspection.rows.some(({ stableCueKey, state }) => state === "duplicate" && isWanted(stableCueKey))) {
    return stopped({ code: "conflict", message: "Resolve duplicate QLab cues before updating." }, 0);
  }
  // Each stop from here on reports this running total. With 2 received captions and 5 updated in
  // the first place, a stop in the second reports 7.
  let updated = receivedCount;
  for (const place of placesToUpdate(inspection, request, isWanted)) {
    const outcome = await updatePlace(send, active, request, place);
    if (typeof outcome !== "number") return stopped(outcome, updated);
    updated += outcome;
  }
  // Skipped for a selection of captions, and also when settings are overwritten. The inspection
  // only supplies a count, so `retireCaptions` scans again to find the cues themselves.
  if (request.keys === null && !request.overwriteSettings && inspection.removedCount) {
    try {
      updated += await retireCaptions(context, active, request);
    } catch (error) {
      return stopped(context.failureResult(error), updated);
    }
  }
  return { ok: true, code: "ok", updated, message: null };
}

/**
 * Carries the count along with the reason, because captions updated before the stop are not rolled
 * back. The optional fields are left out when empty, while a missing message becomes null.
 */
export function stopped(
  { code, diagnosticCode, message, reason }: Stop,
  updated: number,
): QlabUpdatePlacedResult {
  return {
    ok: false,
    code,
    ...(diagnosticCode && { diagnosticCode }),
    ...(reason && { reason }),
    updated,
    message: message ?? null,
  };
}

/**
 * One cue list, or one Group in it, with the keys to update there. A plan has a single target, so
 * captions in different places can't share one.
 */
type PlaceToUpdate = {
  readonly cueListUniqueId: string;
  readonly parentCueUniqueId: string | null;
  readonly keys: string[];
};

/** The captions that need an update, grouped by their cue list or Group. */
function placesToUpdate(
  { rows, locations, revisionConfirmed }: PlacementInspection,
  { overwriteSettings }: QlabUpdatePlacedRequest,
  isWanted: (key: string) => boolean,
): readonly PlaceToUpdate[] {
  const places = new Map<string, PlaceToUpdate>();
  for (const { stableCueKey, state } of rows) {
    const location = locations.get(stableCueKey);
    // If GOs can't move the show, all captions need a new identity, even those with a current text.
    const isDue = overwriteSettings || state === "outdated" || !revisionConfirmed;
    // Missing and duplicate captions have no location, so they are skipped here whatever their
    // state or the settings ask for.
    if (!location || !isDue || !isWanted(stableCueKey)) continue;
    const { cueListUniqueId, parentCueUniqueId } = location;
    // The separator keeps the two ids apart, since "ab" with "c" and "a" with "bc" would otherwise
    // give the same name. A caption directly in the cue list has no parent id.
    const name = `${cueListUniqueId}\u001f${parentCueUniqueId ?? ""}`;
    const place = places.get(name) ?? { cueListUniqueId, parentCueUniqueId, keys: [] };
    place.keys.push(stableCueKey);
    places.set(name, place);
  }
  return [...places.values()];
}

/** Returns the number of updated captions, or why the update stopped. */
async function updatePlace(
  send: CaptionSender,
  { verified }: ImportedPackage,
  { workspaceUniqueId, options, normalWorkspaceConfirmed, overwriteSettings }: QlabUpdatePlacedRequest,
  { keys, ...place }: PlaceToUpdate,
): Promise<number | Stop> {
  const { packageId, source } = verified.manifest;
  const target: QlabAuthoringTarget = {
    workspaceUniqueId,
    ...place,
    anchorCueUniqueId: null,
    placement: "end",
  };
  // The revision id is that of the package taken at the start of the update. All places are thus
  // prepared for the same revision, even if another show is opened between two of them.
  const prepared = await send.prepare({
    packageId,
    expectedSourceRevisionId: source.revisionId,
    normalWorkspaceConfirmed,
    selectedStableCueKeys: keys,
    options,
    target,
    ...(overwriteSettings !== undefined && { overwriteSettings }),
  });
  const { preview } = prepared;
  // "create" means that a caption was deleted since the inspection. This check comes first, because such a plan may
  // also be blocked.
  if (preview && preview.counts.create > 0 && prepared.code !== "target_unavailable") {
    // The plan is dropped, because executing it would add a caption, and this update only changes
    // those already placed.
    send.cancel(preview.planId);
    const message = "A placed cue disappeared. Refresh before updating again.";
    return { code: "target_changed", message };
  }
  if (!prepared.ok || !preview) return prepared;
  const { result, ...executed } = await send.execute(preview.planId);
  // Both the action and its result have to report success. Only then does the completed count go
  // into the caller's total.
  if (executed.ok && result?.status === "completed") return result.counts.completed;
  // The message of the result is preferred to the general one of the action.
  return { ...executed, message: result?.message ?? executed.message };
}
