/*
 * Keeps an operator's session as an immutable value and returns a new one for each event. An
 * operator action goes through the session controller, whose result is folded in: a transport
 * message for the projection, and either a publish intent or an offline ledger event, depending on
 * the cloud status. Reports about the cloud and the window go through the shared state reducer
 * instead, and a failed publish is looked up in the publish outbox so that the ledger gets
 * evidence of it. Resync decisions and the summary are derived from state and ledger on demand.
 * Nothing here sends or stores anything, so the caller must keep the returned session and pass it
 * to the next call.
 */
import {
  buildProjectionCloudResyncSnapshotIntent,
  evaluateProjectionCloudResync,
  type ProjectionCloudResyncDecision,
  type ProjectionCloudResyncSnapshotIntent,
} from "@lanternquill/projection-core/session/cloud-resync";
import {
  appendLedgerEvent,
  createOfflineEvent,
  createOfflineLedger,
  ledgerEventCount,
  markEventAcceptedLater,
  type ProjectionOfflineLedger,
  pendingLedgerEvents,
} from "@lanternquill/projection-core/session/offline-ledger";
import type { ProjectionScope } from "@lanternquill/projection-core/session/scope";
import {
  applyProjectionV1Command,
  createInitialProjectionV1State,
  type LocalProjectionStatus,
  type ProjectionCloudStatus,
  type ProjectionV1Command,
  type ProjectionV1State,
} from "@lanternquill/projection-core/session/state";
import {
  applyProjectionOperatorAction,
  type ProjectionCloudPublishIntent,
  type ProjectionOperatorAction,
  type ProjectionSessionControllerOptions,
  type ProjectionSessionControllerResult,
} from "./session-controller";
import type { LocalProjectionTransportMessage } from "./transport";

/** An operator's session for one output of a show, with everything that was sent or failed to be sent. */
export type ProjectionContinuitySession = {
  readonly scope: ProjectionScope;
  readonly state: ProjectionV1State;
  /**
   * Commands that weren't published when issued, plus published ones later reported as failed.
   * Accepted events stay here and merely stop being pending.
   */
  readonly offlineLedger: ProjectionOfflineLedger;
  /** Oldest first, like all lists here. Entries are never removed. */
  readonly transportOutbox: readonly LocalProjectionTransportMessage[];
  /**
   * Holds only commands issued while the cloud was connected. It is also the lookup table for
   * failure reports, so dropping entries would lose later evidence.
   */
  readonly cloudPublishOutbox: readonly ProjectionCloudPublishIntent[];
  /** Includes refused actions. */
  readonly actionCount: number;
  /**
   * Warnings and errors pile up over the whole session. For those of a single action, use the
   * controller result.
   */
  readonly warnings: readonly string[];
  readonly errors: readonly string[];
};

export type ProjectionContinuitySessionInput = {
  readonly scope: ProjectionScope;
  readonly initialSequence?: number | undefined;
  readonly readinessReady?: boolean | undefined;
  readonly projectionWindowConnected?: boolean | undefined;
  readonly cloudStatus?: ProjectionCloudStatus | undefined;
  readonly language?: string | undefined;
  readonly presetId?: string | undefined;
};

/**
 * Clocks and id sources can be replaced, which makes results repeatable. Anything left out falls
 * back to a default.
 */
export type ProjectionContinuityActionOptions = ProjectionSessionControllerOptions & {
  /** Time at which the projection applied a command, in ms since 1970. */
  readonly localAppliedAt?: (() => number) | undefined;
  readonly createOfflineEventId?: (() => string) | undefined;
};

export type ProjectionContinuityActionResult = {
  readonly session: ProjectionContinuitySession;
  readonly controllerResult: ProjectionSessionControllerResult;
  /**
   * Null if the action was refused, sent no command, or was handed to the cloud.
   */
  readonly appendedOfflineEventId: string | null;
};

export type ProjectionContinuitySummary = Pick<
  ProjectionV1State,
  "localProjectionIndex" | "cloudAckIndex" | "cloudPendingIndex" | "cloudStatus"
> & {
  readonly localProjectionReady: boolean;
  readonly transportMessageCount: number;
  readonly cloudPublishIntentCount: number;
  readonly offlineLedgerEventCount: number;
  readonly pendingOfflineLedgerEventCount: number;
  readonly resyncDecisionStatus: ProjectionCloudResyncDecision["status"];
  /**
   * Both flags are constants whatever the session holds: these counts and indexes are no proof
   * that a reload works offline or that the cloud delivered anything.
   */
  readonly provesOfflineReload: false;
  readonly provesCloudDelivery: false;
};

type Session = ProjectionContinuitySession;

