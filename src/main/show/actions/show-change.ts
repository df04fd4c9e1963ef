import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { scheduleRecoveryStateWrite } from "../recovery/recovery-state-write";
import type { ShowState } from "../show-state";
import { publishConnectedOperatorAction } from "./connected-control-actions";
import { applyReactivateAction, endOutputTest, type StageDirectionTimeline } from "./cue-action";
import { createLocalEvidenceEvent } from "./local-evidence";

// What follows a change of the show, whoever made it.

/** What the windows have drawn so far says nothing about the picture that comes now. */
export function raiseRenderRevision(show: ShowState): void {
  show.readinessTracker.invalidateViewportFit();
  show.projectionRenderRevision += 1;
}

/** Every window first, since the audience waits for it; then the change is written down. */
export function pushAndWriteDown(show: ShowState, action: DodazezevOperatorAction): void {
  show.windows.broadcastSnapshot();
  writeDown(show, action);
}

export function writeDown(show: ShowState, action: DodazezevOperatorAction): void {
  recordLocalEvidence(show, action);
  scheduleRecoveryStateWrite(show);
}

/** The operator has seen what was lost: all outputs leave the black that it left them in. */
export function endOutputRecovery(show: ShowState): void {
  show.liveLifecycle.clearRecovery();
  show.windows.clearProjectionRecovery();
}

/** The same as the operator's action "reactivate", from the projection settings. False when nobody may do so. */
export function reactivateProjection(show: ShowState): boolean {
  if (!show.activePackage || !show.dozAccess.allowsLocal()) return false;
  const { cueCount } = show.activePackage.verified.manifest;
  show.projectionState = applyReactivateAction(show.projectionState, show.showLive, cueCount);
  raiseRenderRevision(show);
  endOutputRecovery(show);
  scheduleRecoveryStateWrite(show);
  show.windows.broadcastSnapshot();
  if (show.showLive) publishPhoneState(show, { type: "reactivate" });
  return true;
}

/** Takes the settings previews off the outputs and, before a show, every other test picture as well. */
export function endOutputTests(show: ShowState): void {
  const { activePackage, projectionState, showLive, windows } = show;
  if (activePackage && !showLive && !projectionState.blackoutActive) {
    // First, or the cue beneath the previews would be seen for a moment.
    show.projectionState = endOutputTest(projectionState, activePackage.verified.manifest.cueCount);
    raiseRenderRevision(show);
    windows.broadcastSnapshot();
  }
  windows.clearProjectionSettingsPreviews();
}

/** The look of one output has changed, so what was rehearsed on it counts no more. */
export function outputLookChanged(show: ShowState, outputId: ProjectionOutputId): void {
  show.readinessTracker.invalidateOutput(outputId);
  show.projectionRenderRevision += 1;
  show.windows.broadcastSnapshot();
}

/** Keeps an action for the cloud's books when the phones could not be told of it. */
export function recordLocalEvidence(show: ShowState, action: DodazezevOperatorAction): void {
  if (!show.activePackage) return;
  const { manifest, cues } = show.activePackage.verified;
  const event = createLocalEvidenceEvent({
    action,
    state: show.projectionState,
    source: manifest.source,
    phoneStatus: show.services.connectedControl.snapshot().status,
    cues: cues.cues,
  });
  if (event) show.pendingOfflineEvidence = [...show.pendingOfflineEvidence, event];
}

export function publishPhoneState(show: ShowState, action: DodazezevOperatorAction): void {
  const { activePackage, projectionState } = show;
  const shownCue = activePackage?.verified.cues.cues[projectionState.localProjectionIndex ?? -1];
  publishConnectedOperatorAction({
    session: show.services.connectedControl,
    action,
    projectionState,
    lineId: shownCue?.lineId ?? null,
  });
}

/** By the show's own list of cues, which is never changed: a step must not walk through the whole show. */
const timelines = new WeakMap<readonly ShowPackageCueV1[], StageDirectionTimeline>();

export function stageDirectionTimeline(cues: readonly ShowPackageCueV1[]): StageDirectionTimeline {
  const timeline =
    timelines.get(cues) ?? cues.map(({ kind }) => ({ isStageDirection: kind === "stage_direction" }));
  timelines.set(cues, timeline);
  return timeline;
}
