/*
 * Runs a whole session through the public functions of the continuity module and checks the
 * resulting state, outboxes and ledger. Most scenarios start from a connected and ready session,
 * fold operator actions over it, then report how the cloud fared. Sessions are immutable values,
 * so each step works on the result of the step before, and a test can compare objects by identity
 * to show that nothing changed. The cases cover an outage with its resync, repeated failure
 * reports, a projection that isn't ready, and an output the controller refuses.
 */
import type { ProjectionScope } from "@lanternquill/projection-core/session/scope";
import { expect, test } from "vitest";
import {
  applyProjectionContinuityOperatorAction,
  createProjectionContinuitySession,
  evaluateProjectionContinuityResync,
  markProjectionContinuityReadinessPassed,
  markProjectionContinuityWindowConnected,
  type ProjectionContinuitySession,
  recordProjectionContinuityCloudPublishAccepted,
  recordProjectionContinuityCloudPublishFailed,
  recordProjectionContinuityCloudPublishFailedForCommand,
  recordProjectionContinuityCloudRecovered,
  setProjectionContinuityCloudStatus,
  summarizeProjectionContinuitySession,
} from "./continuity-session";
import type { ProjectionOperatorAction } from "./session-controller";
import { validateLocalProjectionTransportMessage } from "./transport";

const scope: ProjectionScope = { tenantId: "t", showId: "s", jobId: "j", outputId: "main" };
const move = (sequence: number): ProjectionOperatorAction => ({ type: "move_to_sequence", sequence });

/**
 * Both steps are needed and their order matters: readiness passed on a closed window leaves it
 * closed, and moves would then be refused.
 */
function connected(): ProjectionContinuitySession {
  const session = markProjectionContinuityWindowConnected(createProjectionContinuitySession({ scope }));
  return markProjectionContinuityReadinessPassed(session);
}

/**
 * Keeps only the session of each result, so refusals show up in the session's own errors and
 * warnings.
 */
function act(session: ProjectionContinuitySession, ...actions: readonly ProjectionOperatorAction[]) {
  return actions.reduce(
    (current, action) => applyProjectionContinuityOperatorAction(current, action).session,
    session,
  );
}

test("offline commands stay in the ledger until the cloud has received them", () => {
  const online = act(connected(), move(1));
  // Move 1 went out while the cloud was connected, so it is the single publish intent. Moves 2 to
  // 6 go to the ledger instead, which gives 5 events, while all 6 moves produce a transport
  // message.
  const offline = act(setProjectionContinuityCloudStatus(online, "offline"), ...[2, 3, 4, 5, 6].map(move));
  const recovered = recordProjectionContinuityCloudRecovered(offline);
  const pending = { offlineLedgerEventCount: 5, pendingOfflineLedgerEventCount: 5 };
  expect(summarizeProjectionContinuitySession(recovered)).toEqual({
    localProjectionIndex: 6,
    cloudAckIndex: 0,
    cloudPendingIndex: null,
    cloudStatus: "recovering",
    localProjectionReady: true,
    transportMessageCount: 6,
    cloudPublishIntentCount: 1,
    ...pending,
    resyncDecisionStatus: "prompt_required",
    provesOfflineReload: false,
    provesCloudDelivery: false,
  });
  expect(recovered.offlineLedger.events).toMatchObject(
    [2, 3, 4, 5, 6].map((sequence) => ({ sequence, cloudPublishStatus: "failed" })),
  );
  for (const message of recovered.transportOutbox) {
    expect(validateLocalProjectionTransportMessage(message, { expectedScope: scope })).toBeNull();
  }

  // Recovery by itself delivers nothing. The ids have to be handed back with the accepted
  // sequence, otherwise the 5 events would stay pending.
  const { pendingLedgerEventIds } = evaluateProjectionContinuityResync(recovered);
  const resynced = recordProjectionContinuityCloudPublishAccepted(recovered, 6, pendingLedgerEventIds);
  expect(summarizeProjectionContinuitySession(resynced)).toMatchObject({
    cloudAckIndex: 6,
    cloudStatus: "connected",
    offlineLedgerEventCount: 5,
    pendingOfflineLedgerEventCount: 0,
    resyncDecisionStatus: "none",
  });
});

test("a command that failed to reach the cloud is recorded once, even if the failure is reported again", () => {
  // Two commands share sequence 3 and the blackout has none, so a failure of sequence 3 is put
  // down to the later move, and the blackout can be reached only by its command id.
  const session = act(connected(), move(3), { type: "blackout", active: true }, move(3));
  const [, blackout, last] = session.cloudPublishOutbox.map(({ command }) => command.id);
  const failed = recordProjectionContinuityCloudPublishFailed(session, 3);
  expect(failed.offlineLedger.events).toMatchObject([{ commandId: last, cloudPublishStatus: "failed" }]);
  const again = recordProjectionContinuityCloudPublishFailed(failed, 3);
  const named = recordProjectionContinuityCloudPublishFailedForCommand(again, blackout ?? "");
  expect(named.offlineLedger.events.map(({ commandId }) => commandId)).toEqual([last, blackout]);
  // An unknown id gives back the very same object, so not even the cloud status changes.
  expect(recordProjectionContinuityCloudPublishFailedForCommand(named, "unknown")).toBe(named);
});

test("until the projection is ready, moves are refused and switches send no command", () => {
  // Readiness alone isn't enough here: the window was never connected, so the status is "closed"
  // and the session counts as not ready. The refused move leaves both indexes at 4, whereas the
  // blackout still changes the state.
  const closed = createProjectionContinuitySession({ scope, readinessReady: true, initialSequence: 4 });
  const session = act(closed, move(5), { type: "blackout", active: true });
  expect(session).toMatchObject({
    state: { operatorIntentIndex: 4, localProjectionIndex: 4, blackoutActive: true },
    transportOutbox: [],
    actionCount: 2,
    errors: ["Projection readiness has not passed; move_to_sequence is blocked."],
    warnings: ["Projection readiness has not passed; no local projection command emitted."],
  });
  expect(markProjectionContinuityReadinessPassed(session).state.localProjectionStatus).toBe("closed");
});

test("an action for an unsupported output changes nothing but the action count", () => {
  const session = createProjectionContinuitySession({ scope: { ...scope, outputId: "screen-b" } });
  const after = act(session, move(5));
  // Identity holds because the scope is checked before the controller prepares a new state.
  expect(after.state).toBe(session.state);
  expect(after).toMatchObject({ actionCount: 1, errors: ['Projection V1 only supports outputId "main".'] });
});