export function createProjectionContinuitySession({
  scope,
  initialSequence = 0,
  readinessReady,
  projectionWindowConnected,
  cloudStatus = "connected",
  language = "en",
  presetId = "projection-default",
}: ProjectionContinuitySessionInput): Session {
  // Leaving the flag out counts as not ready.
  const isReady = readinessReady === true;
  const initial = createInitialProjectionV1State(initialSequence);
  // A connected window that isn't ready yet is "opening". Without a connected window the status is
  // "closed", even if readiness is true.
  const connectedStatus: LocalProjectionStatus = isReady ? "ready" : "opening";
  // The local index stays null until the projection is ready. With initialSequence 4 and readiness
  // true it starts at 4, as if that cue were already showing.
  return {
    scope,
    state: {
      ...initial,
      localProjectionIndex: isReady ? initialSequence : null,
      localProjectionStatus: projectionWindowConnected === true ? connectedStatus : "closed",
      cloudStatus,
      language,
      presetId,
      readiness: isReady ? { ready: true, reason: null } : initial.readiness,
    },
    offlineLedger: createOfflineLedger(scope),
    transportOutbox: [],
    cloudPublishOutbox: [],
    actionCount: 0,
    warnings: [],
    errors: [],
  };
}

export function markProjectionContinuityWindowConnected(session: Session): Session {
  return changed(session, { type: "projection/window_connected" });
}

/** Marks the projection as ready. A window that is closed or disconnected stays so. */
export function markProjectionContinuityReadinessPassed(session: Session, initialSequence?: number): Session {
  // Read before the command is applied, because the reducer may change the status and the old
  // value has to be put back for a window that isn't there.
  const { localProjectionStatus } = session.state;
  const isConnected = localProjectionStatus !== "closed" && localProjectionStatus !== "disconnected";
  const passed = changed(session, { type: "projection/readiness_passed", initialSequence });
  return isConnected ? passed : { ...passed, state: { ...passed.state, localProjectionStatus } };
}

export function markProjectionContinuityReadinessFailed(session: Session, reason: string): Session {
  return changed(session, { type: "projection/readiness_failed", reason });
}

/**
 * Sets the status directly, without a reducer command, and touches neither outbox nor ledger. It
 * decides where the next actions go: "connected" leads to the publish outbox, any other status to
 * the ledger.
 */
export function setProjectionContinuityCloudStatus(
  session: Session,
  cloudStatus: ProjectionCloudStatus,
): Session {
  return { ...session, state: { ...session.state, cloudStatus } };
}

export function setProjectionContinuityLanguage(session: Session, language: string): Session {
  return changed(session, { type: "operator/language_update", language });
}

export function applyProjectionContinuityOperatorAction(
  session: Session,
  action: ProjectionOperatorAction,
  options: ProjectionContinuityActionOptions = {},
): ProjectionContinuityActionResult {
  const { state, scope } = session;
  const { cloudStatus } = state;
  // Readiness is worked out from the state on each action, so a window that closed since the last
  // one blocks moves at once.
  const controllerResult = applyProjectionOperatorAction(
    { state, scope, action, readinessReady: isLocallyReady(state), cloudStatus },
    options,
  );
  const { transportMessage, cloudPublishIntent, offlineLedgerEventIntent: intent } = controllerResult;
  // Built for refused actions too: they add no message or intent, but they are counted and their
  // errors are kept.
  const next: Session = {
    ...session,
    state: controllerResult.nextState,
    transportOutbox: [...session.transportOutbox, ...(transportMessage ? [transportMessage] : [])],
    cloudPublishOutbox: [...session.cloudPublishOutbox, ...(cloudPublishIntent ? [cloudPublishIntent] : [])],
    actionCount: session.actionCount + 1,
    warnings: [...session.warnings, ...controllerResult.warnings],
    errors: [...session.errors, ...controllerResult.errors],
  };
  // The controller gives a ledger intent only for a command that wasn't handed to the cloud, so a
  // command starts out in the outbox or in the ledger, not in both.
  if (!intent) return { session: next, controllerResult, appendedOfflineEventId: null };

  // The time of application comes from localAppliedAt, else from a fresh reading of the now
  // option, else from the command's issue time.
  const { localAppliedAt: appliedAt = options.now, createOfflineEventId } = options;
  // The scope is spread into the event, whose scope fields sit at the top level, and the kind is
  // dropped because it only labels the intent.
  const { scope: eventScope, kind: _, ...evidence } = intent;
  const event = createOfflineEvent(
    {
      ...eventScope,
      ...evidence,
      localAppliedAt: appliedAt ? new Date(appliedAt()).toISOString() : intent.issuedAt,
    },
    { createId: createOfflineEventId },
  );
  return {
    session: { ...next, offlineLedger: appendLedgerEvent(next.offlineLedger, event) },
    controllerResult,
    appendedOfflineEventId: event.id,
  };
}

export function recordProjectionContinuityCloudPublishStarted(session: Session, sequence: number): Session {
  return changed(session, { type: "cloud/publish_started", sequence });
}

/**
 * Accepting a sequence doesn't settle ledger events by itself: only the ids passed in are marked.
 * With the default empty list, the events stay pending.
 */
