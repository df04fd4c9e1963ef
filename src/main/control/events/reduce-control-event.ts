/*
 * Works out what one event from the cloud means for the session, without changing anything itself.
 * The result holds the memory for the next event, patches for the session state and a few flags
 * for the caller. A snapshot first updates the memory, then come the patch for every event, the
 * one for the cue and the one for the event's type. A newer lease stops this after the first
 * patch. "snapshot" and "show_live" belong together: the first raises snapshotLivePending, the
 * second lowers it and decides whether the station is back in step.
 */
import { deriveProjectionConnectedResyncStatus } from "@lanternquill/projection-core/session/cloud-resync";
import type { ProjectionV1State } from "@lanternquill/projection-core/session/state";
import type { ControlSession } from "../../show/services/control-session";
import { type ConnectedControlEvent, readQlabControlEnabledSnapshot } from "../protocol/control-event";

export type ControlSessionState = ReturnType<ControlSession["snapshot"]>;

/** What a session remembers from one event to the next. */
export interface EventMemory {
  /** The target has reported its state. */
  readonly targetSnapshotKnown: boolean;
  /** Only the full state may be sent next. */
  readonly targetResyncRequired: boolean;
  /** A "snapshot" has arrived, and the "show_live" that completes it has not. */
  readonly snapshotLivePending: boolean;
  /** Failures in a row. */
  readonly streamFailures: number;
  /** Identifies the running performance. */
  readonly broadcastId: string | null;
}

export interface ConnectedControlEventInput extends EventMemory {
  readonly event: ConnectedControlEvent;
  /**
   * The state before this event. The patches aren't applied while the result is worked out, so a
   * function that needs a new value takes it from the event.
   */
  readonly state: ControlSessionState;
  /**
   * What this station shows, against which the cloud's report is compared.
   */
  readonly projection: ProjectionV1State;
  /** Null without a lease. */
  readonly leaseGeneration: number | null;
  /** The phones may lack something that they do not report, such as an option. */
  readonly localIntentChanged: boolean;
  /** The event was caused by a command of this station. */
  readonly currentLeaseEvent: boolean;
  /** In ms since 1970. */
  readonly now: number;
}

export interface ConnectedControlEventResult extends EventMemory {
  /** To be applied in this order. */
  readonly patches: readonly Partial<ControlSessionState>[];
  /** Absent if the event doesn't contain it. */
  readonly qlabControlEnabled?: boolean;
  /** Another station has the phones now. */
  readonly takeover: boolean;
  readonly sessionTimeout: boolean;
  /** The blackout that an intermission left behind is over. */
  readonly clearsExpiryBlackout: boolean;
}

/** Returns how an event of the control target changes the session. */
export function reduceConnectedControlEvent(input: ConnectedControlEventInput): ConnectedControlEventResult {
  const { event, leaseGeneration } = input;
  // Comes first because the patches below depend on it: a snapshot makes the status "connected"
  // and may require a resync.
  const memory = event.type === "snapshot" ? memoryAfterSnapshot(input) : memoryOf(input);
  // What holds for each type of event. A takeover returns this alone, and other events build on
  // it.
  const first: ConnectedControlEventResult = {
    ...memory,
    patches: [everyEventPatch(input, memory)],
    ...(TELLS_OF_QLAB.has(event.type) && { qlabControlEnabled: readQlabControlEnabledSnapshot(event) }),
    takeover: false,
    sessionTimeout: false,
    clearsExpiryBlackout: false,
  };
  // An event without a generation counts as 0 and so doesn't look like a takeover.
  const { operatorLeaseGeneration = 0 } = event;
  if (leaseGeneration !== null && operatorLeaseGeneration > leaseGeneration) {
    return { ...first, takeover: true };
  }
  // The patches are taken out so that spreading the change can't replace the earlier ones.
  const { patches, ...change } = changeByType(input, memory);
  // The order matters, since later patches win. The "offline" of a "session_timeout" must replace
  // the "connected" of the first patch, and the status found by changeByLive must replace the one
  // of cuePatches, which still used the old cloudLive.
  return { ...first, ...change, patches: [...first.patches, ...cuePatches(input, memory), ...patches] };
}

