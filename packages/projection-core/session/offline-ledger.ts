/*
 * Keeps a list of commands that took effect locally, so that it is known which ones the cloud
 * still lacks. A ledger belongs to one output of one show and takes only events with the same ids.
 * Events are created separately, appended, and then marked by id as failed or accepted. Ledgers
 * are never changed in place: the functions that append or mark return a new one, and the caller
 * must keep that result.
 */
import type { ProjectionCommandType } from "./command";
import { firstBlankShowId, type ProjectionOutputId } from "./scope";

/**
 * The first two count as pending. A failed event can still become accepted, but no function here
 * leads back from "accepted_later".
 */
export type OfflineEventPublishStatus = "not_attempted" | "failed" | "accepted_later";

/** Record of a command that was carried out locally but not published to the cloud. */
export type LocalProjectionOfflineEvent = {
  readonly id: string;
  readonly tenantId: string;
  readonly showId: string;
  readonly jobId: string;
  readonly broadcastId: string | null;
  readonly outputId: ProjectionOutputId;
  readonly commandId: string;
  readonly commandType: ProjectionCommandType;
  readonly sequence: number | null;
  readonly lineId: string | null;
  readonly issuedAt: string;
  readonly localAppliedAt: string;
  readonly cloudPublishStatus: OfflineEventPublishStatus;
};

/**
 * These fields have no default, so the caller must supply them.
 */
type RequiredEventField = "tenantId" | "showId" | "jobId" | "commandType";

/**
 * Derived from the event type: a field added there becomes optional here, and the compiler then
 * demands a value for it in `createOfflineEvent`.
 */
export type OfflineEventInput = Pick<LocalProjectionOfflineEvent, RequiredEventField> & {
  readonly [Field in Exclude<keyof LocalProjectionOfflineEvent, RequiredEventField>]?:
    | LocalProjectionOfflineEvent[Field]
    | null
    | undefined;
};

export type OfflineEventOptions = {
  readonly createId?: (() => string) | undefined;
  /** ms since 1970. */
  readonly now?: (() => number) | undefined;
};

export type ProjectionOfflineLedger = {
  readonly tenantId: string;
  readonly showId: string;
  readonly jobId: string;
  readonly outputId: ProjectionOutputId;
  /** From oldest to newest. */
  readonly events: readonly LocalProjectionOfflineEvent[];
};

export type OfflineLedgerInput = Pick<ProjectionOfflineLedger, "tenantId" | "showId" | "jobId"> & {
  readonly outputId?: ProjectionOutputId | null | undefined;
};

export function createOfflineLedger(input: OfflineLedgerInput): ProjectionOfflineLedger {
  const blankField = firstBlankShowId(input);
  if (blankField) throw new Error(`Offline ledger requires a ${blankField}.`);
  return {
    tenantId: input.tenantId,
    showId: input.showId,
    jobId: input.jobId,
    outputId: input.outputId ?? "main",
    events: [],
  };
}

/**
 * The two placeholders pass the blank check but are compared like real ids. Such a ledger
 * therefore only takes events that carry "unknown-tenant" and "unknown-job" themselves.
 */
export function createOfflineLedgerForShow(showId: string): ProjectionOfflineLedger {
  return createOfflineLedger({ tenantId: "unknown-tenant", showId, jobId: "unknown-job" });
}

export function createOfflineEvent(
  input: OfflineEventInput,
  { createId = nextOfflineEventId, now = Date.now }: OfflineEventOptions = {},
): LocalProjectionOfflineEvent {
  // One reading serves all defaults, so the command id, `issuedAt` and `localAppliedAt` of an
  // event agree to the millisecond.
  const timestamp = new Date(now()).toISOString();
  return {
    id: input.id ?? createId(),
    tenantId: input.tenantId,
    showId: input.showId,
    jobId: input.jobId,
    broadcastId: input.broadcastId ?? null,
    outputId: input.outputId ?? "main",
    commandId: input.commandId ?? `cmd-${timestamp}`,
    commandType: input.commandType,
    sequence: input.sequence ?? null,
    lineId: input.lineId ?? null,
    issuedAt: input.issuedAt ?? timestamp,
    localAppliedAt: input.localAppliedAt ?? timestamp,
    cloudPublishStatus: input.cloudPublishStatus ?? "not_attempted",
  };
}

export function appendLedgerEvent(
  ledger: ProjectionOfflineLedger,
  event: LocalProjectionOfflineEvent,
): ProjectionOfflineLedger {
  // The order decides which field the message names when several differ. The check keeps events of
  // another show or screen from being counted as pending here.
  const foreignField = (["showId", "tenantId", "jobId", "outputId"] as const).find(
    (field) => event[field] !== ledger[field],
  );
  if (foreignField) {
    throw new Error(`Cannot append a local projection event for a different ${foreignField}.`);
  }
  // Events stay in the order of the calls and aren't sorted by their timestamps. Ids aren't
  // compared, so a later mark applies to each event with that id.
  return { ...ledger, events: [...ledger.events, event] };
}

/**
 * Works from any status, so an event that failed before can be accepted. An unknown id changes no
 * event and raises no error.
 */
export function markEventAcceptedLater(
  ledger: ProjectionOfflineLedger,
  eventId: string,
): ProjectionOfflineLedger {
  return {
    ...ledger,
    events: ledger.events.map((event) =>
      event.id === eventId ? { ...event, cloudPublishStatus: "accepted_later" } : event,
    ),
  };
}

export function markEventFailed(ledger: ProjectionOfflineLedger, eventId: string): ProjectionOfflineLedger {
  return {
    ...ledger,
    events: ledger.events.map((event) =>
      // A late failure must not overwrite a success that the cloud has reported meanwhile.
      event.id === eventId && event.cloudPublishStatus === "not_attempted"
        ? { ...event, cloudPublishStatus: "failed" }
        : event,
    ),
  };
}

/**
 * Failed events are included, in ledger order, so the oldest comes first.
 */
export function pendingLedgerEvents(ledger: ProjectionOfflineLedger): readonly LocalProjectionOfflineEvent[] {
  return ledger.events.filter(isPending);
}

export function ledgerHasPendingEvents(ledger: ProjectionOfflineLedger): boolean {
  return ledger.events.some(isPending);
}

export function ledgerEventCount(ledger: ProjectionOfflineLedger): number {
  return ledger.events.length;
}

function isPending(event: LocalProjectionOfflineEvent): boolean {
  // Phrased as an exclusion, so a status added later counts as pending until it is ruled out here.
  return event.cloudPublishStatus !== "accepted_later";
}

/**
 * Shared by all ledgers in the module, and not advanced for events that bring their own id or id
 * source.
 */
let defaultIdCount = 0;

function nextOfflineEventId(): string {
  defaultIdCount += 1;
  return `offline-event-${defaultIdCount}`;
}
