import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import type { QlabDozCueSource } from "@lanternquill/runtime-client/qlab/control-map";
import { dispatchOperatorAction } from "../../show/actions/dispatcher";
import { activationBlocked, qlabPreparationLocked } from "../../show/locks";
import type { ShowState } from "../../show/show-state";
import type { QlabInputContext } from "../go-input/input-context";
import type { QlabCueDispatch } from "../go-input/input-session";
import type { VerifiedCueSource } from "./authoring";

/** Identifies the open show and its revision. */
export function showIdentity({ activePackage }: ShowState): string | null {
  if (!activePackage) return null;
  const { packageId, source } = activePackage.verified.manifest;
  return [packageId, source.jobId, source.revisionId].join(":");
}

export function mayPrepareQlab(show: ShowState): boolean {
  return !qlabPreparationLocked(show) && show.packageAdmission.isValid();
}

/** The properties of the show that decide what a GO does. */
export function qlabInputContext(
  show: ShowState,
  sourceIdentity: VerifiedCueSource | null,
  { qlabEnabled, confirmedCueSet }: Pick<QlabInputContext, "qlabEnabled" | "confirmedCueSet">,
): QlabInputContext {
  const { activePackage, showLive, projectionState, packageAdmission, dozAccess } = show;
  const source = activePackage?.verified.manifest.source;
  return {
    packageReady:
      !activationBlocked(show) &&
      (activePackage?.cacheReady ?? false) &&
      // A live show continues when its package expires.
      (showLive || packageAdmission.isValid()) &&
      !show.quitDraining,
    // Built when it is first read, because most shows run without QLab, and a long one has 100,000 cues.
    get cueSources() {
      return activePackage ? cueSources(activePackage.verified.cues.cues) : [];
    },
    showId: source?.showId ?? null,
    jobId: source?.jobId ?? null,
    sourceRevisionId: source?.revisionId ?? null,
    sourcePayloadChecksum: sourceIdentity?.sourcePayloadChecksum ?? null,
    sourceIdentityKeyV2: sourceIdentity?.sourceIdentityKeyV2 ?? null,
    revisionLabel: sourceIdentity?.revisionLabel ?? null,
    qlabEnabled,
    confirmedCueSet,
    showLive,
    blackout: projectionState.blackoutActive,
    dozAdmission: dozAccess.snapshot(),
  };
}

/** Cached by the array of cues, which never changes, because every check of a GO needs them. */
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

/**
 * Moves the show to the caption of a GO. Resolves to false if it is no longer the show for which the GO was accepted.
 */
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

/** QLab shows one line at a time, so turn off the previous line. */
export async function prepareTimeline(show: ShowState): Promise<boolean> {
  const action = { type: "set_show_previous_line", active: false };
  return (await dispatchOperatorAction(show, action, "qlab_prepare")).ok;
}
