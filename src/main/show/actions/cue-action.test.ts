/*
 * Plays operator actions against the pure functions that compute the next projection state,
 * without windows, phones or a disk. Shows are written as short strings, which become timelines,
 * and states are read back as one line of text that names the visible layers and the cue. One test
 * plays a whole performance in sequence. The others start from a fresh recovered state and check
 * the limits of stepping, ending, the safe-area guide and a missing cache.
 */
import type { createInitialProjectionV1State } from "@lanternquill/projection-core/session/state";
import { expect, test } from "vitest";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { createRecoveredLocalCueState } from "../activation/start-state";
import {
  applyLocalCueAction,
  applySafeAreaGuideAction,
  endLocalCuePerformance,
  type StageDirectionTimeline,
  startLocalCuePerformance,
} from "./cue-action";

type State = ReturnType<typeof createInitialProjectionV1State>;

/** Each character is a cue: "." is a spoken line, "s" a stage direction. */
const timelineOf = (show: string): StageDirectionTimeline =>
  Array.from(show, (kind) => ({ isStageDirection: kind === "s" }));

/**
 * The cache must be ready here. Without it, the recovered state has no shown cue, as the last test
 * checks.
 */
const opened = { activeCue: 0, cacheReady: true, language: "en", presetId: "stalls" };

/** Describes the picture, from the top layer down to the cue. */
function picture(state: State): string {
  // The order of this list is the order in the text. A blackout above a standby at cue 4 reads
  // "black over standby over cue 4".
  const layers = [
    state.blackoutActive && "black",
    state.standbyActive && "standby",
    state.testCardActive && "test card",
    state.safeAreaGuideActive && "guide",
  ].filter(Boolean);
  return [...layers, `cue ${state.localProjectionIndex}`].join(" over ");
}

test("the outputs follow a whole performance", () => {
  // The spoken lines are cues 1, 4 and 5. While stage directions are skipped, "next" goes from 1
  // to 4, and "previous" stays at 1 because only a stage direction comes before it.
  const timeline = timelineOf("s.ss..s");
  // Each row continues from the state that the row before it left, so the order matters. A jump
  // may land on a stage direction, as at cue 2, and 500 is cut to the last cue, 6. A step keeps a
  // blackout but ends a standby.
  const played: readonly [action: DodazezevOperatorAction, picture: string][] = [
    [{ type: "set_safe_area_guide", active: true }, "guide over cue 0"],
    [{ type: "test_card" }, "test card over cue 0"],
    [{ type: "go_live", sequence: 1 }, "cue 1"],
    [{ type: "previous" }, "cue 1"],
    [{ type: "next" }, "cue 4"],
    [{ type: "previous" }, "cue 1"],
    [{ type: "jump", sequence: 2 }, "cue 2"],
    [{ type: "next" }, "cue 4"],
    [{ type: "set_skip_stage_directions", active: false }, "cue 4"],
    [{ type: "previous" }, "cue 3"],
    [{ type: "set_skip_stage_directions", active: true }, "cue 3"],
    [{ type: "toggle_blackout" }, "black over cue 3"],
    [{ type: "next" }, "black over cue 4"],
    [{ type: "toggle_blackout" }, "cue 4"],
    [{ type: "standby" }, "standby over cue 4"],
    [{ type: "test_card" }, "test card over cue 4"],
    [{ type: "standby" }, "standby over cue 4"],
    [{ type: "blackout" }, "black over standby over cue 4"],
    [{ type: "reactivate" }, "cue 4"],
    [{ type: "standby" }, "standby over cue 4"],
    [{ type: "next" }, "cue 5"],
    [{ type: "next" }, "cue 5"],
    [{ type: "start_intermission" }, "cue 5"],
    [{ type: "jump", sequence: 500 }, "cue 6"],
    [{ type: "blackout" }, "black over cue 6"],
    [{ type: "end_show" }, "black over cue 6"],
  ];

  let state = createRecoveredLocalCueState(opened);
  expect(picture(state)).toBe("black over cue 0");
  for (const [step, [action, expected]] of played.entries()) {
    // Go Live has its own function because it first brings the picture back and jumps to the
    // chosen cue. The plain action would only mark the show as live.
    state =
      action.type === "go_live"
        ? startLocalCuePerformance(state, action, timeline.length)
        : applyLocalCueAction(state, action, timeline.length, timeline);
    expect(picture(state), `step ${step}, ${action.type}`).toBe(expected);
    // Row 2 is Go Live, and the last row ends the show.
    const isLive = step >= 2 && action.type !== "end_show";
    expect(state.showLive, `step ${step}, ${action.type}`).toBe(isLive);
  }
});