const TELLS_OF_QLAB: ReadonlySet<string> = new Set(["snapshot", "operator_settings_updated"]);
const TELLS_OF_A_CUE: ReadonlySet<string> = new Set(["snapshot", "move_to_sequence", "show_live"]);

/**
 * Names only what differs from the first result. Fields left out keep their value from there.
 */
type EventChange = Pick<ConnectedControlEventResult, "patches"> & Partial<ConnectedControlEventResult>;

/** The phones are connected as soon as they have reported what they show. */
export function connectionStatus({ targetSnapshotKnown }: Pick<EventMemory, "targetSnapshotKnown">) {
  return targetSnapshotKnown ? "connected" : "connecting";
}

function everyEventPatch({ event }: ConnectedControlEventInput, memory: EventMemory) {
  // A "viewer_blackout" carries its value in payload.active instead and is handled by
  // changeByBlackout. A snapshot without a boolean leaves cloudBlackout as it was.
  const blackout = event.type === "snapshot" ? event.payload?.blackout : undefined;
  return {
    status: connectionStatus(memory),
    lastCloudEvent: event.type,
    ...(event.state && { viewerCount: event.state.roles.viewer }),
    ...(typeof blackout === "boolean" && { cloudBlackout: blackout }),
  } as const;
}

/**
 * Picks the fields one by one, because the input also holds the event and the state, which must
 * not end up in the result.
 */
function memoryOf(input: ConnectedControlEventInput): EventMemory {
  const { targetSnapshotKnown, targetResyncRequired, snapshotLivePending } = input;
  const { streamFailures, broadcastId } = input;
  return {
    targetSnapshotKnown,
    targetResyncRequired,
    snapshotLivePending,
    streamFailures,
    broadcastId,
  };
}

function memoryAfterSnapshot(input: ConnectedControlEventInput): EventMemory {
  const { event, state, projection, targetResyncRequired } = input;
  // A missing index differs from any number and counts as another cue. Unknown liveness (null)
  // counts as live. With the station at cue 4, a snapshot of cue 3 requires a resync if cloudLive
  // is null, but not if it is false.
  const mayShowAnotherCue = event.index !== projection.localProjectionIndex && state.cloudLive !== false;
  return {
    ...memoryOf(input),
    targetSnapshotKnown: true,
    snapshotLivePending: true,
    targetResyncRequired: targetResyncRequired || mayShowAnotherCue,
  };
}

function cuePatches(
  { event: { type, index }, state, projection }: ConnectedControlEventInput,
  { targetResyncRequired }: EventMemory,
): EventChange["patches"] {
  // Without an index there is nothing to acknowledge, and cloudAckIndex keeps its value.
  if (index === undefined || !TELLS_OF_A_CUE.has(type)) return [];
  const status = deriveProjectionConnectedResyncStatus(
    projection,
    index,
    state.cloudLive,
    state.cloudBlackout,
  );
  return [{ cloudAckIndex: index, resyncStatus: targetResyncRequired ? "needed" : status }];
}

function changeByType(input: ConnectedControlEventInput, memory: EventMemory): EventChange {
  const { event, now } = input;
  const { payload = {} } = event;
  // Types without a case of their own, such as "ping", add nothing to the patch for every event.
  switch (event.type) {
    case "show_live":
      return changeByLive(input, memory);
    case "viewer_blackout":
      return changeByBlackout(input, memory);
    case "snapshot":
      // A snapshot is a full report, so a missing or past end clears the intermission.
      return { patches: [{ intermissionUntil: laterThan(now, payload.intermissionUntil) }] };
    case "show_intermission":
      return {
        patches: [{ intermissionUntil: payload.active === true ? laterThan(now, payload.until) : null }],
      };
    case "move_to_sequence":
      return { patches: [{ intermissionUntil: null }] };
    case "session_timeout":
      return {
        patches: [{ status: "offline", resyncStatus: "needed", viewerCount: 0 }],
        sessionTimeout: true,
      };
    default:
      return { patches: [] };
  }
}

