/*
 * Translates an operator action into commands for the phones. Positions come from the state after
 * the action, so the phones get the cue that was really reached and not the one that was asked
 * for. Actions without a case, such as standby or the test card, send nothing, and the function
 * doesn't wait for an answer.
 */
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { DodazezevOperatorAction } from "../../../common/contract/operator-action";
import type { ControlSession } from "../services/control-session";

/** Sends an operator action to the phones, after it was applied on this computer. */
export function publishConnectedOperatorAction({
  session,
  action,
  projectionState,
  lineId,
}: {
  readonly session: Pick<ControlSession, "publishLocalState" | "endShow">;
  /** "toggle_blackout" has already been replaced by "blackout" or "reactivate". */
  readonly action: DodazezevOperatorAction;
  /** State after the action. */
  readonly projectionState: ProjectionV1State;
  /** Line of the cue that is shown. */
  readonly lineId: string | null;
}): void {
  const { localProjectionIndex, operatorIntentIndex } = projectionState;
  switch (action.type) {
    case "previous":
    case "next":
    case "jump":
      // Null means that no cue is shown here, so there is no position to send.
      if (localProjectionIndex !== null) {
        session.publishLocalState("move_to_sequence", { index: localProjectionIndex, lineId });
      }
      break;
    case "blackout":
    case "reactivate":
      session.publishLocalState("viewer_blackout", { payload: { active: action.type === "blackout" } });
      break;
    case "set_hide_character_names":
      session.publishLocalState("viewer_hide_character_names", { payload: { active: action.active } });
      break;
    case "set_show_previous_line":
      session.publishLocalState("viewer_show_previous_line", {
        payload: { showPreviousLine: action.active },
      });
      break;
    case "go_live":
      // With no cue shown, the operator's chosen cue is sent. The ?? keeps a shown cue 0, which ||
      // would skip.
      session.publishLocalState("show_live", {
        index: localProjectionIndex ?? operatorIntentIndex,
        lineId,
        payload: { active: true },
      });
      // Ends a blackout that the phones may still have from before the show.
      session.publishLocalState("viewer_blackout", { payload: { active: false } });
      break;
    case "end_show":
      void session.endShow();
      break;
    default:
  }
}
