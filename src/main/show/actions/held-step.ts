import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { waitForPromiseWithin } from "../../../common/wait-for-promise-within";
import { remapContentCue } from "../../packages/verification/content-changes";
import type { ShowState } from "../show-state";

const STEPS: ReadonlySet<DodazezevOperatorAction["type"]> = new Set([
  "next",
  "previous",
  "jump",
  "reactivate",
]);

/** A slow disk must not hold up a step for longer. */
const LONGEST_HOLD_MS = 1500;

/** Whether the action would show the old text of a line that is about to be corrected on the stage. */
export function isTooEarly(
  { scriptReplacement, projectionState }: ShowState,
  { type }: DodazezevOperatorAction,
): boolean {
  const isStep = STEPS.has(type) || (type === "toggle_blackout" && projectionState.blackoutActive);
  return scriptReplacement !== null && isStep;
}

/** Waits for the corrected script. Returns the action with the cue's index in that script. */
export async function holdStep(
  show: ShowState,
  action: DodazezevOperatorAction,
): Promise<DodazezevOperatorAction> {
  const before = show.activePackage;
  if (show.scriptReplacement) await waitForPromiseWithin(show.scriptReplacement, LONGEST_HOLD_MS);
  const after = show.activePackage;
  if (action.type !== "jump" || !before || !after || after === before) return action;
  return { ...action, sequence: remapContentCue(before.verified, after.verified, action.sequence) };
}
