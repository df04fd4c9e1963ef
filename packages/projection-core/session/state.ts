/**
 * Computes the next projection state from the current one and a command, without side effects and
 * without altering its input. Three cue positions are kept apart: what the operator asked for,
 * what the local outputs show, and what the cloud has acknowledged. A move always records the
 * request, but reaches the outputs only while the projection is ready. Whether the cloud needs a
 * resync follows from comparing the last two positions, unless the operator has already dealt with
 * the question.
 */
export type LocalProjectionStatus = "closed" | "opening" | "ready" | "stale" | "disconnected";
export type ProjectionCloudStatus = "connected" | "offline" | "degraded" | "recovering";
/**
 * "none" and "needed" are computed from the cue positions. The other three are set by the resync
 * commands and survive later computations for as long as the positions differ.
 */
export type ProjectionCloudResyncStatus = "none" | "needed" | "prompting" | "accepted" | "skipped";

/** State of the projection: the audience's picture, the operator's last request, and the cloud's progress. */
export type ProjectionV1State = {
  /** Cue that the operator last requested, even if the projection didn't follow. */
  readonly operatorIntentIndex: number;
  /** Cue on the local outputs. Null until the readiness checks have passed. */
  readonly localProjectionIndex: number | null;
  readonly cloudAckIndex: number | null;
  /**
   * Cue of a publish that has started but not finished, or null if there is none.
   */
  readonly cloudPendingIndex: number | null;
  readonly showLive: boolean;
  readonly lowGlareMode: boolean;
  readonly skipStageDirections: boolean;
  readonly hideCharacterNames: boolean;
  readonly showPreviousLine: boolean;
  readonly language: string;
  readonly presetId: string;
  readonly blackoutActive: boolean;
  /** Never true together with `testCardActive`. */
  readonly standbyActive: boolean;
  readonly testCardActive: boolean;
  readonly safeAreaGuideActive: boolean;
  readonly localProjectionStatus: LocalProjectionStatus;
  readonly cloudStatus: ProjectionCloudStatus;
  readonly cloudResyncStatus: ProjectionCloudResyncStatus;
  /**
   * Kept apart from the window's status, so a lost window doesn't discard a passed check.
   */
  readonly readiness: { readonly ready: boolean; readonly reason: string | null };
  readonly lastError: string | null;
};

type Switch<Type extends string> = { readonly type: Type; readonly active: boolean };

export type ProjectionV1Command =
  | { readonly type: "projection/readiness_passed"; readonly initialSequence?: number | null | undefined }
  | { readonly type: "projection/readiness_failed"; readonly reason: string }
  | { readonly type: "projection/window_connected" }
  | { readonly type: "projection/window_disconnected"; readonly reason?: string | undefined }
  | { readonly type: "operator/move_to_sequence"; readonly sequence: number }
  | Switch<"operator/show_live">
  | Switch<"operator/blackout">
  | Switch<"operator/low_glare_mode">
  | Switch<"operator/skip_stage_directions">
  | Switch<"operator/hide_character_names">
  | Switch<"operator/show_previous_line">
  | Switch<"operator/standby">
  | Switch<"operator/test_card">
  | Switch<"operator/safe_area_guide">
  | { readonly type: "operator/language_update"; readonly language: string }
  | { readonly type: "operator/preset_update"; readonly presetId: string }
  | { readonly type: "cloud/publish_started"; readonly sequence: number }
  | { readonly type: "cloud/publish_accepted"; readonly sequence: number }
  | {
      readonly type: "cloud/publish_failed";
      readonly sequence: number | null;
      readonly reason?: string | undefined;
    }
  | { readonly type: "cloud/recovered" }
  | { readonly type: "cloud/resync_prompted" }
  | { readonly type: "cloud/resync_accepted" }
  | { readonly type: "cloud/resync_skipped" };

/**
 * The operator's cue and the acknowledged cue start out equal, and no cue is projected yet, so a
 * new state never asks for a resync.
 */
export function createInitialProjectionV1State(initialSequence = 0): ProjectionV1State {
  return {
    operatorIntentIndex: initialSequence,
    localProjectionIndex: null,
    cloudAckIndex: initialSequence,
    cloudPendingIndex: null,
    showLive: false,
    lowGlareMode: true,
    skipStageDirections: false,
    hideCharacterNames: false,
    showPreviousLine: true,
    language: "en",
    presetId: "projection-default",
    blackoutActive: false,
    standbyActive: false,
    testCardActive: false,
    safeAreaGuideActive: false,
    localProjectionStatus: "closed",
    cloudStatus: "connected",
    cloudResyncStatus: "none",
    readiness: { ready: false, reason: "Projection readiness has not passed." },
    lastError: null,
  };
}

/**
 * Has the signature of a reducer, so a list of commands can be replayed with `reduce`.
 */
