import type { ProjectionOutputId } from "@lanternquill/projection-core/session/scope";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { ShowPackageCueV1 } from "@lanternquill/projection-core/show-package/documents";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { configuredOutputModels } from "../configured-outputs";
import { onView } from "../locks";
import { scheduleRecoveryStateWrite } from "../recovery/recovery-state-write";
import type { ShowState } from "../show-state";
import { publishConnectedOperatorAction } from "./connected-control-actions";
import { applyReactivateAction, endOutputTest, type StageDirectionTimeline } from "./cue-action";
import { createLocalEvidenceEvent } from "./local-evidence";

// Functions that change the show, with everything that must follow such a change.

/**
 * Changes what the outputs show, and whether the show is live. The caller then updates the windows and saves the change.
 */
export function applyProjection(show: ShowState, next: ProjectionV1State): void {
  replaceProjectionState(show, next);
  protectShow(show);
  // The windows' reports about the earlier picture no longer count.
  show.readinessTracker.invalidateViewportFit();
  advanceRenderRevision(show);
}

/**
 * Keeps the displays awake and asks before quitting, as long as the audience can see the outputs. Call this when a window
 * was opened or closed.
 */
export function protectShow(show: ShowState): void {
  show.liveLifecycle.setLive(onView(show));
}

/**
 * The window, the display or the look of one output has changed. The output has to be rehearsed again, and its reports
 * about the earlier picture no longer count. The caller then updates the windows.
 */
export function outputChanged(show: ShowState, outputId: ProjectionOutputId): void {
  show.readinessTracker.invalidateOutput(outputId);
  advanceRenderRevision(show);
}

/** Changes an option that only the controller window shows. */
export function applyConsoleOption(show: ShowState, next: ProjectionV1State): void {
  replaceProjectionState(show, next);
  show.windows.broadcastControllerSnapshot();
}

function replaceProjectionState(
  record: { projectionState: ProjectionV1State },
  next: ProjectionV1State,
): void {
  record.projectionState = next;
}

function advanceRenderRevision(record: { projectionRenderRevision: number }): void {
  record.projectionRenderRevision += 1;
}

/** Updates every window first, because the audience waits for it, and then saves the change. */
export function pushAndSave(show: ShowState, action: DodazezevOperatorAction): void {
  show.windows.broadcastSnapshot();
  saveChange(show, action);
}

export function saveChange(show: ShowState, action: DodazezevOperatorAction): void {
  recordLocalEvidence(show, action);
  scheduleRecoveryStateWrite(show);
}

/** Lets all open outputs show the picture again, also those that have restarted black after a failure. */
export function endOutputBlack(show: ShowState): void {
  show.liveLifecycle.clearRecovery();
  show.windows.endBlackOfOpenOutputs();
}

/**
 * Does what the operator's action "reactivate" does, for the projection settings. Returns false if the show is locked.
 */
export function reactivateProjection(show: ShowState): boolean {
  if (!show.activePackage || !show.dozAccess.allowsLocal()) return false;
  const { cueCount } = show.activePackage.verified.manifest;
  applyProjection(show, applyReactivateAction(show.projectionState, show.showLive, cueCount));
  endOutputBlack(show);
  scheduleRecoveryStateWrite(show);
  show.windows.broadcastSnapshot();
  if (show.showLive) publishPhoneState(show, { type: "reactivate" });
  return true;
}

/**
 * Ends the settings previews and, before a show, all other test pictures. The safe-area guide stays, because a technician
 * may still be aligning the projector.
 */
export function endOutputTests(show: ShowState): void {
  const { activePackage, projectionState, showLive, windows } = show;
  const { blackoutActive, safeAreaGuideActive } = projectionState;
  if (activePackage && !showLive && !blackoutActive && !safeAreaGuideActive) {
    // Comes first. Otherwise the cue behind the previews would be visible for a moment.
    applyProjection(show, endOutputTest(projectionState, activePackage.verified.manifest.cueCount));
    windows.broadcastSnapshot();
  }
  windows.clearProjectionSettingsPreviews();
}

/** Closes the outputs that the new number of screens excludes. Also ends the black that a lost one has left. */
export function closeUnusedOutputs(show: ShowState): void {
  for (const { outputId, enabled } of configuredOutputModels(show)) {
    if (!enabled) show.windows.closeProjection(outputId);
  }
}

export function outputLookChanged(show: ShowState, outputId: ProjectionOutputId): void {
  outputChanged(show, outputId);
  show.windows.broadcastSnapshot();
}

/** Records an action that the phones couldn't receive. It is uploaded later. */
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

/** Shared by all cues of a show, of which there can be 100,000. */
const STAGE_DIRECTION = { isStageDirection: true };
const SPOKEN = { isStageDirection: false };

/** Cached by the show's list of cues, which never changes. Otherwise each step would go through the whole show. */
const timelines = new WeakMap<readonly ShowPackageCueV1[], StageDirectionTimeline>();

export function stageDirectionTimeline(cues: readonly ShowPackageCueV1[]): StageDirectionTimeline {
  const timeline =
    timelines.get(cues) ?? cues.map(({ kind }) => (kind === "stage_direction" ? STAGE_DIRECTION : SPOKEN));
  timelines.set(cues, timeline);
  return timeline;
}