/**
 * Compares the station with the cloud once the cloud has said whether the show is live. This is
 * the one place where a required resync can be lifted.
 */
function changeByLive(input: ConnectedControlEventInput, memory: EventMemory): EventChange {
  const { event, state, projection, localIntentChanged, currentLeaseEvent } = input;
  // A pending snapshot means that this event repeats the current state on a new stream and isn't a
  // fresh command.
  const { snapshotLivePending: isReplay, broadcastId, streamFailures } = memory;
  const { active, broadcastId: announcedId } = event.payload ?? {};
  const cloudLive = active === true;
  // Uses the new cloudLive, not the one in the state. An event without an index is compared at the
  // last acknowledged cue.
  const status = deriveProjectionConnectedResyncStatus(
    projection,
    event.index ?? state.cloudAckIndex,
    cloudLive,
    state.cloudBlackout,
  );
  // All four conditions are needed. A matching cue isn't enough if an option changed meanwhile, as
  // the phones don't report it, or if the last command wasn't this station's.
  const isBackInStep = isReplay && currentLeaseEvent && !localIntentChanged && status === "none";
  // Otherwise an earlier requirement stays, and a difference caused by somebody else's command
  // adds one. A difference after this station's own command only shows in resyncStatus.
  const targetResyncRequired =
    !isBackInStep && (memory.targetResyncRequired || (status !== "none" && !currentLeaseEvent));
  // A status of "none" is raised to "needed" while a resync is required, but "blocked" is kept.
  // The first performance id stays, whatever later events announce. A replay of a live show keeps
  // the intermission that the snapshot has just reported.
  return {
    snapshotLivePending: false,
    streamFailures: isReplay ? 0 : streamFailures,
    broadcastId: broadcastId ?? (isBroadcastId(announcedId) ? announcedId : null),
    targetResyncRequired,
    patches: [
      {
        cloudLive,
        resyncStatus: targetResyncRequired && status === "none" ? "needed" : status,
        ...(!(isReplay && cloudLive) && { intermissionUntil: null }),
      },
    ],
  };
}

/**
 * Follows the same rule as changeByLive for somebody else's command, but can't lift a requirement,
 * since a blackout says nothing about the cue.
 */
function changeByBlackout(input: ConnectedControlEventInput, memory: EventMemory): EventChange {
  const { event, state, projection, currentLeaseEvent } = input;
  const cloudBlackout = event.payload?.active === true;
  // The cue and liveness come from the state, as this event carries only the blackout.
  const status = deriveProjectionConnectedResyncStatus(
    projection,
    state.cloudAckIndex,
    state.cloudLive,
    cloudBlackout,
  );
  const targetResyncRequired = memory.targetResyncRequired || (status !== "none" && !currentLeaseEvent);
  return {
    targetResyncRequired,
    clearsExpiryBlackout: !cloudBlackout,
    patches: [{ cloudBlackout, resyncStatus: targetResyncRequired && status === "none" ? "needed" : status }],
  };
}

/**
 * An id of 128 characters passes and one of 129 doesn't. The value comes from the network, so its
 * type is checked as well.
 */
function isBroadcastId(value: unknown): value is string {
  return typeof value === "string" && value.length <= 128;
}

/**
 * Returns null for anything but a whole number strictly after now. A time given as text is not
 * converted and also gives null.
 */
function laterThan(now: number, value: unknown): number | null {
  return Number.isSafeInteger(value) && Number(value) > now ? Number(value) : null;
}
