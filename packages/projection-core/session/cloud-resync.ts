/*
 * Decides whether the cloud state that phones follow has to be brought in line with the local
 * projection, and builds the snapshot for doing so. One function compares live values and gives a
 * short status; another weighs the state, the operator's earlier answer and the offline ledger,
 * and may return a prompt. The snapshot builder is separate and repeats the scope checks, because
 * it doesn't receive a decision. Everything here only computes values: publishing and recording
 * the operator's answer are left to the caller.
 */
import { type ProjectionOfflineLedger, pendingLedgerEvents } from "./offline-ledger";
import { firstBlankShowId, type ProjectionScope } from "./scope";
import type { ProjectionV1State } from "./state";

export type ProjectionConnectedResyncStatus = "none" | "needed" | "blocked";

export type ProjectionCloudResyncDecision = {
  readonly status: "none" | "blocked" | "already_resolved" | "waiting_for_cloud" | "prompt_required";
  readonly localProjectionIndex: number | null;
  readonly cloudAckIndex: number | null;
  readonly pendingLedgerEventCount: number;
  readonly pendingLedgerEventIds: readonly string[];
  /**
   * Also true if the ledger or the scope was not given, since there was then nothing to compare.
   */
  readonly ledgerScopeValid: boolean;
  readonly ledgerScopeError: string | null;
  /** Local cue index minus the acknowledged one. Null if either is unknown. */
  readonly cueDelta: number | null;
  /**
   * Findings in the order they were made. The last one gives the reason for `status`.
   */
  readonly messages: readonly string[];
  /**
   * Set only with the status "prompt_required".
   */
  readonly prompt: ProjectionCloudResyncPrompt | null;
};

export type ProjectionCloudResyncPrompt = {
  readonly title: string;
  readonly body: string;
  readonly acceptLabel: string;
  readonly skipLabel: string;
};

type PublishedState = Pick<
  ProjectionV1State,
  | "localProjectionIndex"
  | "cloudAckIndex"
  | "showLive"
  | "blackoutActive"
  | "standbyActive"
  | "testCardActive"
  | "hideCharacterNames"
  | "showPreviousLine"
  | "language"
  | "presetId"
>;

export type ProjectionCloudResyncSnapshotIntent = PublishedState & {
  readonly kind: "cloud-resync/snapshot_intent";
  readonly scope: ProjectionScope;
  readonly issuedAt: string;
  /**
   * Narrows the nullable index of the state: a snapshot can't exist without a local cue.
   */
  readonly localProjectionIndex: number;
  readonly pendingLedgerEventIds: readonly string[];
};

/**
 * Returns whether the audience's phones follow the local projection. Values of the cloud are null until it has reported
 * them. "blocked" means that the cloud's state must not be overwritten automatically.
 */
export function deriveProjectionConnectedResyncStatus(
  local: Pick<ProjectionV1State, "localProjectionIndex" | "showLive" | "blackoutActive">,
  cloudIndex: number | null,
  cloudLive: boolean | null,
  cloudBlackout: boolean | null,
): ProjectionConnectedResyncStatus {
  // Without a local cue there is nothing to publish, so this comes before the check for unknown
  // cloud values.
  if (local.localProjectionIndex === null) return "blocked";
  if (cloudIndex === null || cloudLive === null || cloudBlackout === null) return "needed";
  // Another station may control the live show. Overwriting its state would show old lines on the phones.
  if (cloudLive && cloudIndex > local.localProjectionIndex) return "blocked";
  // A cloud that is ahead but not live gets this far and gives "needed", as does any difference in
  // the live or blackout flag on the same cue.
  const isAligned =
    cloudIndex === local.localProjectionIndex &&
    cloudLive === local.showLive &&
    cloudBlackout === local.blackoutActive;
  return isAligned ? "none" : "needed";
}

/**
 * The checks run from the strongest obstacle to the prompt, and the first match decides, so their
 * order matters. An example: local 7, acknowledged 5 and status "needed" give a delta of 2, pass
 * every earlier return unless the cloud is offline or degraded, and end in the prompt.
 */