export function applyProjectionV1Command(
  state: ProjectionV1State,
  command: ProjectionV1Command,
): ProjectionV1State {
  switch (command.type) {
    // Catches up with moves made before readiness: after a request for cue 7, the projection
    // starts at 7. A given `initialSequence` wins, including 0, and leaves the operator's cue as
    // it is.
    case "projection/readiness_passed":
      return {
        ...state,
        localProjectionIndex: command.initialSequence ?? state.operatorIntentIndex,
        localProjectionStatus: "ready",
        readiness: { ready: true, reason: null },
        lastError: null,
      };
    // Only a ready projection becomes stale. One that is closed, opening or disconnected keeps its
    // status, and the projected cue is left in place in either case.
    case "projection/readiness_failed":
      return {
        ...state,
        localProjectionStatus:
          state.localProjectionStatus === "ready" ? "stale" : state.localProjectionStatus,
        readiness: { ready: false, reason: command.reason },
        lastError: command.reason,
      };
    // Readiness outlives a disconnect, so a window that returns is ready at once. If the checks
    // haven't passed, it stays "opening" until they do.
    case "projection/window_connected":
      return {
        ...state,
        localProjectionStatus: state.readiness.ready ? "ready" : "opening",
        lastError: null,
      };
    case "projection/window_disconnected":
      return {
        ...state,
        localProjectionStatus: "disconnected",
        lastError: command.reason ?? "Projection window disconnected.",
      };

    case "operator/move_to_sequence":
      return moveToSequence(state, command.sequence);
    case "operator/show_live":
      return { ...state, showLive: command.active };
    case "operator/blackout":
      return { ...state, blackoutActive: command.active };
    case "operator/low_glare_mode":
      return { ...state, lowGlareMode: command.active };
    case "operator/skip_stage_directions":
      return { ...state, skipStageDirections: command.active };
    case "operator/hide_character_names":
      return { ...state, hideCharacterNames: command.active };
    case "operator/show_previous_line":
      return { ...state, showPreviousLine: command.active };
    case "operator/safe_area_guide":
      return { ...state, safeAreaGuideActive: command.active };
    // Switching standby on ends the test card, since the two exclude each other. Switching it off
    // leaves the test card as it was. The test card command below mirrors this.
    case "operator/standby":
      return {
        ...state,
        standbyActive: command.active,
        testCardActive: command.active ? false : state.testCardActive,
      };
    case "operator/test_card":
      return {
        ...state,
        testCardActive: command.active,
        standbyActive: command.active ? false : state.standbyActive,
      };
    case "operator/language_update":
      return { ...state, language: command.language };
    case "operator/preset_update":
      return { ...state, presetId: command.presetId };

    case "cloud/publish_started":
      return { ...state, cloudPendingIndex: command.sequence };
    // Acknowledging cue 3 while cue 4 is pending keeps 4, because that publish is still under way.
    case "cloud/publish_accepted":
      return withComputedResyncStatus({
        ...state,
        cloudAckIndex: command.sequence,
        cloudPendingIndex: state.cloudPendingIndex === command.sequence ? null : state.cloudPendingIndex,
        cloudStatus: "connected",
        lastError: null,
      });
    // The projection itself isn't touched, so the local show goes on while the cloud is offline.
    case "cloud/publish_failed":
      return withComputedResyncStatus({
        ...state,
        cloudPendingIndex: null,
        cloudStatus: "offline",
        lastError: command.reason ?? "Cloud publish failed.",
      });
    // "recovering" isn't "connected", so moves go on updating the resync status until a publish is
    // accepted.
    case "cloud/recovered":
      return withComputedResyncStatus({ ...state, cloudStatus: "recovering", lastError: null });
    case "cloud/resync_prompted":
      return { ...state, cloudResyncStatus: "prompting" };
    case "cloud/resync_accepted":
      return { ...state, cloudResyncStatus: "accepted" };
    case "cloud/resync_skipped":
      return { ...state, cloudResyncStatus: "skipped" };

    // A newer version may send commands that this one doesn't know.
    default:
      return state;
  }
}

/**
 * Either position being null means there is nothing to compare, and the answer is false. Before
 * the first readiness the projected cue is null, so no resync is requested then.
 */
export function projectionNeedsCloudResync(state: ProjectionV1State): boolean {
  return (
    state.localProjectionIndex !== null &&
    state.cloudAckIndex !== null &&
    state.localProjectionIndex !== state.cloudAckIndex
  );
}

function canApplyLocalProjection(state: ProjectionV1State): boolean {
  // Both parts are needed: after a disconnect `readiness.ready` is still true, and only the status
  // shows that the window is gone.
  return state.readiness.ready && state.localProjectionStatus === "ready";
}

function moveToSequence(state: ProjectionV1State, sequence: number): ProjectionV1State {
  // A blackout continues, so that the operator can prepare the next scene's cue.
  const moved: ProjectionV1State = canApplyLocalProjection(state)
    ? {
        ...state,
        operatorIntentIndex: sequence,
        localProjectionIndex: sequence,
        standbyActive: false,
        testCardActive: false,
      }
    : { ...state, operatorIntentIndex: sequence };
  // With a connected cloud, a lead of the projection over the acknowledged cue is the normal gap
  // before the next publish, so it isn't reported as a resync.
  return state.cloudStatus === "connected" ? moved : withComputedResyncStatus(moved);
}

/**
 * Expects the new positions to be in `state` already, so callers apply their changes first and
 * pass in the result.
 */
function withComputedResyncStatus(state: ProjectionV1State): ProjectionV1State {
  // Once the positions agree, an earlier decision is cleared as well, so the next gap starts again
  // at "needed".
  if (!projectionNeedsCloudResync(state)) return { ...state, cloudResyncStatus: "none" };
  // Without this exception, a move from cue 3 to 6 after "skipped" would set "needed" again and
  // override the operator's choice.
  const isOperatorsDecision =
    state.cloudResyncStatus === "prompting" ||
    state.cloudResyncStatus === "accepted" ||
    state.cloudResyncStatus === "skipped";
  return isOperatorsDecision ? state : { ...state, cloudResyncStatus: "needed" };
}