export function recordProjectionContinuityCloudPublishAccepted(
  session: Session,
  sequence: number,
  acceptedEventIds: readonly string[] = [],
): Session {
  // reduce also passes an index and the array, so markEventAcceptedLater must not take a third
  // parameter with another meaning.
  const offlineLedger = acceptedEventIds.reduce(markEventAcceptedLater, session.offlineLedger);
  return changed({ ...session, offlineLedger }, { type: "cloud/publish_accepted", sequence });
}

/**
 * The cloud failure always reaches the state, but ledger evidence needs a published command that
 * matches the sequence.
 */
export function recordProjectionContinuityCloudPublishFailed(
  session: Session,
  sequence: number | null,
  reason?: string,
): Session {
  const failed = changed(session, { type: "cloud/publish_failed", sequence, reason });
  // Commands other than moves all have a null sequence, so matching on null would blame whichever
  // of them came last.
  if (sequence === null) return failed;
  // A sequence can be visited more than once, so the newest command wins: after moves to 3, 5 and
  // 3 again, the third is taken.
  const intent = session.cloudPublishOutbox.findLast(({ command }) => command.sequence === sequence);
  return intent ? withFailureEvidence(failed, intent) : failed;
}

/** Like the function above, but finds the command by its id, because not every command has a sequence. */
export function recordProjectionContinuityCloudPublishFailedForCommand(
  session: Session,
  commandId: string,
  reason?: string,
): Session {
  const intent = session.cloudPublishOutbox.findLast(({ command }) => command.id === commandId);
  // With an unknown id there is no sequence to report, so the session comes back as the same
  // object.
  if (!intent) return session;
  const { sequence } = intent.command;
  return withFailureEvidence(changed(session, { type: "cloud/publish_failed", sequence, reason }), intent);
}

export function recordProjectionContinuityCloudRecovered(session: Session): Session {
  return changed(session, { type: "cloud/recovered" });
}

/**
 * Only reads the session. The ids of pending events in the decision can be passed on when the
 * publish is accepted.
 */
export function evaluateProjectionContinuityResync({
  state,
  offlineLedger,
  scope,
}: Session): ProjectionCloudResyncDecision {
  return evaluateProjectionCloudResync({ state, offlineLedger, scope });
}

export function buildProjectionContinuityManualResyncIntent(
  { state, offlineLedger, scope }: Session,
  issuedAt: string,
): ProjectionCloudResyncSnapshotIntent {
  return buildProjectionCloudResyncSnapshotIntent({ scope, issuedAt, state, offlineLedger });
}

/**
 * Computed afresh from the session, including a resync evaluation, so it can't drift from the
 * lists it counts.
 */
export function summarizeProjectionContinuitySession(session: Session): ProjectionContinuitySummary {
  const { state, offlineLedger } = session;
  return {
    localProjectionIndex: state.localProjectionIndex,
    cloudAckIndex: state.cloudAckIndex,
    cloudPendingIndex: state.cloudPendingIndex,
    cloudStatus: state.cloudStatus,
    localProjectionReady: isLocallyReady(state),
    transportMessageCount: session.transportOutbox.length,
    cloudPublishIntentCount: session.cloudPublishOutbox.length,
    offlineLedgerEventCount: ledgerEventCount(offlineLedger),
    pendingOfflineLedgerEventCount: pendingLedgerEvents(offlineLedger).length,
    resyncDecisionStatus: evaluateProjectionContinuityResync(session).status,
    provesOfflineReload: false,
    provesCloudDelivery: false,
  };
}

/**
 * Replaces only the state. The lists and the ledger are shared with the previous session, so they
 * must not be mutated.
 */
function changed(session: Session, command: ProjectionV1Command): Session {
  return { ...session, state: applyProjectionV1Command(session.state, command) };
}

/**
 * Needs both: a session created as ready but without a window has readiness.ready true and status
 * "closed", and isn't ready.
 */
function isLocallyReady({ readiness, localProjectionStatus }: ProjectionV1State): boolean {
  return readiness.ready && localProjectionStatus === "ready";
}

/** Records the failure of a command once, even if it is reported again. */
function withFailureEvidence(session: Session, { command }: ProjectionCloudPublishIntent): Session {
  const { offlineLedger, scope } = session;
  // Matches on the command id whatever the event's status is, so a late failure report adds no
  // second event for a command already recorded as accepted.
  if (offlineLedger.events.some(({ commandId }) => commandId === command.id)) return session;
  // The output comes from the session and overrides the one in the command's scope. No separate
  // time of application is known for a published command, so its issue time stands in.
  const event = createOfflineEvent({
    ...command.scope,
    outputId: scope.outputId,
    commandId: command.id,
    commandType: command.type,
    sequence: command.sequence,
    lineId: command.lineId,
    issuedAt: command.issuedAt,
    localAppliedAt: command.issuedAt,
    cloudPublishStatus: "failed",
  });
  return { ...session, offlineLedger: appendLedgerEvent(offlineLedger, event) };
}