export function evaluateProjectionCloudResync({
  state,
  offlineLedger,
  scope,
}: {
  readonly state: ProjectionV1State;
  readonly offlineLedger?: ProjectionOfflineLedger | null | undefined;
  readonly scope?: ProjectionScope | null | undefined;
}): ProjectionCloudResyncDecision {
  const { localProjectionIndex: local, cloudAckIndex: ack, cloudStatus, cloudResyncStatus } = state;
  // The ledger is checked only if a scope is given as well. Without one, its pending events are
  // counted as they are.
  const scopeError = offlineLedger && scope ? ledgerScopeError(offlineLedger, scope) : null;
  // Events of a ledger that belongs to another scope are left out, so the decision reports 0
  // pending events.
  const pendingIds = offlineLedger && !scopeError ? pendingEventIds(offlineLedger) : [];
  const cueDelta = local !== null && ack !== null ? local - ack : null;
  const messages: string[] = [];

  // Copies the messages collected so far and puts the deciding one last. Facts therefore have to
  // be pushed before this is called.
  const decide = (
    status: ProjectionCloudResyncDecision["status"],
    message: string,
    prompt: ProjectionCloudResyncPrompt | null = null,
  ): ProjectionCloudResyncDecision => ({
    status,
    localProjectionIndex: local,
    cloudAckIndex: ack,
    pendingLedgerEventCount: pendingIds.length,
    pendingLedgerEventIds: pendingIds,
    ledgerScopeValid: scopeError === null,
    ledgerScopeError: scopeError,
    cueDelta,
    messages: [...messages, message],
    prompt,
  });

  if (scopeError) return decide("blocked", scopeError);
  if (local === null) {
    return decide("blocked", "Local projection index is null; cloud resync evaluation is blocked.");
  }

  // An unknown acknowledgement is not a difference. It gets its own message below.
  const indexesDiffer = cueDelta !== null && cueDelta !== 0;
  const hasPendingEvents = pendingIds.length > 0;

  if (indexesDiffer) {
    messages.push(`Local projection index (${local}) differs from cloud acknowledged index (${ack}).`);
  }
  // Comes before the check of the operator's answer, so a cloud that is ahead blocks even after
  // "accepted" or "skipped". Local 5 and acknowledged 7 give -2.
  if (cueDelta !== null && cueDelta < 0) {
    return decide(
      "blocked",
      "Cloud acknowledgement is ahead of local projection; manual resync snapshot is blocked.",
    );
  }
  if (ack === null) messages.push("Cloud acknowledged index is unknown.");
  if (hasPendingEvents) {
    messages.push(`Offline ledger has ${pendingIds.length} pending event(s): ${pendingIds.join(", ")}.`);
  }

  // An earlier answer settles the matter even if events are pending or the indexes still differ,
  // so the operator isn't asked again while that status lasts.
  if (cloudResyncStatus === "accepted") {
    return decide("already_resolved", "Manual cloud resync was already accepted by the operator.");
  }
  if (cloudResyncStatus === "skipped") {
    return decide("already_resolved", "Manual cloud resync was skipped by the operator.");
  }
  // The delta is null for an unknown acknowledgement, so that case never counts as aligned.
  if (cueDelta === 0 && !hasPendingEvents) {
    return decide(
      "none",
      "Local projection and cloud acknowledgement are aligned with no pending ledger events.",
    );
  }
  if (cloudStatus === "offline" || cloudStatus === "degraded") {
    return decide(
      "waiting_for_cloud",
      `Cloud is ${cloudStatus}; waiting before showing a manual cloud resync prompt.`,
    );
  }
  // A difference alone isn't enough, because the acknowledgement may still be on its way. A
  // pending event or a status that already asks for a resync is required.
  const isNeedConfirmed =
    cloudResyncStatus === "needed" || cloudResyncStatus === "prompting" || hasPendingEvents;
  if (!isNeedConfirmed) {
    return decide(
      "waiting_for_cloud",
      "Local projection is awaiting normal cloud acknowledgement; manual cloud resync is not yet required.",
    );
  }
  return decide(
    "prompt_required",
    `Cloud is ${cloudStatus}; manual cloud resync confirmation is required before publishing.`,
    {
      title: "Manual Cloud Resync",
      body: promptBody(local, ack, pendingIds.length),
      acceptLabel: "Resync Cloud",
      skipLabel: "Keep Local Only",
    },
  );
}