test.each([
  { name: "next after the last cue stays", show: "...", from: 2, type: "next", to: 2 },
  { name: "previous before the first cue stays", show: "...", from: 0, type: "previous", to: 0 },
  { name: "next stays when only stage directions follow", show: "..s", from: 1, type: "next", to: 1 },
  { name: "previous stays when only stage directions lead", show: "ss.", from: 2, type: "previous", to: 2 },
  { name: "without a timeline, no stage direction is skipped", show: "", from: 0, type: "next", to: 1 },
] as const)("$name", ({ show, from, type, to }) => {
  const state = createRecoveredLocalCueState({ ...opened, activeCue: from });
  const timeline = timelineOf(show);
  // The count is fixed at 3 instead of being taken from the string, so the row with an empty
  // timeline still has a cue to step to.
  expect(applyLocalCueAction(state, { type }, 3, timeline).localProjectionIndex).toBe(to);
});

test.each([
  { name: "in the middle stays there", show: "....", from: 1, to: 1 },
  { name: "before the last line stays there", show: "..s.s", from: 2, to: 2 },
  { name: "on the last line starts from the beginning", show: "....", from: 3, to: 0 },
  { name: "before stage directions only starts from the beginning", show: "s..ss", from: 2, to: 0 },
])("a show that ends $name", ({ show, from, to }) => {
  const live = applyLocalCueAction(
    createRecoveredLocalCueState({ ...opened, activeCue: from }),
    { type: "go_live" },
    show.length,
  );
  const ended = endLocalCuePerformance(live, show.length, timelineOf(show));
  expect([picture(ended), ended.operatorIntentIndex, ended.showLive]).toEqual([
    `black over cue ${to}`,
    to,
    false,
  ]);
});

test("steps start from the cue that the operator chose last, even if another one is shown", () => {
  // The outputs still show cue 0 while the operator has chosen 5. The step goes to 6, and both
  // positions agree again.
  const shownLate = { ...createRecoveredLocalCueState(opened), operatorIntentIndex: 5 };
  const state = applyLocalCueAction(shownLate, { type: "next" }, 10);
  expect([state.operatorIntentIndex, state.localProjectionIndex]).toEqual([6, 6]);
});

test.each([0, -1, 2.5, Number.NaN])("a show of %d cues takes no action", (cueCount) => {
  const state = createRecoveredLocalCueState(opened);
  // The same object must come back, not just an equal one: each step returns the state untouched
  // when the count isn't a positive whole number.
  expect(startLocalCuePerformance(state, { type: "go_live", sequence: 1 }, cueCount)).toBe(state);
});

test("the safe-area guide doesn't end a blackout during a show, and leaves black behind before it", () => {
  const black = createRecoveredLocalCueState(opened);
  // The third argument says whether the show is live. If it is, just the guide changes and the
  // black stays above it.
  expect(picture(applySafeAreaGuideAction(black, true, true, 3))).toBe("black over guide over cue 0");
  const guide = applySafeAreaGuideAction(black, true, false, 3);
  expect(picture(guide)).toBe("guide over cue 0");
  expect(picture(applySafeAreaGuideAction(guide, false, false, 3))).toBe("black over cue 0");
});

test("a show that isn't in the encrypted cache stays black, but keeps track of the operator's cue", () => {
  const restored = createRecoveredLocalCueState({ ...opened, activeCue: 2, cacheReady: false });
  expect(restored.readiness).toEqual({ ready: false, reason: "Encrypted offline cache is unavailable." });
  const moved = applyLocalCueAction(restored, { type: "next" }, 10);
  // The step from 2 to 3 is remembered, while null keeps any cue off the outputs.
  expect([moved.operatorIntentIndex, moved.localProjectionIndex]).toEqual([3, null]);
});
