import { expect, test } from "vitest";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import { createRecoveredLocalCueState } from "../activation/start-state";
import { createLocalEvidenceEvent } from "./local-evidence";

const opened = { activeCue: 1, cacheReady: true, language: "en", presetId: "stalls" };
const source = {
  tenantId: "0f8fad5b-d9cb-469f-a165-70867728950e",
  projectId: "hamlet",
  showId: "hamlet-friday",
  jobId: "7c9e6679-7425-40de-944b-e07fc1f90ae7",
  revisionId: "r12",
};
const cues = [{ lineId: "line-a" }, { lineId: "line-b" }];

function evidence(
  action: DodazezevOperatorAction,
  change: Partial<Parameters<typeof createLocalEvidenceEvent>[0]> = {},
) {
  const state = createRecoveredLocalCueState(opened);
  return createLocalEvidenceEvent({ action, state, source, phoneStatus: "disconnected", cues, ...change });
}

test.each([
  { action: { type: "next" }, kept: ["move_to_sequence", 1, "line-b"] },
  { action: { type: "go_live" }, kept: ["show_live", null, null] },
  { action: { type: "reactivate" }, kept: ["blackout", null, null] },
  { action: { type: "set_hide_character_names", active: true }, kept: ["hide_character_names", null, null] },
] as const)("the ledger keeps $kept of $action.type", ({ action, kept }) => {
  const event = evidence(action);
  expect([event?.commandType, event?.sequence, event?.lineId]).toEqual(kept);
  expect(event).toMatchObject({
    tenantId: source.tenantId,
    showId: source.showId,
    jobId: source.jobId,
    outputId: "main",
  });
  expect(event?.id).not.toBe(event?.commandId);
});

test.each([
  { type: "set_low_glare_mode", active: true },
  { type: "set_safe_area_guide", active: true },
  { type: "start_intermission" },
  { type: "leave_show" },
] as const)("the ledger keeps nothing of $type", (action) => {
  expect(evidence(action)).toBeNull();
});

test("an offline event contains the status of the phones", () => {
  const next = { type: "next" } as const;
  expect(evidence(next, { phoneStatus: "connected" })).toBeNull();
  expect(evidence(next, { phoneStatus: "offline" })?.cloudPublishStatus).toBe("failed");
  expect(evidence(next, { phoneStatus: "replaced" })?.cloudPublishStatus).toBe("not_attempted");
});

test("a move that no output has shown contains no line", () => {
  const state = createRecoveredLocalCueState({ ...opened, cacheReady: false });
  expect(evidence({ type: "next" }, { state })).toMatchObject({ sequence: null, lineId: null });
});
