import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import type { QlabDozCueSource } from "@lanternquill/runtime-client/qlab/control-map";
import { dispatchOperatorAction } from "../../show/actions/dispatcher";
import { activationBlocked, qlabPreparationLocked } from "../../show/locks";
import type { ShowState } from "../../show/show-state";
import type { QlabInputContext } from "../go-input/input-context";
import type { QlabCueDispatch } from "../go-input/input-session";
import type { VerifiedCueSource } from "./authoring";

/** Names the revision of the open show. */
export function showIdentity({ activePackage }: ShowState): string | null {
  if (!activePackage) return null;
  const { packageId, source } = activePackage.verified.manifest;
  return [packageId, source.jobId, source.revisionId].join(":");
}

export function mayPrepareQlab(show: ShowState): boolean {
  return !qlabPreparationLocked(show) && show.packageAdmission.isValid();
}

/** The show as QLab's GOs see it. */
export function qlabInputContext(
  show: ShowState,
  verified: VerifiedCueSource | null,
  { qlabEnabled, confirmedCueSet }: Pick<QlabInputContext, "qlabEnabled" | "confirmedCueSet">,
): QlabInputContext {
  const { activePackage, showLive, projectionState, packageAdmission, dozAccess } = show;
  const source = activePackage?.verified.manifest.source;
  return {
    packageReady:
      !activationBlocked(show) &&
      (activePackage?.cacheReady ?? false) &&
      // A show that is live goes on when its package runs out.
      (showLive || packageAdmission.isValid()) &&
      !show.quitDraining,
    cueSources: activePackage ? cueSources(activePackage.verified.cues.cues) : [],
    showId: source?.showId ?? null,
    jobId: source?.jobId ?? null,
    sourceRevisionId: source?.revisionId ?? null,
    sourcePayloadChecksum: verified?.sourcePayloadChecksum ?? null,
    sourceIdentityKeyV2: verified?.sourceIdentityKeyV2 ?? null,
    revisionLabel: verified?.revisionLabel ?? null,
    qlabEnabled,
    confirmedCueSet,
    showLive,
    blackout: projectionState.blackoutActive,
    dozAdmission: dozAccess.snapshot(),
  };
}

/** By the show's own list of cues, which is never changed: every check of a GO asks for them. */
const knownSources = new WeakMap<readonly ShowPackageCueV1[], readonly QlabDozCueSource[]>();

function cueSources(cues: readonly ShowPackageCueV1[]): readonly QlabDozCueSource[] {
  const sources =
    knownSources.get(cues) ??
    cues.map(({ lineId, cueNumber, kind }, targetIndex) => {
      const number = cueNumber || String(targetIndex + 1);
      return {
        targetIndex,
        lineId,
        stableCueKey: `line:${lineId}`,
        cueNumber: number,
        type: kind,
        label: `Cue ${number}`,
      };
    });
  knownSources.set(cues, sources);
  return sources;
}

/** Steps the show to the caption of a GO. False when by now it is not the show that the GO was accepted for. */
export async function stepShow(
  show: ShowState,
  dispatch: QlabCueDispatch,
  isCurrent: (dispatch: QlabCueDispatch) => boolean,
): Promise<boolean> {
  const { targetIndex, lineId, jobId, showId, sourceRevisionId } = dispatch;
  const { manifest, cues } = show.activePackage?.verified ?? {};
  const source = manifest?.source;
  const isSameShow =
    source?.jobId === jobId && source.showId === showId && source.revisionId === sourceRevisionId;
  if (!isSameShow || !isCurrent(dispatch) || cues?.cues[targetIndex]?.lineId !== lineId) return false;
  return (await dispatchOperatorAction(show, { type: "jump", sequence: targetIndex }, "qlab")).ok;
}

/** QLab gives one line after the other, so the line before is not shown beside it. */
export async function prepareTimeline(show: ShowState): Promise<boolean> {
  const action = { type: "set_show_previous_line", active: false };
  return (await dispatchOperatorAction(show, action, "qlab_prepare")).ok;
}