/** Creates the snapshot for a manual resync. Doesn't check whether a resync is needed. */
export function buildProjectionCloudResyncSnapshotIntent({
  scope,
  issuedAt,
  state,
  offlineLedger,
}: {
  readonly scope: ProjectionScope;
  readonly issuedAt: string;
  readonly state: ProjectionV1State;
  readonly offlineLedger?: ProjectionOfflineLedger | null | undefined;
}): ProjectionCloudResyncSnapshotIntent {
  const scopeError = resyncScopeError(scope);
  if (scopeError) throw new Error(scopeError);
  if (state.localProjectionIndex === null) {
    throw new Error("Projection cloud resync snapshot requires a localProjectionIndex.");
  }
  // The scope itself has passed by now, so only a ledger field that differs can fail here.
  const ledgerError = offlineLedger ? ledgerScopeError(offlineLedger, scope) : null;
  if (ledgerError) throw new Error(ledgerError);
  return {
    kind: "cloud-resync/snapshot_intent",
    scope,
    issuedAt,
    localProjectionIndex: state.localProjectionIndex,
    cloudAckIndex: state.cloudAckIndex,
    showLive: state.showLive,
    blackoutActive: state.blackoutActive,
    standbyActive: state.standbyActive,
    testCardActive: state.testCardActive,
    hideCharacterNames: state.hideCharacterNames,
    showPreviousLine: state.showPreviousLine,
    language: state.language,
    presetId: state.presetId,
    pendingLedgerEventIds: offlineLedger ? pendingEventIds(offlineLedger) : [],
  };
}

/**
 * Returns the error text, or null if the scope can be used. The evaluation reports the text as a
 * message, while the snapshot builder throws it.
 */
function resyncScopeError(scope: ProjectionScope): string | null {
  const blankField = firstBlankShowId(scope);
  if (blankField) return `Projection cloud resync requires ${blankField}.`;
  // The phones follow the main output only.
  return scope.outputId === "main" ? null : 'Projection V1 only supports outputId "main".';
}

function ledgerScopeError(ledger: ProjectionOfflineLedger, scope: ProjectionScope): string | null {
  const scopeError = resyncScopeError(scope);
  if (scopeError) return scopeError;
  // Reports only the first field that differs, in this order, even if several do.
  const foreignField = (["tenantId", "showId", "jobId", "outputId"] as const).find(
    (field) => ledger[field] !== scope[field],
  );
  return foreignField ? `Offline ledger ${foreignField} does not match the resync scope.` : null;
}

function pendingEventIds(ledger: ProjectionOfflineLedger): readonly string[] {
  return pendingLedgerEvents(ledger).map((event) => event.id);
}

/**
 * The acknowledged index is never ahead here, as the evaluation has returned by then, so the
 * difference is positive. If both indexes are equal, only the pending events are given as the
 * reason.
 */
function promptBody(local: number, ack: number | null, pendingCount: number): string {
  const sentences: string[] = [];
  if (ack === null) {
    sentences.push("Cloud acknowledged index is unknown.");
  } else if (local !== ack) {
    sentences.push(
      `Local projection index ${local} and cloud acknowledged index ${ack} differ by ${local - ack}.`,
    );
  }
  if (pendingCount > 0) {
    sentences.push(`${pendingCount} offline ledger event(s) are still pending cloud publish.`);
  }
  sentences.push("Confirm to publish a manual snapshot of the current projection state to cloud.");
  return sentences.join(" ");
}
