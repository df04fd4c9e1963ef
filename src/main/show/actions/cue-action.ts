import {
  findProjectionOperatorBackwardCueIndex,
  findProjectionOperatorForwardCueIndex,
} from "@lanternquill/projection-core/operator/cue-navigation";
import {
  applyProjectionV1Command,
  type ProjectionV1Command,
  type ProjectionV1State,
} from "@lanternquill/projection-core/session/state";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";

type OperatorAction<Type extends DodazezevOperatorAction["type"]> = Extract<
  DodazezevOperatorAction,
  { readonly type: Type }
>;

/** One entry for each cue of the show. If it is empty, no stage directions are skipped. */
export type StageDirectionTimeline = readonly { readonly isStageDirection: boolean }[];

const PICTURE_BACK: readonly ProjectionV1Command[] = [
  { type: "operator/safe_area_guide", active: false },
  { type: "operator/blackout", active: false },
  { type: "operator/standby", active: false },
  { type: "operator/test_card", active: false },
];

export function resolveLocalOperatorAction(
  state: ProjectionV1State,
  action: DodazezevOperatorAction,
): Exclude<DodazezevOperatorAction, { readonly type: "toggle_blackout" }> {
  if (action.type !== "toggle_blackout") return action;
  return { type: state.blackoutActive ? "reactivate" : "blackout" };
}

/** Returns the state after an operator action. Steps beyond the first or last cue stay there. */
export function applyLocalCueAction(
  state: ProjectionV1State,
  action: DodazezevOperatorAction,
  cueCount: number,
  timeline: StageDirectionTimeline = [],
): ProjectionV1State {
  if (!Number.isInteger(cueCount) || cueCount <= 0) return state;
  return commandsOf(state, resolveLocalOperatorAction(state, action), cueCount, timeline).reduce(
    applyProjectionV1Command,
    state,
  );
}

function commandsOf(
  state: ProjectionV1State,
  action: ReturnType<typeof resolveLocalOperatorAction>,
  cueCount: number,
  timeline: StageDirectionTimeline,
): readonly ProjectionV1Command[] {
  switch (action.type) {
    case "go_live":
      return [{ type: "operator/show_live", active: true }];
    case "end_show":
      return [{ type: "operator/show_live", active: false }];

    case "previous":
      return [{ type: "operator/move_to_sequence", sequence: previousCueIndex(state, timeline) }];
    case "next":
      return [{ type: "operator/move_to_sequence", sequence: nextCueIndex(state, cueCount, timeline) }];
    case "jump":
      return [{ type: "operator/move_to_sequence", sequence: Math.min(cueCount - 1, action.sequence) }];

    case "blackout":
      return [
        { type: "operator/safe_area_guide", active: false },
        { type: "operator/blackout", active: true },
      ];
    case "standby":
    case "test_card":
      return [
        { type: "operator/safe_area_guide", active: false },
        { type: "operator/blackout", active: false },
        { type: `operator/${action.type}`, active: true },
      ];
    case "reactivate":
      return PICTURE_BACK;

    case "set_safe_area_guide":
      return [...PICTURE_BACK, { type: "operator/safe_area_guide", active: action.active }];
    case "set_low_glare_mode":
      return [{ type: "operator/low_glare_mode", active: action.active }];
    case "set_skip_stage_directions":
      return [{ type: "operator/skip_stage_directions", active: action.active }];
    case "set_hide_character_names":
      return [{ type: "operator/hide_character_names", active: action.active }];
    case "set_show_previous_line":
      return [{ type: "operator/show_previous_line", active: action.active }];

    case "leave_show":
    case "start_intermission":
    case "extend_intermission":
    case "end_intermission":
      return [];
  }
}

// Steps start from the cue that the operator chose last. The outputs may still show another one, and a second press of
// "next" must continue from the first.

function nextCueIndex(
  { operatorIntentIndex, skipStageDirections }: ProjectionV1State,
  cueCount: number,
  timeline: StageDirectionTimeline,
): number {
  const next = Math.min(cueCount - 1, operatorIntentIndex + 1);
  if (!skipStageDirections || timeline.length === 0) return next;
  return findProjectionOperatorForwardCueIndex(timeline, next, true) ?? operatorIntentIndex;
}

function previousCueIndex(
  { operatorIntentIndex, skipStageDirections }: ProjectionV1State,
  timeline: StageDirectionTimeline,
): number {
  const previous = Math.max(0, operatorIntentIndex - 1);
  if (!skipStageDirections || timeline.length === 0) return previous;
  return findProjectionOperatorBackwardCueIndex(timeline, previous, true) ?? operatorIntentIndex;
}

/** State at the start of a show: the selected cue is visible. */
export function startLocalCuePerformance(
  state: ProjectionV1State,
  action: OperatorAction<"go_live">,
  cueCount: number,
): ProjectionV1State {
  const { sequence } = action;
  const steps: readonly DodazezevOperatorAction[] = [
    { type: "reactivate" },
    ...(sequence === undefined ? [] : [{ type: "jump", sequence } as const]),
    action,
  ];
  return steps.reduce((current, step) => applyLocalCueAction(current, step, cueCount), state);
}

/** State at the end of a show: black, at the cue where it stopped. After the last line, the first cue is selected. */
export function endLocalCuePerformance(
  state: ProjectionV1State,
  cueCount: number,
  timeline: StageDirectionTimeline,
): ProjectionV1State {
  const nextLine = findProjectionOperatorForwardCueIndex(timeline, state.operatorIntentIndex + 1, true);
  const steps: readonly DodazezevOperatorAction[] = [
    { type: "blackout" },
    ...(nextLine === null ? [{ type: "jump", sequence: 0 } as const] : []),
    { type: "end_show" },
  ];
  return steps.reduce((current, step) => applyLocalCueAction(current, step, cueCount), state);
}

export function applySafeAreaGuideAction(
  state: ProjectionV1State,
  active: boolean,
  live: boolean,
  cueCount: number,
  timeline: StageDirectionTimeline = [],
): ProjectionV1State {
  // During a show the guide must not end a blackout.
  if (live) return applyProjectionV1Command(state, { type: "operator/safe_area_guide", active });
  if (!active) return endOutputTest(state, cueCount);
  return applyLocalCueAction(state, { type: "set_safe_area_guide", active }, cueCount, timeline);
}

/** Ends a blackout, standby or test. Before a show, the outputs stay black. */
export function applyReactivateAction(
  state: ProjectionV1State,
  live: boolean,
  cueCount: number,
): ProjectionV1State {
  return live ? applyLocalCueAction(state, { type: "reactivate" }, cueCount) : endOutputTest(state, cueCount);
}

/**
 * Ends a test of the outputs before a show. They become black, because the arriving audience must not read the first
 * line.
 */
export function endOutputTest(state: ProjectionV1State, cueCount: number): ProjectionV1State {
  return applyLocalCueAction(state, { type: "blackout" }, cueCount);
}
