/*
 * Turns an operator's action into a record for the offline ledger, for the time in which the
 * phones don't receive it. `createLocalEvidenceEvent` first checks the phone status, then lets
 * `mapLocalEvidenceCommand` choose the command type and the cue's position, and adds the ids of
 * the show and the cue. Both need the state after the action, so the caller has to apply the
 * action first. Nothing is stored here: the caller keeps the event.
 */
import { randomUUID } from "node:crypto";
import type { ProjectionCommandType } from "@lanternquill/projection-core/session/command";
import {
  createOfflineEvent,
  type LocalProjectionOfflineEvent,
} from "@lanternquill/projection-core/session/offline-ledger";
import type { ProjectionScope } from "@lanternquill/projection-core/session/scope";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { DodazezevSnapshot } from "../../../common/contract/controller-snapshot";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";

/**
 * `sequence` is an index into the show's list of cues, starting at 0. It is null if the command
 * doesn't move to a cue, or if the state has no current cue.
 */
export type LocalEvidenceCommand = {
  readonly commandType: ProjectionCommandType;
  readonly sequence: number | null;
};

/** Converts an action to an offline event, using the state after the action. Null if the action isn't recorded. */
export function mapLocalEvidenceCommand(
  action: DodazezevOperatorAction,
  state: ProjectionV1State,
): LocalEvidenceCommand | null {
  switch (action.type) {
    case "go_live":
    case "end_show":
      return { commandType: "show_live", sequence: null };
    case "previous":
    case "next":
    case "jump":
      // Takes the position that the action has led to, not one from the action. If "next" goes
      // from index 4 to 7, the event contains 7.
      return { commandType: "move_to_sequence", sequence: state.localProjectionIndex };
    case "blackout":
    case "toggle_blackout":
    case "reactivate":
      return { commandType: "blackout", sequence: null };
    case "standby":
    case "test_card":
      return { commandType: action.type, sequence: null };
    case "set_hide_character_names":
      return { commandType: "hide_character_names", sequence: null };
    case "set_show_previous_line":
      return { commandType: "show_previous_line", sequence: null };
    case "set_low_glare_mode":
    case "set_skip_stage_directions":
    case "set_safe_area_guide":
    case "start_intermission":
    case "extend_intermission":
    case "end_intermission":
    case "leave_show":
      return null;
  }
}

/** Creates the offline event of an action. Null if the phones have received the action, or if it isn't recorded. */
export function createLocalEvidenceEvent({
  action,
  state,
  source,
  phoneStatus,
  cues,
}: {
  readonly action: DodazezevOperatorAction;
  /** State after the action. */
  readonly state: ProjectionV1State;
  readonly source: Pick<ProjectionScope, "tenantId" | "showId" | "jobId">;
  readonly phoneStatus: DodazezevSnapshot["phoneControl"]["status"];
  readonly cues: readonly { readonly lineId: string }[];
}): LocalProjectionOfflineEvent | null {
  if (phoneStatus === "connected") return null;
  const command = mapLocalEvidenceCommand(action, state);
  if (command === null) return null;
  // Two equal actions stay two events, because each gets new random ids. `lineId` is null without
  // a position. Only the phone status "offline" counts as a failed upload; any other that gets
  // here means that none was attempted.
  return createOfflineEvent({
    id: randomUUID(),
    tenantId: source.tenantId,
    showId: source.showId,
    jobId: source.jobId,
    commandId: randomUUID(),
    ...command,
    lineId: command.sequence === null ? null : cues[command.sequence]?.lineId,
    cloudPublishStatus: phoneStatus === "offline" ? "failed" : "not_attempted",
  });
}
